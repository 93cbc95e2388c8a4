import type { Component } from 'vue'
import type { PagePath } from '@/routes'
import { MissingCode } from '../codeFiles'
import { reportError } from '../reports'
import { isRestarted } from './address'
import { finishOpening, type PageEntry, type PageProblem } from './stack'

/** Loads the component of a page. */
export type PageLoader = (path: PagePath) => Promise<Component>

let load: PageLoader

export function setPageLoader(given: PageLoader) {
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
    // Still missing after a restart: the new release is not fully deployed yet.
    return isRestarted() ? 'updating' : 'outdated'
  }
}

/** Loaded components. A page that opens again renders at once. */
const loadedPages = new Map<PagePath, Component>()

/** Preloads the code of a page that may open soon. Fails silently. */
export async function preparePage(path: PagePath) {
  const component = await load(path).catch(() => undefined)
  if (component) loadedPages.set(path, component)
}

/** Runs when the page is first rendered, and again when the user retries. */
export async function loadPage(entry: PageEntry) {
  entry.problem.value = ''
  const found = loadedPages.get(entry.path) ?? (await findCode(entry))
  if (typeof found !== 'string') loadedPages.set(entry.path, found)
  // The user has closed the page; only its closing animation is still running.
  if (entry.closed) return
  if (typeof found !== 'string') entry.component.value = found
  else {
    entry.problem.value = found
    finishOpening(entry)
  }
}
