import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'postcss'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import packageJson from './package.json' with { type: 'json' }

/** `24rpx` in any style: 750 of them are the width of the app, on every screen. */
const rpx: Plugin = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, (_, units: string) => `${Number(units) / 100}rem`)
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
    const layer = new AtRule({ name: 'layer', params: `library-${part}`, nodes: root.nodes })
    root.removeAll()
    root.append(layer)
  },
}

export default defineConfig(({ mode }) => ({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // A build for users names its backend; every other one talks to the sandbox and may show its controls.
  define: { __SANDBOX__: JSON.stringify(mode !== 'users'), __APP_VERSION__: JSON.stringify(packageJson.version) },
  plugins: [vue(), components({ dts: false, dirs: [], resolvers: [VantResolver()] })],
  css: { postcss: { plugins: [rpx, libraryLayers] } },
  server: { watch: { ignored: ['**/.cache/**', '**/dist/**'] } },
  build: { target: 'es2022', assetsInlineLimit: 2048, chunkSizeWarningLimit: 800 },
}))
