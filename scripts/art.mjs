// Renders the drawings under art/ to the pictures under public/: art/static/image/home.svg → public/static/image/home.png.
// `npm run art home` renders only those with "home" in their names.
//
// A drawing's width and height are the pixels it is shown at; it gets three times as many, or as `data-density` says.
// `x.jpg.svg` becomes a JPEG, and `x.gif.mjs` an animation: `frames`, `delay` in ms and `draw(t)`, t from 0 to 1.
import { mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'

const root = fileURLToPath(new URL('..', import.meta.url))
const palette = await readFile(join(root, 'art/palette.css'), 'utf8')
const symbols = (await readFile(join(root, 'art/symbols.svg'), 'utf8')).replace(/^[^]*?<svg[^>]*>|<\/svg>\s*$/g, '')

/** A browser finds palette and symbols by their addresses; the renderer needs them inside. */
function complete(svg) {
  const shared = svg.includes('symbols.svg#') ? `<defs>${symbols}</defs>` : ''
  return svg
    .replace(/<\?xml-stylesheet[^>]*>\s*/, '')
    .replace(/href="[^"]*symbols\.svg#/g, 'href="#')
    .replace(/<svg[^>]*>/, (tag) => `${tag}<style>${palette}</style>${shared}`)
}

function render(svg, density = 3) {
  const scale = Number(/data-density="([\d.]+)"/.exec(svg)?.[1] ?? density)
  return sharp(Buffer.from(complete(svg)), { density: 72 * scale })
}

async function renderAnimation(file) {
  const { frames, delay, draw } = await import(file)
  const pictures = await Promise.all(Array.from({ length: frames }, (_, n) => render(draw(n / frames)).png().toBuffer()))
  return sharp(pictures, { join: { animated: true } }).gif({ colours: 32, delay: Array(frames).fill(delay), loop: 0, effort: 10, dither: 0 }).toBuffer()
}

function renderPicture(svg, name) {
  if (name.endsWith('.jpg')) return render(svg).flatten({ background: '#fff' }).jpeg({ quality: 84, mozjpeg: true }).toBuffer()
  return render(svg).png({ palette: true, quality: 92, effort: 10, compressionLevel: 9 }).toBuffer()
}

const wanted = process.argv[2] ?? ''
const sources = await readdir(join(root, 'art'), { recursive: true })
let count = 0
for (const source of sources.filter((name) => /^(static|icons)\/.*(\.svg|\.gif\.mjs)$/.test(name) && name.includes(wanted)).sort()) {
  const file = join(root, 'art', source)
  const isAnimation = source.endsWith('.mjs')
  const name = source.replace(/^icons\//, '').replace(/\.(svg|mjs)$/, '').replace(/^((?!.*\.(gif|jpg)$).*)$/, '$1.png')
  const target = join(root, 'public', name)
  await mkdir(dirname(target), { recursive: true })
  const bytes = isAnimation ? await renderAnimation(file) : await renderPicture(await readFile(file, 'utf8'), name)
  await writeFile(target, bytes)
  count++
  const limit = /_sel|backToTop|^static\/image\/(home|message|my|card-friends)\.png/.test(name) ? 3 : 25
  if (bytes.length > limit * 1024) console.log(`${name}: ${(bytes.length / 1024).toFixed(1)} KB`)
}
console.log(`${count} pictures`)
