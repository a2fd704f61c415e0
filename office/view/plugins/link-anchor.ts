import { newTab } from '#common/markup/new-tab.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import { logger } from '../core/logger.ts'
import { localLinkPrefix } from './link-values.ts'

export function isAnchor(element: Element): element is HTMLAnchorElement {
  return element.tagName === 'A'
}

/** Places in the document open in this page, all else beside it. */
export function setLinkTarget(anchor: HTMLAnchorElement, href: string): void {
  anchor.setAttribute('href', href)
  if (href.startsWith(localLinkPrefix)) {
    anchor.removeAttribute('target')
    anchor.removeAttribute('rel')
    return
  }
  setAttributes(anchor, newTab)
}

let opener: HTMLAnchorElement | undefined

/** Goes there as if somebody had clicked on a link. False when it can't, or when the address is a script. */
export function openLinkByAnchor(href: string): boolean {
  opener ??= document.createElement('a')
  try {
    setLinkTarget(opener, href)
    // As the browser reads it, which ignores case and some characters.
    if (opener.protocol === 'javascript:') return false
    opener.click()
    return true
  } catch (error) {
    logger.error(`failed to open link: ${href}`, error)
    return false
  }
}
