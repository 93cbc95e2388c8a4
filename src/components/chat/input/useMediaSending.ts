/*
 * Gives the chat input two actions, one for pictures and one for videos. Both have the user choose
 * a file, stop silently when nothing was chosen, and end in `deliver`, which takes the message
 * store, starts the request and reports a failure. Only pictures may be compressed first; only
 * videos are checked for length.
 */
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import type { ChatStore, Scene } from '@/platform/im'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages, chooseVideo, compressImage, loadPicture, readVideo } from '@/platform/media'
import { getChatStore } from '@/services/chatCall'

const maxPictureBytes = 1024 * 1024
const maxVideoSeconds = 60

async function compressIfLarge(picture: LocalFile): Promise<LocalFile> {
  if (picture.size <= maxPictureBytes) return picture
  showLoading('正在发送...')
  const smaller = await compressImage(picture, { quality: 50 }).finally(hideLoading)
  // `compressImage` may hand back the same file; forgetting it then would drop the file about to
  // be sent.
  if (smaller !== picture) forgetLocalFile(picture)
  return smaller
}

/**
 * Sends a picture or video that the user picks or takes. `onSent` runs when the message appears in the chat, before the upload ends. A
 * failed message stays in the chat and can be sent again.
 */
export function useMediaSending(target: { scene: Scene; to: string }, onSent: () => void) {
  async function deliver(send: (messages: ChatStore['msgStore']) => Promise<unknown>) {
    const chats = getChatStore()
    if (!chats) return
    // Not awaited here, so that `onSent` runs while the upload is still going on.
    const sending = send(chats.msgStore)
    onSent()
    await sending.catch(() => toast('发送失败', { icon: 'error' }))
  }

  return {
    async sendPicture(source: 'album' | 'camera') {
      const [chosen] = await chooseImages({ count: 1, source })
      if (!chosen) return
      const { path } = await compressIfLarge(chosen)
      // A picture that can't be measured is still sent, without `w` and `h`.
      const { naturalWidth: w, naturalHeight: h } = (await loadPicture(path)) ?? {}
      await deliver((messages) => messages.sendImageMsgActive({ ...target, filePath: path, w, h }))
    },
    async sendVideo(source: 'album' | 'camera') {
      const chosen = await chooseVideo(source)
      if (!chosen) return
      const facts = await readVideo(chosen)
      // The extra second lets a clip of 60.8 seconds pass, while 61.5 is refused. Without facts
      // the check is skipped and the video goes out without a preview.
      if (facts && facts.duration > maxVideoSeconds + 1) return toast('视频不能超过60秒')
      await deliver((messages) => messages.sendVideoMsgActive({ ...target, filePath: chosen.path, previewImg: facts?.picture?.path }))
    },
  }
}
