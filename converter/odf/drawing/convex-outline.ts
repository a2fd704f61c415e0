import type { Spot } from './scene-view.ts'

/** Above 0 where the way from `a` to `c` turns left at `b`. */
export const turnOf = (a: Spot, b: Spot, c: Spot): number =>
  (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])

/** The shortest line around all spots. */
export function convexOutline(spots: readonly Spot[]): Spot[] {
  const sorted = spots.toSorted((a, b) => a[0] - b[0] || a[1] - b[1])
  const half = (list: readonly Spot[]) => {
    const line: Spot[] = []
    for (const spot of list) {
      while (line.length > 1 && turnOf(line.at(-2)!, line.at(-1)!, spot) <= 0) line.pop()
      line.push(spot)
    }
    return line.slice(0, -1)
  }
  return [...half(sorted), ...half(sorted.toReversed())]
}
