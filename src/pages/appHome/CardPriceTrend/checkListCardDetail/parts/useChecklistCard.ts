/*
 * Holds the state of one card's page. The detail loads first, and the valuation and trades wait
 * for it, because the default grade is the first one it lists. The current grade enters the
 * queries of both, the mode only that of the valuation, and the sort only that of the trades.
 * Sharing uploads a snapshot of the detail and valuation as JSON, then passes on a link that
 * contains the address of that upload.
 */
import { computed, reactive, ref } from 'vue'
import type { ListSort } from '@/components/list/listSort'
import { usePagedList } from '@/components/list/usePagedList'
import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/dialogs'
import { cabinetApi, type TradeDataQuery } from '@/serve/cabinet'
import { shareWithLog } from '@/services/sharing'
import { uploadJson } from '@/services/uploads'
import { accountKey } from '@/utils/account'
import { getCardImageUrl, getOssImgurl } from '@/utils/images'
import { createSingleFlight } from '@/utils/timing'
import { describeForShare } from './shareRecord'

/** Names of the valuation modes, by the backend's codes. */
export const valuationModes = { 1: '自然日', 2: '7天均价', 3: '30天均价' } as const
export type ValuationMode = keyof typeof valuationModes

type TradeSort = ListSort<NonNullable<TradeDataQuery['sortField']>>

/** A checklist card with its details, valuation and domestic sales. */
export function useChecklistCard(tempId: number) {
  const detail = useRecord({ load: (loadOptions) => cabinetApi.getCheckListDetail(tempId, loadOptions), when: () => tempId > 0 })
  const history = useRecord({ load: (loadOptions) => cabinetApi.getTradeHistory({ tempId }, loadOptions), when: () => tempId > 0 })

  /** Undefined until the user chooses: then the first grade applies. Empty: all grades. */
  const chosen = ref<string>()
  // An empty string is a choice of its own, hence `??` and not `||`. With the grades "A" and "B",
  // undefined gives "A", while "" stays "" and the requests then leave the grade out.
  const grade = computed(() => chosen.value ?? detail.data?.grades?.[0] ?? '')
  const mode = ref<ValuationMode>(1)
  // Before the detail arrives the grade would be "", and the first requests would ask for all
  // grades.
  const isLoaded = () => detail.data !== undefined

  const valuation = useRecord({
    load: (loadOptions) =>
      cabinetApi.getCardValue({ tempId, daysMode: mode.value, ...(grade.value && { grade: grade.value }) }, loadOptions),
    // Dropping points without a date ensures that the last point, which the share record uses, has
    // one.
    read: (data) => (data?.dailyValuation ?? []).filter(({ date }) => date),
    query: () => [mode.value, grade.value],
    when: isLoaded,
  })

  const sort = ref<TradeSort>()
  const trades = usePagedList({
    load: (page, pageSize, loadOptions) =>
      cabinetApi.getTradeData(
        {
          cardSetItemId: tempId,
          ...(grade.value && { grade: grade.value }),
          ...(sort.value && { orderType: sort.value.up ? 'asc' : 'desc', sortField: sort.value.key }),
          pageNumber: page,
          page,
          pageSize,
          tradeScope: 'cn',
        },
        loadOptions,
      ),
    rows: ({ tradeList }) => tradeList,
    keyOf: ({ tradeId, id }) => tradeId ?? id,
    query: () => [grade.value, sort.value],
    when: isLoaded,
  })

  /** Key of the uploaded share record. The previous one is used when a new upload fails. */
  let storedKey = ''
  const share = createSingleFlight(async () => {
    const card = detail.data
    if (!card) return toast('数据加载中，请稍候')
    const { url } = await uploadJson(JSON.stringify(describeForShare(tempId, card, valuation.data)))
    // An empty url keeps the key of an earlier upload, so sharing stops below only when there has
    // been none.
    storedKey = url || storedKey
    if (!storedKey) return toast('分享失败，请检查网络后重试')
    // The address is encoded so that a "?" or "&" inside it can't break up the outer query.
    const urlParams = `?title=图鉴详情&userId=${accountKey()}&data=${encodeURIComponent(getOssImgurl(storedKey))}`
    shareWithLog(
      { title: '图鉴详情', summary: card.title, imageUrl: card.imgOss && getCardImageUrl(card.imgOss, true, 250) },
      { shareType: 'checkList', url: 'checkListShare.html', urlParams, json: urlParams },
    )
  })

  // `reactive` unwraps the refs: assigning to `mode` or `sort` on the result changes the queries
  // above.
  return reactive({
    detail,
    history,
    grade,
    /** Tapping the current grade selects all grades. */
    toggleGrade: (name: string) => void (chosen.value = name === grade.value ? '' : name),
    mode,
    valuation,
    sort,
    trades,
    share,
  })
}

export type ChecklistCard = ReturnType<typeof useChecklistCard>
