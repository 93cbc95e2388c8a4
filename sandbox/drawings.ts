/*
 * Builds SVG pictures as strings, without files or an image library. The functions for icons and
 * posters take a number, look up a drawing or a palette in a constant table and set it into a
 * fixed frame. Both return undefined for a number that the tables don't cover, so a caller must
 * check before sending the result. The banner takes no input, and nothing here keeps state.
 */
import { sports } from './sports'

// Pictures that operators of a real backend would upload: icons of sports, backgrounds of posters.

const ink = '#22313F'
/**
 * Strokes without a fill, so that open curves such as the seams of a ball don't turn into filled
 * areas. The football passes white for its laces, the hockey stick its own width of 14.
 */
const line = (d: string, color = ink, width = 5) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`

/**
 * The keys must equal the `ename` of a sport. Coordinates refer to the 200 by 200 view box that
 * `drawSport` adds, and later elements cover earlier ones.
 */
const icons: Record<string, string> = {
  Basketball: `<circle cx="100" cy="100" r="62" fill="#F08A3C" stroke="${ink}" stroke-width="5"/>${line('M38 100h124M100 38v124M58 54q34 46 0 92M142 54q-34 46 0 92')}`,
  Soccer: `<circle cx="100" cy="100" r="62" fill="#fff" stroke="${ink}" stroke-width="5"/><path d="M100 76l24 17-9 28H85l-9-28z" fill="${ink}"/>${line('M100 76V40M124 93l34-11M115 121l21 30M85 121l-21 30M76 93L42 82')}`,
  Football: `<g transform="rotate(-35 100 100)"><path d="M32 100q68-76 136 0-68 76-136 0z" fill="#9A5B3A" stroke="${ink}" stroke-width="5"/>${line('M72 100h56M84 90v20M100 90v20M116 90v20', '#fff')}</g>`,
  Baseball: `<circle cx="100" cy="100" r="62" fill="#fff" stroke="${ink}" stroke-width="5"/>${line('M62 52q36 48 0 96M138 52q-36 48 0 96', '#D8433B')}`,
  Hockey: `${line('M60 40l46 98q4 10 16 10h34', '#B98355', 14)}<ellipse cx="62" cy="150" rx="30" ry="12" fill="${ink}"/>`,
  Pokemon: `<rect x="56" y="36" width="88" height="128" rx="10" fill="#F7D154" stroke="${ink}" stroke-width="5"/><path d="M108 58L78 106h20l-8 36 34-50h-20z" fill="#fff" stroke="${ink}" stroke-width="4" stroke-linejoin="round"/>`,
  Other: `<rect x="46" y="52" width="72" height="104" rx="9" fill="#45C5C6" stroke="${ink}" stroke-width="5" transform="rotate(-10 82 104)"/><rect x="86" y="46" width="72" height="104" rx="9" fill="#fff" stroke="${ink}" stroke-width="5" transform="rotate(8 122 98)"/>`,
}

/**
 * Undefined for an unknown id, and also for a sport whose `ename` has no entry in `icons`: there
 * is no fallback to `Other`.
 */
export function drawSport(id: number): string | undefined {
  const icon = icons[sports.find((sport) => sport.id === id)?.ename ?? '']
  return icon && `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 200">${icon}</svg>`
}

/**
 * Each row is dark, middle, light, the order in which `drawPoster` unpacks it.
 */
const backgrounds = [
  ['#0B3B3C', '#06797A', '#45C5C6'],
  ['#2B1B4D', '#6B3FA0', '#F08AC0'],
  ['#3A1D0E', '#A4471B', '#F7B64C'],
]

/** Draws a poster background. `number` 1 to 3: for one card. 11 to 13: for a cabinet, with room for its totals. */
export function drawPoster(number: number): string | undefined {
  // The last digit picks the palette: 2 and 12 both give index 1. For 10 the index is -1 and for 4
  // it is 3; both miss the array, and the empty fallback keeps the unpacking from throwing.
  const [dark, middle, light] = backgrounds[(number % 10) - 1] ?? []
  if (!dark) return undefined
  // Twelve wedges around the point (270, 330). 0.5236 is about 30 degrees in radians, so they fill
  // the circle, each about 12.6 degrees wide. The farthest corner of the frame is about 578 units
  // away, so a length of 900 always runs past the edge.
  const rays = Array.from(
    { length: 12 },
    (_, i) =>
      `<path d="M270 330L${270 + 900 * Math.cos(i * 0.5236)} ${330 + 900 * Math.sin(i * 0.5236)}L${270 + 900 * Math.cos(i * 0.5236 + 0.22)} ${330 + 900 * Math.sin(i * 0.5236 + 0.22)}z"/>`,
  )
  const text = (x: number, y: number, size: number, words: string) =>
    `<text x="${x}" y="${y}" font-size="${size}" fill="#fff" font-family="Noto Sans CJK SC, sans-serif">${words}</text>`
  // For a cabinet only the two captions are drawn, not the totals themselves.
  const words =
    number > 10
      ? text(42, 712, 26, '预估总值') + text(42, 779, 26, '卡片数量')
      : `${text(42, 70, 34, '今日上柜')}${text(42, 104, 20, '新卡到手，欢迎交换')}${text(42, 760, 24, 'Tessaro')}${text(42, 792, 18, '扫码看我的卡柜')}`
  // The order of painting matters: gradient, rays, disc, and the words last, so that the
  // translucent shapes don't tint them.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1078" height="1682" viewBox="0 0 539 841"><defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${middle}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs><rect width="539" height="841" fill="url(#g)"/><g fill="${light}" opacity=".16">${rays.join('')}</g><circle cx="270" cy="330" r="250" fill="${light}" opacity=".18"/>${words}</svg>`
}

/** Banner above the list of card shops, which invites users to open one. */
export const drawInvitation = () =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="1404" height="296" viewBox="0 0 702 148"><defs><linearGradient id="g" x2="1" y2=".25"><stop stop-color="#045A5C"/><stop offset=".7" stop-color="#0A8F92"/><stop offset="1" stop-color="#45C5C6"/></linearGradient></defs><rect width="702" height="148" fill="url(#g)"/><g font-family="Noto Sans CJK SC, sans-serif"><g fill="#fff"><text x="36" y="70" font-size="36" font-weight="700">开一家自己的卡社</text><text x="36" y="110" font-size="24">认证入驻，让藏家找到你</text><rect x="512" y="42" width="154" height="64" rx="32"/></g><text x="589" y="83" font-size="25" font-weight="600" fill="#06797A" text-anchor="middle">申请入驻</text></g></svg>`
