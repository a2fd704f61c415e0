/*
 * Which elements take the keyboard's focus, and how it moves among those of a container.
 */

const reachable = ':not([tabindex^="-"])'

/** What Tab can reach. */
export const FOCUSABLE_SELECTORS: readonly string[] = [
  'a[href]',
  'area[href]',
  'input:not([type="hidden"]):not([type="radio"]):not([disabled])',
  'input[type="radio"]:not([disabled])',
  'select:not([disabled])',
  'textarea:not([disabled])',
  'button:not([disabled])',
  'iframe',
  'audio[controls]',
  'video[controls]',
  '[contenteditable]',
  '[tabindex]',
].map(selector => selector + reachable)

const anyFocusable = FOCUSABLE_SELECTORS.join(',')

/** Whether a script may focus the element; elements with a negative tab index count too. */
export function isFocusable(element: Element): boolean {
  if (element.hasAttribute('tabindex')) return true
  if ('disabled' in element && element.disabled === true) return false
  if (element instanceof HTMLAnchorElement) {
    // `ref` is no member of links: an app sets it on those that the focus is to pass over.
    return Boolean(element.getAttribute('href')) && Reflect.get(element, 'ref') !== 'ignore'
  }
  if (element instanceof HTMLInputElement)
    return element.type !== 'hidden' && element.type !== 'file'
  return ['BUTTON', 'SELECT', 'TEXTAREA'].includes(element.tagName)
}

/** Whether the element now has the focus; the browser refuses it to hidden ones. */
export function attemptFocus(node: Node): boolean {
  if (!(node instanceof HTMLElement) || !isFocusable(node)) return false
  node.focus()
  return document.activeElement === node
}

export function focusFirstDescendant(container: Node): boolean {
  for (let child = container.firstChild; child; child = child.nextSibling) {
    if (attemptFocus(child) || focusFirstDescendant(child)) return true
  }
  return false
}

/** From the end; a child that takes the focus itself comes before those inside it. */
export function focusLastDescendant(container: Node): boolean {
  for (let child = container.lastChild; child; child = child.previousSibling) {
    if (attemptFocus(child) || focusLastDescendant(child)) return true
  }
  return false
}

/**
 * What Tab reaches in a container, in document order. Frames, players and editable texts only count
 * with a tab index of their own.
 */
export function obtainFocusableElements(container: Element): Element[] {
  return [...container.querySelectorAll(anyFocusable)].filter(isFocusable)
}

/** Goes to the first from anywhere outside the list, and nowhere from the last. */
export function focusNextDescendant(
  container: Element,
  current: Element | null = document.activeElement,
): boolean | undefined {
  return focusNeighbour(obtainFocusableElements(container), 1, current)
}

/** Goes nowhere from the first, or from outside the list. */
export function focusPreviousDescendant(
  container: Element,
  current: Element | null = document.activeElement,
): boolean | undefined {
  return focusNeighbour(obtainFocusableElements(container), -1, current)
}

/**
 * From outside the list, the next one is the first, and there is none before. Tells whether the
 * neighbour has taken the focus; undefined where there is no neighbour.
 */
export function focusNeighbour(
  elements: readonly Element[],
  step: 1 | -1,
  current: Element | null = document.activeElement,
): boolean | undefined {
  const neighbour = elements[(current ? elements.indexOf(current) : -1) + step]
  return neighbour && attemptFocus(neighbour)
}
