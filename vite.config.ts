import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'postcss'
import components from 'unplugin-vue-components/vite'
import { defineConfig, loadEnv, type Plugin as VitePlugin } from 'vite'
import packageJson from './package.json' with { type: 'json' }
import { sandboxDefaults } from './src/settings.ts'

/** `24rpx` in any style: 750 of them are the width of the app, on every screen. */
const rpx: Plugin = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, (_, units: string) => `${Number(units) / 100}rem`)
  },
}

/** Web views of 2022 know `vh` only: it comes before each newer unit, for them. */
const olderHeights: Plugin = {
  postcssPlugin: 'older-heights',
  Declaration(declaration) {
    const older = declaration.value.replace(/(?<=\d)[dsl]vh\b/g, 'vh')
    if (older !== declaration.value && declaration.prev()?.toString() !== `${declaration.prop}: ${older}`)
      declaration.cloneBefore({ value: older })
  },
}

/** iOS before 16.4 refuses a whole script for one lookbehind in it, and no tool translates them. */
const refuseLookbehind: VitePlugin = {
  name: 'refuse-lookbehind',
  renderChunk(code, { name }) {
    const found = /.{0,60}\(\?<[=!].{0,60}/.exec(code)
    if (found) this.error(`"${name}" has a lookbehind, which older iPhones can't read: ${found[0]}`)
  },
}

/** `src/first.ts` runs as soon as it is there, not only when the whole app is. */
const startFirst: VitePlugin = {
  name: 'start-first',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const [link, address] = /<link rel="modulepreload" crossorigin href="([^"]*\/first-[^"]*)">\s*/.exec(html) ?? []
      return link
        ? html
            .replace(link, '')
            .replace('<script type="module"', `<script type="module" async crossorigin src="${address}"></script>\n    $&`)
        : html
    },
  },
}

/** What the running app fetches comes by `src/platform/codeFiles.ts`. */
const bringCode: VitePlugin = {
  name: 'bring-code',
  enforce: 'pre',
  load: { filter: { id: /vite\/preload-helper/ }, handler: () => `export { bringCode as __vitePreload } from '@/platform/codeFiles'` },
}

/** Of all scripts inside the page, its policy lets only our own run. */
const allowOwnScript: VitePlugin = {
  name: 'allow-own-script',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const script = /<script>([^]*?)<\/script>/.exec(html)?.[1]
      return script ? html.replace("script-src 'self'", `$& 'sha256-${createHash('sha256').update(script).digest('base64')}'`) : html
    },
  },
}

/**
 * The component library's styles build on each other, and bundles don't keep their order. Layers do: `index.html` has
 * theirs, and our own styles, which are in none, win over all.
 */
const libraryLayers: Plugin = {
  postcssPlugin: 'library-layers',
  Once(root, { AtRule }) {
    const part = /vant\/es\/([\w-]+)\//.exec(root.source?.input.file ?? '')?.[1]
    if (!part) return
    // 29 KB of font for signs that we draw ourselves: `LineIcon`.
    if (part === 'icon') {
      root.walkAtRules('font-face', (font) => void font.remove())
      root.walkRules(/^\.van-icon-[\w-]+:before/, (sign) => void sign.remove())
    }
    const layer = new AtRule({ name: 'layer', params: `library-${part}`, nodes: root.nodes })
    root.removeAll()
    root.append(layer)
  },
}

/** Users would meet the sandbox's stand-ins as missing pictures and pages. */
function refuseStandIns() {
  const env = loadEnv('users', process.cwd())
  const missing = Object.keys(sandboxDefaults).filter((name) => !env[name])
  if (missing.length > 0) throw new Error(`A build for users also needs ${missing.join(', ')}: README.md shows a complete one.`)
}

export default defineConfig(({ mode }) => {
  if (mode === 'users') refuseStandIns()
  // Stands in the page behind shared posters too, for the banner of iPhones.
  else process.env.VITE_APP_STORE_ID ??= sandboxDefaults.VITE_APP_STORE_ID
  return {
    resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
    // A build for users names its backend; every other one talks to the sandbox and may show its controls.
    define: {
      __SANDBOX__: JSON.stringify(mode !== 'users'),
      __APP_VERSION__: JSON.stringify(packageJson.version),
      // No component, the library's included, is written with Vue's older options.
      __VUE_OPTIONS_API__: 'false',
    },
    plugins: [
      vue(),
      components({ dts: false, dirs: [], resolvers: [VantResolver()] }),
      refuseLookbehind,
      startFirst,
      bringCode,
      allowOwnScript,
    ],
    css: { postcss: { plugins: [rpx, olderHeights, libraryLayers] } },
    server: { watch: { ignored: ['**/.cache/**', '**/dist/**'] } },
    build: {
      target: ['chrome99', 'safari15.4'],
      assetsInlineLimit: 2048,
      chunkSizeWarningLimit: 800,
      // For what the running app fetches the file itself is named too, not only what it needs.
      modulePreload: {
        resolveDependencies: (file, needed, { hostType }) => (hostType === 'js' ? [...new Set([file, ...needed])] : needed),
      },
      rolldownOptions: {
        // The app, and the page behind a shared poster.
        input: ['index.html', 'static/auctionCardsShare/index.html'],
        output: {
          codeSplitting: {
            groups: [
              // Both entries take these. What else starts the app must not come with the page behind a poster.
              {
                name: 'settings',
                test: /src\/settings\.ts$|modulepreload-polyfill|preload-helper|platform\/files\.ts|rolldown.runtime/,
                priority: 4,
              },
              { name: 'first', test: /src\/first\.ts$/, priority: 3 },
              { name: 'auctionPoster', test: /auction\/poster\//, priority: 2 },
              // Half of the start, on its way beside the other one; most releases leave it as it is.
              { name: 'library', tags: ['$initial'], priority: 2, test: /node_modules/ },
              { name: 'start', tags: ['$initial'], priority: 1, test: /^(?!.*static\/auctionCardsShare)/ },
              // Each file costs a round trip. What pages share would come in one for each set of pages that does, dozens for a
              // single page: what six or more take comes in one, and so does the rest of those that people open most.
              { name: 'common', minShareCount: 6 },
              { name: 'auction', test: /src\/pages\/auction\/index\.vue/ },
              { name: 'prices', test: /src\/pages\/(search|appHome\/CardPriceTrend\/cardPriceHome)\/index\.vue/ },
              { name: 'chats', test: /src\/pages\/message\/chat\// },
            ],
          },
        },
      },
    },
  }
})
