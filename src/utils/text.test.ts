import { expect, test } from 'vitest'
import { formatSearchTitle, getBillStatusText, maskPhone, maskPrivacy, type SearchTitleRow } from './text'

const format = (row: SearchTitleRow, keyword = '', mode = 0) => {
  formatSearchTitle(keyword, [row], mode)
  return row
}

test('reads what a title says about the card', () => {
  expect(format({ title: '2020 <em>Card</em> PSA 10 Auto 12/25编', price: 1.005, img: 'a' }, 'PSA')).toMatchObject({
    originalTitle: '2020 <em>Card</em> PSA 10 Auto 12/25编',
    image: 'a',
    price: '1.01',
    ratingCompany: 'PSA10',
    auto: true,
    rc: false,
    printNum: ['12/25编'],
  })
  expect(format({ title: 'bgs 9.5 Rookie' })).toMatchObject({ ratingCompany: 'bgs9', rc: true })
  expect(format({ title: 'PSA 85' }).ratingCompany).toBe('PSA')
})

test('makes no markup of titles and keywords from outside', () => {
  const show = (row: SearchTitleRow, keyword: string, mode?: number) => {
    const view = document.createElement('div')
    view.innerHTML = format(row, keyword, mode).title ?? ''
    return { text: view.textContent, marked: [...view.querySelectorAll('span')].map((mark) => mark.textContent), others: view.querySelector(':not(span)') }
  }
  expect(show({ title: 'A & B (x) <img src=x onerror=alert(1)> <svg onload=a' }, '(')).toEqual({
    text: '一口价A & B (x)  <svg onload=a',
    marked: ['一口价', '('],
    others: null,
  })
  expect(show({ title: 'a<b a', bids: 1 }, 'a<b').marked).toEqual(['竞价', 'a<b'])
  expect(show({ title: 'amp & amp' }, 'amp', 2)).toEqual({ text: 'amp & amp', marked: ['amp', 'amp'], others: null })
})

test.each([
  [maskPrivacy('张三', 1), '张*'],
  [maskPrivacy('欧阳小明', 1), '欧*小明'],
  [maskPrivacy('13812345678', 2), '138****5678'],
  [maskPrivacy('abcdef@mail.com'), 'ab****ef@mail.com'],
  [maskPrivacy('abcd@mail.com'), 'abcd@mail.com'],
  [maskPhone('13812345678'), '138****5678'],
  [maskPhone('123456'), '123456'],
  [getBillStatusText('balance', { addFrozeWithdraw: -100, addBalance: 100, desc: '退回[卡号有误]' }), '提现失败！卡号有误'],
  [getBillStatusText('margin', { addFrozeWithdraw: 100, addBalance: -100 }), '提现成功'],
])('%#: %s', (found, expected) => {
  expect(found).toBe(expected)
})
