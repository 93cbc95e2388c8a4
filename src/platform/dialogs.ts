import { shallowReactive } from 'vue'

export interface SharedLink {
  title: string
  text?: string
  url: string
  /** Address of a small picture. */
  image?: string
}

interface Question {
  title: string
  content: string
  confirmText: string
  cancelText: string
  showCancel: boolean
  answer(confirmed: boolean): void
}

interface Choice {
  title: string
  items: readonly string[]
  disabled: readonly string[]
  answer(index: number): void
}

interface Share {
  link: SharedLink
  answer(shared: boolean): void
}

export type ToastIcon = 'success' | 'error'

/** What the dialog host draws. Of several questions the newest is asked first. */
export const dialogs = shallowReactive({
  toast: undefined as { text: string; icon?: ToastIcon } | undefined,
  loading: undefined as { title: string; mask: boolean } | undefined,
  questions: [] as Question[],
  choice: undefined as Choice | undefined,
  share: undefined as Share | undefined,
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
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

/** False also when the user went back instead of answering. */
export function confirm({ title = '', content, confirmText = '确定', cancelText = '取消', showCancel = true }: ConfirmOptions): Promise<boolean> {
  return new Promise((resolve) => {
    const question: Question = {
      title,
      content,
      confirmText,
      cancelText,
      showCancel,
      answer(confirmed) {
        dialogs.questions = dialogs.questions.filter((other) => other !== question)
        resolve(confirmed)
      },
    }
    dialogs.questions = [...dialogs.questions, question]
  })
}

/** The index of the chosen item; -1 when the sheet was dismissed. Those that are `disabled` only say something. */
export function chooseAction(items: readonly string[], { title = '', disabled = [] as readonly string[] } = {}): Promise<number> {
  dialogs.choice?.answer(-1)
  return new Promise((resolve) => {
    dialogs.choice = {
      title,
      items,
      disabled,
      answer(index) {
        dialogs.choice = undefined
        resolve(index)
      },
    }
  })
}

/** Shows a link to copy. True when it was copied. */
export function showShareSheet(link: SharedLink): Promise<boolean> {
  dialogs.share?.answer(false)
  return new Promise((resolve) => {
    dialogs.share = {
      link,
      answer(shared) {
        dialogs.share = undefined
        resolve(shared)
      },
    }
  })
}
