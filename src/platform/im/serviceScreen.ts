/*
 * Runs a customer service chat in a Vue app of its own and resolves once the user closes it.
 * Loaded history, incoming pushes and the user's own questions all end up in `chat.messages`,
 * where the id tells entries apart. A question is shown and stored on the device before it is
 * sent, and the server's entry then takes its place under the same id. The connection and the
 * product watcher live exactly as long as the screen, so both have to be stopped at the end.
 */
import { createApp, shallowReactive, watch, type ShallowRef } from 'vue'
import { settings } from '@/settings'
import { createId } from '../id'
import { registerFullScreenOverlay } from '../pages'
import type { ChatClient } from './client'
import { createConnection, type Ask } from './connection'
import { createOutbox } from './outbox'
import { asTrusted } from '../records'
import type { Pushes, ServiceProduct } from './protocol'
import ServiceScreen, { type ServiceChat, type ServiceEntry } from './ServiceScreen.vue'

export interface ServiceScreenOptions {
  title?: string
  source?: { title?: string; quickEntryList?: unknown[]; productDetail?: ServiceProduct }
  iosUi_config?: { customerHeadImageUrl?: string }
}

interface State {
  client: ShallowRef<ChatClient | undefined>
  look: ShallowRef<{ uiCustomization?: { rightAvatar?: string; hideRightAvatar?: boolean } }>
  products: ShallowRef<ServiceProduct[]>
}

interface ServiceConnection {
  ask: Ask
  disconnect(): void
}

/** Uses the connection of the signed-in account. Visitors get a connection of their own while the screen is open. */
function openConnection(
  client: ChatClient | undefined,
  onMessage: (data: Pushes['service']) => void,
  onReady: () => void,
): ServiceConnection {
  if (client) {
    return {
      ask: client.ask,
      disconnect: client.listen({ onSnapshot() {}, onReady, onPush: ({ push, data }) => void (push === 'service' && onMessage(data)) }),
    }
  }
  const visitor = createId()
  const { ask, connect, disconnect } = createConnection({
    url: settings.chatSocket,
    async handshake(call) {
      // Visitors have no account, so the server is told their id first. Only then does `onReady`
      // load the history.
      await call('visit', { visitor })
      onReady()
    },
    onPush: ({ push, data }) => void (push === 'service' && onMessage(data)),
  })
  connect()
  return { ask, disconnect }
}

/** Resolves when the user has closed the screen. */
export async function openServiceScreen({ client, look, products }: State, { title = '客服', iosUi_config }: ServiceScreenOptions) {
  /** Unsent questions, also from earlier visits. */
  const unsent = createOutbox(`question ${client.value?.options.account ?? ''} `, asTrusted<ServiceEntry>, ({ time }) => time)
  const chat = shallowReactive<ServiceChat>({ messages: unsent.list(), problem: false })
  const avatar = iosUi_config?.customerHeadImageUrl ?? look.value.uiCustomization?.rightAvatar

  function put(message: ServiceEntry) {
    // Replacing by id keeps an entry's position while its state changes, and a message that
    // arrives twice shows once.
    const isKnown = chat.messages.some(({ id }) => id === message.id)
    chat.messages = isKnown ? chat.messages.map((other) => (other.id === message.id ? message : other)) : [...chat.messages, message]
  }

  const { ask, disconnect } = openConnection(
    client.value,
    ({ message }) => {
      if (message) put(message)
      ask('readService', undefined).catch(() => undefined)
    },
    // Loads answers that arrived while offline.
    () => void load(),
  )

  async function load() {
    chat.problem = false
    try {
      const earlier = await ask('getServiceHistory', undefined)
      const known = new Set(earlier.map(({ id }) => id))
      // A question found in the history did reach the server, even if its response got lost.
      // Without this, the stored copy would be sent again at the next opening.
      for (const id of known) unsent.remove(id)
      // History comes first, then local entries it lacks: with history a, b and shown entries b,
      // c, the result is a, b, c.
      chat.messages = [...earlier, ...chat.messages.filter(({ id }) => !known.has(id))]
    } catch {
      chat.problem = true
    }
  }

  // A retry passes the entry's old id, so it replaces the failed entry instead of adding a second
  // one.
  async function send({ text, product }: Pick<ServiceEntry, 'text' | 'product'>, id = createId()) {
    const place = (entry: ServiceEntry) => {
      put(entry)
      unsent.put(id, entry)
    }
    const entry: ServiceEntry = { text, product, id, time: Date.now(), byVisitor: true, state: 'sending' }
    place(entry)
    try {
      put(await ask('askService', { id, text, product }))
      unsent.remove(id)
    } catch {
      place({ ...entry, state: 'failed' })
    }
  }

  const stopCards = watch(
    products,
    (cards) => {
      if (cards.length === 0) return
      // Emptied before sending, so that no card is sent twice. This triggers the watcher again,
      // which then stops at the empty list.
      products.value = []
      for (const product of cards) void send({ product })
    },
    { immediate: true },
  )

  const place = document.createElement('div')
  document.querySelector('#app')?.append(place)
  void load()
  // Questions whose sending was cut short continue under their old id. Failed ones wait for the
  // user to retry.
  for (const entry of unsent.list()) if (entry.state === 'sending') void send(entry, entry.id)
  await new Promise<void>((resolve) => {
    const app = createApp(ServiceScreen, {
      title,
      avatar,
      chat,
      onSend: (text: string) => void send({ text }),
      onRetry: (entry: ServiceEntry) => void send(entry, entry.id),
      onReload: () => void load(),
      onClose: () => close(),
    })
    const uncover = registerFullScreenOverlay(() => close())
    // Both ways of closing, from the screen itself and through the overlay, end here, and
    // resolving starts the cleanup below.
    function close() {
      uncover()
      app.unmount()
      resolve()
    }
    app.mount(place)
  })
  place.remove()
  stopCards()
  disconnect()
}
