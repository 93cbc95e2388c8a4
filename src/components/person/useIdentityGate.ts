import { reactive, ref } from 'vue'
import { confirm } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { verified } from '@/serve/records/user'
import { userApi } from '@/serve/user'
import { tellOutcome } from '@/services/outcome'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/**
 * Guards actions that need a verified identity. Other users are sent to the verification, after a question when `text` is set.
 * `closeReason` as in `confirm`.
 */
export function useIdentityGate(text = '', closeReason?: () => string) {
  const page = usePage()
  const isVerified = ref(true)

  async function offerVerification() {
    if (!text || (await confirm({ title: '提示', content: text, confirmText: '去认证', closeReason })))
      void page.open('/pages/my/identityVerification/index')
  }

  return reactive({
    /** For hints on a page. True until `check` has found the opposite. */
    isVerified,
    async check() {
      if (!currentUserId()) return
      const reply = await userApi.getOtherUserInfo(currentUserId())
      if (reply?.resultCode === 200 && reply.data) isVerified.value = reply.data.certifyStatus === verified
    },
    /** Call before saving. Returns true when the user is verified. */
    async pass() {
      if (useUserStore().userConfig.certifyStatus === verified) return true
      const reply = userApi.getCertifyResult()
      if (!(await tellOutcome(reply))) return false
      if ((await reply)?.data?.code === verified) return true
      void offerVerification()
      return false
    },
    offerVerification,
  })
}
