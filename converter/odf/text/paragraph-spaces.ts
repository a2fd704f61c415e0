import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { LayoutHabits } from './layout-habits.ts'

/** The text of a cell without the spaces that don't count there. */
export function trimCell(
  blocks: readonly XmlElement[],
  { hasSpaceAtTop, hasSpaceAtCellEnd }: Pick<LayoutHabits, 'hasSpaceAtTop' | 'hasSpaceAtCellEnd'>,
): readonly XmlElement[] {
  if (hasSpaceAtTop && hasSpaceAtCellEnd) return blocks
  return blocks.map((block, index) => {
    const sides: Side[] = []
    if (index === 0 && !hasSpaceAtTop) sides.push('before')
    if (index === blocks.length - 1 && !hasSpaceAtCellEnd) sides.push('after')
    return sides.length > 0 ? withoutSpace(block, ...sides) : block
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
  return space > 0 ? [space, [withoutSpace(first!, 'before'), ...others]] : [0, blocks]
}

/** As `w:spacing` names them */
type Side = 'before' | 'after'

function withoutSpace(paragraph: XmlElement, ...sides: readonly Side[]): XmlElement {
  const none = Object.fromEntries(sides.map(side => [`w:${side}`, 0]))
  return replaceChildren(paragraph, child => {
    if (child.name !== 'w:pPr') return child
    return replaceChildren(child, part =>
      part.name === 'w:spacing' ? makeElement(part.name, { ...part.attributes, ...none }) : part,
    )
  })
}
