import type { CanvasDrawer } from './canvas-drawer.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { RenderScene } from './render-scene.ts'

/** Cells are white unless they say otherwise, and so is the canvas that they are drawn on. */
export const white = '#FFFFFF'

export function drawCellFills(drawer: CanvasDrawer, scene: RenderScene): void {
  const { merged, infos } = scene
  for (let at = 0; at < infos.length; at++) {
    const info = infos[at]
    if (!info || info.backInfo.fill === white || info.foreInfo?.leansWithCell) continue
    if (merged.atIndex(at)) continue
    drawer.drawCellBackground(info.backInfo, info.clipBound ?? info.cellBound)
  }
}

/** The lines are translucent: where two cross, only one of them is drawn. */
export function drawGridLines(drawer: CanvasDrawer, scene: RenderScene): void {
  const { gridColor, rows, cols } = scene
  if (!gridColor) return
  const { start: left, end: right } = cols
  const lineWidth = drawer.snapWidth(1)
  const colLines = [left, ...cols.headers.map(({ clipBound: { x, width } }) => x + width)]
  let above = rows.start
  drawer.drawAxisLine(left, above, right, above, gridColor)
  for (const { clipBound } of rows.headers) {
    const y = clipBound.y + clipBound.height
    drawer.drawAxisLine(left, y, right, y, gridColor)
    for (const x of colLines) drawer.drawAxisLine(x, above, x, y - lineWidth, gridColor)
    above = y
  }
}

/** Over the grid lines, which a merged cell doesn't have inside. */
export function drawMergedFills(drawer: CanvasDrawer, scene: RenderScene): void {
  const { merged, infos } = scene
  if (merged.isEmpty) return
  for (let at = 0; at < infos.length; at++) {
    const info = infos[at]
    if (!info?.foreInfo || info.foreInfo.leansWithCell || !merged.atIndex(at)) continue
    drawer.drawCellBackground(info.backInfo, info.clipBound ?? info.cellBound)
  }
}

/** To be called before anything is drawn that reaches into neighbouring cells. */
export function coverGridLines(drawer: CanvasDrawer, { infos }: RenderScene): void {
  for (const info of infos) {
    if (info) drawer.coverGridLine(info.backInfo, info.borderBound, info.clipBound)
  }
}

export function drawCellBorders(drawer: CanvasDrawer, { infos }: RenderScene): void {
  for (const info of infos) {
    if (info) drawer.drawCellBorder(info.backInfo, info.borderBound, info.clipBound)
  }
}

export function drawDiagonals(drawer: CanvasDrawer, { merged, infos }: RenderScene): void {
  for (let at = 0; at < infos.length; at++) {
    const info = infos[at]
    if (!info?.backInfo.diagonals) continue
    const isMerged = merged.atIndex(at)
    const bound = isMerged ? info.textBound : info.cellBound
    drawer.drawDiagonals(info.backInfo.diagonals, bound, info.clipBound ?? info.cellBound)
  }
}

/** The headers cover the last pixel before the first cells, where these have their outer lines. */
export function drawOuterBorders(drawer: CanvasDrawer, { rows, cols, infos }: RenderScene): void {
  for (const info of infos) {
    if (!info) continue
    const { borderLeftColor, borderTopColor } = info.backInfo
    const { x, y, width, height } = info.borderBound
    if (borderLeftColor && x === cols.start) {
      drawer.drawAxisLine(x + 1, y, x + 1, y + height, borderLeftColor)
    }
    if (borderTopColor && y === rows.start) {
      drawer.drawAxisLine(x, y + 1, x + width, y + 1, borderTopColor)
    }
  }
}

/** After all the others, as a text may run over any number of neighbours. */
export function drawCellContents(drawer: CanvasDrawer, { infos, leaningIn }: RenderScene): void {
  for (const info of infos) drawContent(drawer, info)
  for (const beside of leaningIn) {
    for (const { info } of beside?.before ?? []) drawContent(drawer, info)
    for (const { info } of beside?.after ?? []) drawContent(drawer, info)
  }
}

function drawContent(drawer: CanvasDrawer, info: CellRenderInfo | undefined): void {
  if (!info?.foreInfo) return
  const { foreInfo, cellBound, textBound, backInfo, textClipBound, clipBound } = info
  const clip = textClipBound ?? clipBound
  drawer.drawCellForeground(foreInfo, cellBound, textBound, backInfo.fill, clip)
}
