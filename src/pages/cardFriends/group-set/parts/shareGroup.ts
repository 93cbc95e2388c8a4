import type { TeamRecord } from '@/platform/im'
import { orderApi } from '@/serve/order'
import { tellOutcome } from '@/services/outcome'
import { shareWithLog } from '@/services/sharing'
import { settings } from '@/settings'
import { largePicture } from '@/utils/images'

const sharePage = 'groupShare.html'

type Shared = Record<string, unknown>

/** Loads the data for the share page. Returns undefined on failure, after telling the user. */
async function askShared(teamId: string): Promise<Shared | undefined> {
  let shared: Shared | undefined
  const request = orderApi.getShareGroupInfo(Number(teamId))
  if (await tellOutcome(request)) shared = (await request)?.data
  return shared
}

/** Text of the group's QR code. Some scanners don't decode the URL, so only characters that would end or break it are escaped. */
export const codeTextOf = (shared: Shared) =>
  `${settings.siteBase}/${sharePage}?groupInfo=${JSON.stringify(shared).replace(/[%&#+ ]/g, encodeURIComponent)}`

export async function askCodeText(teamId: string): Promise<string | undefined> {
  const shared = await askShared(teamId)
  if (!shared) return undefined
  const { groupMapInfo: _map, ...rest } = shared
  return codeTextOf(rest)
}

export async function shareGroup({ teamId, name, avatar, intro, memberNum, owner }: TeamRecord) {
  const shared = await askShared(teamId)
  if (!shared) return
  shareWithLog(
    { title: name && `【群】${name}`, imageUrl: largePicture(avatar) },
    {
      url: sharePage,
      urlParams: `?groupInfo=${encodeURIComponent(JSON.stringify(shared))}`,
      shareType: 'team',
      json: JSON.stringify({ teamId, name, avatar, intro, memberNum, owner }),
    },
  )
}
