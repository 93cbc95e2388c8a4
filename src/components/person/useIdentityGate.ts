import { reactive, ref } from 'vue'
import { confirm } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { verified } from '@/serve/records/user'
import { userApi } from '@/serve/user'
import { tellOutcome } from '@/services/outcome'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'

/** What only people with a verified identity may do. Others are led to the verification: after a question with this text, or without a text at once. `ending` as in `confirm`. */
export function useIdentityGate(text = '', ending?: () => string) {
  const page = usePage()
  const isVerified = ref(true)

  async function offerVerification() {
    if (!text || (await confirm({ title: '提示', content: text, confirmText: '去认证', ending })))
      void page.open('/pages/my/identityVerification/index')
  }

  return reactive({
    /** For what shows at once whether the user may act: yes, until `check` has found that they may not. */
    isVerified,
    async check() {
      if (!currentUserId()) return
      const reply = await userApi.getOtherUserInfo(currentUserId())
      if (reply?.resultCode === 200 && reply.data) isVerified.value = reply.data.certifyStatus === verified
    },
    /** For a save: true when it may go on. */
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
