/** Whether the element's content goes from right to left, also where an element around it says so. */
export function isRightToLeft(element: Element): boolean {
  return getComputedStyle(element).direction === 'rtl'
}
