/*
 * Asks the backend for the share data of a cabinet card, then hands a title, a picture and a link
 * to `shareWithLog`. Without result code 200 it shows a toast and shares nothing. The link carries
 * two JSON texts: `data` from the backend and `groupCard` built from the row.
 */
import { toast } from '@/platform/dialogs'
import { orderApi, type GroupTradeCardRow } from '@/serve/order'
import { shareWithLog } from '@/services/sharing'
import { isMe } from '@/utils/account'
import { getOssImgurl, picturesOf } from '@/utils/images'

/** Shares a link to a card on sale in a group. */
export async function shareTrade(tid: number, { id, userId, cabinetId, title, rmbPrice, imgs }: GroupTradeCardRow) {
  const reply = await orderApi.getCardShare(cabinetId)
  if (reply?.resultCode !== 200) return toast('获取分享信息失败')
  const img = picturesOf(imgs)[0] ?? ''
  const msg = { tradeID: id, cardInfo: [{ cabinetId, title, userId, rmbPrice: String(rmbPrice), imgs }] }
  const link = {
    scene: 'team',
    to: String(tid),
    img,
    title,
    price: String(rmbPrice),
    canEdit: isMe(userId),
    msg,
    fromUserId: String(userId),
  }
  // Both JSON texts are encoded, since an `&` or `#` in a title would otherwise cut the parameter
  // short.
  shareWithLog(
    { title, summary: `(群交易一口价)￥${rmbPrice}`, imageUrl: getOssImgurl(img) },
    {
      shareType: 'card',
      url: 'cabinetShare.html',
      urlParams: `?data=${encodeURIComponent(JSON.stringify(reply.data))}&groupCard=${encodeURIComponent(JSON.stringify(link))}`,
    },
  )
}
