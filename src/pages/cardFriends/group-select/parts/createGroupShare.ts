/*
 * Shares a post, or an album when there is no notesId, with the chosen groups through one money
 * action. `start` stamps each request with the chat clock before it passes it on. If the response
 * is lost, that time separates a message of this request from an earlier share of the same thing.
 */
import { codeOf } from '@/components/chat/card/serverCard'
import { isByPlatform, kits, type IMMessage } from '@/platform/im'
import { userApi } from '@/serve/user'
import { createMoneyAction } from '@/services/outcome'
import { currentUserId, isMe } from '@/utils/account'
import { cardDataOf, MessageCode } from '@/utils/cardData'
import { asCode, asRecord, readJson } from '@/platform/records'

interface Shared {
  notesId?: number | string
  userId?: number | string
  item?: { cabinetGroupID?: number | string } | string
}

interface Request {
  teamIds: string[]
  /** Time of the request in ms, by the chat service's clock. */
  since: number
}

/** Shares a post or an album with groups. After a lost response, the history of the first group shows whether it was shared. */
export function createGroupShare({ notesId, userId, item }: Shared, done: () => unknown) {
  // The message must come from the platform in the user's name. Post ids are compared as strings
  // because they may be numbers or text; for an album the code alone decides.
  const isSharedMessage = (message: IMMessage) =>
    isByPlatform(message) &&
    isMe(message.from) &&
    (notesId
      ? codeOf(message) === MessageCode.post && String(cardDataOf(message).notesId) === String(notesId)
      : codeOf(message) === MessageCode.album)

  const share = createMoneyAction({
    name: '分享',
    // Leaves out `since`, which differs from tap to tap and would make two equal requests look
    // different.
    content: ({ teamIds }: Request) => teamIds,
    send({ teamIds: targetTidS }) {
      if (notesId) return userApi.shareNotetoGroup({ targetTidS, notesId })
      // Takes the item as an object or as JSON text; when no group of cards can be read from it,
      // an empty id is sent.
      const { cabinetGroupID = '' } = readJson(item, asRecord({ cabinetGroupID: asCode })) ?? {}
      return userApi.shareUserInfo({ shareUserId: String(userId || currentUserId()), targetTidS, cabinetGroupId: String(cabinetGroupID) })
    },
    async hasHappened({ teamIds, since }) {
      // A missing store or a failed request gives undefined, not false: it is then unknown whether
      // the share went through.
      const latest = await kits.$UIKitStore?.msgStore
        .getHistoryMsgActive({ sessionId: `team-${teamIds[0]}`, endTime: Date.now(), limit: 50 })
        .catch(() => undefined)
      return latest?.some((message) => message.time >= since && isSharedMessage(message))
    },
    done,
  })
  const start = (teamIds: string[]) => share({ teamIds, since: kits.$UIKitNIM?.now() ?? 0 })
  // `start` is a new function and lacks the state of `share`. A getter passes on the current
  // value, where a copied property would freeze the first one.
  return Object.defineProperty(start, 'busy', { get: () => share.busy }) as typeof start & { readonly busy: boolean }
}
