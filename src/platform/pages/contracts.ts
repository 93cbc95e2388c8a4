import type { PagePath, PageTarget, routes } from '@/routes'

/**
 * Types of the data that pages exchange, so that the compiler checks every `open`. A page declares its part above its
 * script. Pages without a declaration receive no data.
 *
 *     <script lang="ts">
 *     declare module '@/platform/pages/contracts' {
 *       interface PageContracts {
 *         '/pages/cardCabinet/3dModel': {
 *           query: { cabinetId: number }
 *           sends: { setModelJson: { json: string } }    // to its opener
 *           hears: { initModelJson: { json: string } }   // from its opener
 *         }
 *       }
 *     }
 *     </script>
 */
// oxlint-disable-next-line typescript/no-empty-interface
export interface PageContracts {}

export type DeclaredPage = keyof PageContracts & PageTarget

/** One part of a page's declaration, or `Nothing` without one. */
type Declared<T, Name extends 'query' | 'sends' | 'hears', Nothing> = T extends keyof PageContracts
  ? PageContracts[T] extends Record<Name, infer Part>
    ? Part
    : Nothing
  : Nothing

/** The query needed to open a page. */
export type QueryOf<T extends PageTarget> = Declared<T, 'query', Record<string, never>>

/** The query keys that a link may set. */
type LinkedKey<T> = T extends `/${infer Path extends PagePath}`
  ? (typeof routes)[Path] extends { inner: true }
    ? never
    : (typeof routes)[Path] extends { linked: readonly (infer Key)[] }
      ? Key
      : PropertyKey
  : never

/** The query as the page receives it. Any value may be missing, and values from a link are text. */
export type ReceivedQuery<T extends DeclaredPage> = {
  readonly [Key in keyof QueryOf<T>]?: QueryOf<T>[Key] | (Key extends LinkedKey<T> ? string : never)
}

export type SentBy<T> = Declared<T, 'sends', Record<never, never>>
export type HeardBy<T> = Declared<T, 'hears', Record<never, never>>
