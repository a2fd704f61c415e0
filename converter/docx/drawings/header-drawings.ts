import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import type { PageSetup } from '../sections/page-setup.ts'
import { isObstacle, lowered, withConfig } from './moved-drawings.ts'

/**
 * px that a drawing must reach below the header for text to keep clear of it. The box of a page number is a little higher
 * than the line that it stands in, and reaches less far.
 */
const leastReach = 6

/**
 * Places the drawings that reach from a header into the text by the page, whose text then keeps clear of them. The text of
 * the header itself has indents for that already.
 */
export function placeByPage(
  blocks: readonly NodeJson[],
  page: PageSetup,
  usual: UsualLook,
): NodeJson[] {
  const heightOf = (from: number, to?: number) =>
    blocksHeight(blocks.slice(from, to), page.contentWidth, usual)
  let textTop: number | undefined
  /** px from the page's upper edge to the first block that wasn't measured yet */
  let top = page.header
  let measured = 0
  return blocks.map((block, index) => {
    if (block.type === 'table') return withoutObstacles(block)
    if (!block.content?.some(isObstacle)) return block
    top += heightOf(measured, index)
    measured = index
    textTop ??= Math.max(page.top, page.header + heightOf(0))
    const [paragraphTop, bodyTop] = [round(top), textTop]
    const place = (node: NodeJson) =>
      isObstacle(node) ? placeFrom(paragraphTop, node, bodyTop) : node
    return { ...block, content: block.content.map(place) }
  })
}

/**
 * For a table, which may be what draws the borders of paragraphs: if text kept clear of a drawing in it, these borders would go
 * down to the drawing's end.
 */
function withoutObstacles(node: NodeJson): NodeJson {
  if (isObstacle(node)) return withConfig(node, () => ({ obstacle: undefined }))
  return node.content ? { ...node, content: node.content.map(withoutObstacles) } : node
}

/** `top` is that of its paragraph. Both are px from the page's upper edge. */
function placeFrom(top: number, drawing: NodeJson, textTop: number): NodeJson {
  const { obstacle } = configOf(drawing)!
  if (top + obstacle!.bottom < textTop + leastReach) {
    return withConfig(drawing, () => ({ obstacle: undefined }))
  }
  return withConfig(lowered(drawing, top), () => ({ alignment: 'over-page' }))
}
