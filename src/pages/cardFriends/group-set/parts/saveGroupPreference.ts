import { describeChange, readGroupPreference, type ChosenPreference } from '@/components/group/groupPreference'
import type { TeamRecord } from '@/platform/im'
import { isUnanswered } from '@/serve/operation'
import { orderApi } from '@/serve/order'

const textOf = (team: Parameters<typeof readGroupPreference>[0]) => JSON.stringify(readGroupPreference(team))

/** `ask`: how the group stands now; it says whether a change without a reply was taken. */
export async function saveGroupPreference(teamId: string, preference: ChosenPreference, ask: () => Promise<TeamRecord | undefined>): Promise<boolean> {
  const change = describeChange(Number(teamId), preference)
  const reply = await orderApi.updateGroupInfo(change)
  if (!isUnanswered(reply)) return reply?.resultCode === 200
  const team = await ask()
  return team !== undefined && textOf(team) === textOf({ serverExt: change.jsonData, intro: change.intro })
}
