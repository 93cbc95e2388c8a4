/*
 * Tests how invoices are read for display and which files may be uploaded.
 */
import { expect, test } from 'vitest'
import { findFileFault, readInvoice, readStatus } from './invoice'

test.each([
  [1, 'passed'],
  [0, 'pending'],
  [-1, 'rejected'],
  [3, 'rejected'],
  [9, 'pending'],
  ['1', 'pending'],
  ['Rejected', 'rejected'],
  ['已通过', 'passed'],
  [undefined, 'pending'],
])('the status %j is %s', (status, name) => {
  expect(readStatus(status)).toBe(name)
})

// The empty `rejectReason` must not hide `auditNote`, and a missing review time becomes "--".
test('readInvoice accepts alternative field names', () => {
  expect(
    readInvoice({
      recordId: 5,
      auditStatus: 2,
      rejectReason: '',
      auditNote: '抬头不符',
      applyAmount: 1234,
      createTime: '2024-05-01T10:20:30.123',
    }),
  ).toMatchObject({
    id: 5,
    label: '审核驳回',
    reason: '抬头不符',
    amount: 1234,
    uploadedAt: '2024-05-01 10:20:30',
    reviewedAt: '--',
    file: '',
  })
})

// The limit is inclusive: 5 * 1024 * 1024 = 5,242,880 bytes pass, one more doesn't. A name without
// an extension passes too.
test.each([
  ['发票.PDF', 5_242_880, undefined],
  ['发票.pdf', 5_242_881, '文件不能超过5MB'],
  ['发票.jpg', 10, '仅支持上传PDF文件'],
  ['发票', 10, undefined],
])('the file %s of %d bytes: %s', (name, size, fault) => {
  expect(findFileFault({ name, size })).toBe(fault)
})
