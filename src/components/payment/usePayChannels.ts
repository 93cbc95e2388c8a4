import { ref } from 'vue'
import { orderApi, type PayChannel } from '@/serve/order'

export const payChannelNames: Record<PayChannel, string> = { ALIPAY: '支付宝', WECHAT: '微信支付', AGGPAY: '银行卡', wallet: '余额支付' }

/** Ways to pay that the backend offers; until it answers, Alipay. Nothing is chosen when it doesn't offer its own default. */
export function usePayChannels() {
  const channels = ref<PayChannel[]>(['ALIPAY'])
  const chosen = ref<PayChannel | undefined>('ALIPAY')

  async function load() {
    const reply = await orderApi.getPayChannelList()
    if (reply?.resultCode !== 200 || !reply.data) return
    const { payChannel, defaultChann } = reply.data
    channels.value = (payChannel ?? []).filter((code) => Object.hasOwn(payChannelNames, code))
    chosen.value = channels.value.find((code) => code === (defaultChann || 'ALIPAY'))
  }

  void load()
  return { channels, chosen }
}
