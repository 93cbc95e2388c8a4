import { hasApp } from '@/platform/phone'
import { readWindow, systemInfo } from '@/platform/system'

export { systemInfo as getSystemInfo, systemInfo as getSystemInfoCached }

export const isIosApp = systemInfo().platform === 'ios'
export const isAndroidApp = systemInfo().platform === 'android'

/** The size of the window and its safe area. On a desktop this is the phone-wide column. */
export function getWindowInfo() {
  const { windowWidth, windowHeight, statusBarHeight, safeBottom } = readWindow()
  return {
    screenWidth: windowWidth,
    screenHeight: windowHeight,
    windowWidth,
    windowHeight,
    windowTop: 0,
    windowBottom: 0,
    statusBarHeight,
    safeArea: {
      left: 0,
      top: statusBarHeight,
      right: windowWidth,
      bottom: windowHeight - safeBottom,
      width: windowWidth,
      height: windowHeight - statusBarHeight - safeBottom,
    },
    safeAreaInsets: { left: 0, top: statusBarHeight, right: 0, bottom: safeBottom },
    pageLeft: 0,
    pageTop: 0,
    pageWidth: windowWidth,
    pageHeight: windowHeight,
  }
}

const knownApps = { 'com.tencent.mm': 'weixin', 'com.eg.android.AlipayGphone': 'alipay' } as const

/** Whether another app is installed. `pname`: its Android package. `action`: its iOS URL scheme. */
export function isApplicationExist({ pname, action }: { pname: string; action: string }): boolean {
  const known = Object.entries(knownApps).find(([packageName, app]) => packageName === pname || action.startsWith(app))
  return known !== undefined && hasApp(known[1])
}
