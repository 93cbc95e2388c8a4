import { onScopeDispose, shallowRef } from 'vue'
import { everySecond } from '@/components/countdown/countdown'
import { toast } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import type { Reply } from '@/serve/operation'
import { currentUserId } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

const wait = 60

/** Has an SMS code sent, at most once a minute. The wait is kept under `name`, so that it outlives the page. */
export function useSmsCode(name: string, send: () => Reply<unknown>) {
  // The code goes to the phone of whoever is signed in: the next person does not wait for it.
  const key = currentUserId() ? `${name} ${currentUserId()}` : name
  // More than a minute is left only after the phone's clock was set back.
  const readLeft = () => {
    const left = Math.ceil(((getStorage<number>(key) ?? 0) - Date.now()) / 1000)
    return left > wait ? 0 : Math.max(0, left)
  }
  const left = shallowRef(readLeft())
  let stopTicking: (() => void) | undefined

  function stop() {
    stopTicking?.()
    stopTicking = undefined
  }

  function follow() {
    stop()
    left.value = readLeft()
    if (left.value === 0) return
    stopTicking = everySecond(() => {
      left.value = readLeft()
      if (left.value === 0) stop()
    })
  }

  follow()
  onScopeDispose(stop)

  /** True when a code is on its way. */
  const request = createSingleFlight(async () => {
    // Sent elsewhere, under the same name.
    if (readLeft() > 0) {
      follow()
      toast('验证码已发送')
      return false
    }
    const reply = await send()
    if (!reply) toast('请求失败！')
    if (reply?.resultCode !== 200) return false
    setStorage(key, Date.now() + wait * 1000)
    follow()
    toast(reply.message, { icon: 'success' })
    return true
  })

  return {
    request,
    /** Seconds to wait. */
    get left() {
      return left.value
    },
  }
}
