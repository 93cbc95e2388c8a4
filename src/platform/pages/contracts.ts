import type { PagePath, PageTarget, routes } from '@/routes'

/**
 * What pages hand each other, for the compiler to check every `open`. A page declares its own part above its script;
 * one that does not is handed nothing.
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

/** A part of what a page has declared. */
type Declared<T, Name extends 'query' | 'sends' | 'hears', Nothing> = T extends keyof PageContracts
  ? PageContracts[T] extends Record<Name, infer Part>
    ? Part
    : Nothing
  : Nothing

/** What to open a page with. */
export type QueryOf<T extends PageTarget> = Declared<T, 'query', Record<string, never>>

/** The keys that a link may fill in. */
type LinkedKey<T> = T extends `/${infer Path extends PagePath}`
  ? (typeof routes)[Path] extends { inner: true }
    ? never
    : (typeof routes)[Path] extends { linked: readonly (infer Key)[] }
      ? Key
      : PropertyKey
  : never

/** What the page itself reads: nothing is sure to be there, and what came by a link is text. */
export type ReceivedQuery<T extends DeclaredPage> = {
  readonly [Key in keyof QueryOf<T>]?: QueryOf<T>[Key] | (Key extends LinkedKey<T> ? string : never)
}

export type SentBy<T> = Declared<T, 'sends', Record<never, never>>
export type HeardBy<T> = Declared<T, 'hears', Record<never, never>>
