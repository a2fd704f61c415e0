import { isGecko } from '#common/browser.ts'
import { __TEST__ } from '../build.ts'

/** Adds class names that are separated by blanks, and gives a function that removes them again. */
export function addClass(element: Element, classNames: string): () => void {
  const names = classNames.split(/\s+/).filter(Boolean)
  element.classList.add(...names)
  return () => element.classList.remove(...names)
}

export function removeClass(element: Element, className: string): void {
  element.classList.remove(className)
}

export function hasClass(element: Element, className: string): boolean {
  return element.classList.contains(className)
}

type Styled = HTMLElement | SVGElement

/** Reads a computed style, or all of them without a name. */
export function css(element: Styled): CSSStyleDeclaration
export function css(element: Styled, property: string, value?: null): string
/** Sets an inline style; a number means px. */
export function css(element: Styled, property: string, value: string | number): void
/** Other nodes have no style: nothing happens. */
export function css(element: Node, property?: string, value?: string | number | null): unknown
export function css(element: Node, property?: string, value?: string | number | null): unknown {
  if (!(element instanceof HTMLElement || element instanceof SVGElement)) return undefined

  if (value === undefined || value === null) {
    const computed = getComputedStyle(element)
    return property ? computed.getPropertyValue(hyphenated(property)) : computed
  }
  if (!property) return undefined
  const isKnown = property in element.style || /^--|webkit/.test(property)
  const name = hyphenated(isKnown ? property : `-webkit-${property}`)
  element.style.setProperty(name, typeof value === 'number' ? `${value}px` : value)
  return undefined
}

/** The names that scripts use, such as "overflowY" or "webkitMask", as style sheets write them. */
function hyphenated(property: string): string {
  if (property.startsWith('--')) return property
  return property.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`).replace(/^webkit-/, '-$&')
}

/** Whether the element takes any room. */
export function isVisible(element: HTMLElement): boolean {
  return (
    __TEST__ ||
    element.offsetWidth > 0 ||
    element.offsetHeight > 0 ||
    element.getClientRects().length > 0
  )
}

/** Not the opposite of `isVisible`: elements with a fixed position count as hidden, wherever they are. */
export function isHidden(element: HTMLElement): boolean {
  return element.offsetParent === null
}

export function matchSelector(element: Element, selector: string): boolean {
  return element.matches(selector)
}

/** The element itself or its nearest ancestor that matches. */
export function findParentBySelector(element: Element, selector: string): Element | null {
  return element.closest(selector)
}

/** The element on the other side of a change of focus. */
export function getFocusElement(event: FocusEvent): Element | null {
  const other = event.relatedTarget instanceof Element ? event.relatedTarget : null
  // Gecko always names the other element, if there is one. Other browsers don't.
  return other ?? (isGecko ? null : document.activeElement)
}

/** If the browser scrolls `scrollContainer` all the same, that is taken back. */
export function focusWithoutScroll(
  element: HTMLElement | null | undefined,
  scrollContainer?: Element | null,
): void {
  const left = scrollContainer?.scrollLeft ?? 0
  const top = scrollContainer?.scrollTop ?? 0
  element?.focus({ preventScroll: true })
  scrollContainer?.scrollTo({ left, top, behavior: 'instant' })
}
