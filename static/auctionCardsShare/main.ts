/*
 * Reads the poster's address and texts from the query, loads the poster and draws it with buttons
 * that lead to the app. Without a poster the page shows a note instead. In WeChat it then sets up
 * the share link, whether or not a poster was loaded.
 */
import { drawPoster } from '@/components/auction/poster/drawPoster'
import { backgroundOf, isGrid, readPoster } from '@/components/auction/poster/poster'
import { deviceOf, isStored } from './device'
import { configureWeChat, createLaunchButton } from './wechat'

// The web page for a shared poster, opened in any browser, most often WeChat's.

const query = new URLSearchParams(location.search)
const title = query.get('cardSocietyTitle') ?? ''
const { isInWeChat, openUrl, downloadUrl } = deviceOf(navigator.userAgent)
const area = document.querySelector<HTMLElement>('#poster')

async function fetchPoster() {
  // Made absolute before the check, because `isStored` compares the start of the full address. A
  // missing `data` gives the address of the page itself.
  const address = new URL(query.get('data') ?? '', location.href).href
  if (!isStored(address)) return undefined
  const reply = await fetch(address)
  return reply.ok ? readPoster(await reply.arrayBuffer()) : undefined
}

function createButton(text: string) {
  const button = document.createElement('button')
  Object.assign(button, { type: 'button', className: 'button', textContent: text })
  button.addEventListener('click', () => (location.href = openUrl))
  return button
}

/**
 * In WeChat a tap goes to the launch element, and the download page opens only if the launch
 * fails.
 */
const buttonFor = (text: string, target: object) =>
  isInWeChat ? createLaunchButton(text, target, () => (location.href = downloadUrl)) : createButton(text)

async function start() {
  if (title) document.title = title
  // A failed load is logged and leaves `poster` undefined, so the page goes on to the note.
  const poster = await fetchPoster().catch((error: unknown) => console.warn('The poster could not be loaded', error))
  if (area && poster?.shareItems.length) {
    // Text that isn't a number and negative values become 0, and 2.7 becomes 2. There is no upper
    // limit here.
    const index = Math.max(0, Math.trunc(Number(query.get('imgIndex')) || 0))
    if (!isGrid(poster)) area.style.setProperty('--back', `url("${encodeURI(backgroundOf(poster, index))}")`)
    drawPoster(area, poster, {
      index,
      title,
      hasArrows: !isInWeChat,
      cardButton: ({ auctionItemId }) => buttonFor('查看详情', { auctionItemId }),
      moreButton: () => buttonFor('查看更多寄拍', { userId: query.get('userId') ?? '' }),
    })
  } else if (area) area.dataset.note = '海报暂时无法显示'
  if (isInWeChat)
    void configureWeChat({ title: title || 'Tessaro竞价', desc: query.get('desc') || '海报分享', imgUrl: poster?.shareItems[0]?.img ?? '' })
}

void start()
