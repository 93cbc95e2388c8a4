/** Texts from a server are not always encoded: what does not decode passes as it is. */
export function decodeText(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
