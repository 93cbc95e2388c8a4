import { gzipSync } from 'node:zlib'

export const budget = { script: 90, styles: 10 }

const kinds = { script: 'script', stylesheet: 'styles' }

/**
 * Returns the ms from opening the address until the home tab is usable:
 * its content is displayed, and no list in it still waits for its first rows.
 */
async function waitForHome(page) {
  const readyAt = await page.waitForFunction(
    () => {
      const body = document.querySelector('main .page .body')
      const isReady = body && body.innerText.trim() && !body.querySelector('[role="feed"][aria-busy="true"]:empty')
      return isReady && document.querySelector('nav [aria-current="page"]') ? performance.now() : false
    },
    undefined,
    { polling: 'raf', timeout: 60_000 },
  )
  return readyAt.jsonValue()
}

/** Returns the KB of scripts and styles (gzip) that the browser loads until the home page is displayed. */
export async function measureFirstLoad(page, url) {
  const loads = []
  page.on('response', (response) => {
    const kind = kinds[response.request().resourceType()]
    if (kind) loads.push(response.body().then((body) => ({ kind, size: gzipSync(body).length / 1024 })))
  })
  await page.goto(url)
  await waitForHome(page)
  const sizes = { script: 0, styles: 0 }
  for (const { kind, size } of await Promise.all(loads)) sizes[kind] += size
  return sizes
}

export default async function firstLoad({ openPhone, url }) {
  const sizes = await measureFirstLoad(await openPhone(), url)
  const times = []
  for (let round = 0; round < 3; round += 1) {
    const page = await openPhone({ slow: true })
    await page.goto(url, { waitUntil: 'commit' })
    times.push(await waitForHome(page))
    await page.context().close()
  }
  return [
    { what: 'first load of the home page, script, gzip', value: sizes.script, limit: budget.script, unit: 'KB' },
    { what: 'first load of the home page, styles, gzip', value: sizes.styles, limit: budget.styles, unit: 'KB' },
    { what: 'home page is usable, slow phone on slow 4G', value: times.sort((a, b) => a - b)[1], limit: 1800, unit: 'ms' },
  ]
}
