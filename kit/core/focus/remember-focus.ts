import { focusFirstDescendant } from './focusable.ts'

/** What each popup is placed against: mostly what has opened it */
const anchors = new WeakMap<Element, () => unknown>()

export function rememberAnchor(popup: Element, getAnchor: () => unknown): void {
  anchors.set(popup, getAnchor)
}

/**
 * Gives what returns the focus to where it is now. Where that has left the page meanwhile, as the entry
 * of a menu does, it goes to what has opened the popup.
 */
export function rememberFocus(): () => void {
  const focused = document.activeElement
  const openers = focused ? openersOf(focused) : []
  return () => {
    if (takesFocus(focused)) return
    openers.some(opener => takesFocus(opener) || focusFirstDescendant(opener))
  }
}

/** From the innermost popup around the element on */
function openersOf(element: Element): Element[] {
  for (let popup: Element | null = element; popup; popup = popup.parentElement) {
    const anchor = anchors.get(popup)?.()
    if (anchor instanceof Element && !popup.contains(anchor)) return [anchor, ...openersOf(anchor)]
  }
  return []
}

function takesFocus(element: Element | null): boolean {
  if (!(element instanceof HTMLElement) || !element.isConnected) return false
  element.focus()
  return document.activeElement === element
}
