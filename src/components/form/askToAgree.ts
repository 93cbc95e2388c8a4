import { confirm } from '@/platform/dialogs'

/** True when the user agrees after all. `name`: such as "《用户交易协议》". */
export const askToAgree = (name: string) => confirm({ content: `我已阅读并同意${name}` })
