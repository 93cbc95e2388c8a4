import { confirm } from '@/platform/dialogs'

/** True when the user agrees after all. `name`: such as "《用户交易协议》"; `deed`: what they set off with it; `given`: the cards that it costs them. */
export const askToAgree = (name: string, deed?: { title: string; amount: string }, given?: string) =>
  confirm({ ...deed, content: [given, `我已阅读并同意${name}`].filter(Boolean).join('\n') })
