import { toast } from '@/platform/dialogs'
import { kits, whenConnected } from '@/platform/im'
import { orderApi, type CreateGroupBody } from '@/serve/order'
import { chatsAtHand, reachChats } from '@/services/chatCall'
import { createMoneyAction } from '@/services/outcome'
import { isMe } from '@/utils/account'

const firstMessage = '创建成功'

interface Founding {
  body: CreateGroupBody
  /** Ids of the groups that the user was in. */
  before: readonly string[]
}

const listTeams = () => kits.$UIKitStore?.uiStore.teamList ?? []

/** It stands in the chat at once, and goes out when it can: the group is there without it. */
function speakIn(teamId: string) {
  void chatsAtHand()
    ?.msgStore.sendTextMsgActive({ scene: 'team', to: teamId, body: firstMessage })
    .catch(() => undefined)
}

/** Founds a group, and says the first word in it. `finish`: it stands. */
export function useFounding(finish: () => unknown) {
  /** Of a group that was looked up. */
  let found = ''

  const create = createMoneyAction({
    name: '创建',
    detail: ({ body }: Founding) => `“${body.name}”`,
    keptAs: 'founding',
    content: ({ body }) => body,
    send: ({ body }) => orderApi.createGroup(body),
    async hasHappened({ body, before }) {
      if (!(await whenConnected())) return undefined
      found = listTeams().find((team) => isMe(team.owner) && team.name === body.name && !before.includes(team.teamId))?.teamId ?? ''
      return found !== ''
    },
    async done(data) {
      const teamId = data ? String(data.tid ?? '') : found
      if (teamId) speakIn(teamId)
      toast(firstMessage, { icon: 'success' })
      await finish()
    },
    // What stands in the form now may be meant for another group.
    doneBefore() {
      // The app may have done so while it was closing.
      if (!kits.$UIKitStore?.sessionStore.sessions.has(`team-${found}`)) speakIn(found)
    },
  })

  return async (body: CreateGroupBody) => {
    // A group lives in the chats, and only they tell whether it stands when the reply gets lost.
    if (await reachChats()) await create({ body, before: listTeams().map((team) => team.teamId) })
  }
}
