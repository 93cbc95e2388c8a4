import { toast } from '@/platform/dialogs'
import { on } from '@/platform/events'
import type { Reply } from '@/serve/operation'
import { asPersonalSettings } from '@/serve/records/preferences'
import { userApi, type PersonalSettings, type PreferenceTag, type UserPersonalConfig } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { splitList } from '@/utils/lists'
import { readJson } from '@/platform/records'
import { createDebounce } from '@/utils/timing'
import { joinChange } from './joinChange'

// A user's preference tags and hidden brokers lie in one record on the server that can only be written whole.
// So everybody writes it through here, one step after the other. The `user` store (`auctionTags`, `blackAgentIds`) holds
// what the server has.

type Settings = Required<PersonalSettings>

interface TagChange {
  /** As the tags stood on the screen. Of hidden brokers a change of tags says nothing. */
  before: Settings
  tags: PreferenceTag[]
}

/** Changed here, and not yet on its way; or on its way, and never answered. */
let waiting: TagChange | undefined
/** The user knows that something waits. */
let isTold = false
let lastTurn: Promise<unknown> = Promise.resolve()

const saveDelay = 500

function takeTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const turn = lastTurn.then(step)
  lastTurn = turn.catch(() => undefined)
  return turn
}

function readSettings(config: UserPersonalConfig | undefined): Settings {
  const { tags, blackAgentIds } = readJson(config?.jsonData, asPersonalSettings) ?? {}
  return { tags: tags ?? [], blackAgentIds: blackAgentIds ?? '' }
}

function keep(settings: Settings) {
  const store = useUserStore()
  store.setAuctionTags(settings.tags)
  store.setBlackAgentIds(settings.blackAgentIds)
  store.setUserAuctionConfig(settings)
}

/** As the server has it now, for the store too. Whoever has saved nothing has an empty one. */
async function read(): Reply<Settings> {
  const userId = currentUserId()
  const reply = userId ? await userApi.getUserPersonalConfig() : undefined
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return undefined
  const data = readSettings(reply.data)
  keep(data)
  return { ...reply, data }
}

/** Of tags and brokers only those that are new in `form`, or missing there, change. Nothing when `now` can't be read. */
const join = (before: Settings, form: { tags: PreferenceTag[]; agents: string[] }, now = read) =>
  joinChange({
    before,
    read: now,
    fill: ({ tags, blackAgentIds }) => ({ tags, agents: splitList(blackAgentIds) }),
    form,
    body: ({ tags, agents }) => ({ jsonData: JSON.stringify({ tags, blackAgentIds: agents.join(',') } satisfies Settings) }),
    unread: '',
  })

/** Nothing: nobody can say whether it was saved. */
async function save(...change: Parameters<typeof join>): Promise<boolean | undefined> {
  const userId = currentUserId()
  const config = await join(...change)
  const reply = config && (await userApi.setUserPersonalConfig(config))
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return reply?.message ? false : undefined
  keep(readSettings(config))
  return true
}

/** Reads it anew, with the changes that wait to be saved; nothing when it cannot be read. */
export const loadPersonalConfig = (): Promise<Settings | undefined> =>
  takeTurn(async () => {
    const reply = await read()
    const now = reply?.data
    if (!now || !waiting) return now
    const joined = readSettings(await join(waiting.before, { tags: waiting.tags, agents: [] }, () => Promise.resolve(reply)))
    waiting = { before: tagsAlone(now.tags), tags: joined.tags }
    return joined
  })

/** Sends waiting changes now: for a page that hides. False when they were not saved; without an answer they go on waiting. */
export function flushPersonalConfig(): Promise<boolean> {
  saveSoon.cancel()
  return takeTurn(async () => {
    if (!waiting) return true
    const userId = currentUserId()
    const sent = waiting
    waiting = undefined
    const isSaved = await save(sent.before, { tags: sent.tags, agents: [] })
    if (isSaved) isTold = false
    else if (isSaved === undefined && userId && currentUserId() === userId) postpone(sent)
    return isSaved === true
  })
}

/** It goes out again with the next change, or when the page hides. */
function postpone({ before, tags }: TagChange) {
  waiting = { before, tags: waiting?.tags ?? tags }
  if (!isTold) toast('偏好标签暂未保存，稍后会自动重试')
  isTold = true
}

const copy = (tags: readonly PreferenceTag[]) => tags.map((tag) => ({ ...tag }))
const tagsAlone = (tags: readonly PreferenceTag[]): Settings => ({ tags: copy(tags), blackAgentIds: '' })
const change = (tags: readonly PreferenceTag[], before: readonly PreferenceTag[]) =>
  void (waiting = { before: waiting?.before ?? tagsAlone(before), tags: copy(tags) })

const saveSoon = createDebounce(() => void flushPersonalConfig(), saveDelay)

/** For one change at a time: `before`, as they stood on the screen. False when it was not saved. */
export function saveTags(tags: readonly PreferenceTag[], before: readonly PreferenceTag[]): Promise<boolean> {
  change(tags, before)
  return flushPersonalConfig()
}

/** For quick taps: saves the last state once they are over. */
export function saveTagsSoon(tags: readonly PreferenceTag[], before: readonly PreferenceTag[]): void {
  change(tags, before)
  saveSoon()
}

export const isAgentHidden = (userId: number | string): boolean => splitList(useUserStore().blackAgentIds).includes(String(userId))

/**
 * Hides a broker's cards or shows them again. False when that was not saved, which the user has been told.
 * `hides`: what the user has read on the button; a menu may be open while the configuration arrives.
 */
export function toggleHiddenAgent(userId: number | string, hides = !isAgentHidden(userId)): Promise<boolean> {
  const id = String(userId)
  return takeTurn(async () => {
    const isSaved = await save({ tags: [], blackAgentIds: hides ? '' : id }, { tags: [], agents: hides ? [id] : [] })
    // Only the reply may have been lost.
    if (isSaved ?? ((await read()) && isAgentHidden(id) === hides)) return true
    if (isSaved === undefined) toast('网络异常，请重试')
    return false
  })
}

on('accountReset', () => {
  waiting = undefined
  isTold = false
  saveSoon.cancel()
})
