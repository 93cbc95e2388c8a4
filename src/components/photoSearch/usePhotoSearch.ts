import { onScopeDispose, reactive, ref } from 'vue'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { forgetLocalFile, type LocalFile } from '@/platform/localFiles'
import { chooseImages, loadPicture } from '@/platform/media'
import { canFindCards, cutOutCard } from '@/platform/phone'
import { cardApi } from '@/serve/card'
import { isUnanswered, type Reply } from '@/serve/operation'
import { uploadImage } from '@/services/uploads'
import { getOssImgurl } from '@/utils/images'
import { cropAddress } from './cropAddress'

interface Options<Data> {
  /** Requests the matches for a picture's address. */
  match: (address: string) => Reply<Data>
  /** Receives the matches. Not called for cancelled or replaced searches. */
  found: (data: Data | undefined, address: string) => unknown
  /** The message shown when there was no response. */
  failure?: string
  /** Lets the phone crop the photo to the card, instead of asking the backend for the card's position. */
  cropsOnPhone?: boolean
}

/** Searches by a photo of a card. `PhotoScan` shows the progress; closing it cancels the search. */
export function usePhotoSearch<Data>({ match, found, failure = '网络异常，请重试', cropsOnPhone = false }: Options<Data>) {
  const isScanning = ref(false)
  const stage = ref<'cut' | 'match'>('cut')
  /** The local address of the uploaded photo. */
  const photo = ref('')
  /** The address of the cropped card. Empty until known, and when the phone has cropped the photo. */
  const card = ref('')

  // Only responses to the newest search count.
  let newestId = 0
  let searched = ''

  function end() {
    newestId += 1
    isScanning.value = false
  }
  onScopeDispose(end)

  async function requestMatches(address: string) {
    const searchId = newestId
    searched = address
    const reply = await match(address)
    if (searchId !== newestId) return
    isScanning.value = false
    if (reply?.resultCode === 200) await found(reply.data, address)
    else if (isUnanswered(reply)) toast(failure)
  }

  /** Returns the address of the photo cropped to its card, or of the whole photo when no card is found. */
  async function findCard(address: string): Promise<string> {
    const reply = await cardApi.getCardDetectionByImg({ url: address })
    const box = reply?.resultCode === 200 ? reply.data?.[0]?.bbox : undefined
    const picture = box && (await loadPicture(address))
    return picture ? cropAddress(address, box, { width: picture.naturalWidth, height: picture.naturalHeight }) : address
  }

  async function cutOnPhone(taken: LocalFile): Promise<LocalFile | undefined> {
    if (!cropsOnPhone || !canFindCards) return undefined
    showLoading('加载中')
    return cutOutCard(taken)
      .catch(() => undefined)
      .finally(hideLoading)
  }

  async function scan(sent: LocalFile, isCut: boolean) {
    const searchId = newestId
    isScanning.value = true
    stage.value = 'cut'
    photo.value = sent.path
    card.value = ''
    const { url, fault } = await uploadImage(sent, { kind: 'KVT' })
    if (searchId !== newestId) return
    if (!url) {
      end()
      // The upload has already shown why it refused the photo.
      if (fault !== 'told') toast('图片上传失败，请重试')
      return
    }
    const address = isCut ? getOssImgurl(url) : await findCard(getOssImgurl(url))
    if (searchId !== newestId) return
    if (!isCut) card.value = address
    stage.value = 'match'
    await requestMatches(address)
  }

  return reactive({
    isScanning,
    stage,
    photo,
    card,
    /** Lets the user take or choose a photo, and searches by it. */
    async start() {
      const [taken] = await chooseImages({ count: 1 })
      if (!taken) return
      end()
      const searchId = newestId
      const cut = await cutOnPhone(taken)
      if (searchId === newestId) await scan(cut ?? taken, Boolean(cut))
      forgetLocalFile(taken)
      if (cut) forgetLocalFile(cut)
    },
    /** Searches again by the same photo, after other search options have changed. */
    async again() {
      if (!searched) return
      end()
      showLoading('加载中...')
      await requestMatches(searched).finally(hideLoading)
    },
    end,
  })
}

export type PhotoSearch = ReturnType<typeof usePhotoSearch>
