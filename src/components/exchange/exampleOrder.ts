import { toast } from '@/platform/dialogs'

// The backend has no orders for the exchange market yet. Its pages show these examples, marked as such.

export const exampleCard = '示例卡片'
export const exampleDeposit = 1000
export const exampleDifference = 200

export const exampleFacts: readonly (readonly [label: string, value: string, button?: string])[] = [
  ['订单编号', '示例编号 0000000000', '复制'],
  ['收货地址', '示例收件人 13800000000 示例省示例市示例路1号'],
  ['联系人', '示例联系人 13800000000'],
  ['下单时间', '2024/01/01 10:00:00'],
  ['付款时间', '2024/01/01 10:05:00'],
  ['发货时间', '2024/01/02 09:30:00'],
  ['快递单号', '示例单号 SF0000000000', '查看物流'],
]

const orderBtnTexts: Readonly<Record<number, string>> = { 1: '确认收货' }

/** Text of the main button for an order in this state; empty for none. */
export const getOrderBtnText = (state: number) => orderBtnTexts[state] ?? ''

export const showExampleToast = () => toast('示例订单，无法操作')
