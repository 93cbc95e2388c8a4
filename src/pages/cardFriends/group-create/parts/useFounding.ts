import { toast } from '@/platform/dialogs'
import { kits, whenConnected } from '@/platform/im'
import { orderApi, type CreateGroupBody } from '@/serve/order'
import { createMoneyAction, tellCall } from '@/services/outcome'
import { isMe } from '@/utils/account'

const firstMessage = '创建成功'

interface Founding {
  body: CreateGroupBody
  /** Ids of the groups that the user was in. */
  before: readonly string[]
}

const listTeams = () => kits.$UIKitStore?.uiStore.teamList ?? []

/** Founds a group, and says the first word in it. `finish`: it stands, and somebody has spoken. */
export function useFounding(finish: () => unknown) {
  /** Of the group, once it stands. */
  let teamId = ''

  function speak() {
    const messages = kits.$UIKitStore?.msgStore
    const unsent = messages?.getMsg(`team-${teamId}`).find(({ status, body }) => status === 'sendFailed' && body === firstMessage)
    const sending = unsent ? messages?.resendMsgActive(unsent) : messages?.sendTextMsgActive({ scene: 'team', to: teamId, body: firstMessage })
    return tellCall(sending, { failed: '发送失败' })
  }
  async function end() {
    if (teamId && !(await speak())) return
    toast(firstMessage, { icon: 'success' })
    await finish()
  }

  const create = createMoneyAction({
    name: '创建',
    detail: ({ body }: Founding) => `“${body.name}”`,
    keptAs: 'founding',
    content: ({ body }) => body,
    send: ({ body }) => orderApi.createGroup(body),
    async hasHappened({ body, before }) {
      if (!(await whenConnected())) return undefined
      teamId = listTeams().find((team) => isMe(team.owner) && team.name === body.name && !before.includes(team.teamId))?.teamId ?? ''
      return teamId !== ''
    },
    done(data) {
      teamId ||= String(data?.tid ?? '')
      return end()
    },
    // What stands in the form now may be meant for another group.
    async doneBefore() {
      // The app may have done so while it was closing.
      if (!kits.$UIKitStore?.sessionStore.sessions.has(`team-${teamId}`)) await speak()
      teamId = ''
    },
  })

  return async (body: CreateGroupBody) => {
    if (teamId) return end()
    // A group lives in the chats, and only they tell whether it stands when the reply gets lost.
    if (!(await whenConnected())) return toast('聊天还没有连接上，请稍后再试')
    await create({ body, before: listTeams().map((team) => team.teamId) })
  }
}
