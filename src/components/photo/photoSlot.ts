import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import { forgetLocalFile, type LocalFile } from '@/platform/media'
import { uploadImage, type UploadResult } from '@/services/uploads'
import { largePicture, thumbnail } from '@/utils/images'
import type { GridPhoto } from './PhotoGrid.vue'

export interface Photo {
  /** In the store: what is saved with a card. */
  key: string
  /** The same on this phone, when it was taken here. */
  file?: LocalFile
}

/** On its way to the store. */
interface ComingPhoto {
  file?: LocalFile
  /** 0 to 1. */
  progress: number
}

export interface SlotState {
  photo: Photo | undefined
  coming: ComingPhoto | undefined
  /** Did not arrive; `retry` sends it again. */
  failed: LocalFile | undefined
}

/** As a `PhotoGrid` shows it; none for an empty place. */
export function gridPhotos(id: string, { photo, coming, failed }: SlotState): GridPhoto[] {
  const file = coming?.file ?? failed ?? photo?.file
  const picture = file?.path ?? thumbnail(photo?.key)
  return picture ? [{ id, picture, large: file?.path ?? largePicture(photo?.key), progress: coming?.progress, failed: failed !== undefined }] : []
}

/** "KVT": the grading company that searches by the photo. */
type Options = { kind?: () => string | undefined }

/** The latest that was put in, stored or not. */
export const pictureOf = ({ coming, photo }: Pick<SlotState, 'coming' | 'photo'>) => coming?.file?.path ?? photo?.file?.path ?? thumbnail(photo?.key)

async function send(file: LocalFile, kind: string | undefined, onProgress: (progress: number) => void): Promise<UploadResult> {
  const upload = () => uploadImage(file, { kind, onProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0) })
  const result = await upload()
  // On the road a line breaks now and then; each attempt has an address of its own.
  return result.statusCode === 0 ? upload() : result
}

/**
 * A place for one photo. It holds the earlier one until the next has arrived, and only the latest that was put in counts:
 * what was cancelled or replaced on its way changes nothing any more.
 */
export function createPhotoSlot({ kind }: Options = {}) {
  const state: SlotState = shallowReactive({ photo: undefined, coming: undefined, failed: undefined })

  function fail(file?: LocalFile) {
    state.failed = file
    toast('上传失败，请重试')
    return false
  }

  /** True once it is stored. */
  async function bring(load: () => Promise<LocalFile | undefined>, shown?: LocalFile): Promise<boolean> {
    const mine: ComingPhoto = shallowReactive({ file: shown, progress: 0 })
    const isCurrent = () => state.coming === mine
    state.coming = mine
    state.failed = undefined
    const file = await load().catch(() => undefined)
    if (!isCurrent()) return false
    const result = file && (await send(file, kind?.(), (progress) => (mine.progress = progress)))
    if (!isCurrent()) return false
    state.coming = undefined
    if (file && result?.url) {
      const before = [state.photo?.file, shown]
      state.photo = { key: result.url, file }
      for (const old of before) if (old && old !== file) forgetLocalFile(old)
      return true
    }
    // The user has been told why.
    return result?.statusCode === 400 ? false : fail(file)
  }

  return Object.assign(state, {
    /** `prepare`: what has to happen before it leaves, and what leaves then. */
    put: (file: LocalFile, prepare: () => Promise<LocalFile | undefined> = () => Promise.resolve(file)) => bring(prepare, file),
    /** Takes a picture over that lies elsewhere. */
    copy: (address: string) => bring(() => downloadFile(address)),
    retry() {
      const { failed } = state
      return failed ? bring(() => Promise.resolve(failed), failed) : Promise.resolve(false)
    },
    /** The earlier photo stays. */
    cancel: () => void (state.coming = undefined),
    /** A stored one, or none. */
    hold(key: string | undefined) {
      state.coming = state.failed = undefined
      state.photo = key ? { key } : undefined
    },
    release() {
      for (const file of [state.photo?.file, state.coming?.file, state.failed]) if (file) forgetLocalFile(file)
      state.coming = undefined
    },
  })
}

export type PhotoSlot = ReturnType<typeof createPhotoSlot>
