import type { Point } from '../math/point.ts'

/** How much of the range each step of the search keeps: the golden section. */
const keptShare = (Math.sqrt(5) - 1) / 2
/** So many leave less than a millionth of the range. */
const steps = 30

/** px that no pointer can tell */
const tolerance = 0.01

/**
 * The value between the bounds that brings a handle nearest to a point, for handles whose place can't be
 * reckoned back. The current value stays when none is better. On a path that comes near the point twice, it may find the
 * lesser of the two places.
 */
export function seekHandle(
  place: (value: number) => Point,
  { x, y }: Point,
  [min, max]: readonly [min: number, max: number],
  current: number,
): number {
  const distance = (value: number) => {
    const at = place(value)
    return Math.hypot(at.x - x, at.y - y)
  }
  let [low, high] = [min, max]
  for (let step = 0; step < steps; step++) {
    const inset = keptShare * (high - low)
    if (distance(high - inset) < distance(low + inset)) high = low + inset
    else low = high - inset
  }
  const nearest = (low + high) / 2
  return distance(nearest) + tolerance < distance(current) ? nearest : current
}
