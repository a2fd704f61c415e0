import type { Size } from '#common/size.ts'
import { indentOfItem } from '#common/text/engine-measures.ts'
import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { configOf } from '../../node-attrs.ts'
import { type GrowingSides, growingSides } from '../../own-attributes.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { changeBox, hasText, storedBoxOf } from './stored-box.ts'

/** Where a drawing's box grows with its text. Undefined for one that doesn't. */
export function findGrowth(element: XmlElement): GrowingSides | undefined {
  if (element.name === 'a:spAutoFit')
    return element.attributes[growingSides] as GrowingSides | undefined
  if (element.name === 'w:txbxContent') return undefined
  for (const child of elements(element)) {
    const sides = findGrowth(child)
    if (sides) return sides
  }
  return undefined
}

/** A stored size may be the least that a box has. In a group, all boxes grow that need more room. */
export function growWithText(
  drawing: PlacedDrawing,
  sides: GrowingSides,
  usual: UsualLook,
): PlacedDrawing {
  if (drawing.overlays) {
    const [node, ...overlays] = nodesOf(drawing).map(member => growMember(member, usual))
    return { ...drawing, node: node!, overlays }
  }
  const grown = growBox(drawing.node, sides, usual)
  return {
    ...drawing,
    node: grown.node,
    width: round(drawing.width + grown.width),
    height: round(drawing.height + grown.height),
  }
}

/** What it grows is taken from the room below it, so that the group stays as it is. */
function growMember(member: NodeJson, usual: UsualLook): NodeJson {
  if (!member.content?.[0]?.content?.some(hasText)) return member
  const { node, height } = growBox(member, 'down', usual)
  if (height === 0) return member
  const config = configOf(node)
  const paddingBottom = Number(config?.paddingBottom ?? 0) - height
  return { ...node, attrs: { ...node.attrs, config: { ...config, paddingBottom } } }
}

/** The box, with the px that it is larger now. */
function growBox(node: NodeJson, sides: GrowingSides, usual: UsualLook): Size & { node: NodeJson } {
  const box = storedBoxOf(node)
  if (!box || box.isTurned) return { node, width: 0, height: 0 }
  const { blocks, insets } = box
  const [across, down] = [insets.left + insets.right, insets.top + insets.bottom]
  const widest = sides === 'down' ? 0 : textWidth(blocks, usual) + across
  const width = Math.max(box.width, Math.ceil(widest))
  const needed = sides === 'across' ? 0 : blocksHeight(blocks, width - across, usual) + down
  const height = Math.max(box.height, round(needed))
  // A table cuts off nothing of the drawings in its cells.
  const isOpen = blocks.some(({ type }) => type === 'table') || undefined
  return {
    node: changeBox(node, { width, height, insets: { isOpen } }),
    width: width - box.width,
    height: height - box.height,
  }
}

/** px of the longest paragraph in one line, with its indents */
export function textWidth(blocks: readonly NodeJson[], usual: UsualLook): number {
  const text = blocks.filter(({ type }) => type === 'paragraph')
  const { lines } = layOutText(text, Number.POSITIVE_INFINITY, usual)
  const indents = text.map(indentsOf)
  return lines.reduce((most, line) => Math.max(most, line.width + indents[line.paragraph]!), 0)
}

function indentsOf({ attrs = {} }: NodeJson): number {
  const { indentLeft = 0, indentFirst = 0, indentRight = 0, listId, listLevel = 0 } = attrs
  const ofList = listId ? indentOfItem(Number(listLevel)) : 0
  return Math.max(Number(indentLeft), Number(indentFirst)) + Number(indentRight) + ofList
}
