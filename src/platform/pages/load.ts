import type { Component } from 'vue'
import type { PagePath } from '@/routes'
import { restartHere } from './address'
import { finishOpening, top, type PageEntry } from './stack'

/** Brings a page's component; nothing when the page is not built. */
export type PageLoader = (path: PagePath) => Promise<Component | undefined> | undefined

let load: PageLoader

export function loadPagesBy(given: PageLoader) {
  load = given
}

async function isServerThere(): Promise<boolean> {
  const patience = new Promise<undefined>((resolve) => void setTimeout(resolve, 6000))
  const reply = await Promise.race([fetch(location.pathname, { cache: 'no-store' }).catch(() => undefined), patience])
  return reply?.ok === true
}

/** A new release takes the files of the running one away: then only a start of the app brings the page. */
async function findCode(entry: PageEntry, isAskedFor: boolean): Promise<Component | 'missing' | 'offline' | 'outdated'> {
  const fetchCode = async () => {
    try {
      return (await load(entry.path)) ?? 'missing'
    } catch {
      return 'offline'
    }
  }
  const found = await fetchCode()
  if (found !== 'offline' || !(await isServerThere())) return found
  const second = await fetchCode()
  if (second !== 'offline') return second
  // Whoever has gone on to another page is not disturbed there.
  if (entry === top.value && (await restartHere(isAskedFor))) await new Promise(() => undefined)
  return 'outdated'
}

/** Fetches the page's code. Called when the page is first drawn, and again when the user asks for it. */
export async function loadPage(entry: PageEntry, isAskedFor = false) {
  entry.problem.value = ''
  const found = await findCode(entry, isAskedFor)
  if (typeof found !== 'string') entry.component.value = found
  else {
    entry.problem.value = found
    finishOpening(entry)
  }
}
