export { back, open, openPages, openPath, pressArrow, relaunch, replace, replacePath, switchTab, topPage, type BackOrigin, type OpenedPage } from './stack'
export { coverBack, usePage, type Page } from './usePage'
export { onMiddleButton, tabBar } from './tabBar'
export { fullPathOf, parseTarget, type Query } from './query'
