import { confirm, toast } from '@/platform/dialogs'
import { openWechatService } from '@/platform/outside'
import { hasApp } from '@/platform/phone'
import { settings } from '@/settings'

/** Opens the support chat at WeChat Work, after asking the user. */
export async function goToWechatService(question: string, link: string) {
  if (!(await confirm({ content: question }))) return
  if (hasApp('weixin')) await openWechatService(settings.wechatCorporation, link)
  else toast('请先安装微信!', { icon: 'error' })
}
