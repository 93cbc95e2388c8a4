/*
 * Drives the sign-in page through phone codes, WeChat, captchas, slow or failing replies and
 * expired sign-ins. The small helpers fill and submit the form, while `sandbox` injects faults and
 * records requests, so walks can compare what the screen shows with what the server received. Some
 * walks start from an account stored by `signIn`, others go through the form itself. Waits for
 * network events start before the tap that causes them, because an event that has already passed
 * is not seen.
 */
import type { Page } from 'playwright-core'
import { collector } from '../sandbox/accounts'
import type { Sandbox } from './sandbox'
import { expect, signIn, top, walk } from './support'

/**
 * Changes only the hash, so the app keeps running with its state. The WeChat button shows that the
 * page is up; phone mode then switches to the phone form.
 */
async function openSignIn(page: Page, mode: 'phone' | 'wechat' = 'phone') {
  await page.evaluate(() => (location.hash = '#/pages/login/index'))
  await page.getByRole('button', { name: '微信登录' }).waitFor()
  if (mode === 'phone') await page.getByRole('button', { name: '手机号登录' }).tap()
}

const phoneField = (page: Page) => page.getByPlaceholder('请输入您的手机号')
const codeField = (page: Page) => page.getByPlaceholder('请输入验证码')
/**
 * `exact` is needed because 微信登录 and 手机号登录 also contain 登录.
 */
const submit = (page: Page) => page.getByRole('button', { name: '登录', exact: true }).tap()
const agree = (page: Page) => page.getByRole('checkbox', { name: '同意服务协议和隐私条款' }).tap()
const atHome = (page: Page) => page.waitForURL(/#.pages.appHome.index$/)

walk('a new user signs in by phone, skips the nickname and chooses preferences', async ({ page, sandbox }) => {
  await openSignIn(page)
  await page.getByRole('button', { name: /区号/ }).tap()
  await page.getByRole('button', { name: /^\+852/ }).tap()
  // Full-width digits and spaces must be normalized: the server should get 13855550001. The code
  // is requested under +852 and the area then changes to +86, so the two requests must differ:
  // `areaCode` 852 in the first, none in the second.
  await phoneField(page).fill('１３８ 5555 0001')
  await page.getByRole('button', { name: '获取验证码' }).tap()
  await page.getByText('验证码已发送').waitFor()
  await page.getByRole('button', { name: /区号/ }).tap()
  await page.getByRole('button', { name: /^\+86/ }).tap()
  await codeField(page).fill('123456')

  await submit(page)
  await page.getByText('请同意服务协议和隐私条款！').waitFor()
  expect(await sandbox.requests('/user/login')).toEqual([])

  await agree(page)
  await submit(page)
  await page.getByPlaceholder('设置昵称').waitFor()
  const [sms] = await sandbox.requests('/user/smsCode')
  const [login] = await sandbox.requests('/user/login')
  expect(sms?.body).toEqual({ phone: '13855550001', areaCode: '852' })
  expect(login?.body).not.toHaveProperty('areaCode')
  expect(page.url()).not.toContain('token')

  await page.goBack()
  await page.getByRole('heading', { name: '您关注的卡片类型为' }).waitFor()
  await page.getByRole('button', { name: '下一步' }).tap()
  await page.getByRole('checkbox', { name: /马库斯/ }).tap()
  const newFeed = page.waitForRequest(/searchAuctionItem/)
  await page.getByRole('button', { name: '完成' }).tap()
  await atHome(page)
  await newFeed
  const saved = (await sandbox.requests('/rec/user/labels')).filter(({ method }) => method === 'POST').map(({ body }) => body)
  // One save per step: 下一步 stores the sports, and 完成 repeats them with the player. The walk ticks
  // no sport, so `'1'` must already be selected.
  expect(saved).toEqual([{ sportLabels: ['1'] }, { sportLabels: ['1'], playerLabels: [expect.any(String)] }])
})

walk('a WeChat account binds its phone number once, and later signs in with one tap', async ({ page, sandbox }) => {
  await openSignIn(page, 'wechat')
  await agree(page)
  await page.getByRole('button', { name: '微信登录' }).tap()
  await page.getByRole('button', { name: '拒绝' }).tap()
  await page.getByRole('button', { name: '微信登录' }).tap()
  await page.getByRole('button', { name: '允许' }).tap()
  await page.getByText('绑定手机号码').waitFor()
  await page.waitForURL(/bindPhone.index$/)
  // The WeChat identity must survive the reload, because the account is not bound to a phone
  // number yet.
  await page.reload()
  await phoneField(page).fill('13800000001')
  await codeField(page).last().fill('123456')
  await submit(page)
  await atHome(page)
  expect((await sandbox.requests('/user/oauthLogin'))[0]?.body).toMatchObject({
    oauthChannel: 'wechat',
    openId: expect.stringContaining('wechat'),
  })

  await openSignIn(page, 'wechat')
  await agree(page)
  await page.getByRole('button', { name: '微信登录' }).tap()
  await page.getByRole('button', { name: '允许' }).tap()
  await atHome(page)
})

walk('a link cannot bind a foreign WeChat account to the phone number of the user', async ({ page }) => {
  const data = JSON.stringify({ openid: 'somebody else' })
  // The query differs from that of the open page, so the browser loads the app anew with the link
  // as its start address. A mere hash change would keep the running app.
  await page.goto(`/?start=linked#/pages/login/bindPhone/index?data=${encodeURIComponent(data)}`)
  await atHome(page)
  // One page in the document means that the binding page does not lie covered under the home page.
  expect(await page.locator('[data-page]').count()).toBe(1)
})

async function leaveSlowSignIn({ page, sandbox }: { page: Page; sandbox: Sandbox }) {
  await openSignIn(page)
  await agree(page)
  await phoneField(page).fill('13800000001')
  await codeField(page).fill('123456')
  // The two-second delay leaves time to go back while the reply is still pending; `times: 1`
  // limits it to this sign-in.
  await sandbox.fault({ path: '/api/v2/user/login', delay: 2000, times: 1 })
  await submit(page)
  await page.goBack()
}

walk('a user who leaves during a slow sign-in stays on the new page and is signed in', async ({ page, sandbox }) => {
  const lastReply = page.waitForResponse(/rec.user.labels/)
  await leaveSlowSignIn({ page, sandbox })
  await page.evaluate(() => void openPage('/pages/auction/index', { auctionItemId: 500_015 }))
  await lastReply
  // The address is checked only once the network is quiet, so that a late redirect after the
  // sign-in would be noticed.
  await page.waitForLoadState('networkidle')
  expect(page.url()).toMatch(/pages.auction.index/)
})

walk('a tab that needs an account opens when a slow sign-in is completed', async (tools) => {
  await leaveSlowSignIn(tools)
  await tools.page.getByRole('button', { name: '消息' }).tap()
  await top(tools.page).getByText('系统消息').waitFor()
})

walk('a sign-in with failed requests is completed later, including the chats', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const chatsRun = () => page.waitForFunction(() => 'kits' in globalThis && kits.$UIKitStore?.connectStore.connectState === 'connected')
  await chatsRun()
  await openSignIn(page)
  await agree(page)
  await phoneField(page).fill('13800000002')
  await codeField(page).fill('123456')
  // Opening the sign-in page must not stop the chats of the current account.
  await chatsRun()
  // The login request itself succeeds, so the user reaches home, but the profile fails twice and
  // the chat token once. The chats must appear all the same, so the app has to ask again.
  await sandbox.fault({ path: '/api/v1/user/info', times: 2, status: 500 })
  await sandbox.fault({ path: '/api/v2/user/getImToken', times: 1, status: 500 })
  await submit(page)
  await atHome(page)
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '消息' }).tap()
  await top(page).getByText('林远').first().waitFor()
})

walk('after too many SMS codes a captcha is required, and it sends no code itself', async ({ page, sandbox }) => {
  await openSignIn(page)
  await phoneField(page).fill('13800000001')
  await sandbox.fault({ path: '/api/v2/user/smsCode', times: 1, resultCode: 429, message: '操作太频繁' })
  await page.getByRole('button', { name: '获取验证码' }).tap()

  const captcha = page.getByRole('dialog', { name: '请输入验证码' })
  const picture = captcha.getByRole('img', { name: '验证码图片' })
  const shown = await picture.getAttribute('src')
  const text = captcha.getByRole('textbox')
  await text.fill('tessb')
  await captcha.getByRole('button', { name: '提交' }).tap()
  // Both boxes are measured while the toast is visible. A toast at 100 with a height of 40 ends at
  // 140, so the picture would have to begin below that.
  const [toast, shownAt] = await Promise.all([page.getByText('验证码错误！').boundingBox(), picture.boundingBox()])
  expect((toast?.y ?? 0) + (toast?.height ?? 0), 'the toast does not cover the picture').toBeLessThan(shownAt?.y ?? 0)
  expect([await picture.getAttribute('src'), await text.inputValue()]).toEqual([shown, 'tessb'])

  await text.fill('tessa')
  await text.press('Enter')
  await captcha.waitFor({ state: 'detached' })
  expect(await phoneField(page).inputValue()).toBe('13800000001')
  // The single request is the one refused with 429: solving the captcha must not send another. The
  // two checks that follow are the wrong and the right answer.
  expect((await sandbox.requests('/user/smsCode')).length).toBe(1)
  expect((await sandbox.requests('/verifySmsLimit')).map(({ body }) => body)).toMatchObject([
    { phone: '13800000001' },
    { phone: '13800000001' },
  ])
})

walk('when the server ends the sign-in, one sign-in page opens, and the badges are cleared', async ({ page, sandbox }) => {
  await signIn(page, collector)
  const numbers = page.getByRole('navigation', { name: '主导航' }).getByText(/^\d+$/)
  await page.waitForFunction(() => 'kits' in globalThis && kits.$UIKitStore?.connectStore.connectState === 'connected')
  // `nth` counts from zero, so at least three badges must show before they can be seen to vanish.
  await numbers.nth(2).waitFor()

  // Requests fail once the sign-ins end, and a logged error would fail the walk, so those naming
  // `/api/` are exempted first.
  sandbox.expectedErrors.push('/api/')
  await sandbox.act(collector, 'end sign-ins')
  // When the app returns to the foreground, it sends several requests at once.
  await page.evaluate(() => void dispatchEvent(new CustomEvent('sandbox:launch', { detail: {} })))
  await page.getByRole('button', { name: '微信登录' }).waitFor()
  // One step back reaches home only if the simultaneous failures opened a single sign-in page.
  await page.goBack()
  await atHome(page)
  await numbers.first().waitFor({ state: 'detached' })
})

walk('signing in as another person in one browser tab applies to all tabs', async ({ page }) => {
  await signIn(page, collector)
  // A page of the same context shares its storage, as a second browser tab does.
  const other = await page.context().newPage()
  await other.goto('/')
  await openSignIn(other)
  await phoneField(other).fill('13800000002')
  await codeField(other).fill('123456')
  await agree(other)
  const restarted = page.waitForEvent('load')
  await submit(other)
  await atHome(other)
  await restarted

  const asking = page.waitForRequest(/auction\/detail/)
  await page.goto('/#/pages/auction/index?auctionItemId=500015')
  expect((await asking).headers().token).toContain('13800000002')
})

walk('requests made while the token is being renewed succeed, and the user stays signed in', async ({ page, sandbox }) => {
  await sandbox.fault({ path: '/api/v2/user/token', delay: 2000 })
  await signIn(page, collector)
  // The balance request is refused once with 403 and the renewal takes two seconds, yet the wallet
  // must show the amount, so the request has to be repeated.
  await sandbox.fault({ path: '/api/v1/user/balance', status: 403, times: 1 })
  await page.goto('/#/pages/my/wallet/index')
  await top(page).getByText('1,286.50').waitFor()
})
