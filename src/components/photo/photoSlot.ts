import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
import { uploadImage, type UploadResult } from '@/services/uploads'
import { largePicture, thumbnail } from '@/utils/images'
import type { GridPhoto } from './PhotoGrid.vue'

export interface Photo {
  /** The key in the picture store, saved with a card. */
  key: string
  /** The local file, when the photo was taken on this phone. */
  file?: LocalFile
}

/** A photo that is being uploaded. */
interface UploadingPhoto {
  file?: LocalFile
  /** From 0 to 1. */
  progress: number
}

export interface SlotState {
  photo: Photo | undefined
  uploading: UploadingPhoto | undefined
  /** The upload failed; `retry` repeats it. */
  failed: LocalFile | undefined
}

/** Converts a slot for `PhotoGrid`; an empty slot gives no photo. */
export function gridPhotos(id: string, { photo, uploading, failed }: SlotState): GridPhoto[] {
  const file = uploading?.file ?? failed ?? photo?.file
  const picture = file?.path ?? thumbnail(photo?.key)
  return picture
    ? [{ id, picture, large: file?.path ?? largePicture(photo?.key), progress: uploading?.progress, failed: failed !== undefined }]
    : []
}

/** `kind`: the grading company, or "KVT" for a search by photo. */
type Options = { kind?: () => string | undefined }

/** The address of the newest photo, also before its upload has finished. */
export const pictureOf = ({ uploading, photo }: Pick<SlotState, 'uploading' | 'photo'>) =>
  uploading?.file?.path ?? photo?.file?.path ?? thumbnail(photo?.key)

async function send(file: LocalFile, kind: string | undefined, onProgress: (progress: number) => void): Promise<UploadResult> {
  const upload = () => uploadImage(file, { kind, onProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0) })
  const result = await upload()
  // Retry once, because mobile connections break. Each attempt has its own upload address.
  return result.fault === 'unanswered' ? upload() : result
}

function forget(files: readonly (LocalFile | undefined)[], kept?: LocalFile) {
  for (const file of files) if (file && file !== kept) forgetLocalFile(file)
}

/**
 * Holds one photo and uploads it. The previous photo stays until the new one is stored. Only the newest upload counts; cancelled or
 * replaced ones have no effect.
 */
export function createPhotoSlot({ kind }: Options = {}) {
  const state: SlotState = shallowReactive({ photo: undefined, uploading: undefined, failed: undefined })

  function fail(file?: LocalFile) {
    state.failed = file
    toast('上传失败，请重试')
    return false
  }

  /** Loads and uploads a photo. Returns true when it is stored. */
  async function upload(load: () => Promise<LocalFile | undefined>, shown?: LocalFile): Promise<boolean> {
    const current: UploadingPhoto = shallowReactive({ file: shown, progress: 0 })
    const isCurrent = () => state.uploading === current
    forget([state.failed], shown)
    state.uploading = current
    state.failed = undefined
    const file = await load().catch(() => undefined)
    const result = isCurrent() && file ? await send(file, kind?.(), (progress) => (current.progress = progress)) : undefined
    if (!isCurrent() || result?.fault === 'told') {
      forget([shown, file])
      if (isCurrent()) state.uploading = undefined
      return false
    }
    state.uploading = undefined
    forget([shown], file)
    if (!file || !result?.url) return fail(file)
    forget([state.photo?.file], file)
    state.photo = { key: result.url, file }
    return true
  }

  function release() {
    forget([state.photo?.file, state.uploading?.file, state.failed])
    state.uploading = undefined
  }

  /** `prepare` returns the file to upload, for example after adding a mark. */
  const put = (file: LocalFile, prepare: () => Promise<LocalFile | undefined> = () => Promise.resolve(file)) => upload(prepare, file)

  return Object.assign(state, {
    put,
    /** Lets the user choose a photo. */
    async choose(source?: 'album' | 'camera') {
      const [chosen] = await chooseImages({ count: 1, source })
      if (chosen) await put(chosen)
    },
    /** Copies a picture from another address into the store. */
    copy: (address: string) => upload(() => downloadFile(address)),
    retry() {
      const { failed } = state
      return failed ? upload(() => Promise.resolve(failed), failed) : Promise.resolve(false)
    },
    /** Stops the upload and keeps the previous photo. */
    cancel: () => void (state.uploading = undefined),
    /** Shows a photo that is already stored, or none. */
    showUploaded(key: string | undefined) {
      release()
      state.failed = undefined
      state.photo = key ? { key } : undefined
    },
    release,
  })
}

export type PhotoSlot = ReturnType<typeof createPhotoSlot>
