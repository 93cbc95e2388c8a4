import { drawBack, drawFront } from './sides'

// Draws fictional sports cards for the sandbox. The same number always gives the same card.

export { drawBanner } from './banners'
export { athletes, type Sport } from './athletes'
export { createSeries } from './numbers'
export { describeCard, type CardFacts } from './facts'
export { describeJersey, drawJersey } from './jersey'

const page = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1050" viewBox="0 0 750 1050">${content}</svg>`

export const drawCard = (n: number) => page(drawFront(n))
export const drawCardBack = (n: number) => page(drawBack(n))
