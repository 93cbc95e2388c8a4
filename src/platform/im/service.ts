import { shallowRef } from 'vue'
import { fetchNow } from '../lazyCode'
import { tellAll } from '../listeners'
import type { ChatClient } from './client'
import type { ServiceProduct } from './protocol'
import type { ServiceScreenOptions } from './serviceScreen'

type CountListener = (count: number) => void
interface Look {
  uiCustomization?: { rightAvatar?: string; hideRightAvatar?: boolean }
}

/**
 * Customer service: a separate chat on its own screen, which is loaded when first opened. Messages use the connection
 * of the signed-in account.
 */
export function createServiceKit() {
  const client = shallowRef<ChatClient>()
  const unread = shallowRef(0)
  const look = shallowRef<Look>({})
  /** Product cards that the screen has to send. */
  const products = shallowRef<ServiceProduct[]>([])
  const listeners = new Set<CountListener>()
  let isOpen = false
  let callback: CountListener | undefined
  let stopListening = () => {}

  function setUnread(value: number) {
    if (value === unread.value) return
    unread.value = value
    tellAll(listeners, value)
  }

  function forget() {
    stopListening()
    client.value = undefined
    products.value = []
    setUnread(0)
  }

  const state = { client, unread, look, products }

  return {
    /** Follows the chats of an account, or none after sign-out. */
    setClient(followed: ChatClient | undefined) {
      forget()
      if (!followed) return
      client.value = followed
      stopListening = followed.listen({
        onSnapshot: ({ serviceUnread }) => setUnread(serviceUnread),
        onPush: ({ push, data }) => {
          if (push === 'service') setUnread(isOpen ? 0 : data.unread)
        },
        onReady() {},
      })
    },

    /** True once the chats of the signed-in account have started. Without them, the conversation is anonymous. */
    get hasName() {
      return client.value !== undefined
    },
    initSdk(_options: { appKey?: string; appName: string; pkCername?: string }) {},
    allUnreadCount(answer?: CountListener): number {
      answer?.(unread.value)
      return unread.value
    },
    clearUnreadCount() {
      setUnread(0)
      client.value?.ask('readService', undefined).catch(() => undefined)
    },
    /** Adds or removes a listener. Without `listener`, removes all. */
    addUnreadCountChangeListener({ register }: { register: boolean }, listener?: CountListener) {
      if (!listener) listeners.clear()
      else if (register) listeners.add(listener)
      else listeners.delete(listener)
    },
    /** Replaces the previous callback. */
    onUnreadCountChangedCallback(changed: (result: { count: number }) => void) {
      if (callback) listeners.delete(callback)
      callback = (value) => changed({ count: value })
      listeners.add(callback)
    },
    /** Does nothing, because the server already knows the signed-in user. */
    setUserInfo(_visitor: { userId: string; data: string }, answer?: (result: { code: number }) => void) {
      answer?.({ code: 200 })
    },
    updateOptions(options: Look) {
      look.value = options
    },
    setFinishPageSwitch(_on: boolean) {},
    async openServiceActivity(options: ServiceScreenOptions = {}) {
      const { productDetail } = options.source ?? {}
      if (productDetail) products.value = [...products.value, productDetail]
      if (isOpen) return
      isOpen = true
      try {
        const screen = await fetchNow(() => import('./serviceScreen'))
        await screen?.openServiceScreen(state, options)
      } finally {
        isOpen = false
        products.value = []
      }
    },
    /** Sends a product card, but only while the screen is open: a user who has left no longer asks about the product. */
    sendProductMessage(product: ServiceProduct) {
      if (isOpen) products.value = [...products.value, product]
    },
    logout: forget,
  }
}

export type ServiceKit = ReturnType<typeof createServiceKit>
