import { computed, reactive, ref } from 'vue'
import { Market } from '@/components/card/soldCard'
import { useRecord } from '@/components/page/useRecord'
import { cardApi, type HistoryPeriod } from '@/serve/card'
import { useUserStore } from '@/store/user'
import { createHistoryChart, readGrades } from './priceHistory'

/** The price history of a card: in one market, of one grade, in one period. */
export function usePriceHistory(id: number) {
  const user = useUserStore()
  const market = ref<Market>(Market.overseas)
  const period = ref<HistoryPeriod>('')
  /** Index of the chosen grade; undefined until the user chooses. */
  const userChoice = ref<number>()
  let isFirstRequest = true
  /** The period sent with the current market's grade request. A refresh must repeat the same request. */
  let gradesPeriod: HistoryPeriod | '全部' | undefined

  const gradeCounts = useRecord({
    load: (loadOptions) =>
      cardApi.getPsaList(
        { id, isOversea: market.value === 0, period: (gradesPeriod ??= period.value || (isFirstRequest ? '' : '全部')) },
        loadOptions,
      ),
    read: (data) => ({ ...data }),
    query: () => market.value,
    when: () => id > 0,
  })
  const grades = computed(() => readGrades(gradeCounts.data?.psaInfo ?? undefined))
  const chosen = computed(() => userChoice.value ?? (grades.value.choices.length > 1 ? 1 : 0))
  /** Undefined when the user has chosen ungraded copies. */
  const grade = computed(() => (grades.value.choices.length > 1 ? grades.value.choices[chosen.value]?.grade : 'RAW'))

  const history = useRecord({
    load(loadOptions) {
      isFirstRequest = false
      return cardApi.getCardPrice({ id, period: period.value, isOverSea: market.value === 0, grade: grade.value ?? 'RAW' }, loadOptions)
    },
    read: (data) => data?.tradeInfo ?? [],
    query: () => [market.value, period.value, grade.value],
    when: () => gradeCounts.data !== undefined,
  })
  const chart = computed(() => history.data && createHistoryChart(history.data, period.value, market.value === 0 ? user.exchangeRate : 1))

  return reactive({
    market: computed({
      get: () => market.value,
      set(next) {
        market.value = next
        gradesPeriod = undefined
        userChoice.value = undefined
      },
    }),
    period,
    grades,
    chosen: computed({ get: () => chosen.value, set: (index) => (userChoice.value = index) }),
    grade,
    /** Undefined while loading, or after a failure. */
    chart,
    hasFailed: computed(() => gradeCounts.state === 'failed' || history.state === 'failed'),
    retry: () => (gradeCounts.state === 'failed' ? gradeCounts.reload() : history.reload()),
  })
}

export type PriceHistory = ReturnType<typeof usePriceHistory>
