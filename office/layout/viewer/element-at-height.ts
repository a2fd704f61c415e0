/**
 * Among elements that stand one below the other, the place of the first one that ends below the height on the screen,
 * or of the last one.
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
