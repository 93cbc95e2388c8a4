import type { Component } from 'vue'
import type { PagePath } from '@/routes'
import { MissingCode } from '../files'
import { reportError } from '../reports'
import { isRestarted } from './address'
import { finishOpening, type PageEntry, type PageProblem } from './stack'

/** Brings a page's component. */
export type PageLoader = (path: PagePath) => Promise<Component>

let load: PageLoader

export function loadPagesBy(given: PageLoader) {
  load = given
}

async function findCode({ path }: PageEntry): Promise<Component | PageProblem> {
  try {
    return await load(path)
  } catch (error) {
    if (!(error instanceof MissingCode)) {
      reportError(error)
      return 'broken'
    }
    if (!error.needsRestart) return 'offline'
    // A start that did not bring it either came too early: the release is still on its way.
    return isRestarted() ? 'updating' : 'outdated'
  }
}

/** A page that was opened before stands in the first frame. */
const arrived = new Map<PagePath, Component>()

/** Fetches the code of a page that somebody may open soon. Nobody waits for it. */
export async function preparePage(path: PagePath) {
  const component = await load(path).catch(() => undefined)
  if (component) arrived.set(path, component)
}

/** Fetches the page's code. Called when the page is first drawn, and again when the user asks for it. */
export async function loadPage(entry: PageEntry) {
  entry.problem.value = ''
  const found = arrived.get(entry.path) ?? (await findCode(entry))
  if (typeof found !== 'string') arrived.set(entry.path, found)
  // Closed meanwhile: only its frame still slides away.
  if (entry.closed) return
  if (typeof found !== 'string') entry.component.value = found
  else {
    entry.problem.value = found
    finishOpening(entry)
  }
}
