import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/http'
import type { MessageAttach } from '@/platform/im'
import { saveFile } from '@/platform/media'
import { createSingleFlight } from '@/utils/timing'

/** The phone opens it from its downloads. */
export const saveNoticeFile = createSingleFlight(async ({ url, name }: MessageAttach) => {
  showLoading()
  const file = url ? await downloadFile(url).catch(() => undefined) : undefined
  hideLoading()
  if (file) saveFile(file.blob, name || file.name)
  else toast('下载失败')
})
