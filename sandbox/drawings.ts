import { sports } from './sports'

// Pictures that the backend's operators would upload: icons of the sports, banners of the home page.

const ink = '#22313F'
const line = (d: string, color = ink, width = 5) => `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`

const signs: Record<string, string> = {
  Basketball: `<circle cx="100" cy="100" r="62" fill="#F08A3C" stroke="${ink}" stroke-width="5"/>${line('M38 100h124M100 38v124M58 54q34 46 0 92M142 54q-34 46 0 92')}`,
  Soccer: `<circle cx="100" cy="100" r="62" fill="#fff" stroke="${ink}" stroke-width="5"/><path d="M100 76l24 17-9 28H85l-9-28z" fill="${ink}"/>${line('M100 76V40M124 93l34-11M115 121l21 30M85 121l-21 30M76 93L42 82')}`,
  Football: `<g transform="rotate(-35 100 100)"><path d="M32 100q68-76 136 0-68 76-136 0z" fill="#9A5B3A" stroke="${ink}" stroke-width="5"/>${line('M72 100h56M84 90v20M100 90v20M116 90v20', '#fff')}</g>`,
  Baseball: `<circle cx="100" cy="100" r="62" fill="#fff" stroke="${ink}" stroke-width="5"/>${line('M62 52q36 48 0 96M138 52q-36 48 0 96', '#D8433B')}`,
  Hockey: `${line('M60 40l46 98q4 10 16 10h34', '#B98355', 14)}<ellipse cx="62" cy="150" rx="30" ry="12" fill="${ink}"/>`,
  Pokemon: `<rect x="56" y="36" width="88" height="128" rx="10" fill="#F7D154" stroke="${ink}" stroke-width="5"/><path d="M108 58L78 106h20l-8 36 34-50h-20z" fill="#fff" stroke="${ink}" stroke-width="4" stroke-linejoin="round"/>`,
  Other: `<rect x="46" y="52" width="72" height="104" rx="9" fill="#45C5C6" stroke="${ink}" stroke-width="5" transform="rotate(-10 82 104)"/><rect x="86" y="46" width="72" height="104" rx="9" fill="#fff" stroke="${ink}" stroke-width="5" transform="rotate(8 122 98)"/>`,
}

export function drawSport(id: number): string | undefined {
  const sign = signs[sports.find((sport) => sport.id === id)?.ename ?? '']
  return sign && `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 200">${sign}</svg>`
}

const banners = [
  { title: '接报价专区', text: '挂出卡片，等买家来报价', from: '#06797A', to: '#45C5C6' },
  { title: '经纪人代拍', text: '拍照、定价、发货，一站托管', from: '#2C3E66', to: '#7C83DB' },
  { title: '新秀签字周', text: '每晚八点，精选上新', from: '#8A2F3B', to: '#F2A65A' },
]

export const bannerCount = banners.length

export function drawBanner(n: number): string | undefined {
  const banner = banners[n]
  if (!banner) return undefined
  const { title, text, from, to } = banner
  const card = (x: number, turn: number, fill: string) =>
    `<g transform="translate(${x} 214) rotate(${turn})"><rect x="-74" y="-104" width="148" height="208" rx="12" fill="#fff"/><rect x="-64" y="-94" width="128" height="150" rx="6" fill="${fill}"/>
<circle cx="0" cy="-34" r="24" fill="#fff" opacity=".85"/><path d="M-46 56q0-54 46-54t46 54z" fill="#fff" opacity=".85"/><path d="M-50 76H30M-50 90H0" stroke="#C9CED6" stroke-width="7" stroke-linecap="round"/></g>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1500" height="856" viewBox="0 0 750 428">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
<rect width="750" height="428" fill="url(#g)"/><circle cx="600" cy="210" r="190" fill="#fff" opacity=".1"/>
${card(636, 12, from)}${card(506, -9, to)}
<g fill="#fff" font-family="'PingFang SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif"><text x="48" y="216" font-size="58" font-weight="700">${title}</text><text x="50" y="268" font-size="26" opacity=".9">${text}</text></g></svg>`
}
