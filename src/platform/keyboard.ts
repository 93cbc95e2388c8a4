/**
 * Calls `changed` with the height in px that the on-screen keyboard covers, once before the next frame and then at
 * each change. The height is 0 where the browser shrinks the page instead. Returns a function that stops it.
 */
export function onKeyboardHeight(changed: (height: number) => void): () => void {
  const view = typeof window === 'undefined' ? null : window.visualViewport
  if (!view) return () => undefined
  // The viewport is also smaller when the user has zoomed in.
  const measure = () => changed(view.scale > 1 ? 0 : Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop)))
  view.addEventListener('resize', measure)
  view.addEventListener('scroll', measure)
  // Measuring at once would force a layout of an unfinished page.
  const first = requestAnimationFrame(measure)
  return () => {
    cancelAnimationFrame(first)
    view.removeEventListener('resize', measure)
    view.removeEventListener('scroll', measure)
  }
}

/**
 * True for Enter, but not when it confirms a word in an input method. Safari ends the composition before the event;
 * there only `keyCode` 229 tells.
 */
export const isEnter = ({ key, isComposing, keyCode }: KeyboardEvent) => key === 'Enter' && !isComposing && keyCode !== 229
