import { onScopeDispose, shallowRef, type Component } from 'vue'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { drawPicture, openPicture } from '@/platform/drawing'
import { createId } from '@/platform/id'
import { fetchNow } from '@/platform/lazyCode'
import { forgetLocalFile, toLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages } from '@/platform/media'
import { usePage } from '@/platform/pages'
import { canFindCards, findCard } from '@/platform/phone'
import type { CabinetCard } from '@/serve/cabinet'
import { loadPhotoWatermark } from '@/services/photoWatermark'
import { picturesOf } from '@/utils/images'
import { createSingleFlight } from '@/utils/timing'
import { createPhotoSlot, type PhotoSlot } from './photoSlot'

export type Side = 'front' | 'back'

interface Options {
  /** The grading company of a graded card. */
  company?: () => string | undefined
}

export const maxDetailPhotos = 4

const markGap = 30

/** Draws the shop's name into the lower right corner. */
async function markPhoto(photo: LocalFile, name: string): Promise<LocalFile | undefined> {
  const picture = await openPicture(photo.blob)
  if (!picture) return photo
  const { naturalWidth: width, naturalHeight: height } = picture
  const blob = await drawPicture({ width, height, quality: 0.8 }, (pen) => {
    pen.drawImage(picture, 0, 0)
    pen.font = 'normal bold 40px "Alimama ShuHeiTi", sans-serif'
    pen.fillStyle = '#424242'
    pen.fillText(name, width - pen.measureText(name).width - markGap, height - markGap)
  })
  return blob && toLocalFile(blob, photo.name)
}

/**
 * Chooses and uploads the photos of a card. Front and back are cropped automatically or by the user, and marked with the shop's
 * name; detail photos stay unchanged. `CardPhotos` and `DetailPhotos` show them.
 */
export function useCardPhotos({ company }: Options = {}) {
  const options = { kind: company }
  const sides = { front: createPhotoSlot(options), back: createPhotoSlot(options) }
  const details = shallowRef<{ id: string; slot: PhotoSlot }[]>([])
  /** The photo that the user is cropping. */
  const cropping = shallowRef<{ screen: Component; photo: LocalFile; finish: (cut?: LocalFile) => void }>()
  const mark = loadPhotoWatermark().catch(() => '')

  async function cutByHand(photo: LocalFile): Promise<LocalFile | undefined> {
    const screen = await fetchNow(() => import('./CropScreen.vue'))
    return (
      screen &&
      new Promise((resolve) => {
        cropping.value = {
          screen: screen.default,
          photo,
          finish(cut) {
            cropping.value = undefined
            resolve(cut)
          },
        }
      })
    )
  }

  const cutCard = createSingleFlight(async (photo: LocalFile): Promise<LocalFile | undefined> => {
    if (!canFindCards) return cutByHand(photo)
    showLoading('加载中')
    const cuts = await findCard(photo)
      .catch(() => ({}))
      .finally(hideLoading)
    if (!cuts) return undefined
    return 'all' in cuts ? cuts.all : cutByHand(photo)
  })

  let latest: Side = 'front'

  async function choose(side: Side) {
    const [photo] = await chooseImages({ count: 1 })
    const cut = photo && (await cutCard(photo))
    if (photo && cut !== photo) forgetLocalFile(photo)
    if (!cut) return
    latest = side
    await sides[side].put(cut, async () => {
      const name = await mark
      return name ? markPhoto(cut, name) : cut
    })
  }

  // "Back" first cancels the newest upload.
  usePage().onBack(() => {
    const slot = [sides[latest], sides.front, sides.back].find(({ uploading }) => uploading?.file)
    slot?.cancel()
    return slot !== undefined
  })

  function removeDetail(id: string) {
    details.value.find((detail) => detail.id === id)?.slot.release()
    details.value = details.value.filter((detail) => detail.id !== id)
  }

  async function addDetails() {
    const photos = await chooseImages({ count: maxDetailPhotos - details.value.length })
    const added = photos.map((photo) => ({ id: createId(), photo, slot: createPhotoSlot(options) }))
    details.value = [...details.value, ...added]
    // Uploads one after another: on a slow connection, the first photos are stored sooner.
    let turn = Promise.resolve(true)
    for (const { id, photo, slot } of added) {
      const before = turn
      turn = slot.put(photo, () => before.then(() => photo))
      void turn.then((isStored) => isStored || removeDetail(id))
    }
  }

  onScopeDispose(() => {
    for (const slot of [sides.front, sides.back, ...details.value.map((detail) => detail.slot)]) slot.release()
  })

  const joinKeys = (slots: PhotoSlot[]) => slots.flatMap(({ photo }) => photo?.key ?? []).join(',')

  return {
    ...sides,
    get details() {
      return details.value
    },
    get cropping() {
      return cropping.value
    },
    /** True while a photo is being cropped or uploaded: don't save the card yet. */
    get busy() {
      return cutCard.busy || [sides.front, sides.back, ...details.value.map(({ slot }) => slot)].some(({ uploading }) => uploading)
    },
    choose,
    addDetails,
    removeDetail,
    /** Shows the photos of a saved card. */
    showUploaded({ imgs, extImgs }: Pick<CabinetCard, 'extImgs'> & { imgs?: string }) {
      const [front, back] = (imgs ?? '').split(',')
      sides.front.showUploaded(front)
      sides.back.showUploaded(back)
      details.value = picturesOf(extImgs).map((key) => {
        const slot = createPhotoSlot(options)
        slot.showUploaded(key)
        return { id: key, slot }
      })
    },
    /** The stored photos, as the card's record needs them. */
    keys: () => ({ imgs: joinKeys([sides.front, sides.back]), extImgs: joinKeys(details.value.map(({ slot }) => slot)) }),
  }
}

export type CardPhotos = ReturnType<typeof useCardPhotos>
