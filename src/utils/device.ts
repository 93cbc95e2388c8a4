import { systemInfo } from '@/platform/system'

export const isIosApp = systemInfo().platform === 'ios'
export const isAndroidApp = systemInfo().platform === 'android'
