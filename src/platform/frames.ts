/** Whoever frames the app can lay their own words over a button that bids. Its own pages may: a bank leads back to them. */
export function isFramedByOthers(): boolean {
  try {
    for (let frame: Window = window; frame !== frame.parent; frame = frame.parent) {
      if (frame.parent.location.origin !== location.origin) return true
    }
    return false
  } catch {
    // The browser tells nobody where a foreign page stands.
    return true
  }
}

/** Stands in the app's place there. */
export function offerOwnWindow() {
  const place = document.querySelector('#app')
  if (!place) return
  place.innerHTML =
    '<div class="no-start"><p>为了您的账户安全，请在独立窗口中使用 Tessaro。</p><p><button type="button">打开 Tessaro</button></p></div>'
  place.querySelector('button')?.addEventListener('click', () => window.open(location.href, '_blank', 'noopener'))
}
