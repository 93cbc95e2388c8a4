import { shallowRef } from 'vue'
import { fetchNow } from '../later'
import { tellAll } from '../listeners'
import type { ChatClient } from './client'
import type { ServiceProduct } from './protocol'
import type { ServiceScreenOptions } from './serviceScreen'

type CountListener = (count: number) => void
interface Look {
  uiCustomization?: { rightAvatar?: string; hideRightAvatar?: boolean }
}

/**
 * Customer service: a chat of its own on a screen of its own, which is loaded when it first opens.
 * Its messages travel over the connection of whoever is signed in.
 */
export function createServiceKit() {
  const client = shallowRef<ChatClient>()
  const unread = shallowRef(0)
  const look = shallowRef<Look>({})
  /** Cards for the screen to send. */
  const products = shallowRef<ServiceProduct[]>([])
  const listeners = new Set<CountListener>()
  let isOpen = false
  let callback: CountListener | undefined
  let leave = () => {}

  function count(value: number) {
    if (value === unread.value) return
    unread.value = value
    tellAll(listeners, value)
  }

  function forget() {
    leave()
    client.value = undefined
    products.value = []
    count(0)
  }

  const state = { client, unread, look, products }

  return {
    /** For the chat that is started or stopped for an account. */
    follow(followed: ChatClient | undefined) {
      forget()
      if (!followed) return
      client.value = followed
      leave = followed.listen({
        start: ({ serviceUnread }) => count(serviceUnread),
        hear: ({ push, data }) => {
          if (push === 'service') count(isOpen ? 0 : data.unread)
        },
        ready() {},
      })
    },

    /** Whoever writes does so in the name of a signed-in person. */
    get hasName() {
      return client.value !== undefined
    },
    initSdk(_options: { appKey?: string; appName: string; pkCername?: string }) {},
    allUnreadCount(answer?: CountListener): number {
      answer?.(unread.value)
      return unread.value
    },
    clearUnreadCount() {
      count(0)
      client.value?.ask('readService', undefined).catch(() => undefined)
    },
    /** With `register` false the listener leaves; without one, all of them. */
    addUnreadCountChangeListener({ register }: { register: boolean }, listener?: CountListener) {
      if (!listener) listeners.clear()
      else if (register) listeners.add(listener)
      else listeners.delete(listener)
    },
    /** Replaces the earlier callback. */
    onUnreadCountChangedCallback(changed: (result: { count: number }) => void) {
      if (callback) listeners.delete(callback)
      callback = (value) => changed({ count: value })
      listeners.add(callback)
    },
    /** Who the visitor is. The server knows the signed-in person already. */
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
    /** Into the open screen: a user who has left it meanwhile doesn't ask about the card any more. */
    sendProductMessage(product: ServiceProduct) {
      if (isOpen) products.value = [...products.value, product]
    },
    logout: forget,
  }
}

export type ServiceKit = ReturnType<typeof createServiceKit>
