/*
 * Answers requests for the server time, the remote configuration, the newest app version and
 * upload targets. Links are built from the origin of the request, so they lead back to the host
 * that the client reached. The upload answers require a signed-in user, the others don't.
 */
import { configApi } from '@/serve/config'
import { get } from '@/serve/operation'
import { requireUser } from '../accounts'
import { act, answer, state } from '../answer'
import { configuration } from '../configuration'
import { signUpload } from '../pictures'

// Server time, remote configuration and upload URLs.

answer(get('/api/v2/systemConfig/serverTime'), ({ now }) => ({ serverTime: now }))

answer(configApi.appKVConfig, ({ data, origin }) => {
  // Types '0' and '1' get only their contact links. Other types, or none, get the whole
  // `configuration`.
  if (data.type === '0') return { customerWeChat: `${origin}/ca/sandbox`, customeKVTUrl: `${origin}/ca/sandbox` }
  return data.type === '1' ? { auctionCustomer: `${origin}/ca/sandbox` } : configuration
})

/** The newest version of the app. Empty: every version is up to date. */
const newest = state((): Record<string, unknown> => ({}))

// An empty object becomes null here. The `release app` action fills the same object in place, and
// a second release overwrites only the fields it names.
answer(get('/api/v2/systemConfig/appVersion'), () => (Object.keys(newest).length ? newest : null))
act('release app', ({ data }) => Object.assign(newest, data))

answer(configApi.getSignUrl, (request) => {
  requireUser(request)
  return signUpload(request.origin)
})

answer(configApi.getSignUrlV2, (request) => {
  requireUser(request)
  // Passes on the extension without its dot: `photo.jpeg` gives `jpeg`. A name without an
  // extension of one to five word characters gives undefined.
  return { signUrl: signUpload(request.origin, /\.(\w{1,5})$/.exec(request.data.fileName)?.[1]) }
})

answer(configApi.getOssConfig, (request) => {
  requireUser(request)
  return {
    host: `${request.origin}/oss`,
    dir: 'userUpImage/uploads/',
    accessid: 'sandbox',
    policy: 'sandbox',
    signature: 'sandbox',
    callback: '',
  }
})
