// The phone cuts each side of a card into parts. The 3D viewer puts them together.

/** Selects the parts that the viewer accepts: `top_small` and `top_large` if both exist, or else `top`. */
export function chooseParts<Part>(parts: Record<string, Part>): Record<string, Part> {
  const hasBoth = 'top_small' in parts && 'top_large' in parts
  const isTaken = (name: string) => (name === 'top' ? !hasBoth : hasBoth || (name !== 'top_small' && name !== 'top_large'))
  return Object.fromEntries(Object.entries(parts).filter(([name]) => isTaken(name)))
}

/** The viewer's input. Missing parts are empty texts. */
export interface Model3dConfig {
  /** Number of parts of the front; `displayMode`: of the back. */
  model: number
  displayMode: number
  imgFroUrl: Record<string, string>
  imgBacUrl: Record<string, string>
}

const noParts = { top_small: '', top_large: '', body: '', top: '' }

export const describeModel = (front: Record<string, string>, back: Record<string, string>): Model3dConfig => ({
  model: Object.keys(front).length,
  displayMode: Object.keys(back).length,
  imgFroUrl: { ...noParts, ...front },
  imgBacUrl: { ...noParts, ...back },
})
