import type { PagePath, PageTarget, routes } from '@/routes'
import type { Query } from './query'

/**
 * What pages hand each other. A page declares its own part above its script, and from then on the compiler checks
 * every `open`; until then its query may hold anything.
 *
 *     <script lang="ts">
 *     declare module '@/platform/pages/contracts' {
 *       interface PageContracts {
 *         '/pages/cardCabinet/3dModel': {
 *           query: { cabinetId: number }
 *           sends: { setModelJson: { json: string } }    // to the page that opened it
 *           hears: { initModelJson: { json: string } }   // from the page that opened it
 *         }
 *       }
 *     }
 *     </script>
 */
// oxlint-disable-next-line typescript/no-empty-interface
export interface PageContracts {}

export type DeclaredPage = keyof PageContracts & PageTarget

type Section<T, Name extends string, Undeclared> = T extends keyof PageContracts
  ? PageContracts[T] extends Record<Name, infer Declared>
    ? Declared
    : Record<never, never>
  : Undeclared

/** What to open a page with. */
export type QueryOf<T extends PageTarget> = T extends keyof PageContracts
  ? PageContracts[T] extends { query: infer Declared }
    ? Declared
    : Record<string, never>
  : Query

/** The keys that a link may fill in. */
type LinkedKey<T> = T extends `/${infer Path extends PagePath}`
  ? (typeof routes)[Path] extends { inner: true }
    ? never
    : (typeof routes)[Path] extends { linked: readonly (infer Key)[] }
      ? Key
      : PropertyKey
  : never

/** What the page itself reads: nothing is sure to be there, and what came by a link is text. */
export type ReceivedQuery<T extends PageTarget> = T extends keyof PageContracts
  ? { readonly [Key in keyof QueryOf<T>]?: QueryOf<T>[Key] | (Key extends LinkedKey<T> ? string : never) }
  : Query

export type SentBy<T> = Section<T, 'sends', Record<string, unknown>>
export type HeardBy<T> = Section<T, 'hears', Record<string, unknown>>
