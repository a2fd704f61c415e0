import type { NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { textWidth } from './grown-box.ts'
import { changeBox, hasText, leastUse, storedBoxOf } from './stored-box.ts'

/**
 * A box whose lines end with their paragraphs is as wide as these. Some programs store a width that it never had: it counts
 * where the box is aligned by its sides or its middle.
 */
export function narrowToText(
  drawing: PlacedDrawing,
  element: XmlElement,
  usual: UsualLook,
): PlacedDrawing {
  const box = storedBoxOf(drawing.node)
  const align = drawing.anchor?.horizontal.align
  if (!box || !align || !hasLongLines(element)) return drawing
  const { blocks, insets, width: stored } = box
  if (!blocks.some(hasText) || blocks.some(({ type }) => type !== 'paragraph')) return drawing
  const width = Math.ceil(
    textWidth(blocks.map(withLongNumbers), usual) + insets.left + insets.right,
  )
  if (width >= stored * leastUse) return drawing
  // What is kept free for the numbers of later pages stands at the sides that the box isn't aligned by.
  const isAligned = blocks.length > 1 || blocks[0]!.attrs?.textAlign !== undefined
  const aligned = blocks.map(block => ({ ...block, attrs: { ...block.attrs, textAlign: align } }))
  return {
    ...drawing,
    node: changeBox(drawing.node, { width, blocks: isAligned ? blocks : aligned }),
    width: round(drawing.width + width - stored),
  }
}

function hasLongLines(element: XmlElement): boolean {
  const { name, attributes } = element
  if (name === 'wps:bodyPr') return attributes.wrap === 'none'
  if (/mso-wrap-style:\s*none/.test(attributes.style ?? '')) return true
  return name !== 'w:txbxContent' && elements(element).some(hasLongLines)
}

/** The same box stands on all pages, and the stored number may be a short one. */
function withLongNumbers(block: NodeJson): NodeJson {
  const content = block.content?.map(node =>
    node.marks?.some(({ _ }) => _ === 'page_field') ? { ...node, text: '000' } : node,
  )
  return { ...block, content }
}
