/** Whole yuan, rounded down; an empty text where there is no number. */
export const wholeYuan = (text: string) => (text.trim() === '' || !Number.isFinite(Number(text)) ? '' : String(Math.max(0, Math.floor(Number(text)))))

/** Two ends as they were typed, in whole yuan and the right way round. An empty one leaves its side open. */
export function orderRange(lowest: string, highest: string): [lowest: string, highest: string] {
  const [low, high] = [wholeYuan(lowest), wholeYuan(highest)]
  return low && high && Number(low) > Number(high) ? [high, low] : [low, high]
}
