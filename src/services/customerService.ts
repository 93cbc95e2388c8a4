import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { kits, whenConnected, type ServiceProduct } from '@/platform/im'
import { systemInfo } from '@/platform/system'
import { isSignedIn } from '@/utils/account'
import { getOssImgurl } from '@/utils/images'
import { sleep } from '@/utils/timing'
import { useSessionStore } from '@/store/session'
import { useUserStore } from '@/store/user'

/** Sends the user's name and account to customer service. */
export function identifyUser(): void {
  const user = useUserStore().userConfig
  if (!user.userId) return
  const data = [
    { key: 'real_name', value: user.nickName },
    { key: 'mobile_phone', hidden: true, value: user.loginName },
    { key: 'email', value: '' },
    { key: 'avatar', value: getOssImgurl(user.avatarOss) },
    { index: 0, key: 'account', label: '账号', value: user.userId },
  ]
  kits.$UIKitQiYuKit.setUserInfo({ userId: String(user.userId), data: JSON.stringify(data) })
}

/** Opens customer service. `card`: the item that the user has a question about. */
export async function toQiyu(card?: ServiceProduct): Promise<void> {
  const service = kits.$UIKitQiYuKit
  // Right after a start the user isn't identified yet. An anonymous conversation would be lost when its screen closes.
  if (isSignedIn() && !service.hasName) {
    showLoading('连接中...')
    await whenConnected().finally(hideLoading)
    if (!service.hasName) return toast('客服还没有连接上，请稍后再试')
  }
  const avatar = getOssImgurl(useUserStore().userConfig.avatarOss)
  service.clearUnreadCount()
  useSessionStore().updateQiUnread(0)
  if (systemInfo().platform === 'android') service.updateOptions({ uiCustomization: { hideRightAvatar: false, rightAvatar: avatar } })
  identifyUser()
  void service.openServiceActivity({
    title: 'Tessaro',
    source: { title: 'Tessaro', quickEntryList: [] },
    iosUi_config: { customerHeadImageUrl: avatar },
  })
  if (!card) return
  await sleep(1000)
  service.sendProductMessage(card)
}
