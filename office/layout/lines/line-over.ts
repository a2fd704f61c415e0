import type { Node } from '#office/model/nodes/node.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import type { Drawing } from '#office/schema/objects/drawing.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { LineCreator } from './line-creator.ts'

/**
 * Drawings that lie over the text come first in their paragraph. They get a line without height before
 * its others, so that the text's own lines know nothing of them.
 */
export function takeLineOver(
  paragraph: Node,
  container: Element,
  creator: LineCreator,
): HTMLElement | undefined {
  let first = container.firstElementChild
  if (!first || !holdsDrawingOver(first)) return undefined
  const fragment = container.ownerDocument.createDocumentFragment()
  for (; first && holdsDrawingOver(first); first = container.firstElementChild) {
    fragment.append(first)
  }
  const line = creator.createLine(fragment, { offset: 0, height: 0 })
  line.classList.add('orli-o-doc-pm-line-over')
  // They count from the paragraph's start, above its padding.
  const padding = paragraphState(paragraph).css_attrs?.paddingTop ?? 0
  line.style.margin = `${-padding}px 0 ${padding}px`
  return line
}

function holdsDrawingOver(element: Element): boolean {
  const node = PmElement.fly(element)?.getNode()
  return node?.is('Drawing') === true && (node.type as Drawing).liesOverText(node)
}
