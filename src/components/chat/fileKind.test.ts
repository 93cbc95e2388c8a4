/*
 * Checks the icon, extension and size text of files.
 */
import { expect, test } from 'vitest'
import { fileExtensionOf, fileKindOf, formatFileSize } from './fileKind'

// "jpeg" gets the fallback icon, since the picture pattern only knows "jpg".
test.each([
  ['JPG', 'icon-tupian2'],
  ['pdf', 'icon-PPT'],
  ['docx', 'icon-Word'],
  ['WMV', 'icon-yinle'],
  ['mov', 'icon-shipin'],
  ['jpeg', 'icon-weizhiwenjian'],
  [undefined, 'icon-weizhiwenjian'],
])('a file of kind %s has the icon "%s"', (ext, icon) => expect(fileKindOf(ext).icon).toBe(icon))

// U+202E reverses the display of what follows, so this apk would look like a pdf.
test.each([
  ['交易合同\u202Efdp.apk', 'apk'],
  ['合同.pdf', 'pdf'],
  ['合同', undefined],
  [undefined, 'pdf'],
])('the extension of "%s" comes from its name', (name, end) => expect(fileExtensionOf({ name, ext: 'pdf' })).toBe(end))

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [98_765, '96.5 KB'],
  [5 * 1024 ** 2, '5 MB'],
])('%i bytes read "%s"', (bytes, text) => expect(formatFileSize(bytes)).toBe(text))
