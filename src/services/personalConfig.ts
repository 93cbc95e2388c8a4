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
import { prepareUpdate } from './prepareUpdate'

// The server stores a user's preference tags and hidden brokers in one record, which can only be written as a whole. So all
// writes go through this file, one after another. The `user` store (`auctionTags`, `blackAgentIds`) contains the last known
// server state.

type Settings = Required<PersonalSettings>

interface TagChange {
  /** The tags as displayed before the change. `blackAgentIds` is empty, so that hidden brokers stay unchanged. */
  before: Settings
  tags: PreferenceTag[]
}

/** A change that hasn't been sent, or whose request got no response. */
let pendingChange: TagChange | undefined
/** True when the user was told that a change is still unsaved. */
let isUserTold = false
let lastStep: Promise<unknown> = Promise.resolve()

const saveDelay = 500

function runInOrder<Result>(step: () => Promise<Result>): Promise<Result> {
  const turn = lastStep.then(step)
  lastStep = turn.catch(() => undefined)
  return turn
}

function readSettings(config: UserPersonalConfig | undefined): Settings {
  const { tags, blackAgentIds } = readJson(config?.jsonData, asPersonalSettings) ?? {}
  return { tags: tags ?? [], blackAgentIds: blackAgentIds ?? '' }
}

function updateStore(settings: Settings) {
  const store = useUserStore()
  store.setAuctionTags(settings.tags)
  store.setBlackAgentIds(settings.blackAgentIds)
  store.setUserAuctionConfig(settings)
}

/** Loads the record and updates the store. The record is empty for users who have never saved one. */
async function read(): Reply<Settings> {
  const userId = currentUserId()
  const reply = userId ? await userApi.getUserPersonalConfig() : undefined
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return undefined
  const data = readSettings(reply.data)
  updateStore(data)
  return { ...reply, data }
}

/** Creates a request body with only the tags and brokers changed that `form` adds or removes. Returns undefined when `load` fails. */
const mergeSettings = (before: Settings, form: { tags: PreferenceTag[]; agents: string[] }, load = read) =>
  prepareUpdate({
    before,
    read: load,
    toFields: ({ tags, blackAgentIds }) => ({ tags, agents: splitList(blackAgentIds) }),
    editedFields: form,
    toBody: ({ tags, agents }) => ({ jsonData: JSON.stringify({ tags, blackAgentIds: agents.join(',') } satisfies Settings) }),
    noResponseText: '',
  })

/** Returns undefined when it is unknown whether the record was saved. */
async function save(...setPendingChange: Parameters<typeof mergeSettings>): Promise<boolean | undefined> {
  const userId = currentUserId()
  const config = await mergeSettings(...setPendingChange)
  const reply = config && (await userApi.setUserPersonalConfig(config))
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return reply?.message ? false : undefined
  updateStore(readSettings(config))
  return true
}

/** Loads the record and applies pending changes. Returns undefined after a failure. */
export const loadPersonalConfig = (): Promise<Settings | undefined> =>
  runInOrder(async () => {
    const reply = await read()
    const now = reply?.data
    if (!now || !pendingChange) return now
    const joined = readSettings(
      await mergeSettings(pendingChange.before, { tags: pendingChange.tags, agents: [] }, () => Promise.resolve(reply)),
    )
    pendingChange = { before: withoutBrokers(now.tags), tags: joined.tags }
    return joined
  })

/** Saves pending changes now, for a page that hides. Returns false after a failure. Without a response, the changes stay pending. */
export function flushPersonalConfig(): Promise<boolean> {
  saveSoon.cancel()
  return runInOrder(async () => {
    if (!pendingChange) return true
    const userId = currentUserId()
    const sent = pendingChange
    pendingChange = undefined
    const isSaved = await save(sent.before, { tags: sent.tags, agents: [] })
    if (isSaved) isUserTold = false
    else if (isSaved === undefined && userId && currentUserId() === userId) postpone(sent)
    return isSaved === true
  })
}

/** Keeps the change for the next save. */
function postpone({ before, tags }: TagChange) {
  pendingChange = { before, tags: pendingChange?.tags ?? tags }
  if (!isUserTold) toast('偏好标签暂未保存，稍后会自动重试')
  isUserTold = true
}

const copy = (tags: readonly PreferenceTag[]) => tags.map((tag) => ({ ...tag }))
const withoutBrokers = (tags: readonly PreferenceTag[]): Settings => ({ tags: copy(tags), blackAgentIds: '' })
const change = (tags: readonly PreferenceTag[], before: readonly PreferenceTag[]) =>
  void (pendingChange = { before: pendingChange?.before ?? withoutBrokers(before), tags: copy(tags) })

const saveSoon = createDebounce(() => void flushPersonalConfig(), saveDelay)

/** Saves at once. `before`: the tags as displayed before the change. Returns false after a failure. */
export function saveTags(tags: readonly PreferenceTag[], before: readonly PreferenceTag[]): Promise<boolean> {
  change(tags, before)
  return flushPersonalConfig()
}

/** Saves the last state of several quick taps. */
export function saveTagsSoon(tags: readonly PreferenceTag[], before: readonly PreferenceTag[]): void {
  change(tags, before)
  saveSoon()
}

export const isAgentHidden = (userId: number | string): boolean => splitList(useUserStore().blackAgentIds).includes(String(userId))

/**
 * Hides a broker's cards or shows them again. Returns false after a failure, and shows a toast.
 * `hides`: the action that the button named. The configuration may have changed while a menu was open.
 */
export function toggleHiddenAgent(userId: number | string, hides = !isAgentHidden(userId)): Promise<boolean> {
  const id = String(userId)
  return runInOrder(async () => {
    const isSaved = await save({ tags: [], blackAgentIds: hides ? '' : id }, { tags: [], agents: hides ? [id] : [] })
    // The record may have been saved although the response was lost.
    if (isSaved ?? ((await read()) && isAgentHidden(id) === hides)) return true
    if (isSaved === undefined) toast('网络异常，请重试')
    return false
  })
}

on('accountReset', () => {
  pendingChange = undefined
  isUserTold = false
  saveSoon.cancel()
})
