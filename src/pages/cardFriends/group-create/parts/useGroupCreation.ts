import { toast } from '@/platform/dialogs'
import { kits, whenConnected } from '@/platform/im'
import { orderApi, type CreateGroupBody } from '@/serve/order'
import { getChatStore, reachChats } from '@/services/chatCall'
import { createMoneyAction } from '@/services/outcome'
import { isMe } from '@/utils/account'

const firstMessage = '创建成功'

interface GroupCreation {
  body: CreateGroupBody
  /** Ids of the user's groups before the request. */
  before: readonly string[]
}

const listTeams = () => kits.$UIKitStore?.uiStore.teamList ?? []

/** Posts the first message. Not awaited: the group exists without it, and a failed message stays in the chat. */
function postFirstMessage(teamId: string) {
  void getChatStore()
    ?.msgStore.sendTextMsgActive({ scene: 'team', to: teamId, body: firstMessage })
    .catch(() => undefined)
}

/** Creates a group and posts its first message. `finish` runs after a success. */
export function useGroupCreation(finish: () => unknown) {
  /** Id of the group found after a lost response. */
  let foundTeamId = ''

  const create = createMoneyAction({
    name: '创建',
    detail: ({ body }: GroupCreation) => `“${body.name}”`,
    storageName: 'founding',
    content: ({ body }) => body,
    send: ({ body }) => orderApi.createGroup(body),
    async hasHappened({ body, before }) {
      if (!(await whenConnected())) return undefined
      foundTeamId = listTeams().find((team) => isMe(team.owner) && team.name === body.name && !before.includes(team.teamId))?.teamId ?? ''
      return foundTeamId !== ''
    },
    async done(data) {
      const teamId = data ? String(data.tid ?? '') : foundTeamId
      if (teamId) postFirstMessage(teamId)
      toast(firstMessage, { icon: 'success' })
      await finish()
    },
    // No `finish` here: the form may now describe another group.
    earlierDone() {
      // The first message may have been sent before the app closed.
      if (!kits.$UIKitStore?.sessionStore.sessions.has(`team-${foundTeamId}`)) postFirstMessage(foundTeamId)
    },
  })

  return async (body: CreateGroupBody) => {
    // After a lost response, only the chat service can tell whether the group exists.
    if (await reachChats()) await create({ body, before: listTeams().map((team) => team.teamId) })
  }
}
