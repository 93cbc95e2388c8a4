import { confirm, toast } from '@/platform/dialogs'
import { openWechatService } from '@/platform/outside'
import type { Moves } from '@/platform/pages'
import { hasApp } from '@/platform/phone'
import { configApi } from '@/serve/config'
import { toQiyu } from '@/services/customerService'
import { settings } from '@/settings'
import { createSingleFlight } from '@/utils/timing'

/** Cards are graded by a service with a web page, or by people at WeChat Work; where there is neither, customer service helps. */
export const openGrading = createSingleFlight(async (page: Moves) => {
  const reply = await configApi.appKVConfig({ type: 0 }, { hideLoading: false })
  const { customeKVTUrl: url, customerWeChat } = (reply?.resultCode === 200 && reply.data) || {}
  if (url) return void (await page.open('/pages/pay/payWeb', { url, title: '我要评级' }))
  if (!customerWeChat) return void toQiyu()
  if (!(await confirm({ content: '鉴真需要跳转企业微信客服，是否前往？' }))) return
  if (!hasApp('weixin')) return toast('请先安装微信!', { icon: 'error' })
  const links = customerWeChat.split(',')
  await openWechatService(settings.wechatCorporation, links[Math.floor(Math.random() * links.length)] ?? '')
})
