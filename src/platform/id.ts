/** A random unique id. `crypto.randomUUID` exists only on secure pages, and phones open the sandbox over plain http. */
export const createId = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(16).padStart(8, '0')).join('')
