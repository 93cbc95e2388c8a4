import { drawCard, drawCardBack } from '../art/cards/index'

// Recognises sample cards in photos. Photos are cropped, watermarked and compressed, so only large areas of colour are
// compared.

/** Number of sample pictures that can be recognised: all those in auctions and cabinets. */
export const knownCards = 180
const [columns, rows] = [12, 16]

/** Returns the colours of a coarse grid, relative to their mean, so that the photo's brightness doesn't matter. */
async function readColours(picture: Uint8Array, isPhoto = true): Promise<number[]> {
  const { default: sharp } = await import('sharp')
  let image = sharp(picture).rotate().flatten({ background: '#fff' })
  // Removes black borders left by manual cropping.
  if (isPhoto) image = sharp(await image.trim({ background: '#000', threshold: 40 }).png().toBuffer())
  const colours = [...(await image.resize(columns, rows, { fit: 'fill' }).removeAlpha().toColourspace('srgb').raw().toBuffer())]
  const mean = colours.reduce((sum, value) => sum + value, 0) / colours.length
  return colours.map((value) => value - mean)
}

const distance = (a: number[], b: number[]) => a.reduce((sum, value, i) => sum + (value - (b[i] ?? 0)) ** 2, 0)

interface CardColours {
  card: number
  colours: number[]
}

/** Renders the drawing at a tenth of its size, which is enough for the grid. */
const readCardColours = async (card: number, svg: string): Promise<CardColours> => ({
  card,
  colours: await readColours(Buffer.from(svg.replace('width="750" height="1050"', 'width="75" height="105"')), false),
})

/** Loaders for the fronts and the backs. Lazy, because rendering takes seconds and backs are rarely needed. */
const sides = [drawCard, drawCardBack].map((draw) => {
  let loaded: Promise<CardColours[]> | undefined
  return () => (loaded ??= Promise.all(Array.from({ length: knownCards }, (_, card) => readCardColours(card, draw(card)))))
})

/** Below this distance, a photo and a card are considered the same, and the backs aren't searched. */
const sameCardDistance = 400_000

/** Returns the number of the sample card most similar to the photo. There is always a result, even if the photo shows something else. */
export async function recogniseCard(photo: Uint8Array): Promise<number> {
  const seen = await readColours(photo)
  let best = { card: 0, difference: Infinity }
  for (const load of sides) {
    for (const { card, colours } of await load()) {
      const difference = distance(seen, colours)
      if (difference < best.difference) best = { card, difference }
    }
    if (best.difference < sameCardDistance) break
  }
  return best.card
}
