import type { LoadOptions } from '@/serve/operation'
import { ref } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { orderApi, type PayChannel } from '@/serve/order'

export const payChannelNames: Record<PayChannel, string> = { ALIPAY: '支付宝', WECHAT: '微信支付', AGGPAY: '银行卡', wallet: '余额支付' }

/**
 * The payment methods that the backend offers; only Alipay until it responds. Selects `kept` if the backend offers it, and
 * otherwise the backend's default; none if the default isn't offered either.
 */
export function usePayChannels(kept?: PayChannel) {
  const channels = ref<PayChannel[]>(['ALIPAY'])
  const chosen = ref<PayChannel | undefined>('ALIPAY')
  let isKnown = false

  async function load(loadOptions: LoadOptions) {
    if (isKnown) return true
    const reply = await orderApi.getPayChannelList(undefined, loadOptions)
    // Once loaded, the list is never replaced: the user may have chosen from it.
    if (reply?.resultCode !== 200 || !reply.data) return false
    isKnown = true
    const { payChannel, defaultChann } = reply.data
    channels.value = (payChannel ?? []).filter((code) => Object.hasOwn(payChannelNames, code))
    const isOffered = (code: PayChannel) => channels.value.includes(code)
    chosen.value = kept && isOffered(kept) ? kept : channels.value.find((code) => code === (defaultChann || 'ALIPAY'))
    return true
  }

  void useAutoRefresh(load)()
  return { channels, chosen }
}
