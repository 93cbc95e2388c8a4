import { computed, effectScope, shallowReactive, shallowRef, watch } from 'vue'
import { askingPage, top, type PageEntry } from './pages/stack'

export interface SharedLink {
  title: string
  text?: string
  url: string
  /** Address of a small picture. */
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

interface Asked<Answer> {
  id: number
  answer(given: Answer): void
}

let lastId = 0

const isSeen = (page?: PageEntry) => page === undefined || page === top.value

/**
 * What is asked belongs to the page that asks: nobody sees it over another one, and when its page closes nothing has
 * been agreed to.
 */
function createAsking<Content extends object, Answer>(unanswered: Answer) {
  const asked = shallowRef<(Content & Asked<Answer> & { page?: PageEntry })[]>([])
  return {
    /** Those of the page on top, the newest last. */
    seen: computed(() => asked.value.filter(({ page }) => isSeen(page))),
    /** `ending`: see `ConfirmOptions`. */
    ask: (content: Content, ending?: () => string | undefined) =>
      new Promise<Answer>((resolve) => {
        const page = askingPage()
        if (page?.closed) return resolve(unanswered)
        const id = ++lastId
        const leave = () => answer(unanswered)
        const watching = effectScope(true)
        function answer(given: Answer) {
          asked.value = asked.value.filter((other) => other.id !== id)
          page?.hooks.unload.delete(leave)
          watching.stop()
          resolve(given)
        }
        page?.hooks.unload.add(leave)
        asked.value = [...asked.value, { ...content, id, page, answer }]
        if (ending)
          watching.run(() =>
            watch(
              () => isSeen(page) && ending(),
              (why) => why && (leave(), toast(why)),
              { immediate: true },
            ),
          )
      }),
  }
}

const questions = createAsking<Question, boolean>(false)
const choices = createAsking<Choice, number>(-1)
const shares = createAsking<{ link: SharedLink }, boolean>(false)

type ToastIcon = 'success' | 'error'

/** What the dialog host draws. Of several questions the newest is asked first. */
export const dialogs = shallowReactive({
  toast: undefined as { text: string; icon?: ToastIcon } | undefined,
  loading: undefined as { title: string; mask: boolean } | undefined,
  get questions() {
    return questions.seen.value
  },
  get choice() {
    return choices.seen.value.at(-1)
  },
  get share() {
    return shares.seen.value.at(-1)
  },
})

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** A new toast replaces the old one. */
export function toast(text: string, { duration = 2000, icon }: { duration?: number; icon?: ToastIcon } = {}) {
  clearTimeout(toastTimer)
  dialogs.toast = text ? { text, icon } : undefined
  toastTimer = setTimeout(() => (dialogs.toast = undefined), duration)
}

/** One indicator for the whole app; the first `hideLoading` hides it and leaves a toast alone. */
export function showLoading(title = '加载中...', { mask = false }: { mask?: boolean } = {}) {
  dialogs.loading = { title, mask }
}

export function hideLoading() {
  dialogs.loading = undefined
}

interface ConfirmOptions {
  title?: string
  /** The money that it is about, such as "￥12.00". */
  amount?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  /** Once it says why there is nothing to decide any more, the question goes, and the user reads that. */
  ending?: () => string | undefined
}

/** False also when the user went back instead of answering, or the page closed. */
export const confirm = ({
  title = '',
  amount = '',
  content,
  confirmText = '确定',
  cancelText = '取消',
  showCancel = true,
  ending,
}: ConfirmOptions): Promise<boolean> => questions.ask({ title, amount, content, confirmText, cancelText, showCancel }, ending)

/** The index of the chosen item; -1 when the sheet was dismissed. Those that are `disabled` only say something. */
export function chooseAction(items: readonly string[], { title = '', disabled = [] as readonly string[] } = {}): Promise<number> {
  dialogs.choice?.answer(-1)
  return choices.ask({ title, items, disabled })
}

/** Shows a link to copy. True when it was copied. */
export function showShareSheet(link: SharedLink): Promise<boolean> {
  dialogs.share?.answer(false)
  return shares.ask({ link })
}
