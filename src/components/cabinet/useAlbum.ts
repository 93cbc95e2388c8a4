import { computed, reactive, ref, shallowRef } from 'vue'
import { cabinetApi, type CabinetGroup, type CabinetSearchBody } from '@/serve/cabinet'
import { dataOf, type LoadOptions } from '@/serve/operation'
import { AccessSearch, freeCards } from '@/serve/records/cabinet'

/** A user's exchangeable cards by group. `load` can ask for other cards with `switchSt`. */
export function useAlbum(owner: number) {
  const groups = shallowRef<CabinetGroup[]>()
  const tab = ref(0)

  return reactive({
    tabs: computed(() => [{ name: '全部' }, ...(groups.value ?? []).map(({ userCabinetGroupName: name }) => ({ name }))]),
    tab,
    /** The groups have been loaded, or loading them has failed. */
    isReady: computed(() => groups.value !== undefined),
    /** `start`: id of the group to select. */
    async loadGroups(start?: number | string) {
      const found = owner ? (dataOf(await cabinetApi.getGroup({ targetUserId: owner })) ?? []) : []
      tab.value = found.findIndex(({ cabinetGroupID }) => String(cabinetGroupID) === String(start)) + 1
      groups.value = found
    },
    /** Loads a page of cards of the selected tab. */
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
