/** Parses an address. Returns nothing for any protocol but http and https, because untrusted addresses could run scripts. */
export function readWebAddress(text: string, base?: string): URL | undefined {
  try {
    const url = new URL(text, base)
    return ['http:', 'https:'].includes(url.protocol) ? url : undefined
  } catch {
    return undefined
  }
}

/** Formats an address for display with the real host: look-alike letters become punycode, and user names before the host are removed. */
export function showAddress(text: string): string {
  const url = readWebAddress(text)
  return url ? text.replace(/^https?:[\\/]*[^\\/?#]*/i, () => url.origin) : text
}
