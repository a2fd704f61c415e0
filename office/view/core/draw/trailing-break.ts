import { matchesChild } from '#office/model/dom/tree.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextNode } from '#office/model/nodes/text-node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { Drawing } from '#office/schema/objects/drawing.ts'
import { findChildContainer } from '../pm-element/children.ts'
import { lastSegment } from '../pm-element/segments.ts'

/**
 * Browsers give no height to an empty last line, so a break stands in it that is no part of the document.
 * For a textblock that was just drawn.
 */
export function addTrailingBreak(textblock: Node, element: Element): void {
  if (!endsInEmptyLine(textblock)) return
  const container = findChildContainer(lastSegment(element))
  if (!container) return
  const attrs = {
    linebreak: 'true',
    'pm-ignore': 'trailing-break',
    inline_style: setToStyle(textblock.textMarks),
  }
  container.append(renderDomSpec(['span', attrs, ['br']], container.ownerDocument))
}

/** For a textblock whose content has changed. */
export function updateTrailingBreak(textblock: Node, element: Element): void {
  const container = findChildContainer(lastSegment(element))
  if (container) matchesChild(container, '[pm-ignore="trailing-break"]')?.remove()
  addTrailingBreak(textblock, element)
}

function endsInEmptyLine({ type, lastChild }: Node): boolean {
  // Nobody wrote these: they hold a style, or stand in a placeholder.
  if (type.is('DefaultParagraph')) return false
  if (!lastChild || lastChild.is('HardBreak') || takesNoRoom(lastChild)) return true
  // Only schemas of apps have blocks of code.
  return type.is('Code') && lastChild.isText && (lastChild as TextNode).text.endsWith('\n')
}

function takesNoRoom(node: Node): boolean {
  return node.is('Drawing') && (node.type as Drawing).liesOverText(node)
}
