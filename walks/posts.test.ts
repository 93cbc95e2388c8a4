/*
 * Checks the feed of posts and the page of a single post. The first two walks control the timing
 * of the network, to reach states that a quick reply would hide: a like still under way when its
 * page is left, and a feed laid out before its covers arrive. The last one inspects the rendered
 * markup of a post and the request logged when it is shared.
 */
import { collector } from '../sandbox/accounts'
import { expect, signIn, top, walk } from './support'

walk('a like on the page of a post also appears in the feed, even if the user leaves before the reply', async ({ page, sandbox }) => {
  await signIn(page, collector)
  await page.goto('/#/pages/appHome/information/index')
  const cell = top(page).getByRole('article').filter({ hasText: '送评之前' })
  await cell.getByRole('button', { name: '送评之前' }).tap()
  // The reply takes 800 ms, so the user goes back while the like is still under way. The feed must
  // go from 64 to 65 all the same.
  await sandbox.fault({ path: '/api/v2/notes/praiseNotes', delay: 800 })
  await top(page).getByRole('button', { name: '点赞 64' }).tap()
  await top(page).getByRole('button', { name: '返回' }).tap()
  await cell.getByRole('button', { name: '点赞 65', pressed: true }).waitFor()
})

walk('posts keep their position when their covers load late', async ({ page }) => {
  await signIn(page, collector)
  const held: (() => Promise<void>)[] = []
  let isHeld = true
  // Each held request is stored as a function that lets it continue.
  await page.route('**/oss/**', (route) => (isHeld ? void held.push(() => route.continue()) : route.continue()))
  await page.evaluate(() => void openPage('/pages/appHome/information/index'))
  const posts = top(page).getByRole('feed').locator('> *')
  await posts.first().waitFor()
  // The coordinates of a rectangle are inherited getters, so `toJSON` is needed to copy them into
  // a plain object that can leave the browser.
  const places = () => posts.evaluateAll((all) => all.slice(0, 6).map((one) => one.getBoundingClientRect().toJSON()))
  const before = await places()
  // Cleared before the release, since a cover requested later would otherwise be held for good and
  // the poll below would time out.
  isHeld = false
  for (const release of held) void release()
  // `naturalWidth` is 0 until an image has loaded, so the positions are compared only once the
  // covers are there.
  await expect
    .poll(() => posts.locator('.cover img').evaluateAll((covers) => covers.every((cover) => (cover as HTMLImageElement).naturalWidth > 0)))
    .toBe(true)
  expect(await places()).toEqual(before)
})

walk('a post shows its text and pictures, runs no scripts, and can be shared', async ({ page, sandbox }) => {
  await signIn(page, collector)
  // The browser logs an error for each script of the post that is blocked or removed.
  sandbox.expectedErrors.push('inline event handler', 'missing.png')
  await page.goto('/#/pages/post/postDetail/index?notesId=2')
  const post = top(page).getByRole('article')
  await post.getByRole('heading', { name: '现场人很多' }).waitFor()
  await expect
    .poll(() =>
      post
        .getByRole('img', { name: '配图' })
        .first()
        .evaluate((picture: HTMLImageElement) => picture.naturalWidth),
    )
    .toBeGreaterThan(0)
  // `innerHTML` leaves out the tag of the post itself, an `article`, which `<a` would match.
  expect(await post.evaluate(({ innerHTML }) => /script|fixed|on(load|error|click)|<(a|iframe)/.exec(innerHTML))).toBeNull()
  expect(await page.evaluate(() => 'postScript' in globalThis)).toBe(false)

  await top(page).getByRole('button', { name: '分享' }).tap()
  await page.getByRole('button', { name: '分享微信' }).tap()
  // The id from the address must arrive as the number 2 inside a JSON string, in exactly one
  // request.
  await expect
    .poll(async () => (await sandbox.requests('shareLog')).map(({ body }) => body))
    .toEqual([{ shareExtern: '{"notesId":2}', shareType: 'poster' }])
})
