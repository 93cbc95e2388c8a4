import { toast } from '@/platform/dialogs'
import { copyText as copy } from '@/platform/outside'

/** Copies the text and shows a toast with the result. */
export async function copyText(text: string | number | null | undefined): Promise<void> {
  if (text === undefined || text === null || text === '') return
  if (await copy(String(text))) toast('复制成功', { icon: 'success' })
  else toast('复制失败')
}
