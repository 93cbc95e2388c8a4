import { plainName, type MessageAttach } from '@/platform/im'

/** Patterns for file extensions with icon name, label and colour. The first match counts. */
const kinds = [
  [/png|gif|jpg/, 'icon-tupian2', '图', '#06797a'],
  [/pdf$/, 'icon-PPT', 'PDF', '#d9480f'],
  [/docx?$/, 'icon-Word', 'W', '#1c6dd0'],
  [/xlsx?$/, 'icon-Excel', 'X', '#1d7a43'],
  [/pptx?$/, 'icon-PPT', 'P', '#d9480f'],
  [/(zip|rar|7z)$/, 'icon-RAR1', 'ZIP', '#93701b'],
  [/(mp3|wav|wmv)$/, 'icon-yinle', '♪', '#7048b6'],
  [/(mp4|mkv|rmvb|avi|flv|mov)$/, 'icon-shipin', '▶', '#7048b6'],
  [/(?:)/, 'icon-weizhiwenjian', '', '#636363'],
] as const

export function fileKindOf(ext = '') {
  const kind = kinds.find(([pattern]) => pattern.test(ext.toLowerCase())) ?? kinds[8]
  const [, icon, label, colour] = kind
  return { icon, label, colour }
}

/**
 * Extension for the file's icon. Taken from the name, because the phone opens the file by its name and a sender could set another `ext`.
 */
export const fileExtensionOf = ({ name, ext }: Pick<MessageAttach, 'name' | 'ext'>) =>
  name ? /\.([^.]*)$/.exec(plainName(name).trim())?.[1] : ext

const units = ['B', 'KB', 'MB', 'GB']

/** Returns a text such as "96.4 KB". */
export function formatFileSize(bytes = 0): string {
  const power = Math.min(units.length - 1, Math.max(0, Math.floor(Math.log2(Math.max(1, bytes)) / 10)))
  return `${Number((bytes / 1024 ** power).toFixed(1))} ${units[power]}`
}

/** URL that downloads a file under its original name. */
export const downloadUrl = ({ url = '', name = '' }: Pick<MessageAttach, 'url' | 'name'>) =>
  `${url}${url.includes('?') ? '&' : '?'}download=${encodeURIComponent(plainName(name))}`
