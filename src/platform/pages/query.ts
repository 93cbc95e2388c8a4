import type { PagePath } from '@/routes'

/** Values as callers have them; nobody but this file encodes or decodes. */
export type Query = Record<string, unknown>

/** The part of a query that an address can carry: records stay on the stack entry. */
export function queryText(query: Query): string {
  return Object.entries(query)
    .filter(([, value]) => ['string', 'number', 'boolean'].includes(typeof value))
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

export function fullPathOf(path: PagePath, query: Query): string {
  const text = queryText(query)
  return text ? `/${path}?${text}` : `/${path}`
}

/** Texts from a server are not always encoded: what does not decode passes as it is. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Splits "/pages/x/index?a=1" into its path (without the slash) and its query. */
export function parseTarget(text: string): { path: string; query: Query } {
  const [route = '', ...rest] = text.trim().split('?')
  const query: Query = {}
  for (const pair of rest.join('?').split('&')) {
    const at = pair.indexOf('=')
    const key = at < 0 ? pair : pair.slice(0, at)
    if (key) query[decode(key)] = at < 0 ? '' : decode(pair.slice(at + 1))
  }
  return { path: route.replace(/^\/+/, ''), query }
}
