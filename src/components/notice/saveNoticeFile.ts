/*
 * Downloads the file of a message and saves it under the message's name, or else under the
 * downloaded file's own.
 */
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import type { MessageAttach } from '@/platform/im'
import { saveFile, tellSaved } from '@/platform/media'
import { createSingleFlight } from '@/utils/timing'

export const saveNoticeFile = createSingleFlight(async ({ url, name }: MessageAttach) => {
  showLoading()
  // A missing address and a failed download both give undefined, so the loading sign is hidden
  // before either is reported.
  const file = url ? await downloadFile(url).catch(() => undefined) : undefined
  hideLoading()
  if (!file) return toast('下载失败')
  saveFile(file.blob, name || file.name)
  tellSaved()
})
