/*
 * Vite bundles the editor with its mount script in memory, and each test loads that bundle into a
 * fresh touch page of one shared Chromium. Tests act on the editor as a user would, by taps, keys
 * and composition, and call its methods through the global editorTools. The page, the keyboard
 * session and the error list are module variables that beforeEach renews, so these tests can't run
 * at the same time.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { chromium, type Browser, type CDPSession, type Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { build } from 'vite'

// No page uses the rich text editor yet, so it is built separately and tested in a browser.

let browser: Browser
let files: { script: string; style: string }
let page: Page
let keyboard: CDPSession
const errors: string[] = []

beforeAll(async () => {
  const pathOf = (path: string) => fileURLToPath(new URL(path, import.meta.url))
  // Library builds leave process.env.NODE_ENV in the code, and a browser has no process, so define
  // replaces it. flat() turns a single result and a list of results into the same shape.
  const [built] = [
    await build({
      configFile: false,
      logLevel: 'error',
      publicDir: false,
      plugins: [vue()],
      resolve: { alias: { '@': pathOf('../src') } },
      define: { 'process.env.NODE_ENV': '"production"' },
      build: { write: false, lib: { entry: pathOf('richText/mount.ts'), formats: ['es'], fileName: 'editor' } },
    }),
  ].flat()
  // By its type, build can also return a watcher, which has no output.
  const output = built && 'output' in built ? built.output : []
  const text = (end: string) =>
    output.map((file) => (file.fileName.endsWith(end) ? String(file.type === 'chunk' ? file.code : file.source) : '')).join('')
  // The ending "js" without a dot fits both .js and .mjs, whichever the build names the module.
  files = { script: text('js'), style: text('.css') }
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM, args: ['--no-sandbox'] })
})
afterAll(() => browser?.close())

beforeEach(async () => {
  // browser.newPage makes a context of its own, so closing that context removes the page and its
  // clipboard-independent state such as storage. On the first run there is no page yet.
  await page?.context().close()
  errors.length = 0
  page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true })
  // The listener is added before the editor's script, so errors during mounting are recorded too.
  page.on('pageerror', (error) => errors.push(String(error)))
  await page.setContent('<div id="app"></div><button>表情</button>')
  await page.addStyleTag({ content: files.style })
  await page.addScriptTag({ content: files.script, type: 'module' })
  // A module script runs asynchronously, so the global tells when the editor can be used.
  await page.waitForFunction(() => 'editorTools' in globalThis)
  keyboard = await page.context().newCDPSession(page)
})

const field = () => page.getByRole('textbox')
/**
 * evaluate passes on a single argument, so the name and the values travel together in one array.
 */
const call = (...given: [name: string, ...unknown[]]) =>
  page.evaluate(([name, ...rest]) => editorTools.call(name as string, ...rest), given)
const value = () => page.evaluate(() => editorTools.read())
/**
 * Shows text as an input method does before the user commits it, with the cursor at its end. An
 * empty text cancels the composition.
 */
const compose = (text: string) => keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
const mention = (uid: number, name: string) => `<span class="nickname" uid="${uid}">@${name}</span>`

test('reports the current text, also during composition, and Enter confirms without a line break', async () => {
  await field().tap()
  await compose('ni')
  await expect.poll(value).toBe('ni')
  await compose('你')
  // Commits the composition: "你好" takes the place of the pending "你".
  await keyboard.send('Input.insertText', { text: '你好' })
  await page.keyboard.type(' <b>')
  await page.keyboard.press('Enter')
  await expect.poll(value).toBe('你好 <b>')
  expect(await page.evaluate(() => editorTools.heard)).toEqual(['focus', 'confirm'])
  await page.evaluate(() => editorTools.setValue(''))
  await expect.poll(() => field().innerText()).toBe('')
  await page.evaluate(() => editorTools.setValue('一\n二'))
  await expect.poll(() => call('$inputText')).toBe('一\n二')
  await call('$setContent', 'a<br>b<span>c</span>')
  expect([await call('$inputText'), await value()]).toEqual(['a\nbc', 'a\nbc'])
})

test('inserts an emoji at the cursor position from before its panel took the focus', async () => {
  await field().tap()
  await page.keyboard.type('前后')
  await page.keyboard.press('ArrowLeft')
  // The tap moves the focus to the button, so the insertion has to use the position remembered
  // between "前" and "后".
  await page.getByRole('button', { name: '表情' }).tap()
  await call('$addHtmlToCursor', '[Laugh]')
  await page.keyboard.type('!')
  await expect.poll(value).toBe('前[Laugh]!后')
  // "[Laugh]" has 7 characters and "!" is the eighth, so exactly the inserted part goes.
  await call('$deleteLeftChar', 8)
  await expect.poll(value).toBe('前后')
  await page.keyboard.press('ControlOrMeta+a')
  // With everything selected, the call must leave the text as it is.
  await call('$deleteLeftChar')
  await expect.poll(value).toBe('前后')
  // The emoji takes two UTF-16 units, yet one deletion has to remove it whole.
  await call('$setContent', '前😀')
  await page.keyboard.press('ControlOrMeta+End')
  await call('$refreshLastCursor')
  await call('$deleteLeftChar')
  await expect.poll(value).toBe('前')
})

test('reports mentions in order, and deletes them with the text behind them', async () => {
  await field().tap()
  await call('$addHtmlToCursor', `${mention(11, '林远')} `)
  await call('$addHtmlToCursor', `${mention(22, 'A')} `)
  await expect.poll(value).toMatchObject({ text: '@林远 @A ', aboutUserIds: ['11', '22'] })
  // One Backspace removes the space together with the mention before it, and the uid leaves the
  // list as well.
  await page.keyboard.press('Backspace')
  await expect.poll(value).toMatchObject({ text: '@林远 ', aboutUserIds: ['11'] })
  await compose('hao')
  // A cancelled composition right behind a mention must not delete the mention.
  await compose('')
  await expect.poll(value).toMatchObject({ text: '@林远 ', aboutUserIds: ['11'] })
  await page.keyboard.press('Backspace')
  // Without mentions the value is a plain string again, not an object with an empty list.
  await expect.poll(value).toBe('')
})

test('set, inserted and pasted content runs no scripts, cannot cover the page and respects the maximum length', async () => {
  // Each script would set a different title, so the title at the end tells which one ran.
  const evil =
    '<img src=x onerror="document.title=1"><a href="javascript:document.title=2">x</a><span class="cover" style="position:fixed">y</span><script>document.title=3</script>'
  for (const name of ['$setContent', '$addHtmlToCursor']) {
    await call(name, evil)
    expect(await field().innerHTML()).not.toMatch(/onerror|javascript|class|fixed|script/)
  }
  // Content can also be a list of nodes. The text "<i>" has to stay text, and the quote inside src
  // must not end the attribute and start an onload.
  await call('$setContent', [
    { type: 'text', text: '<i>' },
    { name: 'img', attrs: { src: 'https://a.cn/x.png"onload="document.title=4' } },
  ])
  expect([await call('$inputText'), await field().locator('img').getAttribute('onload')]).toEqual(['<i>', null])
  await page.evaluate(() => editorTools.setValue({ html: '<img src=x onerror="document.title=5">', text: '', aboutUserIds: [] }))
  await call('$callMethod', ['$arrDomJsonToHtml', 5])
  await call('$setContent', '')
  await field().tap()
  // Of the 30 typed characters, the maximum of 20 keeps the first two groups of ten.
  await page.keyboard.type('一二三四五六七八九十'.repeat(3))
  await expect.poll(value).toBe('一二三四五六七八九十'.repeat(2))
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.press('ControlOrMeta+c')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('长')
  // One character is already there, so 19 of the 20 copied ones fit and the last "十" is cut off.
  await page.keyboard.press('ControlOrMeta+v')
  await expect.poll(value).toBe('长一二三四五六七八九十一二三四五六七八九')
  await compose('太长')
  // The field is full, so even committed composition text is dropped.
  await keyboard.send('Input.insertText', { text: '太长' })
  await expect.poll(value).toBe('长一二三四五六七八九十一二三四五六七八九')
  expect([await page.title(), errors]).toEqual(['', []])
})
