/*
 * Keeps the look of the tab bar in shallow reactive objects that `tabBar` changes and `tabBarLook`
 * exposes. Each item starts as a copy, so changes don't reach `tabItems`.
 */
import { shallowReactive } from 'vue'
import { tabItems, type TabItem } from '@/routes'

interface TabLook extends TabItem {
  badge?: string
  /** Replaces `icon` while the tab is selected. */
  selectedIcon?: TabItem['icon']
}

const items = tabItems.map((item) => shallowReactive<TabLook>({ ...item }))
const bar = shallowReactive({ hidden: false })
let tapMiddle: () => void = () => undefined

/**
 * Looks up the handler at each tap, so one that `onMiddleButton` sets later still takes effect.
 */
export const tabBarLook = { items, bar, tapMiddle: () => tapMiddle() }

export const tabBar = {
  setItem(index: number, change: Partial<Pick<TabLook, 'text' | 'icon' | 'selectedIcon'>>) {
    Object.assign(items[index] ?? {}, change)
  },
  /** An empty text removes the badge. */
  setBadge(index: number, badge?: string) {
    const item = items[index]
    if (item) item.badge = badge || undefined
  },
  hide: () => void (bar.hidden = true),
  show: () => void (bar.hidden = false),
}

export function onMiddleButton(tap: () => void) {
  tapMiddle = tap
}
