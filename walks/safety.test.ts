import { collector, seller } from '../sandbox/accounts'
import { expect, signIn, walk } from './support'

walk('a shop that would cover the app with its notice has it stand among the others', async ({ page, sandbox }) => {
  await sandbox.act(seller, 'introduce shop', {
    remark: '<div style="color:red;position:fixed;inset:0;z-index:9999;pointer-events:none;background:url(/seen)"><img src="/seen">全场八折</div>',
  })
  await page.goto('/#/pages/auction/index?auctionItemId=500015')
  await signIn(page, collector)
  expect(await page.getByText('全场八折').evaluate(({ outerHTML }) => outerHTML)).toBe('<div style="color:red">全场八折</div>')
})
