/** No two are alike. Browsers have `crypto.randomUUID` only on pages served safely, and a phone in the same network opens the sandbox over plain http. */
export const createId = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(16).padStart(8, '0')).join('')
