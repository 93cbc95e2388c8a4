import { decodeText } from '../decode'

/** Query values as callers pass them. Only this file encodes and decodes. */
export type Query = Record<string, unknown>

/** Encodes texts, numbers and booleans for an address. Objects are left out; they stay in the page entry. */
export function queryText(query: Query): string {
  return Object.entries(query)
    .filter(([, value]) => ['string', 'number', 'boolean'].includes(typeof value))
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

export function fullPathOf(path: string, query: Query): string {
  const text = queryText(query)
  return text ? `/${path}?${text}` : `/${path}`
}

/** Splits "/pages/x/index?a=1" into its path (without the slash) and its query. */
export function parseTarget(text: string): { path: string; query: Query } {
  const [route = '', ...rest] = text.trim().split('?')
  const query: Query = {}
  for (const pair of rest.join('?').split('&')) {
    const at = pair.indexOf('=')
    const key = at < 0 ? pair : pair.slice(0, at)
    if (key) query[decodeText(key)] = at < 0 ? '' : decodeText(pair.slice(at + 1))
  }
  return { path: route.replace(/^\/+/, ''), query }
}
