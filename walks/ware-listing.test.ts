/*
 * Lists a warehouse card for offers in two attempts, the first of which the sandbox refuses.
 * Choices and prices are made in the page, and the recorded requests show what each attempt sent.
 * The walk ends with a reload of the price page, which then has no cards to work on.
 */
import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap()

walk(
  'a card from the warehouse is listed for offers, and added to the cabinet only once despite a failed attempt',
  async ({ page, sandbox }) => {
    await signIn(page, collector)
    await page.evaluate(() => void openPage('/pages/my/transferCardCabinet/index'))
    await tap(page, '接报价')
    await tap(page, '我已同意')
    // `\w` matches only Latin letters, digits and underscores, so a checkbox with a purely Chinese
    // name is passed over.
    await top(page).getByRole('checkbox', { name: /\w/ }).first().tap()

    const submitPrice = async () => {
      await top(page).getByLabel('一口价').fill('19.99')
      await tap(page, '确定')
    }
    await sandbox.fault({ path: '/api/v3/bidorder/chgOnListing', times: 1, resultCode: 500, message: '上架失败' })
    await tap(page, '确认')
    await top(page).getByRole('radio', { name: 'eBay报价' }).tap()
    await top(page).getByRole('switch', { name: '开启议价' }).tap()
    await submitPrice()
    await page.getByText('上架失败').waitFor()
    expect((await sandbox.requests('chgOnListing')).at(-1)?.body).toMatchObject({
      ebayRmbPriceFen: 1999,
      ebayOfferType: 0,
      onLineToEbayShop: 2,
    })
    // The second attempt leaves out the eBay choice, so the same 19.99 is now sent as
    // `rmbPriceFen`.
    await tap(page, '确认')
    await submitPrice()
    await page.getByText('上架成功').waitFor()
    await top(page).getByText('19.99').first().waitFor()

    // The first attempt already moved the card to the cabinet, so the second may only repeat the
    // listing.
    expect(await sandbox.requests('wareCard2Cabinet')).toHaveLength(1)
    expect((await sandbox.requests('chgOnListing')).at(-1)?.body).toMatchObject({ rmbPriceFen: 1999, onLineToEbayShop: 1 })

    // After a reload, the opener no longer receives the page's events.
    await page.evaluate(() => void openPage('/pages/my/myQuote/QuoteCardsView', { editQuoteItem: {} }))
    await top(page).getByLabel('一口价').waitFor()
    await page.reload()
    await top(page).getByText('请先选择要上架的卡片').waitFor()
  },
)
