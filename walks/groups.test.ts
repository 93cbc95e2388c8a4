/*
 * Creates a group, then takes two phones through the life of another one: promotion, an
 * application to join, simultaneous edits and the end of the group. Both phones stay signed in
 * throughout the second walk, and what one does is awaited on the other. Its steps build on each
 * other, as the seller can edit the group only after the promotion.
 */
import type { Page } from 'playwright-core'
import { collector, newcomer, seller } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

const teamId = '5000001'
const openSettings = (page: Page, id = teamId) =>
  page.evaluate((group) => openPage('/pages/cardFriends/group-set/index', { id: group }), id)

walk('a group is created with its spaces removed from the name, and its chat has a first message', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.evaluate(() => openPage('/pages/cardFriends/group-create/index'))
  const form = top(page)
  const create = form.getByRole('button', { name: '创建' })
  // The wait has to start before the tap, or the event could fire with nobody listening. It is
  // awaited only afterwards.
  const chooser = page.waitForEvent('filechooser')
  await form.getByRole('button', { name: '群头像' }).tap()
  await (await chooser).setFiles('public/static/image/no-data.png')
  await form.locator('[data-stored]').waitFor()
  // Spaces don't count: "新 " leaves one character, which is too short, while "新 秀" becomes "新秀"
  // and is accepted.
  await form.getByLabel('群名称').fill('新 ')
  expect(await create.isDisabled()).toBe(true)
  await form.getByLabel('群名称').fill('新 秀')
  await form.getByRole('switch').tap()
  await create.tap()
  await form.getByLabel('群名称').waitFor({ state: 'detached' })

  const sent = await sandbox.requests('group/create')
  expect(sent.map(({ body }) => body)).toEqual([expect.objectContaining({ name: '新秀', joinMode: '0', beInviteMode: '1', sportId: '' })])
  await top(page)
    .getByRole('button', { name: /^新秀 / })
    .tap()
  await top(page).getByText('创建成功').waitFor()
})

walk('the rights of a group member follow their role, and end with the group', async ({ page, openPhone, sandbox }) => {
  const other = await openPhone()
  await Promise.all([signIn(page, collector), signIn(other, seller)])
  await Promise.all([openSettings(page), openSettings(other)])
  // These locators follow whichever page is on top, so they stay usable while the phones move
  // between pages.
  const [here, there] = [top(page), top(other)]
  await there.getByRole('button', { name: '退出群聊' }).waitFor()
  expect(await there.getByRole('button', { name: /保存群信息|邀请|群聊名称/ }).count()).toBe(0)

  await here.getByRole('button', { name: '查看全部群成员' }).tap()
  const row = here.getByRole('article').filter({ hasText: '晨光卡社' })
  await row.getByRole('button', { name: '管理晨光卡社' }).tap()
  await row.getByRole('button', { name: '设为管理' }).tap()
  await row.getByText('群管理员').waitFor()

  // Both managers see the application, and one of them answers.
  await sandbox.act(newcomer, 'apply to group', { teamId })
  // Both phones open the application before either answers, so the seller's phone must update a
  // page that is already showing.
  for (const phone of [other, page]) {
    await phone.evaluate(() => openPage('/pages/message/systemList'))
    await top(phone)
      .getByRole('button', { name: /用户0004/ })
      .tap()
  }
  await here.getByRole('button', { name: '同意' }).tap()
  await there.getByText('已同意').waitFor()
  expect(await there.getByRole('button', { name: '同意' }).count()).toBe(0)
  // Goes back over the application and the message list to the settings. The collector's phone is
  // not sent back here: the next wait expects its member list to be on top again.
  await other.evaluate(() => history.go(-2))
  await row.waitFor()

  // Both edit the group at the same time. Each saves only their own changes.
  const introduction = there.getByLabel('群介绍')
  await introduction.fill('周五晚上拆卡')
  await page.goBack()
  await here.getByRole('button', { name: /^新秀 全部/ }).tap()
  await here.getByText('仅新秀').tap()
  await here.getByRole('button', { name: '保存群信息' }).tap()
  // The other phone's change must arrive while the introduction typed here is still unsaved, and
  // must not wipe it.
  await there.getByRole('button', { name: /^新秀 仅新秀/ }).waitFor()
  await openSettings(page)
  await here.getByLabel('群介绍').waitFor()
  await there.getByRole('button', { name: '保存群信息' }).tap()
  await introduction.waitFor({ state: 'detached' })
  await expect.poll(() => here.getByLabel('群介绍').inputValue()).toBe('周五晚上拆卡')
  // The second save comes from the seller's phone. It must carry the new introduction together
  // with the setting that the collector saved before, instead of putting the old setting back.
  const [, saved] = await sandbox.requests('updateGroupInfo')
  expect(saved?.body).toMatchObject({ intro: '周五晚上拆卡', jsonData: expect.stringContaining('"rookie":10001') })

  await openSettings(other)
  await here.getByRole('button', { name: '解散群组' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await there.getByText('您不在这个群里').waitFor()
})
