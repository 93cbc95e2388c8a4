import { computed, reactive, ref, shallowRef } from 'vue'
import { cabinetApi, type CabinetGroup, type CabinetSearchBody } from '@/serve/cabinet'
import { dataOf, type LoadOptions } from '@/serve/operation'
import { AccessSearch, freeCards } from '@/serve/records/cabinet'

/** Somebody's cards that can be exchanged, unless another `switchSt` is asked for, by the groups that they have made. */
export function useAlbum(owner: number) {
  const groups = shallowRef<CabinetGroup[]>()
  const tab = ref(0)

  return reactive({
    /** All cards, then each group. */
    tabs: computed(() => [{ name: '全部' }, ...(groups.value ?? []).map(({ userCabinetGroupName: name }) => ({ name }))]),
    tab,
    /** The groups are known, or there are none to know: it is clear what to begin with. */
    isReady: computed(() => groups.value !== undefined),
    /** `start`: the id of the group that is shown first. */
    async loadGroups(start?: number | string) {
      const found = owner ? (dataOf(await cabinetApi.getGroup({ targetUserId: owner })) ?? []) : []
      tab.value = found.findIndex(({ cabinetGroupID }) => String(cabinetGroupID) === String(start)) + 1
      groups.value = found
    },
    /** A page of the cards of the present tab. */
    load(pageNumber: number, pageSize: number, loadOptions: LoadOptions, more: Partial<CabinetSearchBody> = {}) {
      const group = groups.value?.[tab.value - 1]
      return cabinetApi.getGroupDetail(
        {
          pageNumber,
          pageSize,
          userID: owner,
          ...freeCards,
          switchSt: AccessSearch.exchange,
          ...more,
          ...(group && { cabinetGroupID: group.cabinetGroupID }),
        },
        loadOptions,
      )
    },
  })
}
