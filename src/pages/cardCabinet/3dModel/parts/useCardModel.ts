import { reactive, shallowReactive, ref } from 'vue'
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { openPicture } from '@/platform/drawing'
import { loadLocalFile, type LocalFile } from '@/platform/localFiles'
import { findCard } from '@/platform/phone'
import { uploadImage, uploadJson } from '@/services/uploads'
import { getOssImgurl } from '@/utils/images'
import { createSingleFlight } from '@/utils/timing'
import { chooseParts, describeModel } from './cardParts'

interface SideState {
  /** URL of the whole side. */
  readonly photo: string
  /** The parts from the last cut, by name. */
  parts: Record<string, LocalFile>
  /** True when the phone has rotated the cut picture by 90 degrees. */
  isTurned: boolean
}

const isWide = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth > naturalHeight

async function hasTurned(body: LocalFile | undefined, photo: LocalFile): Promise<boolean> {
  const pictures = body && (await Promise.all([openPicture(body.blob), openPicture(photo.blob)]))
  return pictures?.[0] && pictures[1] ? isWide(pictures[0]) !== isWide(pictures[1]) : false
}

async function uploadParts(parts: Record<string, LocalFile>): Promise<Record<string, string>> {
  const stored = await Promise.all(
    Object.entries(parts).map(async ([name, file]) => {
      const { url } = await uploadImage(file)
      if (!url) throw new Error('not stored')
      return [name, getOssImgurl(url)]
    }),
  )
  return Object.fromEntries(stored)
}

/** Cuts both sides of a card into parts, and uploads a description of them for the viewer. */
export function useCardModel(photos: { front: string; back: string }) {
  const createSide = (photo: string): SideState => shallowReactive({ photo, parts: {}, isTurned: false })
  const sides = { front: createSide(photos.front), back: createSide(photos.back) }
  /** URL of the uploaded description; empty after a new cut. */
  const modelUrl = ref('')

  const cut = createSingleFlight(async (side: SideState, path: string) => {
    showLoading('加载中')
    try {
      const photo = await loadLocalFile(path)
      const found = await findCard(photo, { parts: true })
      const parts = found && chooseParts(found)
      if (!parts || Object.keys(parts).length === 0) return
      side.parts = parts
      side.isTurned = await hasTurned(parts.body, photo)
      modelUrl.value = ''
    } catch {
      toast('操作失败')
    } finally {
      hideLoading()
    }
  })

  const countParts = ({ parts }: SideState) => Object.keys(parts).length

  /** Returns the description's URL, after uploading it if needed. Shows a toast and returns undefined on failure. */
  const provideUrl = createSingleFlight(async (): Promise<string | undefined> => {
    if (modelUrl.value) return modelUrl.value
    const [front, back] = [countParts(sides.front), countParts(sides.back)]
    if (!front || !back) return void toast('请先完成裁剪')
    if (front !== back) return void toast('正反面识别数量不一致')
    showLoading('上传中', { mask: true })
    try {
      const model = describeModel(await uploadParts(sides.front.parts), await uploadParts(sides.back.parts))
      // The viewer expects JSON encoded twice; `uploadJson` encodes it again.
      const { url } = await uploadJson(JSON.stringify(model))
      if (!url) throw new Error('not stored')
      modelUrl.value = getOssImgurl(url)
      return modelUrl.value
    } catch {
      return void toast('上传失败')
    } finally {
      hideLoading()
    }
  })

  return reactive({ sides, modelUrl, cut, provideUrl, countParts })
}
