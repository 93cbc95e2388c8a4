// Helpers for all drawings: points, and repeatable random choices.

export type Point = readonly [x: number, y: number]

export const round = (value: number) => Math.round(value * 10) / 10
export const at = ([x, y]: Point) => `${round(x)} ${round(y)}`
export const pick = <T>(list: readonly T[], n: number) => list[((n % list.length) + list.length) % list.length] as T

/** Pseudorandom values from 0 to 1. The same seed gives the same series. `skip`: how many values to leave out at the start. */
export function createSeries(seed: number, skip = 0) {
  let state = (seed + 1) * 2_654_435_761 + skip * 0x6d2b79f5
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296
  }
}
