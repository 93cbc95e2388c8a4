import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'postcss'
import components from 'unplugin-vue-components/vite'
import { defineConfig, loadEnv, type Plugin as VitePlugin } from 'vite'
import packageJson from './package.json' with { type: 'json' }
import { sandboxDefaults } from './src/settings.ts'

/** Converts the unit `rpx` in styles: 750rpx are the app's width on every screen. */
const rpx: Plugin = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, (_, units: string) => `${Number(units) / 100}rem`)
  },
}

/** Adds a fallback in `vh` before each newer height unit, which web views of 2022 don't support. */
const olderHeights: Plugin = {
  postcssPlugin: 'older-heights',
  Declaration(declaration) {
    const older = declaration.value.replace(/(?<=\d)[dsl]vh\b/g, 'vh')
    if (older !== declaration.value && declaration.prev()?.toString() !== `${declaration.prop}: ${older}`)
      declaration.cloneBefore({ value: older })
  },
}

/** Fails the build if a script contains a lookbehind: iOS before 16.4 can't load such a script, and no tool converts them. */
const refuseLookbehind: VitePlugin = {
  name: 'refuse-lookbehind',
  renderChunk(code, { name }) {
    const found = /.{0,60}\(\?<[=!].{0,60}/.exec(code)
    if (found) this.error(`"${name}" has a lookbehind, which older iPhones can't read: ${found[0]}`)
  },
}

/** Lets `src/first.ts` run as soon as it has loaded, before the rest of the app. */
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

/** Makes dynamic imports load their files through `src/platform/codeFiles.ts`. */
const loadCode: VitePlugin = {
  name: 'bring-code',
  enforce: 'pre',
  load: { filter: { id: /vite\/preload-helper/ }, handler: () => `export { loadCode as __vitePreload } from '@/platform/codeFiles'` },
}

/** Allows the page's own inline script in its Content Security Policy. All other inline scripts are blocked. */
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
 * The component library's styles depend on their order, which bundles don't keep. So each part gets a CSS layer; `index.html`
 * defines the order of the layers. The app's own styles are in no layer and override them.
 */
const libraryLayers: Plugin = {
  postcssPlugin: 'library-layers',
  Once(root, { AtRule }) {
    const part = /vant\/es\/([\w-]+)\//.exec(root.source?.input.file ?? '')?.[1]
    if (!part) return
    // Removes 29 KB of icon font, because the app has its own icons: `LineIcon`.
    if (part === 'icon') {
      root.walkAtRules('font-face', (font) => void font.remove())
      root.walkRules(/^\.van-icon-[\w-]+:before/, (sign) => void sign.remove())
    }
    const layer = new AtRule({ name: 'layer', params: `library-${part}`, nodes: root.nodes })
    root.removeAll()
    root.append(layer)
  },
}

/** Fails a production build that would use addresses of the sandbox. */
function refuseStandIns() {
  const env = loadEnv('users', process.cwd())
  const missing = Object.keys(sandboxDefaults).filter((name) => !env[name])
  if (missing.length > 0) throw new Error(`A build for users also needs ${missing.join(', ')}: README.md shows a complete one.`)
}

export default defineConfig(({ mode }) => {
  if (mode === 'users') refuseStandIns()
  // The page for shared posters contains this id for the app banner of iPhones.
  else process.env.VITE_APP_STORE_ID ??= sandboxDefaults.VITE_APP_STORE_ID
  return {
    resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
    // Production builds set their backend. All others use the sandbox and may show its controls.
    define: {
      __SANDBOX__: JSON.stringify(mode !== 'users'),
      __APP_VERSION__: JSON.stringify(packageJson.version),
      // No component uses Vue's Options API, not even in the libraries.
      __VUE_OPTIONS_API__: 'false',
    },
    plugins: [
      vue(),
      components({ dts: false, dirs: [], resolvers: [VantResolver()] }),
      refuseLookbehind,
      startFirst,
      loadCode,
      allowOwnScript,
    ],
    css: { postcss: { plugins: [rpx, olderHeights, libraryLayers] } },
    server: { watch: { ignored: ['**/.cache/**', '**/dist/**'] } },
    build: {
      target: ['chrome99', 'safari15.4'],
      assetsInlineLimit: 2048,
      chunkSizeWarningLimit: 800,
      license: { fileName: 'licenses.md' },
      // For dynamic imports, preload the file itself and not only its dependencies.
      modulePreload: {
        resolveDependencies: (file, needed, { hostType }) => (hostType === 'js' ? [...new Set([file, ...needed])] : needed),
      },
      rolldownOptions: {
        // The app, and the page for shared posters.
        input: ['index.html', 'static/auctionCardsShare/index.html'],
        output: {
          codeSplitting: {
            groups: [
              // Used by both entries. Other start code of the app must not load with the poster page.
              {
                name: 'settings',
                test: /src\/settings\.ts$|modulepreload-polyfill|preload-helper|platform\/files\.ts|rolldown.runtime/,
                priority: 4,
              },
              { name: 'first', test: /src\/first\.ts$/, priority: 3 },
              { name: 'auctionPoster', test: /auction\/poster\//, priority: 2 },
              // About half of the start code. It loads in parallel with the other half, and stays cached because most releases
              // don't change it.
              { name: 'library', tags: ['$initial'], priority: 2, test: /node_modules/ },
              { name: 'start', tags: ['$initial'], priority: 1, test: /^(?!.*static\/auctionCardsShare)/ },
              // Each file costs a round trip. By default there would be a shared file for each combination of pages, dozens for
              // a single page. So code used by six or more pages is in one file, and the most visited pages have one file each
              // for the rest.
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
