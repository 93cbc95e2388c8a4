/**
 * True when a foreign site embeds the app: it could cover a button that bids with its own text. Frames of the same
 * origin are fine, as on the way back from a bank.
 */
export function isFramedByOthers(): boolean {
  try {
    for (let frame: Window = window; frame !== frame.parent; frame = frame.parent) {
      if (frame.parent.location.origin !== location.origin) return true
    }
    return false
  } catch {
    // The browser denies access to the address of a foreign frame.
    return true
  }
}

/** Shows a button that opens the app in its own window, instead of the app. */
export function offerOwnWindow() {
  const place = document.querySelector('#app')
  if (!place) return
  place.innerHTML =
    '<div class="no-start"><p>为了您的账户安全，请在独立窗口中使用 Tessaro。</p><p><button type="button">打开 Tessaro</button></p></div>'
  place.querySelector('button')?.addEventListener('click', () => window.open(location.href, '_blank', 'noopener'))
}
