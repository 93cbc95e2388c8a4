/*
 * Builds a poster of auction cards as DOM elements and swaps it into the given area in one step at
 * the end. The cards, the "more" button and the heading are created first, since both layouts use
 * them. Grid data then gets a panel with its colours set as custom properties; other data gets a
 * background picture, a decoration and a footer with optional arrows. The choice of layout,
 * pictures and colours comes from `./poster`.
 */
import './poster.css'
import { backgroundOf, gridLook, hasDarkBack, isGrid, decorationOf, type PosterCard, type PosterShareData } from './poster'

// Uses plain DOM, not Vue: the web page behind a shared link loads only this code.

interface PosterOptions {
  /** Index of the background template. */
  index?: number
  title: string
  /** Create the buttons "查看详情" and "查看更多寄拍". By default they are plain text. */
  cardButton?: (card: PosterCard) => HTMLElement
  moreButton?: () => HTMLElement
  /** Draws arrows towards the button below a single card. */
  hasArrows?: boolean
}

/** Draws the poster into `area`, replacing its content. */
export function drawPoster(
  area: HTMLElement,
  data: PosterShareData,
  { index = 0, title, cardButton, moreButton, hasArrows = true }: PosterOptions,
): void {
  // Elements come from the document that holds the area, not from the global one.
  const page = area.ownerDocument
  // `append` turns strings into text nodes, so markup in a card's title is shown literally and
  // never parsed.
  const make = (tag: string, name: string, ...content: (Node | string)[]) => {
    const element = page.createElement(tag)
    element.className = name
    element.append(...content)
    return element
  }
  const picture = (name: string, src: string) => {
    const image = page.createElement('img')
    // The empty `alt` marks the pictures as decoration, which screen readers skip.
    Object.assign(image, { className: name, src, alt: '' })
    return image
  }

  const drawCard = (card: PosterCard) =>
    make(
      'article',
      'card',
      make('span', 'frame', picture('', card.img)),
      make(
        'div',
        'facts',
        make('b', 'price', `￥${card.price}`),
        make('p', 'name', card.title),
        cardButton?.(card) ?? make('span', 'button', '查看详情'),
      ),
    )

  const cards = data.shareItems.map(drawCard)
  const more = moreButton?.() ?? make('span', 'button', '查看更多寄拍')
  // Added to the class list and not assigned, so that a button supplied by the caller keeps its
  // own classes.
  more.classList.add('more')
  const heading = make('h2', 'title', title)

  if (isGrid(data)) {
    const { top = '', bottom = '', titleColor, backgroundColor, btnBacColor, btnColor, priceColor } = gridLook(data, index)
    const panel = make('div', 'panel', picture('pendant', top), heading, make('div', 'cells', ...cards), picture('pendant', bottom))
    const poster = make('section', 'auction-poster many', panel, more)
    const colours = { title: titleColor, panel: backgroundColor, button: btnBacColor, 'button-text': btnColor, text: priceColor }
    // The keys above become property names such as `--button-text`. An empty value leaves the
    // property unset, so a missing colour falls back to whatever the styles define.
    for (const [name, colour] of Object.entries(colours)) poster.style.setProperty(`--${name}`, colour ?? '')
    return area.replaceChildren(poster)
  }

  // Arrows need exactly one card; with two or more, `hasArrows` has no effect and `arrow` returns
  // an empty list that spreads to nothing.
  const isAlone = cards.length === 1 && hasArrows
  const arrow = (address: string) => (isAlone ? [picture('arrow', address)] : [])
  const foot = make('footer', 'foot', ...arrow('/static/image/shareIconLeft.png'), more, ...arrow('/static/image/shareIconRight.png'))
  // The card count becomes part of the class, for example `of-3` for three cards, so the styles
  // can place them by number.
  const poster = make(
    'section',
    `auction-poster few of-${cards.length}`,
    picture('back', backgroundOf(data, index)),
    picture('back', decorationOf(data)),
    heading,
    make('div', 'places', ...cards),
    foot,
  )
  poster.classList.toggle('dark', hasDarkBack(data, index))
  area.replaceChildren(poster)
}
