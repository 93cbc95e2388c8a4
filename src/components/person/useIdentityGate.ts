import { ref } from 'vue'
import { confirm } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { userApi } from '@/serve/user'
import { currentUserId } from '@/utils/account'

const verifiedStatus = 2

/** Bids need a verified identity. Open until the profile says that it is missing. */
export function useIdentityGate() {
  const isVerified = ref(true)
  return {
    isVerified,
    async check() {
      if (!currentUserId()) return
      const reply = await userApi.getOtherUserInfo(currentUserId())
      if (reply?.resultCode === 200 && reply.data) isVerified.value = reply.data.certifyStatus === verifiedStatus
    },
    async offerVerification() {
      const agreed = await confirm({ title: '提示', content: '需实名认证后才能参与竞价,请您先去认证', confirmText: '去认证' })
      if (agreed) void open('/pages/my/identityVerification/index')
    },
  }
}
