/*
 * Prepares what the design of a card needs: a palette, a kit, foil fills, and functions that
 * return markup for the figure and the marks. `createSheet` draws the subject once, and `figure`
 * then scales and places that drawing. Gradients, patterns and clip paths gather in a shared list
 * while the design is being built, so `finish` has to be called last to put them all into the
 * card.
 */
import { drawCar } from './car'
import { drawCreature } from './creatures'
import type { CardFacts, Parallel } from './facts'
import { drawAthlete, type Kit } from './figure'
import { letter, sign, type LetterStyle } from './letters'
import { createSeries, pick, round } from './numbers'

// Elements that all designs use: colours, foil, the figure, and marks that only some cards have.

interface Palette {
  dark: string
  main: string
  bright: string
  pale: string
  jersey: string
  trim: string
}

/**
 * Jersey and trim also colour the athlete or the car, through the kit.
 */
const palettes: Palette[] = [
  { dark: '#04363F', main: '#08818A', bright: '#46D5CB', pale: '#DDF7F3', jersey: '#F4F7F8', trim: '#E8583A' },
  { dark: '#3D0A1E', main: '#B81D3B', bright: '#FF7A59', pale: '#FFE9DD', jersey: '#1C2340', trim: '#FFC845' },
  { dark: '#0E1740', main: '#2746B5', bright: '#5FA8FF', pale: '#E1ECFF', jersey: '#FFC72E', trim: '#17235E' },
  { dark: '#22104A', main: '#6A35C9', bright: '#C583FF', pale: '#F0E4FF', jersey: '#2BC7B0', trim: '#FFFFFF' },
  { dark: '#4A1B05', main: '#E0641B', bright: '#FFC04D', pale: '#FFF0D6', jersey: '#20396B', trim: '#FFFFFF' },
  { dark: '#06301F', main: '#17794B', bright: '#7BDB74', pale: '#E6F7DD', jersey: '#FFF6DC', trim: '#D6342C' },
  { dark: '#0A2F52', main: '#1F8FD1', bright: '#8BE0FF', pale: '#E3F6FF', jersey: '#E23B4E', trim: '#FFFFFF' },
  { dark: '#14151C', main: '#3A3F52', bright: '#E9B949', pale: '#F4EEDC', jersey: '#D83A34', trim: '#F7E3A4' },
  { dark: '#45093C', main: '#D1287F', bright: '#FF9AC0', pale: '#FFE6F0', jersey: '#FFFFFF', trim: '#3B2FA0' },
  { dark: '#0B2B33', main: '#2D6E7E', bright: '#F2C879', pale: '#F8F0DF', jersey: '#B5302A', trim: '#F7E7C2' },
]

/**
 * Colours from one end of the gradient to the other. Each list needs at least two, because `fade`
 * divides by the length minus 1.
 */
const foils: Record<Parallel, string[]> = {
  Base: ['#FFFFFF', '#F4F5F8', '#FFFFFF'],
  Silver: ['#EEF3FB', '#AEBBD3', '#F9E4F3', '#A9DDEA', '#FFFBE0', '#B7B6DC', '#F7FAFF', '#9FB0C8'],
  'Red Wave': ['#7D0A1F', '#F0485A', '#FFC9C2', '#C4152F', '#FF9383', '#8E0D24'],
  'Blue Shimmer': ['#0B2C7C', '#3F8DFF', '#C5E9FF', '#1D55D0', '#7FC4FF', '#0C2F86'],
  'Green Scale': ['#07492C', '#2DB865', '#D2F7B4', '#128046', '#84E07B', '#0A5533'],
  'Purple Ice': ['#35107A', '#9A5BFF', '#EAD3FF', '#6427CE', '#C79BFF', '#3C1488'],
  Gold: ['#7C5310', '#F0C04A', '#FFF6C9', '#C58F22', '#FFE187', '#8E6114'],
  Black: ['#0B0B10', '#3C3B48', '#C9A95B', '#17161D', '#4B4959', '#0B0B10'],
}

/** One tile of each parallel's foil pattern. */
const textures: Record<Parallel, [width: number, height: number, tile: string]> = {
  Base: [60, 60, ''],
  Silver: [44, 44, '<path d="M-11 33L33 -11M11 55L55 11" stroke="#fff" stroke-width="9" opacity=".16"/>'],
  'Red Wave': [
    120,
    44,
    '<path d="M0 12Q30 -14 60 12T120 12M0 34Q30 8 60 34T120 34" fill="none" stroke="#fff" stroke-width="7" opacity=".2"/>',
  ],
  'Blue Shimmer': [
    70,
    70,
    '<path d="M18 4L22 18L36 22L22 26L18 40L14 26L0 22L14 18ZM54 38L56 48L66 50L56 52L54 62L52 52L42 50L52 48Z" fill="#fff" opacity=".26"/>',
  ],
  'Green Scale': [
    56,
    56,
    '<path d="M0 0A28 28 0 0 0 56 0M-28 28A28 28 0 0 0 28 28A28 28 0 0 0 84 28" fill="none" stroke="#fff" stroke-width="5" opacity=".22"/>',
  ],
  'Purple Ice': [
    130,
    130,
    '<path d="M0 0L52 26L20 74ZM52 26L130 0L92 58ZM20 74L92 58L60 130ZM92 58L130 130L60 130Z" fill="#fff" opacity=".17"/><path d="M0 0L20 74L0 130ZM130 0L92 58L130 96Z" fill="#fff" opacity=".08"/>',
  ],
  Gold: [36, 36, '<path d="M18 2L34 18L18 34L2 18Z" fill="none" stroke="#FFF3B8" stroke-width="3" opacity=".34"/>'],
  Black: [50, 50, '<path d="M0 50L50 0M-5 5L5 -5M45 55L55 45" stroke="#E3C272" stroke-width="3" opacity=".4"/>'],
}

interface FigurePlace {
  /** Centre of the field that the figure fills. */
  x: number
  y: number
  width: number
  height: number
  outline?: string
  /** Colour of an enlarged shadow behind the figure. */
  ghost?: string
}

/**
 * Follows from what `createSheet` returns, so a new member there is available to designs without a
 * separate declaration.
 */
export type Sheet = ReturnType<typeof createSheet>

/**
 * The same number and facts give the same sheet, as all choices come from `n` or the seeded
 * series.
 */
export function createSheet(n: number, facts: CardFacts) {
  // Designs receive this series as `next`, after the kit has used two values. Another call in here
  // would shift every choice a design makes.
  const next = createSeries(n + 5000)
  // Ten numbers in a row, such as 0 to 9, use all ten palettes, because 7 and 10 share no factor.
  // The next ten start one palette further on: 10 gives index 71, which wraps to 1.
  const palette = pick(palettes, n * 7 + Math.floor(n / 10))
  // Numbers run from 1 to 50, and 45 percent of the figures are mirrored.
  const kit: Kit = { jersey: palette.jersey, trim: palette.trim, number: String(1 + Math.floor(next() * 50)), mirrored: next() < 0.45 }
  const defs: string[] = []
  const gradients = new Set<string>()
  // Ids apply to a whole document, so the card's number keeps different cards on one page apart.
  // Card 12 has `c12foil`, for example.
  const id = (name: string) => `c${n}${name}`

  /** Returns a linear gradient, by default from the top left to the bottom right. */
  const fade = (name: string, colors: string[], direction = 'x2="1" y2="1"') => {
    // A name is defined once. A later call with the same name returns the first gradient, even if
    // its colours or direction differ.
    if (!gradients.has(name)) {
      gradients.add(name)
      // Spreads the colours evenly: three of them stop at 0, 50 and 100 percent.
      const stops = colors.map((color, i) => `<stop offset="${round((i / (colors.length - 1)) * 100)}%" stop-color="${color}"/>`)
      defs.push(`<linearGradient id="${id(name)}" ${direction}>${stops.join('')}</linearGradient>`)
    }
    return `url(#${id(name)})`
  }
  const foil = fade('foil', foils[facts.parallel])
  const [tileWidth, tileHeight, tile] = textures[facts.parallel]
  // Base cards get a pattern too, but its tile is empty and `texture` below returns `none` for
  // them.
  defs.push(`<pattern id="${id('tex')}" width="${tileWidth}" height="${tileHeight}" patternUnits="userSpaceOnUse">${tile}</pattern>`)

  const drawing =
    facts.sport === 'Creatures'
      ? drawCreature(facts.player)
      : facts.sport === 'Racing'
        ? drawCar(kit)
        : drawAthlete(facts.sport, facts.athlete, kit, n + Math.floor(n / 13))

  return {
    n,
    facts,
    palette,
    kit,
    next,
    foil,
    /** Fill with the parallel's pattern. Base cards have none. */
    texture: tile ? `url(#${id('tex')})` : 'none',
    fade,
    /** Clips `content` to a shape. */
    clip(name: string, shape: string, content: string) {
      // Unlike `fade`, this adds a definition on every call, so each name may be used only once
      // per card.
      defs.push(`<clipPath id="${id(name)}">${shape}</clipPath>`)
      return `<g clip-path="url(#${id(name)})">${content}</g>`
    },
    // Fits the drawing into the field without distorting it, and draws from back to front: shadow,
    // a car's number, outline, picture.
    figure({ x, y, width, height, outline = '#fff', ghost }: FigurePlace) {
      const { left, top, right, bottom } = drawing.box
      const isCar = facts.sport === 'Racing'
      // The smaller ratio wins. A box of 60 by 80 in a field of 600 by 600 gets 7.5, not 10. Cars
      // may be 16 percent wider than their field.
      const scale = Math.min((width * (isCar ? 1.16 : 1)) / (right - left), height / (bottom - top))
      const side = kit.mirrored ? -1 : 1
      const path = drawing.shapes.map(([shape]) => shape).join('')
      // SVG applies these from right to left: the box's centre moves to the origin, then the
      // drawing is scaled and flipped, rotated, and moved into place. Centring first keeps a
      // mirrored figure in its field. `factor` is 1 for the figure itself.
      const place = (factor: number) =>
        `transform="translate(${round(x)} ${round(y + (isCar ? height * 0.14 : 0))}) rotate(${isCar ? -9 * side : 0}) scale(${(scale * factor * side).toFixed(3)} ${(scale * factor).toFixed(3)}) translate(${round(-(left + right) / 2)} ${round(-(top + bottom) / 2)})"`
      const shadow = ghost ? `<path d="${path}" fill="${ghost}" ${place(1.32)}/>` : ''
      // The stroke is scaled together with the drawing, so dividing by the scale keeps it about 16
      // wide on the card. Half of that shows outside the shapes.
      const edge = round(16 / scale)
      // A car's number stands behind the car and outside its group, so it is neither flipped nor
      // rotated.
      const start = isCar
        ? letter(kit.number, x, y - height * 0.05, height * 0.36, {
            color: kit.jersey,
            outline,
            anchor: 'middle',
            weight: 0.22,
            slant: 0.2,
          })
        : ''
      return `${shadow}${start}<g ${place(1)}><path d="${path}" fill="${outline}" stroke="${outline}" stroke-width="${edge}" stroke-linejoin="round"/>${drawing.details}</g>`
    },
    letter,
    /** Draws the player's name. */
    name(x: number, y: number, height: number, style: LetterStyle) {
      // The caller's style comes last, so it can replace the default weight.
      return letter(facts.player, x, y, height, { weight: 0.2, ...style })
    },
    rookie(x: number, y: number, size = 1) {
      // Marks that a card does not have become empty strings, so designs can insert them without
      // checking.
      if (!facts.rookie) return ''
      return `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-46 -44H46V14Q46 40 0 58Q-46 40 -46 14Z" fill="#fff"/><path d="M-38 -36H38V12Q38 33 0 48Q-38 33 -38 12Z" fill="#E5322D"/>${letter('RC', 0, 20, 42, { color: '#fff', weight: 0.22, anchor: 'middle' })}</g>`
    },
    serial(x: number, y: number, color: string, anchor: LetterStyle['anchor'] = 'middle') {
      return facts.serial ? letter(facts.serial, x, y, 25, { color, anchor, weight: 0.15 }) : ''
    },
    /** Draws the signature on a light background, centred at `x` and `y`. */
    autograph(x: number, y: number, width = 470) {
      if (!facts.autograph) return ''
      // `fade` makes only linear gradients, so this radial one is added by hand. It uses the same
      // set of names, so `glow` can't serve as a name for `fade`.
      if (!gradients.has('glow')) {
        gradients.add('glow')
        defs.push(
          `<radialGradient id="${id('glow')}"><stop offset="45%" stop-color="#fff" stop-opacity=".94"/><stop offset="100%" stop-color="#fff" stop-opacity="0"/></radialGradient>`,
        )
      }
      // Blue is listed twice, so every second card has it.
      const ink = pick(['#1B3FB8', '#15171F', '#1B3FB8', '#6B1FA8'], n)
      // The signature starts 0.46 of the width left of the centre and spans 0.94 of it. Its
      // baseline is 18 below `y`, which centres the letters on the glow.
      return `<ellipse cx="${x}" cy="${y}" rx="${width * 0.7}" ry="96" fill="url(#${id('glow')})"/>${sign(facts.player, x - width * 0.46, y + 18, width * 0.94, ink, n)}`
    },
    finish(content: string) {
      // Must come before `defs` is joined, as it adds a definition itself. The gloss then covers
      // the whole card, on top of its content.
      const gloss = fade('gloss', [
        'rgba(255,255,255,0)',
        'rgba(255,255,255,0)',
        'rgba(255,255,255,.2)',
        'rgba(255,255,255,.03)',
        'rgba(255,255,255,0)',
        'rgba(255,255,255,.1)',
        'rgba(255,255,255,0)',
      ])
      return `<defs>${defs.join('')}</defs>${content}<rect width="750" height="1050" fill="${gloss}"/>`
    },
  }
}
