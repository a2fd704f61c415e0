import { isHTMLElement } from '#office/model/dom/node-kinds.ts'
import { findChildContainer } from './children.ts'
import { ensureRecord } from './element-record.ts'

/** Notes the px that an element's content is high, and sets them in CSS, too: the page is to look as layout counts. */
export function setContentHeight(element: Element, height: number): void {
  const record = ensureRecord(element)
  if ((record.contentHeight ?? 0) === height) return
  record.contentHeight = height
  const sized = sizedElement(element)
  if (sized) sized.style.height = `${height}px`
}

/** Spans can't take a height, so it goes to the nearest element around them. */
function sizedElement(element: Element): HTMLElement | undefined {
  let at = findChildContainer(element)
  while (at?.tagName === 'SPAN' && at !== element) at = at.parentElement ?? undefined
  return at && at.tagName !== 'SPAN' && isHTMLElement(at) ? at : undefined
}
