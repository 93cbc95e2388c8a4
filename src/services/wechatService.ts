import { confirm, toast } from '@/platform/dialogs'
import { openWechatService } from '@/platform/outside'
import { hasApp } from '@/platform/phone'
import { settings } from '@/settings'

/** Some requests are dealt with by people at WeChat Work: leads there after a question. */
export async function goToWechatService(question: string, link: string) {
  if (!(await confirm({ content: question }))) return
  if (hasApp('weixin')) await openWechatService(settings.wechatCorporation, link)
  else toast('请先安装微信!', { icon: 'error' })
}
