// A side of a card, taken apart by the phone. The viewer puts the parts back together in space.

/** By their names, those that the viewer takes: a large and a small top only together, and then no whole one. */
export function chooseParts<Part>(parts: Record<string, Part>): Record<string, Part> {
  const hasBoth = 'top_small' in parts && 'top_large' in parts
  const isTaken = (name: string) => (name === 'top' ? !hasBoth : hasBoth || (name !== 'top_small' && name !== 'top_large'))
  return Object.fromEntries(Object.entries(parts).filter(([name]) => isTaken(name)))
}

/** What the viewer reads; a part that is missing is an empty text. */
export interface Model3dConfig {
  /** How many parts the front has, and the back. */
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
