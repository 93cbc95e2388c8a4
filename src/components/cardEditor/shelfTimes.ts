/**
 * Pairs each shelf time in days with its label.
 */
export const shelfTimes = [
  [15, '15天'],
  [30, '30天'],
] as const
