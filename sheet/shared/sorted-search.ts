// The lists are in ascending order. `partitionPoint` would do for both searches, but calls a function at each step, and
// every cell that is drawn comes here.

/** The first place whose number isn't below the value. */
export function lowerBound(list: ArrayLike<number>, value: number): number {
  let low = 0
  let high = list.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (list[middle]! < value) low = middle + 1
    else high = middle
  }
  return low
}

/** The first place whose number is above the value. */
export function upperBound(list: ArrayLike<number>, value: number): number {
  let low = 0
  let high = list.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (list[middle]! <= value) low = middle + 1
    else high = middle
  }
  return low
}

/** -1 where the value isn't in the list. */
export function sortedIndexOf(list: ArrayLike<number>, value: number): number {
  const index = lowerBound(list, value)
  return list[index] === value ? index : -1
}

/** Which of the segments between the boundaries holds the value; the outer ones also hold what lies outside. */
export function findSegmentIndex(boundaries: ArrayLike<number>, value: number): number {
  return Math.max(Math.min(upperBound(boundaries, value) - 1, boundaries.length - 2), 0)
}
