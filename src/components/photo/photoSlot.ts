import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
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
  return picture
    ? [{ id, picture, large: file?.path ?? largePicture(photo?.key), progress: coming?.progress, failed: failed !== undefined }]
    : []
}

/** "KVT": the grading company that searches by the photo. */
type Options = { kind?: () => string | undefined }

/** The latest that was put in, stored or not. */
export const pictureOf = ({ coming, photo }: Pick<SlotState, 'coming' | 'photo'>) =>
  coming?.file?.path ?? photo?.file?.path ?? thumbnail(photo?.key)

async function send(file: LocalFile, kind: string | undefined, onProgress: (progress: number) => void): Promise<UploadResult> {
  const upload = () => uploadImage(file, { kind, onProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0) })
  const result = await upload()
  // On the road a line breaks now and then; each attempt has an address of its own.
  return result.fault === 'unanswered' ? upload() : result
}

function forget(files: readonly (LocalFile | undefined)[], kept?: LocalFile) {
  for (const file of files) if (file && file !== kept) forgetLocalFile(file)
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
    forget([state.failed], shown)
    state.coming = mine
    state.failed = undefined
    const file = await load().catch(() => undefined)
    const result = isCurrent() && file ? await send(file, kind?.(), (progress) => (mine.progress = progress)) : undefined
    if (!isCurrent() || result?.fault === 'told') {
      forget([shown, file])
      if (isCurrent()) state.coming = undefined
      return false
    }
    state.coming = undefined
    forget([shown], file)
    if (!file || !result?.url) return fail(file)
    forget([state.photo?.file], file)
    state.photo = { key: result.url, file }
    return true
  }

  function release() {
    forget([state.photo?.file, state.coming?.file, state.failed])
    state.coming = undefined
  }

  /** `prepare`: what has to happen before it leaves, and what leaves then. */
  const put = (file: LocalFile, prepare: () => Promise<LocalFile | undefined> = () => Promise.resolve(file)) => bring(prepare, file)

  return Object.assign(state, {
    put,
    /** Asks the user for a photo. */
    async choose(source?: 'album' | 'camera') {
      const [chosen] = await chooseImages({ count: 1, source })
      if (chosen) await put(chosen)
    },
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
      release()
      state.failed = undefined
      state.photo = key ? { key } : undefined
    },
    release,
  })
}

export type PhotoSlot = ReturnType<typeof createPhotoSlot>
