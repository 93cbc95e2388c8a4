// Renders the drawings in art/ to pictures in public/: art/static/image/home.svg → public/static/image/home.png.
// `npm run art home` renders only files with "home" in their names.
//
// A drawing's width and height are its size on the screen. The picture has three times as many pixels, or `data-density` times.
// `x.jpg.svg` becomes a JPEG. `x.gif.mjs` becomes an animation and exports `frames`, `delay` (ms) and `draw(t)` with t from 0 to 1.
// Chinese text uses the fonts of this machine (Debian: fonts-noto-cjk), so check the pictures before you commit them.
import { mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { installLibraries, root } from './install.mjs'

installLibraries()
const { default: sharp } = await import('sharp')
const palette = await readFile(join(root, 'art/palette.css'), 'utf8')
const symbols = (await readFile(join(root, 'art/symbols.svg'), 'utf8')).replace(/^[^]*?<svg[^>]*>|<\/svg>\s*$/g, '')
const maxBytes = 30 * 1024

/** Inserts palette and symbols into the drawing, because the renderer doesn't load external files. */
function complete(svg) {
  const shared = svg.includes('symbols.svg#') ? `<defs>${symbols}</defs>` : ''
  return svg
    .replace(/<\?xml-stylesheet[^>]*>\s*/, '')
    .replace(/href="[^"]*symbols\.svg#/g, 'href="#')
    .replace(/<svg[^>]*>/, (tag) => `${tag}<style>${palette}</style>${shared}`)
}

function render(svg) {
  const density = Number(/data-density="([\d.]+)"/.exec(svg)?.[1] ?? 3)
  return sharp(Buffer.from(complete(svg)), { density: 72 * density })
}

async function renderAnimation(file) {
  const { frames, delay, draw } = await import(file)
  const pictures = await Promise.all(
    Array.from({ length: frames }, (_, n) =>
      render(draw(n / frames))
        .png()
        .toBuffer(),
    ),
  )
  return sharp(pictures, { join: { animated: true } })
    .gif({ colours: 32, delay: Array(frames).fill(delay), loop: 0, effort: 10, dither: 0 })
    .toBuffer()
}

async function renderPicture(file) {
  const picture = render(await readFile(file, 'utf8'))
  if (file.endsWith('.jpg.svg')) return picture.flatten({ background: '#fff' }).jpeg({ quality: 84, mozjpeg: true }).toBuffer()
  return picture.png({ palette: true, quality: 92, effort: 10, compressionLevel: 9 }).toBuffer()
}

/** The app's icons in art/icons/ are written directly into public/. */
function nameResult(source) {
  const name = source.replace(/^icons\//, '').replace(/\.(svg|mjs)$/, '')
  return /\.(jpg|gif)$/.test(name) ? name : `${name}.png`
}

const wanted = process.argv[2] ?? ''
const sources = (await readdir(join(root, 'art'), { recursive: true })).filter(
  (name) => /^(static|icons)\/.*\.(svg|gif\.mjs)$/.test(name) && name.includes(wanted),
)
for (const source of sources.sort()) {
  const file = join(root, 'art', source)
  const bytes = await (source.endsWith('.mjs') ? renderAnimation(file) : renderPicture(file))
  const target = join(root, 'public', nameResult(source))
  await mkdir(dirname(target), { recursive: true })
  await writeFile(target, bytes)
  if (bytes.length > maxBytes) console.log(`${source} is large: ${Math.round(bytes.length / 1024)} KB`)
}
console.log(`${sources.length} pictures`)
