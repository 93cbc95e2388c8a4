/*
 * Lets two accounts outbid each other in one auction and times, inside the page, how long each
 * pushed price takes to appear. A replaced WebSocket class notes the arrival, frame callbacks
 * watch the displayed text, and the exposed function hands the delay back to the round that waits
 * for it. The result is the median of 11 rounds.
 */
import { broker, collector, seller } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'

const bidders = [seller, broker]
const auctionItemId = 500_008

/** Measures the time from a push with a new bid until the open auction displays the price. */
export default async function price({ openPhone, sandbox }) {
  const page = await openPhone()
  let resolveDelay
  await page.exposeFunction('tellDelay', (delay) => resolveDelay(delay))
  // Receives each push before the app does.
  await page.addInitScript(() => {
    const measure = ({ data }) => {
      if (!JSON.parse(data).currentPrice) return
      const arrived = performance.now()
      const read = () => document.querySelector('.live-price').textContent
      const before = read()
      const check = () => {
        if (read() === before) requestAnimationFrame(check)
        else setTimeout(() => globalThis.tellDelay(performance.now() - arrived))
      }
      requestAnimationFrame(check)
    }
    globalThis.WebSocket = class extends WebSocket {
      constructor(address) {
        super(address)
        // Added in the constructor, before the app can hold the socket, so `measure` reads the old
        // price before the app's listeners change it.
        if (address.endsWith('/socket/price')) this.addEventListener('message', measure)
      }
    }
  })
  await page.goto(sandbox.url)
  await signIn(page, collector)
  // Starts listening before the address changes, otherwise the socket could open unnoticed.
  const subscribed = page
    .waitForEvent('websocket', (socket) => socket.url().endsWith('/socket/price'))
    .then((socket) => socket.waitForEvent('framesent'))
  await page.evaluate((id) => (location.hash = `/pages/auction/index?auctionItemId=${id}`), auctionItemId)
  await Promise.all([subscribed, page.locator('.live-price').waitFor()])
  await page.waitForLoadState('networkidle')

  const delays = []
  for (let round = 1; round <= 11; round += 1) {
    // The resolver must be in place before the bid is sent, because the push can arrive before
    // `act` returns.
    const delay = new Promise((resolve) => (resolveDelay = resolve))
    // Prices rise from 1000 to 11,000. A repeated price would leave the text unchanged, and
    // `check` would never finish.
    await sandbox.act(bidders[round % 2], 'bid', { auctionItemId, price: 1000 * round })
    delays.push(await delay)
  }
  await page.context().close()
  // Index 5 of 11 sorted values is the median, with five on either side.
  return [{ what: 'pushed price until it is on screen', value: delays.sort((a, b) => a - b)[5], limit: 17, unit: 'ms' }]
}
