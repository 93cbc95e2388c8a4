import { toast } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { shareWithLog } from '@/services/sharing'
import { largePicture, picturesOf } from '@/utils/images'

interface SharedCard {
  cabinetId?: number
  /** Only for cards listed for offers. */
  offerId?: number
  title?: string
  summary?: string
  imgs?: string
}

/** Shares a card of a cabinet, with the public data that the backend returns for it. */
export async function shareCard({ cabinetId, offerId, title = '', summary = '', imgs }: SharedCard) {
  const reply = cabinetId ? await orderApi.getCardShare(cabinetId) : undefined
  if (reply?.resultCode !== 200 || !reply.data) return toast('获取分享信息失败')
  const urlParams = `?data=${encodeURIComponent(JSON.stringify({ ...reply.data, offerId }))}`
  shareWithLog(
    { title, summary, imageUrl: largePicture(picturesOf(imgs)[0]) },
    { shareType: 'card', url: 'cabinetShare.html', urlParams, json: JSON.stringify({ cabinetId, offerId, title }) },
  )
}
