/**
 * Pairs each listing period in days with its label.
 */
export const listingDays = [
  [15, '15天'],
  [30, '30天'],
] as const
