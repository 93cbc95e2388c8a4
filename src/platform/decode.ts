/** Decodes URL encoding. Text from a server isn't always encoded: returns it unchanged when decoding fails. */
export function decodeText(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
