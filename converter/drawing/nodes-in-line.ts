import type { NodeJson } from '../document-json.ts'
import { configOf } from '../node-attrs.ts'
import { toThousandths } from '../round.ts'
import { nodesOf, overlayWidth, type PlacedDrawing, widthBeforeOverlays } from './placed-drawing.ts'

/**
 * The nodes for a line that has `room` px left. The engine would break the line within a wider group. So the first node
 * takes less of the line than it is wide, by what reaches over the line's end (`excess`), and the overlays, which now
 * begin earlier by as much, are moved back to their places. `runsLeft` says that the line runs to the left: there each
 * overlay follows at the left.
 */
export function nodesInLine(drawing: PlacedDrawing, room: number, runsLeft = false): NodeJson[] {
  const nodes = nodesOf(drawing)
  const isChart = drawing.node.type === 'chart'
  // One px more, as the engine rounds what its lines hold.
  const excess = isChart ? 0 : Math.max(0, drawing.width - room + 1)
  if (nodes.length < 2 || (excess === 0 && !runsLeft)) return nodes
  return nodes.map((node, index) => {
    const config = configOf(node)
    if (!config || node.type === 'chart') return node
    /** px less of the line for this node */
    const saved = index > 0 ? 0 : excess
    /** px to the right */
    const shift = runsLeft ? shiftToLeft(drawing, index) - excess : excess - saved
    const paddingLeft = toThousandths(Number(config.paddingLeft) + shift)
    const paddingRight = toThousandths(Number(config.paddingRight) - shift - saved)
    return { ...node, attrs: { ...node.attrs, config: { ...config, paddingLeft, paddingRight } } }
  })
}

/**
 * px to the right by which a node has to move where the line runs to the left: there the first node ends at the right
 * side of the frame, and each overlay stands at the left of what comes before it.
 */
function shiftToLeft({ width, overlays = [] }: PlacedDrawing, index: number): number {
  const firstWidth = widthBeforeOverlays(width, overlays.length)
  const start = index === 0 ? 0 : firstWidth + (index - 1) * overlayWidth
  const startFromRight = width - firstWidth - index * overlayWidth
  return start - startFromRight
}
