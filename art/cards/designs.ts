/*
 * Paints the front of a card in one of twelve layouts. Each design reads the colours, facts and
 * kit from the sheet, asks the sheet for shared parts such as the figure, the name, the autograph
 * and the serial, and joins everything into one SVG string. The order of joining is the order of
 * painting, so moving a line changes what covers what. Some designs also draw numbers from the
 * sheet's series, where the order of the calls decides the picture. The list at the end ties a
 * design to its set by position.
 */
import { at, pick, round, type Point } from './numbers'
import type { Sheet } from './sheet'

// Each card set has a design, drawn on a field of 750 × 1050 units.

type Design = (sheet: Sheet) => string

/**
 * In these three helpers `extra` is raw attribute text, put into the tag as it stands.
 */
const rect = (x: number, y: number, width: number, height: number, fill: string, extra = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${extra}/>`
const path = (d: string, fill: string, extra = '') => `<path d="${d}" fill="${fill}" ${extra}/>`
const lines = (d: string, color: string, width: number, extra = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" ${extra}/>`

/** Path of `count` rays around a point. `share`: the part of each sector that the ray fills. */
function rays(x: number, y: number, count: number, radius: number, share = 0.5) {
  // Point on the circle after a number of turns, clockwise from the top: 0 is straight up and 0.25
  // is to the right, since y grows downwards.
  const on = (turns: number) => `${round(x + Math.sin(turns * 2 * Math.PI) * radius)} ${round(y - Math.cos(turns * 2 * Math.PI) * radius)}`
  // Each sector begins with a ray and ends with a gap. With 26 rays and a share of 0.42, a ray
  // covers about 5.8 of the 13.8 degrees in its sector.
  return Array.from({ length: count }, (_, i) => `M${x} ${y}L${on(i / count)}L${on((i + share) / count)}Z`).join('')
}

const prime: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // A rectangle with its upper right and lower left corners cut off by 70 units. The same path
  // clips the picture and is stroked as its border, so the two stay aligned.
  const window = 'M40 40H640L710 110V1010H110L40 940Z'
  // Everything here is cut to the window, the figure included. The slanted dark panel comes after
  // the figure and hides its lower end, and the last path lays a strip of foil, 14 units high,
  // along the panel's upper edge.
  const inside = s.clip(
    'w',
    path(window, '#000'),
    rect(40, 40, 670, 970, s.fade('g', [bright, main, dark], 'x2=".3" y2="1"')) +
      path(rays(375, 430, 26, 900, 0.42), '#fff', 'opacity=".13"') +
      rect(40, 40, 670, 970, s.texture) +
      `<circle cx="375" cy="430" r="285" fill="none" stroke="${pale}" stroke-width="26" opacity=".35"/>` +
      s.figure({ x: 375, y: 445, width: 610, height: 730, ghost: 'rgba(0,0,0,.12)' }) +
      path('M40 800L710 730V1010H40Z', dark) +
      path('M40 800L710 730V744L40 814Z', s.foil),
  )
  // The foil fills the whole card first and stays visible as a frame around the window. The
  // autograph and the labels come after the clipped picture, so the window doesn't cut them.
  return (
    rect(0, 0, 750, 1050, s.foil) +
    lines(window, dark, 5) +
    inside +
    s.name(375, 925, 74, { color: '#fff', anchor: 'middle', maxWidth: 590, slant: 0.16 }) +
    s.letter(`${s.facts.sport}  ${s.facts.set}`, 375, 976, 26, { color: bright, anchor: 'middle', weight: 0.14 }) +
    s.autograph(375, 782) +
    s.letter(s.facts.brand, 66, 104, 36, { color: '#fff', weight: 0.2, slant: 0.2 }) +
    s.serial(684, 150, '#fff', 'end') +
    s.rookie(640, 790)
  )
}

const heritage: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // The two rings below repeat this centre; the cream one also repeats the radii, and its stroke
  // of 16 lies half inside and half outside, covering the cut edge of the clip.
  const oval = '<ellipse cx="375" cy="440" rx="300" ry="375"/>'
  // A Base card gets plain cream where other parallels show foil. The figure is painted outside
  // the clip and after the rings, so it may overlap the oval's border. The dark ribbon ends
  // precede the curved band, which covers their inner parts.
  return (
    rect(0, 0, 750, 1050, s.facts.parallel === 'Base' ? '#F3E7CC' : s.foil) +
    rect(26, 26, 698, 998, '#F8EFD9') +
    rect(40, 40, 670, 970, main, `stroke="${dark}" stroke-width="5"`) +
    rect(40, 40, 670, 970, s.texture) +
    s.clip(
      'o',
      oval,
      rect(0, 0, 750, 1050, pale) + path(rays(375, 560, 18, 800), bright, 'opacity=".75"') + path('M0 720Q375 640 750 720V900H0Z', main),
    ) +
    `<ellipse cx="375" cy="440" rx="300" ry="375" fill="none" stroke="#F8EFD9" stroke-width="16"/><ellipse cx="375" cy="440" rx="286" ry="361" fill="none" stroke="${dark}" stroke-width="4"/>` +
    s.figure({ x: 375, y: 440, width: 600, height: 700, outline: '#FFFAEC' }) +
    s.autograph(375, 748) +
    path('M20 850L70 830V940L20 960L44 905ZM730 850L680 830V940L730 960L706 905Z', dark) +
    path('M58 816Q375 776 692 816V936Q375 896 58 936Z', '#F8EFD9', `stroke="${dark}" stroke-width="5"`) +
    s.name(375, 894, 62, { color: dark, anchor: 'middle', maxWidth: 560, weight: 0.22 }) +
    s.letter(`${s.facts.sport}  ${s.facts.year}`, 375, 985, 30, { color: '#F8EFD9', anchor: 'middle' }) +
    s.letter(`${s.facts.brand}`, 64, 94, 30, { color: '#F8EFD9' }) +
    s.serial(686, 94, '#F8EFD9', 'end') +
    s.rookie(640, 742)
  )
}

const nightline: Design = (s) => {
  const { dark, bright, main, pale } = s.palette
  // Fifteen lines fan out from one point at (375, 600) and meet the lower edge 190 apart. The
  // cross lines lie 50, 62, 78 and 100 apart, growing towards the viewer, which makes the flat
  // grid look like a receding floor.
  const floor =
    Array.from({ length: 15 }, (_, i) => `M375 600L${(i - 7) * 190 + 375} 1050`).join('') +
    [640, 690, 752, 830, 930].map((y) => `M0 ${y}H750`).join('')
  // Thirteen blocks, 50 wide and 60 apart, stand on the horizon at y 640. With next() at 0.5 a
  // tower is 110 + 145 = 255 high and its top lies at 385.
  const towers = Array.from({ length: 13 }, (_, i) => {
    const height = 110 + s.next() * 290
    return `M${i * 60 - 10} 640V${round(640 - height)}H${i * 60 + 40}V640Z`
  }).join('')
  // Stacks three strokes of the same path: wide and faint, narrower and stronger, then a thin
  // white core. The core has to come last or the glow would dull it.
  const neon = (d: string, color: string) =>
    lines(d, color, 26, 'opacity=".22" stroke-linejoin="round"') +
    lines(d, color, 13, 'opacity=".45" stroke-linejoin="round"') +
    lines(d, '#fff', 5, 'stroke-linejoin="round"')
  // The towers follow the sun so that they stand in front of it, and the dark floor goes down
  // before its grid. The second dark strip, from 872, covers the lower end of the neon frame's
  // surroundings and the figure to make room for the name.
  return (
    rect(0, 0, 750, 1050, s.fade('g', ['#070812', dark, main], 'x2="0" y2="1"')) +
    `<circle cx="375" cy="430" r="250" fill="${s.fade('sun', [bright, s.palette.trim], 'x2="0" y2="1"')}" opacity=".9"/>` +
    path(towers, '#090A16', 'opacity=".75"') +
    rect(0, 640, 750, 410, '#090A16') +
    lines(floor, bright, 3, 'opacity=".6"') +
    rect(0, 0, 750, 1050, s.texture) +
    neon('M60 60H690V860H60Z', bright) +
    s.figure({ x: 375, y: 470, width: 640, height: 760, outline: pale }) +
    s.autograph(375, 770) +
    rect(0, 872, 750, 178, '#090A16') +
    rect(0, 872, 750, 8, s.foil) +
    s.name(375, 962, 72, { color: '#fff', anchor: 'middle', maxWidth: 640, slant: 0.1 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}`, 375, 1014, 28, { color: bright, anchor: 'middle' }) +
    s.serial(664, 118, '#fff', 'end') +
    s.rookie(116, 812)
  )
}

const firstEdition: Design = (s) => {
  const { main, bright, dark } = s.palette
  // Creature names are a single word, so `last` is empty for them and the sideways name below
  // falls back to `first`.
  const [first = '', last = ''] = s.facts.player.split(' ')
  // For a Base card the foil layer is filled with none and leaves the white ground as it is. The
  // sideways name starts at y 838 and runs upwards; with its limit of 760 it ends no higher than y
  // 78.
  return (
    rect(0, 0, 750, 1050, '#FBFBFD') +
    rect(0, 0, 750, 1050, s.facts.parallel === 'Base' ? 'none' : s.foil, 'opacity=".55"') +
    path('M150 0H750V760L150 880Z', s.fade('g', [bright, main])) +
    path('M150 0H750V760L150 880Z', s.texture) +
    s.letter(s.kit.number, 450, 560, 470, { color: '#fff', anchor: 'middle', weight: 0.2, maxWidth: 560, extra: 'opacity=".28"' }) +
    `<g transform="translate(96 838) rotate(-90)">${s.letter(last || first, 0, 0, 74, { color: dark, weight: 0.22, maxWidth: 760 })}</g>` +
    s.figure({ x: 430, y: 470, width: 590, height: 760, ghost: 'rgba(255,255,255,.16)' }) +
    s.autograph(440, 800, 430) +
    s.letter(s.facts.player, 40, 960, 50, { color: main, maxWidth: 520 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}  ${s.facts.year}`, 40, 1008, 24, { color: dark, weight: 0.13, maxWidth: 600 }) +
    s.serial(712, 1008, dark, 'end') +
    s.rookie(664, 900)
  )
}

const meridian: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // Ellipses of equal height and growing width, which look like the meridians of a globe: the part
  // 0.55 gives a half-width of 181.5.
  const globe = [0, 0.28, 0.55, 0.8, 1].map((part) => `<ellipse cx="375" cy="420" rx="${round(part * 330)}" ry="330"/>`).join('')
  // Horizontal chords of the same circle. At dy 110 the half-length is √(330² − 110²), about 311,
  // so the line runs from about 64 to 686. A dy beyond 330 would put NaN into the path.
  const rings = [-220, -110, 0, 110, 220]
    .map((dy) => `M${round(375 - Math.sqrt(330 ** 2 - dy ** 2))} ${420 + dy}H${round(375 + Math.sqrt(330 ** 2 - dy ** 2))}`)
    .join('')
  // Near the end, two huge circles centred far below the card show just their tops, at y 852 and
  // 864. The 12 units between them form the curved foil rim of the name plate, so their radii have
  // to change together.
  return (
    rect(0, 0, 750, 1050, dark) +
    rect(0, 0, 750, 1050, s.texture) +
    `<circle cx="375" cy="420" r="330" fill="${s.fade('g', [bright, main, dark], 'x2=".8" y2="1"')}"/><g fill="none" stroke="${pale}" stroke-width="4" opacity=".5">${globe}<path d="${rings}"/></g>` +
    `<ellipse cx="375" cy="500" rx="420" ry="120" fill="none" stroke="${s.foil}" stroke-width="22" transform="rotate(-18 375 500)"/>` +
    s.figure({ x: 375, y: 440, width: 650, height: 770 }) +
    lines('M24 24H726V1026H24Z', s.foil, 14) +
    s.autograph(375, 786) +
    `<circle cx="375" cy="1752" r="900" fill="${s.foil}"/><circle cx="375" cy="1752" r="888" fill="${dark}"/>` +
    s.name(375, 958, 60, { color: '#fff', anchor: 'middle', maxWidth: 560 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}`, 375, 1002, 25, { color: bright, anchor: 'middle', maxWidth: 480 }) +
    s.serial(696, 74, pale, 'end') +
    s.rookie(94, 104)
  )
}

const facet: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  const shards: string[] = []
  // Computes a grid corner from its column, row and the card number instead of drawing from the
  // series. Up to six triangles share a corner and ask for it separately, and they have to get the
  // same answer or gaps would open between them.
  const point = (column: number, row: number) => {
    const shift = Math.sin(column * 12.9 + row * 78.2 + s.n) * 43_758
    // The fraction of `shift` lies from 0 up to 1, so a corner moves at most 40 from its place on
    // the 125 grid. A fraction of 0.25 in column 2 gives 250 − 20 = 230.
    const x = column * 125 + (shift - Math.floor(shift) - 0.5) * 80
    // Multiplying by 7 before taking the fraction gives y an offset that differs from the one for
    // x.
    const y = row * 125 + (shift * 7 - Math.floor(shift * 7) - 0.5) * 80
    return `${round(x)} ${round(y)}`
  }
  // Repeats act as weights: main has three of the seven places, bright two, dark and pale one
  // each.
  const tones = [dark, main, main, bright, main, pale, bright]
  // Starting at −1 and ending one cell past the far edges makes the corners span −125 to 875
  // across and −125 to 1125 down, so the card stays covered even where corners move inwards by 40.
  for (let row = -1; row < 9; row++)
    for (let column = -1; column < 7; column++) {
      // Upper left, upper right, lower left and lower right. Both triangles use b and c, the
      // diagonal that splits the cell.
      const [a, b, c, d] = [point(column, row), point(column + 1, row), point(column, row + 1), point(column + 1, row + 1)]
      shards.push(
        path(`M${a}L${b}L${c}Z`, tones[Math.floor(s.next() * tones.length)] ?? main),
        path(`M${b}L${d}L${c}Z`, tones[Math.floor(s.next() * tones.length)] ?? main),
      )
    }
  // The frame is one path with an outer and an inner outline; the even-odd rule leaves the inner
  // one open. It follows the clipped picture and borders it closely, and the dark plate then
  // covers the lower part of both.
  return (
    s.clip(
      'w',
      rect(30, 30, 690, 990, '#000', 'rx="34"'),
      shards.join('') +
        rect(0, 0, 750, 1050, s.texture) +
        s.figure({ x: 375, y: 450, width: 640, height: 780, ghost: 'rgba(10,10,30,.2)' }),
    ) +
    `<path d="M0 0H750V1050H0ZM64 30Q30 30 30 64V986Q30 1020 64 1020H686Q720 1020 720 986V64Q720 30 686 30Z" fill="${s.foil}" fill-rule="evenodd"/>` +
    s.autograph(375, 780) +
    path('M30 880L90 846H660L720 880V990Q720 1020 686 1020H64Q30 1020 30 986Z', dark) +
    lines('M30 880L90 846H660L720 880', s.foil, 9) +
    s.name(375, 946, 64, { color: '#fff', anchor: 'middle', maxWidth: 600 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}  ${s.facts.year}`, 375, 994, 25, { color: bright, anchor: 'middle' }) +
    s.serial(684, 84, '#fff', 'end') +
    s.rookie(102, 812)
  )
}

const overtime: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // Twelve rows of fifteen dots, with odd rows moved by 26, half the spacing.
  const dots = Array.from({ length: 15 * 12 }, (_, i) => {
    const [x, y] = [(i % 15) * 52 + (Math.floor(i / 15) % 2) * 26, Math.floor(i / 15) * 45]
    // Dots shrink downwards: 19 at the top, about 9.8 at y 270 and 2.2 in the last row at y 495.
    // With twelve rows the test below drops nothing; a thirteenth row, at 0.7, would be left out.
    const r = round(19 * (1 - y / 560))
    return r > 1 ? `M${x - r} ${y}a${r} ${r} 0 1 0 ${r * 2} 0a${r} ${r} 0 1 0 ${-r * 2} 0Z` : ''
  }).join('')
  // Points lie 10 degrees apart. Odd ones sit at radius 250, and even ones alternate between 350
  // and 394, because i % 4 is then 0 or 2. That gives 18 uneven spikes, stretched by 1.12 in
  // height; the path is closed where it is drawn.
  const burst = Array.from({ length: 36 }, (_, i) => {
    const radius = i % 2 ? 250 : 350 + (i % 4) * 22
    return `${i ? 'L' : 'M'}${round(375 + Math.sin((i * Math.PI) / 18) * radius)} ${round(450 - Math.cos((i * Math.PI) / 18) * radius * 1.12)}`
  }).join('')
  // The name and its two plates share one rotated group, so they tilt together by 4 degrees. The
  // yellow plate is inset by 14 on each side, which leaves the dark one as its border.
  return (
    rect(0, 0, 750, 1050, s.fade('g', [bright, main], 'x2="0" y2="1"')) +
    path(dots, dark, 'opacity=".35"') +
    rect(0, 0, 750, 1050, s.texture) +
    path(`${burst}Z`, pale, `stroke="${dark}" stroke-width="12" stroke-linejoin="round"`) +
    s.figure({ x: 375, y: 460, width: 650, height: 770, outline: dark }) +
    s.autograph(375, 780) +
    `<g transform="rotate(-4 375 900)">${rect(20, 836, 710, 116, dark)}${rect(34, 850, 682, 88, '#FFE14A')}${s.name(375, 924, 60, { color: dark, anchor: 'middle', maxWidth: 630, slant: 0.14, weight: 0.23 })}</g>` +
    s.letter(s.facts.set, 712, 1016, 34, { color: '#fff', anchor: 'end', outline: dark, slant: 0.14 }) +
    s.letter(s.facts.brand, 40, 1016, 26, { color: '#fff' }) +
    lines('M12 12H738V1038H12Z', s.foil, 24) +
    s.serial(700, 76, dark, 'end') +
    s.rookie(92, 108)
  )
}

const threads: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // A square in the jersey's colour with a slanted stripe of the trim. The thin lines, 16 apart in
  // both directions, suggest a weave and come last so that they cross both colours.
  const cloth =
    rect(438, 500, 236, 236, s.kit.jersey) +
    path('M500 500L560 500L660 740H590Z', s.kit.trim) +
    lines(Array.from({ length: 15 }, (_, i) => `M438 ${508 + i * 16}H674M${446 + i * 16} 500V736`).join(''), 'rgba(0,0,0,.13)', 3)
  // The patch is nested from outside in: dark mount 272, foil 256, cloth 236, with the cloth
  // clipped to rounded corners. Its coordinates are moved up by 44 as a group, so the parts keep
  // their alignment. The white panel for the autograph has to precede the signature.
  return (
    rect(0, 0, 750, 1050, s.foil) +
    rect(28, 28, 694, 994, '#F6F6F9') +
    path('M28 28H722V420L28 640Z', s.fade('g', [main, dark])) +
    path('M28 28H722V420L28 640Z', s.texture) +
    path('M28 640L722 420V452L28 672Z', bright) +
    s.letter(s.facts.set, 694, 112, 54, { color: '#fff', anchor: 'end', weight: 0.2, extra: 'opacity=".9"' }) +
    s.figure({ x: 268, y: 400, width: 440, height: 640, ghost: 'rgba(255,255,255,.12)' }) +
    `<g transform="translate(0 -44)">${rect(420, 482, 272, 272, dark, 'rx="22"')}${rect(428, 490, 256, 256, s.foil, 'rx="16"')}${s.clip('p', rect(438, 500, 236, 236, '#000', 'rx="10"'), cloth)}</g>` +
    rect(60, 752, 630, 144, '#fff', `rx="10" stroke="${pale}" stroke-width="6"`) +
    s.autograph(375, 834, 430) +
    s.name(60, 960, 48, { color: dark, maxWidth: 460 }) +
    s.letter(`${s.facts.brand}  ${s.facts.sport}`, 60, 1000, 22, { color: main }) +
    s.serial(690, 1000, dark, 'end') +
    s.rookie(646, 924, 0.8)
  )
}

const gatePass: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // A row of perforation at y 800, level with the centres of the notches that the ticket's outline
  // has on both sides.
  const holes = Array.from({ length: 18 }, (_, i) => `<circle cx="${32 + i * 40.5}" cy="800" r="9" fill="${dark}"/>`).join('')
  // A barcode of 34 possible bars, 7 apart, of which those with a remainder of 2, 3 or 4 stay. For
  // card 0 the bars 1, 2 and 4 stay while 0 and 3 go, and this repeats every five bars; another n
  // shifts the pattern.
  const bars = Array.from({ length: 34 }, (_, i) => `M${470 + i * 7} 900V985`)
    .filter((_, i) => (i * 7 + s.n) % 5 > 1)
    .join('')
  // The texture is painted twice, since the ticket and the panel on it cover most of the first
  // layer.
  return (
    rect(0, 0, 750, 1050, dark) +
    rect(0, 0, 750, 1050, s.texture) +
    path(
      'M30 70A40 40 0 0 0 70 30H680A40 40 0 0 0 720 70V760A40 40 0 0 0 720 840V980A40 40 0 0 0 680 1020H70A40 40 0 0 0 30 980V840A40 40 0 0 0 30 760Z',
      pale,
    ) +
    rect(66, 66, 618, 690, s.fade('g', [main, bright], 'x2="0" y2="1"')) +
    path(
      Array.from({ length: 7 }, (_, i) => `M66 ${110 + i * 96}L684 ${60 + i * 96}V${96 + i * 96}L66 ${146 + i * 96}Z`).join(''),
      '#fff',
      'opacity=".14"',
    ) +
    rect(66, 66, 618, 690, s.texture) +
    lines('M66 66H684V756H66Z', s.foil, 12) +
    s.figure({ x: 375, y: 410, width: 620, height: 690 }) +
    s.autograph(375, 690, 440) +
    holes +
    s.name(70, 882, 48, { color: dark, maxWidth: 600, weight: 0.21 }) +
    s.letter(`Gate ${s.kit.number}`, 70, 938, 34, { color: main }) +
    s.letter(`${s.facts.brand}  ${s.facts.year}`, 70, 982, 24, { color: main, weight: 0.14, maxWidth: 370 }) +
    lines(bars, dark, 4) +
    s.serial(660, 120, '#fff', 'end') +
    s.rookie(126, 130)
  )
}

const contour: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // Drawn once, before the loop, so that the rings share their phases. Neighbouring radii then
  // differ by 48 give or take 5.4, and the curves never cross.
  const [a, b] = [s.next() * 6, s.next() * 6]
  const curves = [...Array(17).keys()].map((ring) => {
    const points = Array.from({ length: 24 }, (_, i): Point => {
      const angle = (i / 24) * 2 * Math.PI
      const radius = 60 + ring * 48 + Math.sin(angle * 3 + a) * (14 + ring * 2.4) + Math.sin(angle * 2 + b) * (10 + ring * 3)
      return [430 + Math.sin(angle) * radius, 400 - Math.cos(angle) * radius]
    })
    // Each curve runs from one edge's midpoint to the next, with the corner between them as control point.
    const bends = points.map(([x, y], i) => {
      // At the last point, i + 1 is 24; the curve closes because pick has to lead that index back
      // to the first point.
      const [nextX, nextY] = pick(points, i + 1)
      return `${at([x, y])} ${at([(x + nextX) / 2, (y + nextY) / 2])}`
    })
    // The last bend holds a corner and a midpoint as four numbers separated by spaces. Its second
    // pair, the midpoint between the last and the first point, is where the path begins, so the
    // start joins the end without a kink.
    return `M${bends.at(-1)?.split(' ').slice(2).join(' ')}Q${bends.join('Q')}Z`
  })
  // The curves have no fill and take their stroke from the group around them. The dark wave
  // repeats the main one 25 units lower and leaves a coloured rim above it.
  return (
    rect(0, 0, 750, 1050, s.fade('g', [pale, bright], 'x2="0" y2="1"')) +
    rect(0, 0, 750, 1050, s.foil, 'opacity=".3"') +
    `<g stroke="${main}" stroke-width="7" stroke-linejoin="round" opacity=".55">${path(curves.join(''), 'none')}</g>` +
    rect(0, 0, 750, 1050, s.texture) +
    s.figure({ x: 375, y: 450, width: 660, height: 790, ghost: 'rgba(255,255,255,.35)' }) +
    s.autograph(375, 790) +
    path('M0 880Q190 820 375 870T750 850V1050H0Z', main) +
    path('M0 905Q190 845 375 895T750 875V1050H0Z', dark) +
    s.name(375, 980, 62, { color: '#fff', anchor: 'middle', maxWidth: 640 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}`, 375, 1022, 23, { color: bright, anchor: 'middle' }) +
    s.letter(s.kit.number, 44, 128, 88, { color: dark, weight: 0.2 }) +
    s.serial(710, 66, dark, 'end') +
    s.rookie(668, 806)
  )
}

const splitSecond: Design = (s) => {
  const { dark, main, bright, pale } = s.palette
  // Takes x, y and length from the series in that order. A streak of length 200 rises by 124,
  // close to the slope of the diagonal bands.
  const streaks = Array.from({ length: 16 }, () => {
    const [x, y, length] = [s.next() * 750, s.next() * 900, 120 + s.next() * 300]
    return `M${round(x)} ${round(y)}l${round(length)} ${round(-length * 0.62)}`
  }).join('')
  // The edges of the three bands all rise by 460 across the card, which keeps them parallel; a new
  // edge has to keep that difference.
  return (
    rect(0, 0, 750, 1050, dark) +
    path('M0 0H750V180L0 640Z', main) +
    path('M0 640L750 180V330L0 790Z', s.foil) +
    path('M0 790L750 330V420L0 880Z', bright) +
    lines(streaks, '#fff', 6, 'opacity=".3" stroke-linecap="round"') +
    rect(0, 0, 750, 1050, s.texture) +
    s.letter(s.kit.number, 714, 268, 220, { color: pale, anchor: 'end', weight: 0.2, slant: 0.16, extra: 'opacity=".32"' }) +
    s.figure({ x: 375, y: 480, width: 690, height: 800, ghost: 'rgba(255,255,255,.14)' }) +
    s.autograph(375, 792) +
    s.name(40, 954, 78, { color: '#fff', maxWidth: 670, slant: 0.16, outline: dark }) +
    s.letter(`${s.facts.brand} ${s.facts.set}`, 40, 1010, 28, { color: bright, slant: 0.16 }) +
    s.serial(714, 1010, '#fff', 'end') +
    s.rookie(88, 104)
  )
}

const ninety: Design = (s) => {
  const { dark, main, bright, pale, trim } = s.palette
  // The form follows i % 3 and the colour i % 4, so a pairing returns after twelve pieces. Each
  // piece takes three draws: x, y and its rotation.
  const confetti = Array.from({ length: 22 }, (_, i) => {
    const [x, y] = [round(s.next() * 690 + 20), round(s.next() * 780 + 20)]
    const color = [bright, main, trim, dark][i % 4] ?? main
    const turned = `transform="translate(${x} ${y}) rotate(${Math.round(s.next() * 360)})"`
    if (i % 3 === 0)
      return lines('M-50 0l20 -22l20 44l20 -44l20 44l20 -22', color, 10, `${turned} stroke-linejoin="round" stroke-linecap="round"`)
    return i % 3 === 1
      ? path('M-24 20L0 -24L24 20Z', color, turned)
      : `<circle r="19" fill="none" stroke="${color}" stroke-width="10" ${turned}/>`
  }).join('')
  // The two tilted plates are clipped with the confetti, while the figure comes afterwards and can
  // reach beyond them. The dark foot begins at 866 and hides the clip's lower edge at 880. Its
  // twelve teeth, 57.5 wide, fill the 690 units exactly.
  return (
    rect(0, 0, 750, 1050, s.foil) +
    rect(30, 30, 690, 990, pale) +
    s.clip(
      'w',
      rect(30, 30, 690, 850, '#000'),
      confetti +
        rect(0, 0, 750, 1050, s.texture) +
        path('M100 130H650V800H100Z', main, 'transform="rotate(-5 375 450)"') +
        path('M110 140H640V790H110Z', bright, 'transform="rotate(3 375 450)"'),
    ) +
    s.figure({ x: 375, y: 455, width: 650, height: 790 }) +
    s.autograph(375, 786) +
    path('M30 866H720V1020H30Z', dark) +
    path(Array.from({ length: 12 }, (_, i) => `M${30 + i * 57.5} 866l28.75 -30l28.75 30Z`).join(''), dark) +
    s.name(375, 950, 62, { color: '#fff', anchor: 'middle', maxWidth: 620 }) +
    s.letter(`${s.facts.brand} ${s.facts.set}  ${s.facts.sport}`, 375, 996, 25, { color: bright, anchor: 'middle', maxWidth: 600 }) +
    s.serial(690, 82, dark, 'end') +
    s.rookie(98, 108)
  )
}

/** In the order of `sets`. */
export const designs: Design[] = [
  prime,
  heritage,
  nightline,
  firstEdition,
  meridian,
  facet,
  overtime,
  threads,
  gatePass,
  contour,
  splitSecond,
  ninety,
]
