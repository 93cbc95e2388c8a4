import { confirm } from '@/platform/dialogs'

/**
 * Asks the user to accept an agreement, and returns true if they do. `name`: such as "《用户交易协议》". `deed`: title and
 * amount of the action that requires it. `given`: text about the cards that the user gives away.
 */
export const askToAgree = (name: string, action?: { title: string; amount: string }, given?: string) =>
  confirm({ ...action, content: [given, `我已阅读并同意${name}`].filter(Boolean).join('\n') })
