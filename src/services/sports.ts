import { cabinetApi, type Sport } from '@/serve/cabinet'
import { useUserStore } from '@/store/user'

let loading: Promise<Sport[]> | undefined

async function fetchSports(): Promise<Sport[]> {
  const store = useUserStore()
  const reply = await cabinetApi.getSportsList()
  // The only place that joins the names: everybody else finds "篮球/Basketball".
  if (reply?.resultCode === 200 && reply.data)
    store.setSportArray(reply.data.map((sport) => ({ ...sport, name: `${sport.name}/${sport.ename}` })))
  return store.sportArray
}

/** The sports, from the store when it has them; `isFresh` asks the server all the same. Those known so far when it does not answer. */
export function loadSports(isFresh = false): Promise<Sport[]> {
  const { sportArray } = useUserStore()
  if (sportArray.length > 0 && !isFresh) return Promise.resolve(sportArray)
  return (loading ??= fetchSports().finally(() => (loading = undefined)))
}
