import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { kits, type Scene } from '@/platform/im'
import { chooseImages, chooseVideo, compressImage, forgetLocalFile, readVideo } from '@/platform/media'

const large = 1024 * 1024
const longest = 60

/** Sends what the user chooses or takes. `finish` runs when it stands in the chat, and when it could not leave: it stays there, to be sent again. */
export function useMediaSending(target: { scene: Scene; to: string }, finish: () => void) {
  async function deliver(send: () => Promise<unknown> | undefined) {
    try {
      const sending = send()
      finish()
      await sending
    } catch {
      toast('发送失败', { icon: 'error' })
      finish()
    }
  }

  return {
    async sendPicture(source: 'album' | 'camera') {
      const [chosen] = await chooseImages({ count: 1, source })
      if (!chosen) return
      showLoading('正在发送...')
      try {
        const picture = chosen.size > large ? await compressImage(chosen, { quality: 50 }) : chosen
        if (picture !== chosen) forgetLocalFile(chosen)
        await deliver(() => kits.$UIKitStore?.msgStore.sendImageMsgActive({ ...target, filePath: picture.path }))
      } finally {
        hideLoading()
      }
    },
    async sendVideo(source: 'album' | 'camera') {
      const chosen = await chooseVideo(source)
      if (!chosen) return
      const facts = await readVideo(chosen)
      if (facts && facts.duration > longest + 1) return toast('视频不能超过60秒')
      await deliver(() => kits.$UIKitStore?.msgStore.sendVideoMsgActive({ ...target, filePath: chosen.path, previewImg: facts?.picture?.path }))
    },
  }
}
