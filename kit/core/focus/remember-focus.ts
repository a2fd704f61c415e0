import { focusFirstDescendant } from './focusable.ts'

/** What each popup is placed against: mostly what has opened it */
const anchors = new WeakMap<Element, () => unknown>()

export function rememberAnchor(popup: Element, getAnchor: () => unknown): void {
  anchors.set(popup, getAnchor)
}

/**
 * The function that it gives returns the focus to the element that has it now. Where that has left the
 * page meanwhile, as the entry of a menu does, the focus goes to what had opened the popup around it.
 */
export function rememberFocus(): () => void {
  const focused = document.activeElement
  const openers = focused ? openersOf(focused) : []
  return () => {
    if (takesFocus(focused)) return
    openers.some(opener => takesFocus(opener) || focusFirstDescendant(opener))
  }
}

/** What has opened the popup around the element, then what has opened the popup around that, and so on */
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
