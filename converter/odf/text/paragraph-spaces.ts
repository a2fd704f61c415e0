import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { LayoutHabits } from './layout-habits.ts'

/** The text of a cell without the spaces that don't count there. */
export function trimCell(
  blocks: readonly XmlElement[],
  { hasSpaceAtTop, hasSpaceAtCellEnd }: Pick<LayoutHabits, 'hasSpaceAtTop' | 'hasSpaceAtCellEnd'>,
): readonly XmlElement[] {
  if (hasSpaceAtTop && hasSpaceAtCellEnd) return blocks
  return blocks.map((block, index) => {
    const isFirst = index === 0 && !hasSpaceAtTop
    const isLast = index === blocks.length - 1 && !hasSpaceAtCellEnd
    return isFirst || isLast ? withoutSpace(block, isFirst, isLast) : block
  })
}

/** Like `trimCell`, for a frame, whose text ends with its last line in any case. */
export const trimFrame = (
  blocks: readonly XmlElement[],
  { hasSpaceAtTop }: Pick<LayoutHabits, 'hasSpaceAtTop'>,
) => trimCell(blocks, { hasSpaceAtTop, hasSpaceAtCellEnd: false })

/** The space above a text, in 1/20 pt, and the text without it. */
export function partSpaceAbove(blocks: readonly XmlElement[]): [number, readonly XmlElement[]] {
  const [first, ...others] = blocks
  const spacing = childElement(childElement(first, 'w:pPr'), 'w:spacing')
  const space = Number(spacing?.attributes['w:before'] ?? 0)
  return space > 0 ? [space, [withoutSpace(first!, true, false), ...others]] : [0, blocks]
}

function withoutSpace(paragraph: XmlElement, above: boolean, below: boolean): XmlElement {
  const properties = childElement(paragraph, 'w:pPr')
  const spacing = childElement(properties, 'w:spacing')
  if (!properties || !spacing) return paragraph
  const less = makeElement('w:spacing', {
    ...spacing.attributes,
    ...(above && { 'w:before': 0 }),
    ...(below && { 'w:after': 0 }),
  })
  const replace = (parent: XmlElement, old: XmlElement, next: XmlElement): XmlElement => ({
    ...parent,
    children: parent.children.map(child => (isElement(child) && child === old ? next : child)),
  })
  return replace(paragraph, properties, replace(properties, spacing, less))
}
