/*
 * Mounts the page host once with a page that renders the popup, then checks the popup's text and
 * events through the DOM. The tests steer it through the reactive `settings`, which the page
 * spreads into its props, and through the exposed `open`. Its events land in `heard` as short
 * strings, in order of arrival. Before each test both are emptied and the page is relaunched.
 */
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { pressArrow, topPage } from '@/platform/pages'
import PageHost from '@/platform/pages/PageHost.vue'
import { relaunch } from '@/platform/pages/stack'
import { startPages } from '@/platform/pages/start'
import ProPopup from './ProPopup.vue'

type Settings = InstanceType<typeof ProPopup>['$props']

const settings = shallowReactive<Settings>({})
let heard: unknown[] = []
let popup: { open(): void; close(): void } | null

const Page = () =>
  h(
    ProPopup,
    {
      ...settings,
      // Vue passes null here when the popup unmounts, hence the `popup?.` in `open`.
      ref: (own: unknown) => void (popup = own as typeof popup),
      onOnLeft: () => heard.push('left'),
      onOnSubimt: () => heard.push('right'),
      onChange: ({ show, type }: { show: boolean; type: string }) => heard.push(`${type} ${show}`),
    },
    { body: () => 'body', desc: () => 'small print' },
  )

beforeAll(() => {
  void startPages(() => Promise.resolve(Page))
  createApp(PageHost).mount(document.body.appendChild(document.createElement('div')))
})
beforeEach(async () => {
  // Emptied in place, because the page's render tracks this very object. `open` only adds keys, so
  // the settings of one case would otherwise reach the next.
  for (const name of Object.keys(settings)) delete settings[name as keyof Settings]
  heard = []
  await relaunch('pages/appHome/index')
})

async function open(given: Settings) {
  Object.assign(settings, given)
  // Lets the page render with the new props before `open()` runs.
  await nextTick()
  popup?.open()
  await nextTick()
  return document.querySelector('[role=dialog]')
}

// The text of title, body, buttons and small print runs together; undefined means that no dialog
// element exists.
test.each<[Settings, string | undefined]>([
  [{ title: '删除？' }, '删除？body取消确定'],
  [{ showTitle: false, footerNumber: 1, footerCenter: '好' }, 'body好'],
  [{ type: 'center', showTitle: false, footerNumber: 2, footerLeft: '不', footerRight: '删' }, '是否？body不删small print'],
  [{ type: 'center', footerNumber: '3' }, '是否？bodysmall print'],
  [{ type: 'top' }, undefined],
])('%o shows %s', async (given, words) => {
  expect((await open(given))?.textContent).toBe(words)
})

test('buttons don\'t close it; the host and "back" do, and a tap outside only with closeOnClickOverlay', async () => {
  await open({ type: 'center' })
  const tapBeside = async () => {
    document.querySelector<HTMLElement>('.van-overlay')?.click()
    await nextTick()
  }
  for (const button of document.querySelectorAll<HTMLElement>('[role=dialog] footer button')) button.click()
  await tapBeside()
  // No `center false` here: neither the buttons nor the tap outside closed it.
  expect(heard).toEqual(['center true', 'left', 'right'])

  pressArrow()
  await nextTick()
  expect([heard.at(-1), topPage()?.route]).toEqual(['center false', 'pages/appHome/index'])

  // Opens it through a prop this time, not through the exposed method.
  Object.assign(settings, { isOpen: true, closeOnClickOverlay: true })
  await nextTick()
  await tapBeside()
  expect(heard.slice(-2)).toEqual(['center true', 'center false'])
})
