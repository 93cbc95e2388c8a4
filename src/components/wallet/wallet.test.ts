/*
 * Tables of inputs and expected results for the wallet's helpers: amount checks, bank logos,
 * masking, access to Alipay and the reading of bills. Bills hold fen and are shown as yuan text,
 * while the amount to withdraw is typed in yuan. The last test reads its bill through the mocked
 * history request, to get numbers that arrive as text.
 */
import { expect, test } from 'vitest'
import { walletApi } from '@/serve/wallet'
import { answer } from '@/test-answers'
import { groupDigits, hideAmount, hideDigits } from './amounts'
import { matchBankLogo } from './bankLogo'
import { balanceAfter, billAmount, billTarget, getBillStatusText, readWithdrawal, type Book } from './bills'
import { canUseAliPay } from './payout'
import { findWithdrawalFault } from './withdrawal'

// The minimum itself is refused: 1.00 fails and 1.01 passes. 1.234 yuan are 123.4 fen, not a whole
// number, so they are rejected. 2.000001 yuan are 200.0001 fen, which round to 200.00 and pass.
test.each([
  ['1', '最低提现金额需1.00元以上'],
  ['1.00', '最低提现金额需1.00元以上'],
  ['0.999', '最低提现金额需1.00元以上'],
  ['1.234', '仅支持分以上单位的提现'],
  ['1.005', '仅支持分以上单位的提现'],
  ['1.01', undefined],
  ['19.99', undefined],
  ['2.000001', undefined],
])('withdrawing %s yuan: %s', (yuan, fault) => {
  expect(findWithdrawalFault(yuan)).toBe(fault)
})

// Several names begin with 中国, so that prefix alone must not select the logo of 中国银行. An empty
// name gets the default picture.
test.each([
  ['中国建设银行', 1, 'jianshe'],
  ['上海浦东发展银行', 1, 'pufa'],
  ['中国农业银行', 3, 'nongye'],
  ['中国光大银行', 4, 'guanda'],
  ['中国银行', 2, 'zhongguo'],
  ['', 5, 'default-bank'],
])('the logo of %s', (name, group, picture) => {
  expect(matchBankLogo(name)).toEqual({ group, logo: `/static/image/${picture}.png` })
})

// 1234.50 has seven characters and 0.00 has four, hence the number of stars. A card number of 19
// digits has 15 hidden ones, grouped as 4, 4, 4 and 3.
test('hidden amounts show only their length, hidden card numbers their last digits', () => {
  expect([hideAmount(123_450), hideAmount(0)]).toEqual(['*******', '****'])
  expect(groupDigits('6228480402564890018')).toBe('6228 4804 0256 4890 018')
  expect([hideDigits('6228480402564890018'), hideDigits('6228480402564890')]).toEqual(['**** **** **** *** 0018', '**** **** **** 4890'])
})

// An empty list admits every real user while the switch is on. The space in "12, 34" keeps user 34
// out. Id 0, which stands in for an unknown user, is refused even with an empty list.
test.each([
  ['', true, true],
  ['12,34', true, true],
  ['12, 34', true, false],
  ['', false, false],
])('with the users "%s" and the switch %s, user 34 can use Alipay: %s', (canAliPayAccountIds, isEnableAliPayAccounts, can) => {
  expect(canUseAliPay(34, { canAliPayAccountIds, isEnableAliPayAccounts })).toBe(can)
  expect(canUseAliPay(0, { canAliPayAccountIds: '', isEnableAliPayAccounts })).toBe(false)
})

// A deposit amount in use is shown with the opposite sign: 5000 fen occupied read -50.00, and
// their release +50.00. The number in brackets becomes the target for types 12 and 19 but not for
// 4, and an order number takes precedence over it.
test.each<[Book, object, string, string, unknown]>([
  [
    'deposit',
    { type: 12, AddAuctionMarginInUse: 5000, auctionMarginAfter: 100, desc: '占用(77)' },
    '-50.00',
    '1.00',
    { auctionItemId: 77 },
  ],
  ['deposit', { type: 13, AddAuctionMarginInUse: -5000, desc: '释放' }, '+50.00', '0.00', undefined],
  ['deposit', { type: 16, AddAuctionMarginBalance: -5000 }, '-50.00', '0.00', undefined],
  ['wallet', { type: 4, addBalance: 123_456, after: 123_456, desc: '充值(77)' }, '+1,234.56', '1,234.56', undefined],
  ['wallet', { type: 19, addBalance: 0, desc: '商户(77)', orderNo: 5 }, '0.00', '0.00', { orderNo: '5' }],
  ['wallet', { type: 19, addBalance: 0, desc: '商户(77)' }, '0.00', '0.00', { auctionItemId: 77 }],
])('an entry of the %s: %o', (book, bill, amount, after, target) => {
  const record = { type: 0, ...bill }
  expect([billAmount(book, record), balanceAfter(book, record), billTarget(book, record)]).toEqual([amount, after, target])
})

// Money held back with a matching negative change is still under review; with no change it is paid
// out. A negative hold with money coming back is a failure, whose reason is taken from the square
// brackets.
test.each([
  [10_000, -10_000, '-100.00', '审核中,预计提现后24-48小时内到账', 'wait'],
  [10_000, 0, '100.00', '提现成功', 'over'],
  [-10_000, 10_000, '100.00', '提现失败！户名不符', 'bad'],
])('a withdrawal with %d held back and a balance change of %d', (addFrozeWithdraw, addBalance, amount, status, tone) => {
  expect(readWithdrawal('wallet', { type: 1, addFrozeWithdraw, addBalance, desc: '提现[户名不符]' })).toEqual({ amount, status, tone })
})

// The hold is -100 only for `balance`. For `margin` the reason in brackets doesn't turn the bill
// into a failure, and an unknown kind has no text.
test.each([
  ['balance', '提现失败！户名不符'],
  ['margin', '提现成功'],
  ['other', ''],
])('the status of a bill of kind "%s"', (kind, status) => {
  const bill = { type: 1, addFrozeWithdraw: kind === 'balance' ? -100 : 100, addBalance: 100, desc: '[户名不符]' }
  expect(getBillStatusText(kind, bill)).toBe(status)
})

test('amounts of a bill can be text', async () => {
  // `JSON.parse` returns `any`, which lets the text values past the type check.
  answer(walletApi.withdrawHistory, JSON.parse('[{"type":"1","addFrozeWithdraw":"10000","addBalance":"0"}]'))
  const [bill = { type: 0 }] = (await walletApi.withdrawHistory({ pageNumber: 1, pageSize: 10 }))?.data ?? []
  expect(readWithdrawal('wallet', bill)).toEqual({ amount: '100.00', status: '提现成功', tone: 'over' })
})
