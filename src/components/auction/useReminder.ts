import { computed, reactive, ref } from 'vue'
import { toast } from '@/platform/dialogs'
import { saveReminder } from '@/platform/calendar'
import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { createThrottle } from '@/utils/timing'
import { publicFacts } from './shareAuction'
import type { LiveAuction } from './useLiveAuction'

const minute = 60_000

/** Puts the auction's end into the phone's calendar, with an alarm five minutes before it, or later if less time is left. */
export function useReminder(live: Pick<LiveAuction, 'detail'>) {
  const store = useUserStore()
  const id = computed(() => {
    const item = live.detail?.auctionItemId
    return item === undefined || !currentUserId() ? '' : String(store.alarmIds[currentUserId()]?.[item] ?? '')
  })
  const isAsking = ref(false)
  const question = ref('')
  const isAutomatic = ref(store.isAutoAlarmToAuction)

  function add() {
    const { detail } = live
    if (!detail) return
    const { title, auctionItemId, auctionEnd } = detail
    const start = auctionEnd * 1000
    // An alarm in the past never rings.
    const minutesBefore = [5, 1].find((minutes) => start - Date.now() > minutes * minute) ?? 0
    const entryId = `auction-${auctionItemId}`
    saveReminder({ id: entryId, title, notes: `（Tessaro竞价提醒）${title}`, start, end: start, minutesBefore })
    toast('请打开下载的日历文件\n加入日历后才会提醒', { duration: 5000 })
    store.setAlarmIds(auctionItemId, entryId)
    void userApi.getShareResult({ shareExtern: JSON.stringify(publicFacts(detail)), shareType: 'calendar' }, { hideLoading: true })
  }

  function remove() {
    const { detail } = live
    if (!detail) return
    store.delAlarmIds(detail.auctionItemId)
    toast('已取消\n若已加入日历，请在日历中删除', { duration: 5000 })
  }

  /** Offers a reminder after a bid or a new favourite: once per auction, and not in its last minutes. */
  function offer(lead: string) {
    const { detail } = live
    if (!detail || Math.trunc((detail.auctionEnd * 1000 - Date.now()) / minute) <= 5) return
    if (store.isAutoAlarmToAuction) return add()
    const asked = store.showAlarmTip[currentUserId()] ?? []
    if (currentUserId() && asked.includes(detail.auctionItemId)) return
    store.setShowAlarmTip(detail.auctionItemId)
    question.value = `${lead}是否设置日历提醒?`
    isAsking.value = true
  }

  /** Called when a card on the auction's page was added to the favourites or removed. */
  function followFavourite(isFavorite: boolean, message: string) {
    if (isFavorite && !id.value) return offer('收藏成功，')
    isAsking.value = false
    toast(message)
  }

  function accept() {
    store.setIsAutoAlarmToAuction(isAutomatic.value)
    isAsking.value = false
    add()
  }

  return reactive({
    isSet: computed(() => id.value !== ''),
    isAsking,
    question,
    isAutomatic,
    /** Throttled: a double tap counts once. */
    toggle: createThrottle(() => (id.value ? remove() : add()), 600),
    toggleAutomatic: () => void (isAutomatic.value = !isAutomatic.value),
    offer,
    followFavourite,
    accept,
    decline: () => void (isAsking.value = false),
  })
}

export type AuctionReminder = ReturnType<typeof useReminder>
