import { confirm } from '@/platform/dialogs'

/** True when the user agrees after all. `name`: such as "《用户交易协议》"; `title`: what they set off with it. */
export const askToAgree = (name: string, title = '') => confirm({ title, content: `我已阅读并同意${name}` })
