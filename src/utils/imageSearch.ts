import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { uploadForm } from '@/platform/upload'
import type { LocalFile } from '@/platform/localFiles'
import { settings } from '@/settings'
import { asTrusted, readJson } from '@/platform/records'

/** Finds the card in a photo with an external search service. Returns undefined after a failure, and shows a toast. */
export async function getImageSearchResult<Match>(photo: LocalFile): Promise<{ data?: Match[] | null } | undefined> {
  showLoading('努力匹配中')
  const reply = await uploadForm(settings.imageSearchUrl, { file: photo, name: 'image', fields: {} }).catch(() => undefined)
  hideLoading()
  const found = reply?.status === 200 ? readJson(reply.body, asTrusted<{ data?: Match[] | null }>) : undefined
  if (!found) toast('匹配失败')
  return found
}
