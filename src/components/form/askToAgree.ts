import { confirm } from '@/platform/dialogs'

/** True when the user agrees after all. `name`: such as "《用户交易协议》"; `deed`: what they set off with it. */
export const askToAgree = (name: string, deed?: { title: string; amount: string }) => confirm({ ...deed, content: `我已阅读并同意${name}` })
