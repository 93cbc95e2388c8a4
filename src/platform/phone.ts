/** The error reporter of the phone; a browser has its console. */
export function reportError(error: unknown, extra?: Record<string, unknown>) {
  console.error(error, extra ?? '')
}
