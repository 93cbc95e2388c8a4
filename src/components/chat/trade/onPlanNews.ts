import { watch } from 'vue'
import { isByPlatform, kits, type IMMessage } from '@/platform/im'

/**
 * Tells of each card that the backend posts into the chat with `account`: one of the two may have done something about their plan.
 * Without a message once the chat is back, which may have missed some.
 */
export function onPlanNews(account: () => string, tell: (message?: IMMessage) => void) {
  watch(
    () => kits.$UIKitNIM,
    (client, _, onCleanup) => {
      const stop = client?.on('msg', (message) => {
        if (message.type === 'custom' && isByPlatform(message) && message.sessionId === `p2p-${account()}`) tell(message)
      })
      if (stop) onCleanup(stop)
    },
    { immediate: true },
  )
  watch(
    () => kits.$UIKitStore?.connectStore.connectState,
    (state) => state === 'connected' && tell(),
  )
}
