import { markerSpace } from '#common/text/engine-measures.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { TabStop } from '#common/text/lines/tab-handler.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { LineBreakerPlugin } from './line-breaker-plugin.ts'

/** Types of paragraphs whose lines may begin outside of their room: by so many px before it. */
interface ReachingType {
  getReachBefore?(paragraph: Node): number
}

export class PresentationLineBreakerPlugin extends LineBreakerPlugin {
  /** Tab stops count from the start of the paragraph's room, though its lines may begin before that. */
  override getTabStops(paragraph: Node): readonly TabStop[] {
    const stops = super.getTabStops(paragraph)
    const reach = (paragraph.type as NodeType & ReachingType).getReachBefore?.(paragraph)
    return reach ? stops.map(stop => ({ ...stop, pos: stop.pos - reach })) : stops
  }

  override getListRightSpace(): number {
    return markerSpace.slide
  }

  override createRawInlineItem(node: Node): InlineItem {
    if (node.is('PageNumText')) {
      return { type: 'object', inlineText: node.type.getFieldText(node) }
    }
    if (node.is('DateTimeText')) {
      return { type: 'object', inlineText: node.dom?.textContent ?? '' }
    }
    return super.createRawInlineItem(node)
  }
}
