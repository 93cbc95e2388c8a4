import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import App from '@/App.vue'
import '@/platform/im'
import { startPages } from '@/platform/pages/start'
import { flushStorage, loadStorage, setStorage } from '@/platform/storage'
import { catchStrayErrors } from '@/platform/system'
import { sandbox } from '@/settings'
import { persistStores } from '@/store/persist'
import { isRequestRejection } from '@/utils/request'
import '@/styles/tokens.css'
import '@/styles/base.css'

const files = import.meta.glob<{ default: Component }>(['./pages/**/index.vue', './pagesA/**/index.vue'])

async function start() {
  catchStrayErrors(isRequestRejection)
  await loadStorage()
  // Walks sign in without typing.
  if (sandbox) Object.assign(globalThis, { setStorage, flushStorage })
  const app = createApp(App).use(createPinia().use(persistStores))
  startPages((path) => files[`./${path.replace(/\/index$/, '')}/index.vue`]?.().then((module) => module.default))
  app.mount('#app')
}

void start()
