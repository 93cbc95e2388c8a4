/**
 * How much of the app the on-screen keyboard covers, in px: before the next frame, and at each change. Returns what ends it.
 * 0 where the browser makes the app smaller instead.
 */
export function onKeyboardHeight(changed: (height: number) => void): () => void {
  const view = typeof window === 'undefined' ? null : window.visualViewport
  if (!view) return () => undefined
  // A page that is zoomed in is not covered.
  const measure = () => changed(view.scale > 1 ? 0 : Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop)))
  view.addEventListener('resize', measure)
  view.addEventListener('scroll', measure)
  // Asked at once, the browser would lay out a page that is still being built.
  const first = requestAnimationFrame(measure)
  return () => {
    cancelAnimationFrame(first)
    view.removeEventListener('resize', measure)
    view.removeEventListener('scroll', measure)
  }
}

/** Not where it only takes over the word that the keyboard composes: Safari has ended that by then, and tells it by the key's old number alone. */
export const isEnter = ({ key, isComposing, keyCode }: KeyboardEvent) => key === 'Enter' && !isComposing && keyCode !== 229
