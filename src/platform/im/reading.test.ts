/*
 * Checks how `readMessage` treats what a sender controls: message ids and file addresses.
 */
import { expect, test } from 'vitest'
import { readMessage } from './reading'

const store = 'http://localhost/chat/files/'

test('the id of a recall notice is not accepted from senders', () => {
  // "reCall-7" and the empty id both fall back to `idServer`, here "2".
  expect(['7', 'reCall-7', ''].map((idClient) => readMessage({ idClient, idServer: '2' }, '5').idClient)).toEqual(['7', '2', '2'])
})

// Addresses are resolved before the comparison with the store, so `../../static/page.html` ends up
// outside it and becomes a link.
test.each([
  [`${store}a.pdf`, 'file', `${store}a.pdf`],
  ['/chat/files/a.pdf', 'file', `${store}a.pdf`],
  ['https://somewhere.example/合同.html', 'text', 'https://somewhere.example/%E5%90%88%E5%90%8C.html'],
  ['http://localhost.example/chat/files/a.pdf', 'text', 'http://localhost.example/chat/files/a.pdf'],
  [`${store}../../static/page.html`, 'text', 'http://localhost/static/page.html'],
  ['javascript:alert(1)', 'unknown', ''],
  [undefined, 'unknown', ''],
])('a file at %s reads as %s', (url, type, where) => {
  const sent = {
    idClient: '1',
    idServer: '2',
    scene: 'p2p',
    from: '6',
    to: '5',
    time: 1,
    type: 'file',
    attach: { url, name: '交易合同.pdf' },
  }
  const read = readMessage({ ...sent, fromClientType: 'Web' }, '5')
  // A foreign link moves to `body` and `attach` is dropped, so the address is in one or the other.
  expect([read.type, read.attach?.url ?? read.body]).toEqual([type, where])
  // Files from the backend may have any address.
  expect(readMessage({ ...sent, fromClientType: 'Server' }, '5').attach?.url).toBe(url)
})
