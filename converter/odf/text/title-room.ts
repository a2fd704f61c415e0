import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { makeRoom } from './empty-room.ts'

/** Has the text of each section begin so much lower on its first page, in 1/20 pt. */
export function withTitleRooms(
  blocks: readonly XmlElement[],
  rooms: readonly number[],
): XmlElement[] {
  let section = 0
  let isFirst = true
  return blocks.flatMap(block => {
    const room = isFirst ? makeRoom('before', rooms[section] ?? 0) : []
    isFirst = childElement(childElement(block, 'w:pPr'), 'w:sectPr') !== undefined
    if (isFirst) section += 1
    return room.length > 0 ? [...room, withoutBreak(block)] : [block]
  })
}

/** The page has begun above the room. */
function withoutBreak(block: XmlElement): XmlElement {
  const properties = childElement(block, 'w:pPr')
  const pageBreak = childElement(properties, 'w:pageBreakBefore')
  if (!properties || !pageBreak) return block
  const others = properties.children.filter(child => child !== pageBreak)
  const replaced = { ...properties, children: others }
  const children = block.children.map(child => (child === properties ? replaced : child))
  return { ...block, children }
}
