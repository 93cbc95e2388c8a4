import { appMoves, isPagePath, parseTarget, type Moves } from '@/platform/pages'

interface PageAddress {
  /** Path and query. Pass only URLs that the app itself has created; for all others use `openPath`. */
  url: string
  /** Listeners for events that the opened page sends back. */
  events?: Record<string, (data: unknown) => void>
  success?(): void
}

type AnyPage = Parameters<Moves['open']>[0]
type AnyTab = Parameters<Moves['switchTab']>[0]

export async function navigateToPage({ url, events, success }: PageAddress): Promise<void> {
  const { path, query } = parseTarget(String(url))
  if (isPagePath(path) && (await appMoves.open(`/${path}` as AnyPage, query, { events }))) success?.()
}

export async function switchToTab({ url, success }: Omit<PageAddress, 'events'>): Promise<void> {
  const { path, query } = parseTarget(String(url))
  if (isPagePath(path) && (await appMoves.switchTab(`/${path}` as AnyTab, query))) success?.()
}
