import { defineStore } from 'pinia'
import { confirm } from '@/platform/dialogs'
import { hasPermission, openAppSettings, requestPermission } from '@/platform/phone'
import { onAppShow } from '@/platform/system'

export interface PermissionExplanation {
  /** One permission, or two joined by a comma. */
  name: string
  title: string
  content: string
}

const explain = (name: string, title: string, what: string, purpose: string): PermissionExplanation => ({
  name,
  title,
  content: `Tessaro正在申请${what}权限,用于${purpose},允许或拒绝均不会获取任何隐私信息。`,
})

const explanations = [
  explain('READ_CALENDAR', '日历权限申请说明', '日历', '竞拍消息提醒'),
  explain('CAMERA', '摄像头和相册权限申请说明:', '摄像头和相册', '卡片上传和聊天等功能'),
  explain('READ_EXTERNAL_STORAGE', '相册权限申请说明:', '相册', '卡片上传和聊天等功能'),
  explain('CAMERA,READ_EXTERNAL_STORAGE', '摄像头和相册权限申请说明:', '摄像头和相册', '卡片上传和识别等功能'),
  explain('ACCESS_FINE_LOCATION', '位置权限申请说明:', '位置', '收货地址填写'),
  explain('RECORD_AUDIO', '音频权限申请说明:', '音频', '聊天发送语音功能'),
  explain('CAMERA,RECORD_AUDIO', '音频权限申请说明:', '音频', '聊天发送语音功能'),
  explain('CALL_PHONE', '电话权限申请说明:', '电话', '拨打电话功能'),
]

/** Requests a permission of the phone when an action needs it, and explains why. */
export const usePermissionStore = defineStore('permission', {
  state: () => ({
    list: explanations,
    /** The explanation shown above the phone's permission dialog. */
    dialogView: null as Omit<PermissionExplanation, 'name'> | null,
    /** Called before and after the phone's permission dialog. */
    permissionListener: null as { started(): void; ended(): void } | null,
  }),
  actions: {
    /** Returns true when granted. Rejects with false for a permission without an explanation, and when the phone can't ask. */
    async requstPermission(name: string): Promise<boolean> {
      const names = name.split(',')
      const isGranted = () => names.every(hasPermission)
      if (isGranted()) return true
      const index = this.list.findIndex((entry) => entry.name === name)
      if (index < 0) return Promise.reject(false)
      this.requstPermissionDialog(index)
      this.permissionListener?.started()
      const { refused, refusedForGood } = await requestPermission(names, this.dialogView ?? undefined)
        .catch(() => Promise.reject(false))
        .finally(() => this.permissionListener?.ended())
      if (refusedForGood.length === 0) return refused.length === 0
      const wantsChange = await confirm({ title: '提示', content: '操作权限已被拒绝，请手动前往设置', confirmText: '立即设置' })
      if (!wantsChange) return false
      const isBack = new Promise<void>((resolve) => {
        const stop = onAppShow(() => {
          stop()
          resolve()
        })
      })
      // When the settings can't be opened, the app stays in front, so `isBack` would never resolve.
      if (await this.gotoAppPermissionSetting()) await isBack
      return isGranted()
    },
    /** Prepares the explanation with this index in `list` for the next permission dialog. */
    requstPermissionDialog(index: number) {
      const entry = this.list[index]
      this.permissionListener = { started: () => this.dialogStyle(entry, true), ended: () => this.dialogStyle({}, false) }
    },
    dialogStyle({ title = '', content = '' }: Partial<PermissionExplanation> = {}, show: boolean) {
      this.dialogView = show ? { title, content } : null
    },
    gotoAppPermissionSetting(): Promise<boolean> {
      return openAppSettings()
    },
  },
})
