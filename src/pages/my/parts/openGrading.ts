import type { Moves } from '@/platform/pages'
import { configApi } from '@/serve/config'
import { dataOf } from '@/serve/operation'
import { toQiyu } from '@/services/customerService'
import { goToWechatService } from '@/services/wechatService'
import { createSingleFlight } from '@/utils/timing'

/** Opens the grading service's web page, or else a chat with its staff in WeChat Work, or else customer service. */
export const openGrading = createSingleFlight(async (page: Moves) => {
  const { customeKVTUrl: url, customerWeChat } = dataOf(await configApi.appKVConfig({ type: 0 }, { hideLoading: false })) ?? {}
  if (url) return void (await page.open('/pages/pay/payWeb', { url, title: '我要评级' }))
  if (!customerWeChat) return void toQiyu()
  const links = customerWeChat.split(',')
  await goToWechatService('鉴真需要跳转企业微信客服，是否前往？', links[Math.floor(Math.random() * links.length)] ?? '')
})
