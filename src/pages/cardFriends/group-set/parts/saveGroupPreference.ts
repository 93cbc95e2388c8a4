import { describeChange, fromFields, readGroupPreference, toFields, type ChosenPreference } from '@/components/group/groupPreference'
import type { TeamRecord } from '@/platform/im'
import { isUnanswered } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { prepareUpdate } from '@/services/prepareUpdate'
import { checkOutcome } from '@/services/outcome'

const textOf = (team: Parameters<typeof readGroupPreference>[0]) => JSON.stringify(readGroupPreference(team))

/**
 * Saves the group's preferences without overwriting other managers' changes. `team`: the record that the form was filled from. `readTeam`:
 * loads the current record. Returns undefined when the record can't be read; the user has then been told.
 */
export async function saveGroupPreference(
  team: TeamRecord,
  preference: ChosenPreference,
  readTeam: () => Promise<TeamRecord | undefined>,
): Promise<boolean | undefined> {
  const change = await prepareUpdate({
    before: team,
    async read() {
      const data = await readTeam()
      return data && { resultCode: 200, message: '', data }
    },
    toFields: (now) => toFields(readGroupPreference(now), preference.cardData),
    editedFields: toFields(preference, preference.cardData),
    toBody: (fields) => describeChange(Number(team.teamId), fromFields(fields)),
  })
  if (!change) return undefined
  const reply = await orderApi.updateGroupInfo(change)
  if (!isUnanswered(reply)) return reply?.resultCode === 200
  return checkOutcome('保存', async () => {
    const now = await readTeam()
    return now && textOf(now) === textOf({ serverExt: change.jsonData, intro: change.intro })
  })
}
