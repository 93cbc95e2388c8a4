/** Those from outside may hold anything: only http and https lead anywhere. */
export function readWebAddress(text: string, base?: string): URL | undefined {
  try {
    const url = new URL(text, base)
    return ['http:', 'https:'].includes(url.protocol) ? url : undefined
  } catch {
    return undefined
  }
}

/** An address as it is shown: with the host that the browser opens, look-alike letters in punycode, and no sign-in name before it. */
export function showAddress(text: string): string {
  const url = readWebAddress(text)
  return url ? text.replace(/^https?:[\\/]*[^\\/?#]*/i, () => url.origin) : text
}
