import { confirm } from '@/platform/dialogs'

/**
 * Asks the user to accept an agreement, and returns true if they do. `name`: such as "《用户交易协议》". `action`: title and
 * amount of the action that requires it. `cardsText`: text about the cards that the user gives away.
 */
export const askToAgree = (name: string, action?: { title: string; amount: string }, cardsText?: string) =>
  confirm({ ...action, content: [cardsText, `我已阅读并同意${name}`].filter(Boolean).join('\n') })
