import { drawCard, drawCardBack } from '../art/cards/index'

// Knows the cards of the seed by their look. A photo of one was cropped, marked and compressed, so that only its
// large patches of colour can be compared.

/** One for each picture that auctions and cabinets show. */
export const knownCards = 180
const [columns, rows] = [12, 16]

/** Colours on a coarse grid, around their mean: a dark photo still looks like its card. */
async function look(picture: Uint8Array, isPhoto = true): Promise<number[]> {
  const { default: sharp } = await import('sharp')
  let image = sharp(picture).rotate().flatten({ background: '#fff' })
  // A crop by hand may leave a black edge.
  if (isPhoto) image = sharp(await image.trim({ background: '#000', threshold: 40 }).png().toBuffer())
  const colours = [...(await image.resize(columns, rows, { fit: 'fill' }).removeAlpha().toColourspace('srgb').raw().toBuffer())]
  const mean = colours.reduce((sum, value) => sum + value, 0) / colours.length
  return colours.map((value) => value - mean)
}

const distance = (a: number[], b: number[]) => a.reduce((sum, value, i) => sum + (value - (b[i] ?? 0)) ** 2, 0)

interface Look {
  card: number
  colours: number[]
}

/** Small drawings: the grid is coarser still. */
const lookOf = async (card: number, svg: string): Promise<Look> => ({
  card,
  colours: await look(Buffer.from(svg.replace('width="750" height="1050"', 'width="75" height="105"')), false),
})

/** Drawing them all takes a few seconds, and few photos show a back. */
const sides = [drawCard, drawCardBack].map((draw) => {
  let looks: Promise<Look[]> | undefined
  return () => (looks ??= Promise.all(Array.from({ length: knownCards }, (_, card) => lookOf(card, draw(card)))))
})

/** Of the summed squares: as far apart as a photo and its card can be. */
const same = 400_000

/** The number of the card that a photo of its front or back shows. A photo of anything else gets the card that comes nearest. */
export async function recogniseCard(photo: Uint8Array): Promise<number> {
  const seen = await look(photo)
  let best = { card: 0, far: Infinity }
  for (const load of sides) {
    for (const { card, colours } of await load()) {
      const far = distance(seen, colours)
      if (far < best.far) best = { card, far }
    }
    if (best.far < same) break
  }
  return best.card
}
