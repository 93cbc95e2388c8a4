import { toast } from '@/platform/dialogs'
import { on } from '@/platform/events'
import { asPersonalSettings } from '@/serve/records/preferences'
import { userApi, type PersonalSettings, type PreferenceTag } from '@/serve/user'
import { currentUserId } from '@/utils/account'
import { splitList } from '@/utils/lists'
import { readJson } from '@/utils/records'
import { createDebounce } from '@/utils/timing'
import { useUserStore } from '@/store/user'

// A user's preference tags and hidden brokers lie in one record on the server that can only be written whole.
// So everybody writes it through here: only after it was read for this account, and one step after the other.
// The `user` store (`auctionTags`, `blackAgentIds`) holds what the server has.

type Settings = Required<PersonalSettings>

/** Whose configuration the store holds. */
let owner = 0
/** Changed here, and not yet on its way; or on its way, and never answered. */
let waiting: PersonalSettings = {}
/** The user knows that something waits. */
let isTold = false
let lastTurn: Promise<unknown> = Promise.resolve()

const saveDelay = 500

function takeTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const turn = lastTurn.then(step)
  lastTurn = turn.catch(() => undefined)
  return turn
}

function keep({ tags, blackAgentIds }: Settings) {
  const store = useUserStore()
  store.setAuctionTags(tags)
  store.setBlackAgentIds(blackAgentIds)
  store.setUserAuctionConfig({ tags, blackAgentIds })
}

const known = (): Settings => ({ tags: useUserStore().auctionTags, blackAgentIds: useUserStore().blackAgentIds })

/** Tags that were made before the first answer came join those of the server. */
const joinTags = (own: PreferenceTag[], others: PreferenceTag[]) => [...own, ...others.filter(({ name }) => !own.some((tag) => tag.name === name))]

async function read(): Promise<boolean> {
  const userId = currentUserId()
  if (!userId) return false
  const reply = await userApi.getUserPersonalConfig()
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return false
  const { tags, blackAgentIds } = readJson(reply.data?.jsonData, asPersonalSettings) ?? {}
  if (owner !== userId && waiting.tags) waiting.tags = joinTags(waiting.tags, tags ?? [])
  owner = userId
  keep({ tags: tags ?? [], blackAgentIds: blackAgentIds ?? '' })
  return true
}

const isKnown = async () => (owner !== 0 && owner === currentUserId()) || read()

/** Nothing: there was no answer. */
async function write(change: PersonalSettings): Promise<boolean | undefined> {
  const userId = currentUserId()
  const settings = { ...known(), ...change }
  const reply = await userApi.setUserPersonalConfig({ jsonData: JSON.stringify(settings) })
  if (reply?.resultCode !== 200 || currentUserId() !== userId) return reply?.message ? false : undefined
  keep(settings)
  return true
}

/** It goes out again with the next change, or when the page hides. */
function postpone(change: PersonalSettings) {
  waiting = { ...change, ...waiting }
  if (!isTold) toast('偏好标签暂未保存，稍后会自动重试')
  isTold = true
}

/** Reads it anew. Changes that wait to be saved win over what the server says; nothing when it cannot be read. */
export const loadPersonalConfig = (): Promise<Settings | undefined> =>
  takeTurn(async () => ((await read()) ? { ...known(), ...waiting } : undefined))

/** Sends waiting changes now: for a page that hides. False when they were not saved; without an answer they go on waiting. */
export function flushPersonalConfig(): Promise<boolean> {
  saveSoon.cancel()
  return takeTurn(async () => {
    if (!waiting.tags) return true
    const userId = currentUserId()
    const isReady = await isKnown()
    const change = waiting
    waiting = {}
    const isSaved = isReady ? await write(change) : undefined
    if (isSaved) isTold = false
    else if (isSaved === undefined && userId && currentUserId() === userId) postpone(change)
    return isSaved === true
  })
}

const saveSoon = createDebounce(() => void flushPersonalConfig(), saveDelay)

/** For one change at a time. False when it was not saved. */
export function saveTags(tags: PreferenceTag[]): Promise<boolean> {
  waiting = { tags: tags.map((tag) => ({ ...tag })) }
  return flushPersonalConfig()
}

/** For quick taps: saves the last state once they are over. */
export function saveTagsSoon(tags: PreferenceTag[]): void {
  waiting = { tags: tags.map((tag) => ({ ...tag })) }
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
    // Another phone may have hidden others meanwhile.
    if (await read()) {
      if (isAgentHidden(id) === hides) return true
      const others = splitList(known().blackAgentIds).filter((other) => other !== id)
      const isSaved = await write({ blackAgentIds: (hides ? [...others, id] : others).join(',') })
      // Only the reply may have been lost.
      if (isSaved ?? ((await read()) && isAgentHidden(id) === hides)) return true
      if (isSaved === false) return false
    }
    toast('网络异常，请重试')
    return false
  })
}

on('accountReset', () => {
  owner = 0
  waiting = {}
  isTold = false
  saveSoon.cancel()
})
