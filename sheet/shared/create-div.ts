/**
 * Makes an element that isn't in the page until the caller inserts it.
 */
export function createDiv(className: string): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  return element
}
