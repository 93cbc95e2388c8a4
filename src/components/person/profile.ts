import { userApi, type ImpressionEntry, type UserProfile, type UserWarehouse } from '@/serve/user'
import { stripCarrierName } from '@/utils/text'

// Texts for profiles.

export const isBroker = ({ agentLevel, roleTag }: UserProfile) => Number(agentLevel) >= 1 || roleTag === 2

export function describeRegion({ ipRegion }: UserProfile): string {
  const region = stripCarrierName(ipRegion)
  return region && `IP: ${region}`
}

/** Fills missing fields from the platform's warehouse, which brokers without their own use. */
export const completeWarehouse = (own?: UserWarehouse | null): Required<UserWarehouse> => ({
  warehouseId: own?.warehouseId ?? -1,
  warehouseName: own?.warehouseName ?? 'Tessaro仓库',
  defaultFlag: own?.defaultFlag ?? 1,
})

/** An impression that others have of a user. It moves across the user's profile. */
export interface ImpressionCaption {
  impressionName: string
  count: number
  /** Vertical position in px. */
  top: number
  /** Seconds for moving across the screen. */
  duration: number
}

/** Merges equal impressions and counts them. */
export function captionImpressions(entries: readonly ImpressionEntry[]): ImpressionCaption[] {
  const counts = new Map<string, number>()
  for (const { impressionName } of entries) counts.set(impressionName, (counts.get(impressionName) ?? 0) + 1)
  return [...counts].map(([name, count], index) => ({
    impressionName: `${name} x ${count}`,
    count,
    // Six rows; the seventh caption starts at the first row again.
    top: (index % 6) * 20,
    duration: 10 + Math.random() * 20,
  }))
}

export async function loadImpressions(userId: number): Promise<ImpressionCaption[]> {
  const reply = await userApi.getImpressionList(userId)
  return reply?.resultCode === 200 ? captionImpressions(reply.data ?? []) : []
}
