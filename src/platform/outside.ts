import { confirm } from './dialogs'

export function openOutside(url: string): boolean {
  if (!/^https?:\/\//i.test(url)) return false
  window.open(url, '_blank', 'noopener')
  return true
}

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}

export interface SharedLink {
  title: string
  text?: string
  url: string
  image?: string
}

export async function shareLink({ title, text, url }: SharedLink): Promise<boolean> {
  if (navigator.share) {
    return navigator.share({ title, text, url }).then(
      () => true,
      () => false,
    )
  }
  return (await confirm({ title, content: url, confirmText: '复制链接' })) && copyText(url)
}

/** A browser has no mini programs. */
export const openMiniProgram = (_program: { id: string; path?: string }): Promise<boolean> => Promise.resolve(false)
