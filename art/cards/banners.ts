/*
 * Builds a banner as a complete SVG document from a row of the table below. Three card fronts come
 * from drawFront and are nested as scaled drawings on a gradient with rays, and the two lines of
 * text are painted last.
 */
import { drawFront } from './sides'

// Banners of the home page: a text and some cards.

const banners = [
  { title: '接报价专区', text: '挂出卡片，等买家来报价', colors: ['#04363F', '#0A8C92', '#5FE0D2'], cards: [0, 26, 33] },
  { title: '经纪人代拍', text: '拍照、定价、发货，一站托管', colors: ['#141B46', '#3D4FBE', '#9AA6FF'], cards: [8, 17, 2] },
  { title: '新秀签字周', text: '每晚八点，精选上新', colors: ['#4B0D22', '#C42C45', '#FFAA6B'], cards: [5, 24, 21] },
  { title: '上拍指引', text: '中转仓的卡，一键再上拍', colors: ['#06363A', '#06797A', '#45C5C6'], cards: [38, 3, 9] },
]

/**
 * An index outside the table gives undefined, which the caller has to handle.
 */
export function drawBanner(n: number): string | undefined {
  const banner = banners[n]
  if (!banner) return undefined
  const { title, text, colors, cards } = banner
  const stops = colors.map((color, i) => `<stop offset="${i * 50}%" stop-color="${color}"/>`).join('')
  // Centre x, centre y and tilt in degrees for the three cards. The third is painted last, so it
  // lies on top of the other two.
  const places = [
    [668, 252, 11],
    [482, 254, -10],
    [576, 220, 2],
  ] as const
  const shown = places.map(([x, y, turn], i) => {
    // A field of 750 × 1050 shrinks to 180 × 252, a factor of 0.24. The negative x and y put its
    // centre at the origin, so the rotation below turns the card about its middle.
    const card = `<svg x="-90" y="-126" width="180" height="252" viewBox="0 0 750 1050">${drawFront(cards[i] ?? 0)}</svg>`
    return `<g transform="translate(${x} ${y}) rotate(${turn})"><rect x="-86" y="-117" width="184" height="256" rx="8" fill="#000" opacity=".25"/>${card}</g>`
  })
  // The step 0.4488 is a fourteenth of a full turn in radians, and each ray is 0.2 wide. Radius
  // 900 from (556, 230) reaches past the farthest corner, about 602 away.
  const rays = Array.from(
    { length: 14 },
    (_, i) =>
      `M556 230L${Math.round(556 + Math.sin(i * 0.4488) * 900)} ${Math.round(230 - Math.cos(i * 0.4488) * 900)}L${Math.round(556 + Math.sin(i * 0.4488 + 0.2) * 900)} ${Math.round(230 - Math.cos(i * 0.4488 + 0.2) * 900)}Z`,
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1500" height="856" viewBox="0 0 750 428">
<defs><linearGradient id="ground" x2="1" y2=".6">${stops}</linearGradient></defs>
<rect width="750" height="428" fill="url(#ground)"/><path d="${rays.join('')}" fill="#fff" opacity=".09"/>${shown.join('')}
<g fill="#fff" font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif"><text x="36" y="190" font-size="50" font-weight="700">${title}</text><text x="38" y="236" font-size="22" opacity=".92">${text}</text></g></svg>`
}
