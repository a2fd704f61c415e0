/** Where the elements that pass end. All of them must come first. */
export function partitionPoint<Element>(
  list: ArrayLike<Element>,
  passes: (element: Element, index: number) => boolean,
): number {
  let low = 0
  let high = list.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (passes(list[middle]!, middle)) low = middle + 1
    else high = middle
  }
  return low
}
