/** Called when the browser unloads the app. A page that the browser keeps for going back doesn't count. */
export function onAppExit(ended: () => void) {
  addEventListener('pagehide', ({ persisted }) => persisted || ended())
}
