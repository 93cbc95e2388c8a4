/*
 * Checks the one-line texts of order cards as read by user 5, with user 6 as the other side. Each
 * row passes a message through `getOrderNoticeText`, which first turns the caption to the reader's
 * point of view and then lets the wording for the card's code use or replace it.
 */
import { beforeEach, expect, test } from 'vitest'
import type { MessageAttach } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { getOrderNoticeText } from './orderNotice'

const [me, other] = [5, 6]
// The texts depend on who is signed in, so the reader is stored before each test.
beforeEach(() => {
  setStorage('token', 'token')
  setStorage('userId', me)
})

// Ids and codes come as numbers or as text, and a step of '0' counts as no step. In '我已付款，等待对方发货'
// from the other side, "我" becomes "对方" first, then "等待对方" becomes "等待您"; from the reader the
// caption stays as it is. The row with code 55 has neither a wording nor a caption and gets the
// general text.
test.each<[code: number, data: object, from: number, caption: string, text: string]>([
  [2, { operatorUserId: other }, other, '我已付款', '对方已付款'],
  [2, { subOrderStatus: 1 }, me, '请付款', '已提醒对方付款'],
  [2, { subOrderStatus: '0' }, other, '我已下单', '对方已下单'],
  [3, { subOrderStatus: '0', operatorUserId: other }, other, '', '对方已发货'],
  [3, { sellType: 0 }, other, '', '等待双方发货'],
  [3, { currentOrderStatus: '2' }, other, '', '对方提醒你发货'],
  [3, { currentOrderStatus: 3, operatorUserId: String(me) }, other, '', '我已经发货'],
  [4, { subOrderStatus: '51', sellerUserId: me }, other, '', '我已经评价'],
  [4, { subOrderStatus: 52, sellerUserId: other }, other, '', '我已经评价'],
  [4, { subOrderStatus: 53 }, other, '', '已评价'],
  [5, { subOrderStatus: 2, applierId: other }, other, '', '对方不同意您退款'],
  [5, { subOrderStatus: 3 }, other, '', '我已撤销退款'],
  [5, { subOrderStatus: 5, applierId: other }, me, '', '我已同意退款'],
  [5, { subOrderStatus: 5, applierId: me }, other, '', '对方已同意退款'],
  [7, { subOrderStatus: 1, applierId: me }, me, '', '地址已修改'],
  [7, { subOrderStatus: 3 }, me, '', '已撤销申请修改地址'],
  [8, { operatorUserId: other }, other, '', '对方已经收货'],
  [9, { applierId: other }, other, '用户取消订单', '对方已取消订单'],
  [9, {}, other, '订单超时', '订单超时'],
  [102, { sellType: '4' }, other, '到站', '双方商品已经到中转站'],
  [103, {}, other, '交易已经关闭', '交易已经关闭'],
  [103, { bidUserId: me }, other, '交易已经关闭', '很遗憾，对方未接受本次交易'],
  [1, {}, other, '我提交了交易方案', '对方提交了交易方案'],
  [2, { operatorUserId: other }, other, '我已付款，等待对方发货', '对方已付款，等待您发货'],
  [2, { operatorUserId: me }, me, '我已付款，等待对方发货', '我已付款，等待对方发货'],
  [55, {}, other, '', '收到一条通知'],
])('the text of a card of type %i with %j from %i suits the reader', (msgType, data, from, pushContent, text) => {
  const attach: MessageAttach = { msgType, data }
  expect(getOrderNoticeText({ msg: { from: String(from), attach, pushInfo: { pushContent } } })).toBe(text)
})

// The name is used only because the scene is a team, a nickname is given and the sender isn't the
// reader. Without one of these, the caption would follow the rules for two people.
test('in a group, "我" becomes the name of the sender', () => {
  const msg = {
    from: String(other),
    fromNick: '晚风',
    scene: 'team' as const,
    attach: { msgType: 100 },
    pushInfo: { pushContent: '我发布了一张球星卡' },
  }
  expect(getOrderNoticeText({ msg })).toBe('晚风发布了一张球星卡')
})
