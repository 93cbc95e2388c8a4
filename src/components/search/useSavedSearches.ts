import { shallowRef } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { confirm, toast } from '@/platform/dialogs'
import { userApi, type SavedSearch } from '@/serve/user'
import { prepareUpdate } from '@/services/prepareUpdate'
import { createMoneyAction, tellOutcome } from '@/services/outcome'
import { useUserStore } from '@/store/user'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'
import { minutesOf, readSearch, type KnownSearch, type StoredSearch } from './savedSearch'

/**
 * The user's saved auction searches. `edited` is the one open in `SavedSearchSheet`. `when`: by default nothing loads for signed-out
 * users. A page that only shows saved searches loads always, so that signed-out users are sent to the sign-in page.
 */
export function useSavedSearches(when: () => boolean = isSignedIn) {
  const user = useUserStore()
  const edited = shallowRef<KnownSearch>()
  /** True when `edited` has just been saved. */
  const isNew = shallowRef(false)

  const record = useRecord({
    load: (loadOptions) => userApi.getUserSubSearchTag(undefined, loadOptions),
    read: (saved): KnownSearch[] => (saved ?? []).map(readSearch).filter((search) => search !== undefined),
    when,
  })

  const sameAs =
    (search: StoredSearch) =>
    ({ jsonData }: KnownSearch) =>
      jsonData === JSON.stringify(search)

  const save = createMoneyAction({
    name: '保存',
    send: (search: StoredSearch) =>
      userApi.postUserSaveSearchTag({
        jsonData: JSON.stringify(search),
        searchTag: 0,
        noticeTimestamp: minutesOf(user.defaultPushTime || '09:00'),
      }),
    async hasHappened(search) {
      return (await record.renew()) ? record.data?.some(sameAs(search)) : undefined
    },
    async done(saved, search) {
      const known = saved?.id ? readSearch(saved) : undefined
      if (known && record.data) record.update((all) => [...all, known])
      else if (!(await record.renew())) return
      isNew.value = true
      edited.value = known ?? record.data?.filter(sameAs(search)).at(-1)
    },
  })

  /** After a failed change: reloads, because another phone may have deleted the search, or only the response was lost. */
  async function reloadAfterFailure() {
    if ((await record.renew()) && !record.data?.some(({ id }) => id === edited.value?.id)) edited.value = undefined
  }

  /** Changes the notification. `time` such as "09:00"; empty for none. */
  const subscribe = createSingleFlight(async (known: KnownSearch, isOn: boolean, time: string) => {
    if (isOn && !time) return toast('请先选择推送时间')
    const { id, searchTag } = known
    const change = await prepareUpdate({
      before: known as SavedSearch,
      async read() {
        const reply = await userApi.getUserSubSearchTag()
        return reply && { ...reply, data: reply.data?.find((saved) => saved.id === id) }
      },
      // One field for switch and time: choosing a time also switches notifications back on if the other phone switched them off.
      toFields: ({ noticeFlag, pushMinutes }) => ({ notice: { noticeFlag, noticeTimestamp: pushMinutes } }),
      editedFields: { notice: { noticeFlag: isOn ? 1 : 0, noticeTimestamp: time ? minutesOf(time) : known.pushMinutes } },
      toBody: ({ notice }) => ({ id, searchTag, ...notice }),
      goneText: '该搜索已被删除',
    })
    if (!change || !(await tellOutcome(userApi.putUserSaveSearchTagNotice(change)))) return reloadAfterFailure()
    if (time) user.setDefaultPushTime(time)
    edited.value = undefined
    void record.renew()
  })

  async function removeAll(searches: readonly KnownSearch[], success = '') {
    const ids = searches.map(({ id }) => id)
    if (ids.length === 0) return
    if (!(await tellOutcome(userApi.delUserSaveSearchTag({ ids }), success))) return reloadAfterFailure()
    edited.value = undefined
    record.update((known) => known.filter(({ id }) => !ids.includes(id)))
  }

  return {
    record,
    /** The newest search is last. */
    get all() {
      return record.data ?? []
    },
    get subscribed() {
      return record.data?.filter(({ noticeFlag }) => noticeFlag === 1).length ?? 0
    },
    /** Whether a search with this keyword is saved, whatever its filter. */
    has: (keyword: string) => record.data?.some(({ search }) => search.keyword === keyword) ?? false,
    get edited() {
      return edited.value
    },
    get isNew() {
      return isNew.value
    },
    edit(search?: KnownSearch) {
      isNew.value = false
      edited.value = search
    },
    save,
    subscribe,
    remove: createSingleFlight(async (search: KnownSearch) => {
      if (await confirm({ content: `确定要删除【${search.search.keyword}】搜索吗？` })) await removeAll([search])
    }),
    clear: createSingleFlight(async () => {
      if (await confirm({ content: '是否删除所有保存的搜索？' })) await removeAll(record.data ?? [], '已删除全部记录')
    }),
  }
}

export type SavedSearches = ReturnType<typeof useSavedSearches>
