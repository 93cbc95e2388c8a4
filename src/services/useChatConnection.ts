import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { kits, reconnectChat } from '@/platform/im'
import { resumeSignIn } from './signIn'
import { isSignedIn } from '@/utils/account'

/** Ms after which a connection that is still being made counts as none. */
const patience = 5000

/** How the running chats are connected. */
export function useChatConnection() {
  const state = computed(() => kits.$UIKitStore?.connectStore.connectState)
  const hasFailed = ref(false)
  /** By the user, since it was lost. */
  const isRetried = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function wait() {
    clearTimeout(timer)
    hasFailed.value = false
    timer = setTimeout(() => (hasFailed.value = state.value !== 'connected'), patience)
  }
  watch(
    state,
    (now) => {
      clearTimeout(timer)
      if (now === 'connected') hasFailed.value = isRetried.value = false
      else if (now === 'disconnected') hasFailed.value = true
      // It goes on trying by itself, which takes nothing back.
      else if (!hasFailed.value) wait()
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
      wait()
      reconnectChat()
      // They may never have started.
      void resumeSignIn()
    },
  })
}
