import type { CanvasDrawer } from './canvas-drawer.ts'
import { gridLineWidth } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

/** px */
const freezeBarWidth = 3

/** Each lies over the middle of the grid line between frozen and scrolled cells, on whole device pixels. */
export function listFreezeBars(drawer: CanvasDrawer, { rows, cols }: RenderScene): SheetBound[] {
  const size = drawer.snapWidth(freezeBarWidth)
  const startOf = (edge: number) => drawer.snap(edge - gridLineWidth / 2 - freezeBarWidth / 2)
  const bars: SheetBound[] = []
  const rowEdge = findFreezeEdge(rows)
  if (rowEdge !== undefined) {
    bars.push({ x: 0, y: startOf(rowEdge), width: cols.end, height: size })
  }
  const colEdge = findFreezeEdge(cols)
  if (colEdge !== undefined) {
    bars.push({ x: startOf(colEdge), y: 0, width: size, height: rows.end })
  }
  return bars
}

/** Paints what may be scrolled halfway under a freeze bar, such as a button, without painting over the bar. */
export function paintBesideBars(drawer: CanvasDrawer, scene: RenderScene, paint: () => void): void {
  const { context, width, height } = drawer
  context.save()
  for (const bar of listFreezeBars(drawer, scene)) {
    context.beginPath()
    context.rect(0, 0, width, height)
    context.rect(bar.x, bar.y, bar.width, bar.height)
    context.clip('evenodd')
  }
  paint()
  context.restore()
}

/** Where the frozen lines end, also when all of them are hidden. */
function findFreezeEdge({ axis, fixedIndex, headers, start }: RenderedLines): number | undefined {
  if (fixedIndex === false) return undefined
  const last = headers[fixedIndex]?.cellBound
  if (last) return axis === 'row' ? last.y + last.height : last.x + last.width
  const first = headers[0]?.cellBound
  if (!first) return start
  return axis === 'row' ? first.y : first.x
}
