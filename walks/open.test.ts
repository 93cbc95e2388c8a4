import { expect, walk } from './support'

walk('the app opens at its home tab, and the tabs change', async ({ page }) => {
  const tabs = page.getByRole('navigation', { name: '主导航' })
  const current = tabs.locator('[aria-current=page]')
  expect(await current.innerText()).toBe('首页')

  await tabs.getByRole('button', { name: '我的' }).tap()
  await current.filter({ hasText: '我的' }).waitFor()
})
