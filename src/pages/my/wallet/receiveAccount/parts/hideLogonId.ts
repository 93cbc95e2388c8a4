/** Masks an Alipay account, such as "138****01" or "ab***@mail.com". Its owner can still recognise it. */
export function hideLogonId(logonId: string): string {
  const [name = '', domain] = logonId.split('@')
  if (domain !== undefined) return name ? `${name.slice(0, name.length > 2 ? 2 : 1)}***@${domain}` : logonId
  if (logonId.length > 4) return `${logonId.slice(0, 3)}****${logonId.slice(-2)}`
  return logonId && '****'
}
