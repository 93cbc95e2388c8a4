import { userApi, type ImpressionEntry, type UserProfile, type UserWarehouse } from '@/serve/user'
import { stripCarrierName } from '@/utils/text'

// What a profile says in words, wherever it is shown.

export const isBroker = ({ agentLevel, roleTag }: UserProfile) => Number(agentLevel) >= 1 || roleTag === 2

/** Empty when the region is not known. */
export function describeRegion({ ipRegion }: UserProfile): string {
  const region = stripCarrierName(ipRegion)
  return region && `IP: ${region}`
}

/** Brokers without a warehouse of their own use the platform's. */
export const completeWarehouse = (own?: UserWarehouse | null): Required<UserWarehouse> => ({
  warehouseId: own?.warehouseId ?? -1,
  warehouseName: own?.warehouseName ?? 'Tessaro仓库',
  defaultFlag: own?.defaultFlag ?? 1,
})

/** An impression that others have of a user, as it drifts over the user's page. */
export interface ImpressionCaption {
  impressionName: string
  count: number
  /** How far down it drifts, in px. */
  top: number
  /** How long it takes from side to side, in seconds. */
  duration: number
}

/** Each impression once, with how many people share it. */
export function captionImpressions(entries: readonly ImpressionEntry[]): ImpressionCaption[] {
  const counts = new Map<string, number>()
  for (const { impressionName } of entries) counts.set(impressionName, (counts.get(impressionName) ?? 0) + 1)
  return [...counts].map(([name, count], index) => ({
    impressionName: `${name} x ${count}`,
    count,
    // Six lines, one below the other: the seventh shares the first.
    top: (index % 6) * 20,
    duration: 10 + Math.random() * 20,
  }))
}

export async function loadImpressions(userId: number): Promise<ImpressionCaption[]> {
  const reply = await userApi.getImpressionList(userId)
  return reply?.resultCode === 200 ? captionImpressions(reply.data ?? []) : []
}
