/**
 * The index of the first element that ends below `y` on the screen, or else of the last one. The elements stand one below
 * the other.
 */
export function findElementAt(
  y: number,
  count: number,
  getElement: (at: number) => Element,
): number {
  let low = 0
  let high = count - 1
  while (low < high) {
    const middle = (low + high) >> 1
    if (getElement(middle).getBoundingClientRect().bottom > y) high = middle
    else low = middle + 1
  }
  return low
}
