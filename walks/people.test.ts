/*
 * Opens other users' home pages and the poster page as a signed-in collector, against a sandbox
 * that can fail chosen requests and records the ones it receives. One walk follows a user,
 * searches and reads ratings, one hides a broker's cards, and one makes a poster. Besides the
 * screen, the first two compare recorded request bodies, because a wrong filter or an unsaved
 * choice could still look right.
 */
import { broker, collector, seller } from '../sandbox/accounts'
import { cabinetApi } from '../src/serve/cabinet'
import { userApi } from '../src/serve/user'
import { expect, signIn, top, walk } from './support'

walk('a visitor follows a user, searches their cards and reads their ratings', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // Set before the page opens, so that the first load of the user fails and the retry button
  // appears. With `times: 1` the retry succeeds.
  await sandbox.fault({ path: `/api/v2/userinfo/${seller}`, status: 500, times: 1 })
  await page.evaluate((userId) => openPage('/pages/my/myHomePage/index', { userId }), seller)
  const home = top(page)
  await home.getByRole('button', { name: '重试' }).tap()
  await home.getByText('IP: 厦门').waitFor()
  await home.getByRole('list', { name: '印象' }).getByText('发货快 x 3').waitFor()
  await home.getByRole('button', { name: '已关注' }).tap()
  await home.getByText('10粉丝').waitFor()
  await home.getByRole('button', { name: '+关注' }).tap()
  await home.getByText('11粉丝').waitFor()

  const cards = home.getByRole('feed').locator('article')
  const box = home.getByPlaceholder('搜索卡片')
  await cards.first().waitFor()
  await box.fill('签字')
  // The typed text wasn't submitted, and groups have no search.
  await home.getByRole('radio', { name: '每晚上新' }).tap()
  await expect.poll(() => cards.count()).toBe(3)
  expect(await box.count()).toBe(0)
  // Collects `switchSt` from the requests that name no group, so opening a single group doesn't
  // add an entry.
  const askedForAll = async () =>
    (await sandbox.requests(cabinetApi.getGroupDetail.path)).flatMap(({ body }) =>
      'cabinetGroupID' in (body as object) ? [] : (body as { switchSt: string }).switchSt,
    )
  const atFirst = await askedForAll()
  await home.getByRole('radio', { name: '全部' }).tap()
  // Exactly one more request, with the `switchSt` of the first. It is polled because the tap can
  // return before the request is recorded.
  await expect.poll(askedForAll, { message: 'the same request as at first' }).toEqual([...atFirst, atFirst[0]])
  await home.getByRole('radio', { name: '可交换' }).tap()
  await box.fill('签字')
  await box.press('Enter')
  // Arrays must also match in length, so this proves that the text typed and abandoned earlier
  // caused no search.
  await expect
    .poll(async () => (await sandbox.requests(cabinetApi.getCardLibraryList.path)).map(({ body }) => body))
    .toMatchObject([{ keyword: '签字', switchSt: '6,7', page: 1 }])
  const groups = (await sandbox.requests(cabinetApi.getGroupDetail.path)).map(({ body }) => body)
  expect(groups.find((body) => (body as { cabinetGroupID?: number }).cabinetGroupID)).not.toHaveProperty('keyword')

  await home.getByRole('tab', { name: 'Ta的评价' }).tap()
  await home.getByRole('radio', { name: '差评 3' }).tap()
  await home.getByText('晚了两天才发货。').waitFor()
  // Locators are evaluated at each use, so `cards` now counts the ratings in the feed.
  await expect.poll(() => cards.count()).toBe(3)

  await home.getByRole('button', { name: '电话' }).tap()
  await page.getByRole('heading', { name: '13800000002' }).waitFor()
})

walk('a broker counts as hidden only when that is saved', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate((userId) => openPage('/pages/my/myHomePage/index', { userId }), broker)
  const choose = async (name: string) => {
    await top(page).getByRole('button', { name: '更多', exact: true }).tap()
    await page.getByRole('button', { name }).tap()
  }
  await top(page).getByRole('radio', { name: '竞价结束' }).waitFor()
  // `method` limits the fault to saving, so a read of the same path can't use it up.
  await sandbox.fault({ path: userApi.setUserPersonalConfig.path, method: 'POST', resultCode: 500, message: '暂时无法保存', times: 1 })
  await choose('屏蔽该经纪人卡片')
  await page.getByText('暂时无法保存').waitFor()
  // This choice is offered again only if the failed save left the broker unhidden.
  await choose('屏蔽该经纪人卡片')
  await top(page).locator('img[src*="agentBlack-3"]').waitFor()
  // A reload clears the state in memory, so the badge has to come from stored data.
  await page.reload()
  await top(page).locator('img[src*="agentBlack-3"]').waitFor()
  await choose('解除屏蔽')
  await top(page).locator('img[src*="agent-3"]').waitFor()
  // Three saves are expected: the failed one, its repeat, and the one that unhides the broker by
  // sending an empty string.
  const saved = (await sandbox.requests(userApi.setUserPersonalConfig.path)).filter(({ method }) => method === 'POST')
  expect(saved.map(({ body }) => JSON.parse((body as { jsonData: string }).jsonData))).toMatchObject(
    [`${broker}`, `${broker}`, ''].map((blackAgentIds) => ({ tags: [], blackAgentIds })),
  )
})

walk('a poster can contain one or two cards', async ({ page }) => {
  await signIn(page, collector)
  await page.evaluate((userId) => openPage('/pages/my/myHomePage/homeCard', { userId }), seller)
  const make = top(page).getByRole('button', { name: '生成海报' })
  await make.waitFor()
  expect(await make.isDisabled()).toBe(true)
  const ticks = top(page).getByRole('checkbox')
  // The taps run in order, so the third one, with two cards already ticked, goes over the limit.
  for (const index of [0, 1, 2]) await ticks.nth(index).tap()
  await page.getByText('不能超过两张卡片').waitFor()
  await make.tap()
  await top(page).getByRole('img', { name: '海报' }).waitFor()
})
