/*
 * Clones the editable area of a node and trades the classes of the original for those that pages
 * use. Other types of nodes, and headers or footers without such an area, give undefined.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { HeaderFooterType } from '#office/schema/containers/header-footer.ts'
import type { PageNumberType } from '#office/schema/containers/page-number.ts'
import { rememberOriginal } from './copying/originals.ts'

/** What pages show of a header, a footer or a page number: a copy of its text, with the paddings that it has there. */
export function cloneDecorator({ type }: Node, element: Element): HTMLElement | undefined {
  const prefix = 'orli-o-doc-pm'
  if (type.is('HeaderFooter')) {
    const { decoratorType: kind } = type as HeaderFooterType
    const area = (type as HeaderFooterType).getEditableAreaDOM(element)
    if (!area) return undefined
    const clone = area.cloneNode(true) as HTMLElement
    rememberOriginal(clone, area)
    // `replace` adds nothing if the former class is missing. For a footer,
    // `orli-o-doc-pm-footer-padding` becomes `orli-o-doc-pm-page-footer-padding`.
    clone.classList.replace(`${prefix}-${kind}-padding`, `${prefix}-page-${kind}-padding`)
    clone.firstElementChild?.classList.add(`${prefix}-page-${kind}-container`)
    return clone
  }
  if (!type.is('PageNumber')) return undefined
  const area = (type as PageNumberType).getEditableAreaDOM(element)
  const clone = area.cloneNode(true) as HTMLElement
  clone.classList.add(`${prefix}-page-page-number-padding`)
  const block = clone.firstElementChild as HTMLElement | null
  // The inline height came along with the clone; the original keeps its own.
  if (block) block.style.height = ''
  return clone
}
