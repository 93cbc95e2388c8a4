import { cabinetApi, type Sport } from '@/serve/cabinet'
import type { LoadOptions } from '@/serve/operation'
import { useUserStore } from '@/store/user'

let loading: Promise<Sport[]> | undefined

async function fetchSports(loadOptions?: LoadOptions): Promise<Sport[]> {
  const store = useUserStore()
  const reply = await cabinetApi.getSportsList(undefined, loadOptions)
  // Both names are joined here only. Elsewhere a sport's name is already "篮球/Basketball".
  if (reply?.resultCode === 200 && reply.data)
    store.setSportArray(reply.data.map((sport) => ({ ...sport, name: `${sport.name}/${sport.ename}` })))
  return store.sportArray
}

/** Returns the stored sports, or loads them if there are none. `isFresh` always loads them. After a failure, returns the stored ones. */
export function loadSports(isFresh = false, loadOptions?: LoadOptions): Promise<Sport[]> {
  const { sportArray } = useUserStore()
  if (sportArray.length > 0 && !isFresh) return Promise.resolve(sportArray)
  return (loading ??= fetchSports(loadOptions).finally(() => (loading = undefined)))
}
