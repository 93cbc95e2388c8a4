import { onScopeDispose, shallowRef } from 'vue'
import { everySecond } from '@/components/countdown/countdown'
import { toast } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import type { Reply } from '@/serve/operation'
import { currentUserId } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

const waitSeconds = 60

/** Requests SMS codes, at most one a minute. The end of the wait is stored under `name`, so that it outlives the page. */
export function useSmsCode(name: string, send: () => Reply<unknown>) {
  // Stored per account: the code goes to the account's phone.
  const key = currentUserId() ? `${name} ${currentUserId()}` : name
  // More than a minute is left only if the phone's clock was set back: the wait is then void.
  const readLeft = () => {
    const left = Math.ceil(((getStorage<number>(key) ?? 0) - Date.now()) / 1000)
    return left > waitSeconds ? 0 : Math.max(0, left)
  }
  const left = shallowRef(readLeft())
  let stopTicking: (() => void) | undefined

  function stop() {
    stopTicking?.()
    stopTicking = undefined
  }

  function updateCountdown() {
    stop()
    left.value = readLeft()
    if (left.value === 0) return
    stopTicking = everySecond(() => {
      left.value = readLeft()
      if (left.value === 0) stop()
    })
  }

  updateCountdown()
  onScopeDispose(stop)

  /** Returns true when a code was sent. */
  const request = createSingleFlight(async () => {
    // Another button with the same name has requested a code.
    if (readLeft() > 0) {
      updateCountdown()
      toast('验证码已发送')
      return false
    }
    const reply = await send()
    if (!reply) toast('请求失败！')
    if (reply?.resultCode !== 200) return false
    setStorage(key, Date.now() + waitSeconds * 1000)
    updateCountdown()
    toast(reply.message, { icon: 'success' })
    return true
  })

  return {
    request,
    /** Seconds until the next request is allowed. */
    get left() {
      return left.value
    },
  }
}
