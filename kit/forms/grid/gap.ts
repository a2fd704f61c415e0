import { toLength } from '#kit/core/lengths.ts'

type Length = number | string

/** One gap for both directions, or the horizontal and the vertical one. */
export type Gap = Length | readonly [Length, Length]

export function splitGap(gap: Gap | undefined): [horizontal?: string, vertical?: string] {
  const [horizontal, vertical] = Array.isArray(gap) ? gap : [gap, gap]
  return [toLength(horizontal), toLength(vertical)]
}
