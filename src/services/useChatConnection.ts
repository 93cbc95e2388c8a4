import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { kits, reconnectChat } from '@/platform/im'
import { resumeSignIn } from './signIn'
import { isSignedIn } from '@/utils/account'

/** After this time without a connection, connecting counts as failed. */
const connectTimeoutMs = 5000

/** The state of the connection to the chat service, for display. */
export function useChatConnection() {
  const state = computed(() => kits.$UIKitStore?.connectStore.connectState)
  const hasFailed = ref(false)
  /** True when the user has tapped "retry" since the connection was lost. */
  const isRetried = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function startTimeout() {
    clearTimeout(timer)
    hasFailed.value = false
    timer = setTimeout(() => (hasFailed.value = state.value !== 'connected'), connectTimeoutMs)
  }
  watch(
    state,
    (now) => {
      clearTimeout(timer)
      if (now === 'connected') hasFailed.value = isRetried.value = false
      else if (now === 'disconnected') hasFailed.value = true
      // The client reconnects by itself. A new attempt doesn't clear an earlier failure.
      else if (!hasFailed.value) startTimeout()
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))

  return reactive({
    isConnected: computed(() => state.value === 'connected'),
    hasFailed,
    isRetried,
    retry() {
      if (!isSignedIn()) return toast('请重新登录')
      isRetried.value = true
      startTimeout()
      reconnectChat()
      // The chats may not have been started yet.
      void resumeSignIn()
    },
  })
}
