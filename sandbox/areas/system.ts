import { get } from '@/serve/operation'
import { requireUser } from '../accounts'
import { answer } from '../answer'
import { signUpload } from '../pictures'

// The server's clock and upload addresses.

answer(get('/api/v2/systemConfig/serverTime'), ({ now }) => ({ serverTime: now }))

answer(get('/api/v2/config/getSignUrl'), (asked) => {
  requireUser(asked)
  return signUpload(asked.origin)
})

answer(get<{ fileName: string }>('/api/v2/config/getSignUrlV2'), (asked) => {
  requireUser(asked)
  return { signUrl: signUpload(asked.origin, /\.(\w{1,5})$/.exec(asked.data.fileName)?.[1]) }
})

answer(get('/api/v2/config/oss'), (asked) => {
  requireUser(asked)
  return { host: `${asked.origin}/oss`, dir: 'userUpImage/uploads/', accessid: 'sandbox', policy: 'sandbox', signature: 'sandbox', callback: '' }
})
