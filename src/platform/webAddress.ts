/** Those from outside may hold anything: only http and https lead anywhere. */
export function readWebAddress(text: string, base?: string): URL | undefined {
  try {
    const url = new URL(text, base)
    return ['http:', 'https:'].includes(url.protocol) ? url : undefined
  } catch {
    return undefined
  }
}
