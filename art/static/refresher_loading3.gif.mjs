// The four tiles of the logo rise one after another.
const tiles = [
  ['deep', 'M6 0h12v24H0V6a6 6 0 0 1 6-6Z'],
  ['accent', 'M21 0h13a6 6 0 0 1 6 6v10H21Z'],
  ['deep', 'M21 19h19v31a6 6 0 0 1-6 6H21Z'],
  ['accent', 'M0 27h18v29H6a6 6 0 0 1-6-6Z'],
]

export const frames = 16
export const delay = 60

export function draw(t) {
  const drawn = tiles.map(([color, shape], n) => {
    // Each tile starts a sixth of the loop after the previous one, and negative values keep it at
    // rest. At t = 0.25 the first is 7 up, the second 3.5 and the others 0.
    const wave = Math.max(0, Math.sin((t - n / 6) * Math.PI * 2))
    return `<path class="${color}" transform="translate(0 ${-7 * wave})" d="${shape}"/>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" viewBox="-18 -14 76 76">${drawn.join('')}</svg>`
}
