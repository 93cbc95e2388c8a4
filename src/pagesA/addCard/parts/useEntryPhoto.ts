import { onScopeDispose, shallowReactive } from 'vue'
import type { SlotState } from '@/components/photo/photoSlot'
import { toast } from '@/platform/dialogs'
import { forgetLocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
import { uploadImageByForm } from '@/services/uploads'

/** The picture of a card. It is uploaded when the card is saved. */
export function useEntryPhoto() {
  const state: SlotState = shallowReactive({ photo: undefined, uploading: undefined, failed: undefined })
  const release = () => state.photo?.file && forgetLocalFile(state.photo.file)
  onScopeDispose(release)

  return Object.assign(state, {
    /** Shows a picture that is already uploaded. */
    showUploaded: (key: string | undefined) => void (state.photo = key ? { key } : undefined),
    async choose() {
      const [file] = await chooseImages({ count: 1 })
      if (!file || state.uploading) return
      release()
      state.photo = { key: '', file }
    },
    /** Uploads the picture and returns its object key. On failure shows a toast and returns undefined. */
    async save(): Promise<string | undefined> {
      const { key, file } = state.photo ?? {}
      if (key || !file) return key
      const uploading = shallowReactive({ file, progress: 0 })
      state.uploading = uploading
      const { fault, url } = await uploadImageByForm(file, {
        onProgress: ({ loaded, total }) => (uploading.progress = total ? loaded / total : 0),
      })
      state.uploading = undefined
      if (url) state.photo = { key: url, file }
      else if (fault !== 'told') toast('图片上传失败，请重新上传！', { icon: 'error' })
      return url || undefined
    },
    /** Not needed: saving the card retries the upload. */
    retry: () => undefined,
  })
}
