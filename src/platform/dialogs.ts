import { computed, effectScope, shallowReactive, shallowRef, watch } from 'vue'
import { dialogOwner, top, type PageEntry } from './pages/stack'

export interface SharedLink {
  title: string
  text?: string
  url: string
  /** Address of a thumbnail. */
  image?: string
}

interface Question {
  title: string
  amount: string
  content: string
  confirmText: string
  cancelText: string
  showCancel: boolean
}

interface Choice {
  title: string
  items: readonly string[]
  disabled: readonly string[]
}

interface Answerable<Answer> {
  id: number
  answer(given: Answer): void
}

let lastId = 0

const isOnTop = (page?: PageEntry) => page === undefined || page === top.value

/**
 * A dialog belongs to the page that opened it. It is hidden while another page is on top, and answered with
 * `unanswered` when its page closes.
 */
function createDialogQueue<Content extends object, Answer>(unanswered: Answer) {
  const asked = shallowRef<(Content & Answerable<Answer> & { page?: PageEntry })[]>([])
  return {
    /** Dialogs of the page on top, the newest last. */
    visible: computed(() => asked.value.filter(({ page }) => isOnTop(page))),
    /** `closeReason`: see `ConfirmOptions`. */
    ask: (content: Content, closeReason?: () => string | undefined) =>
      new Promise<Answer>((resolve) => {
        const page = dialogOwner()
        if (page?.closed) return resolve(unanswered)
        const id = ++lastId
        const dismiss = () => answer(unanswered)
        const watching = effectScope(true)
        function answer(given: Answer) {
          asked.value = asked.value.filter((other) => other.id !== id)
          page?.hooks.unload.delete(dismiss)
          watching.stop()
          resolve(given)
        }
        page?.hooks.unload.add(dismiss)
        asked.value = [...asked.value, { ...content, id, page, answer }]
        if (closeReason)
          watching.run(() =>
            watch(
              () => isOnTop(page) && closeReason(),
              (why) => why && (dismiss(), toast(why)),
              { immediate: true },
            ),
          )
      }),
  }
}

const questions = createDialogQueue<Question, boolean>(false)
const choices = createDialogQueue<Choice, number>(-1)
const shares = createDialogQueue<{ link: SharedLink }, boolean>(false)

type ToastIcon = 'success' | 'error'

/** State for the dialog host. */
export const dialogs = shallowReactive({
  toast: undefined as { text: string; icon?: ToastIcon } | undefined,
  loading: undefined as { title: string; mask: boolean } | undefined,
  get questions() {
    return questions.visible.value
  },
  get choice() {
    return choices.visible.value.at(-1)
  },
  get share() {
    return shares.visible.value.at(-1)
  },
})

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** A new toast replaces the old one. */
export function toast(text: string, { duration = 2000, icon }: { duration?: number; icon?: ToastIcon } = {}) {
  clearTimeout(toastTimer)
  dialogs.toast = text ? { text, icon } : undefined
  toastTimer = setTimeout(() => (dialogs.toast = undefined), duration)
}

/** The whole app has one loading indicator. The first `hideLoading` hides it, even if several were requested. Toasts are independent. */
export function showLoading(title = '加载中...', { mask = false }: { mask?: boolean } = {}) {
  dialogs.loading = { title, mask }
}

export function hideLoading() {
  dialogs.loading = undefined
}

interface ConfirmOptions {
  title?: string
  /** Amount of money shown in large type, such as "￥12.00". */
  amount?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  /** Watched while the dialog is open. When it returns a reason, the dialog closes without consent and a toast shows the reason. */
  closeReason?: () => string | undefined
}

/** Resolves with true only when the user confirmed. Going back or closing the page counts as no. */
export const confirm = ({
  title = '',
  amount = '',
  content,
  confirmText = '确定',
  cancelText = '取消',
  showCancel = true,
  closeReason,
}: ConfirmOptions): Promise<boolean> => questions.ask({ title, amount, content, confirmText, cancelText, showCancel }, closeReason)

/** Resolves with the index of the chosen item, or -1 when dismissed. Items in `disabled` can't be chosen. */
export function chooseAction(items: readonly string[], { title = '', disabled = [] as readonly string[] } = {}): Promise<number> {
  dialogs.choice?.answer(-1)
  return choices.ask({ title, items, disabled })
}

/** Shows a link to copy. Resolves with true when it was copied. */
export function showShareSheet(link: SharedLink): Promise<boolean> {
  dialogs.share?.answer(false)
  return shares.ask({ link })
}
