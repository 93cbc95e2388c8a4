/*
 * Keeps the list of a post's pictures and uploads new ones one after another. `add` appends the
 * chosen files at once, so that they show while they wait, and then passes their ids to `upload`,
 * which records progress and outcome in the shared reactive list. The local files are released on
 * removal or when the owning scope ends, so the composable must be called inside a scope.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import type { GridPhoto } from '@/components/photo/PhotoGrid.vue'
import { createId } from '@/platform/id'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
import { uploadImageByForm } from '@/services/uploads'

interface PostPicture {
  id: string
  file: LocalFile
  status: 'uploading' | 'success' | 'failed'
  /** 0 to 1. */
  progress: number
  /** Key of the uploaded picture. */
  url: string
}

export const maxPictures = 9

/** The pictures of a post, uploaded as soon as they are chosen. */
export function usePostPictures() {
  const pictures = reactive<PostPicture[]>([])
  // Finds the entry through the reactive list, so that changes to it update the view; the plain
  // objects in `add` would not.
  const find = (id: string) => pictures.find((picture) => picture.id === id)

  /** Returns false when the picture can't be uploaded and the user was told why. */
  async function upload(id: string): Promise<boolean> {
    const picture = find(id)
    // A picture removed while it waited counts as no obstacle, so the queue goes on.
    if (!picture) return true
    Object.assign(picture, { status: 'uploading', progress: 0 })
    const { fault, url } = await uploadImageByForm(picture.file, {
      // An unknown or zero total gives 0 instead of a division by zero.
      onProgress: ({ loaded, total }) => (picture.progress = total ? loaded / total : 0),
    })
    Object.assign(picture, { status: url ? 'success' : 'failed', url })
    return fault !== 'told'
  }

  async function add() {
    const files = await chooseImages({ count: maxPictures - pictures.length })
    const added = files.map((file): PostPicture => ({ id: createId(), file, status: 'uploading', progress: 0, url: '' }))
    pictures.push(...added)
    let mayContinue = true
    for (const { id } of added) {
      // After a failure the user was told about, the remaining pictures fail without a request and
      // wait for `retry`.
      if (mayContinue) mayContinue = await upload(id)
      else Object.assign(find(id) ?? {}, { status: 'failed' })
    }
  }

  function remove(id: string) {
    const index = pictures.findIndex((picture) => picture.id === id)
    // For an unknown id the index is -1, and `splice(-1, 1)` would remove the last picture, hence
    // the count of 0.
    for (const { file } of pictures.splice(index, index < 0 ? 0 : 1)) forgetLocalFile(file)
  }

  onScopeDispose(() => pictures.forEach(({ file }) => forgetLocalFile(file)))

  return {
    /** For a `PhotoGrid`. */
    shown: computed(() =>
      pictures.map(({ id, file, status, progress }): GridPhoto => ({
        id,
        picture: file.path,
        failed: status === 'failed',
        ...(status === 'uploading' && { progress }),
      })),
    ),
    add: () => void add(),
    remove,
    retry: (id: string) => void upload(id),
  }
}
