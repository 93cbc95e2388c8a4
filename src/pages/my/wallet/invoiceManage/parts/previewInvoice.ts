/*
 * Shows an invoice according to the extension in its address: images open in the viewer, a PDF is
 * first loaded to a local file, and other input ends in a toast.
 */
import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { loadLocalFile } from '@/platform/localFiles'
import { previewImages } from '@/platform/media'
import { openPdf } from '@/platform/outside'

export async function previewInvoice(address: string) {
  // The query is cut off for the checks below, so "a.pdf?x=1" still counts as a PDF; loading and
  // previewing use the full address.
  const path = address.split('?')[0] ?? ''
  if (!address) return toast('暂无可预览文件')
  if (/\.(jpe?g|png|webp|bmp|gif)$/i.test(path)) return previewImages([address])
  if (!/\.pdf$/i.test(path)) return toast('暂不支持该文件预览')
  showLoading()
  const file = await loadLocalFile(address).catch(() => undefined)
  hideLoading()
  if (file) openPdf({ ...file, name: '发票.pdf' })
  else toast('预览失败')
}
