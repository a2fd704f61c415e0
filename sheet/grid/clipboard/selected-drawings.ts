import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { DrawingAnchorType } from '../../model/plugin/drawing-position.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { GridInstance } from '../grid-instance.ts'
import type { CopiedDrawing } from './drawing-places.ts'

type Found = readonly CopiedDrawing[]

/** The pictures and charts among the cells that were asked for last, which are kept for the copy. */
export class SelectedDrawings {
  readonly #grid: GridInstance
  /** what the drawings are made of, and the cells that they cover */
  #key: string | undefined
  #found: Found | Promise<Found> = []

  constructor(grid: GridInstance) {
    this.#grid = grid
  }

  find(sheet: Sheet, range: SheetRange): Found | Promise<Found> {
    const plugin = sheet.getDrawingPlugin() as DrawingPlugin | undefined
    const drawings = plugin?.drawings() ?? []
    if (drawings.length === 0) return []
    // Lines that get another size move and stretch what lies on them.
    const { drawingPositions } = this.#grid.view.viewport
    const places = drawings.map(drawing => {
      const position = drawing.getPosition()
      const box = drawingPositions.drawingPositionToBBox(position)
      const cells = drawingPositions.toPositionOfType(position, DrawingAnchorType.TwoAnchor)
      return [drawing.id, box, cells]
    })
    const versions = plugin!.getCharts().map(chart => chart.infoHandler.getInfo().version)
    const merged = sheet.getMergePlugin()?.getOverlap(range) ?? []
    const areas = merged.map(cells => cells.toArray())
    const key = JSON.stringify([sheet.sheetId, range.toArray(), places, versions, areas])
    if (key === this.#key) return this.#found
    this.#key = key
    const finding = this.#load(sheet, range)
    this.#found = finding
    void finding.then(found => {
      if (this.#found === finding) this.#found = found
    })
    return finding
  }

  /** The cells are copied all the same where what draws can't be loaded. */
  async #load(sheet: Sheet, range: SheetRange): Promise<Found> {
    try {
      const { copyDrawings } = await loadPatiently(() => import('./copied-drawings.ts'))
      return await copyDrawings(sheet, range, this.#grid.getUIBridge())
    } catch (error) {
      console.warn("The drawings can't be copied.", error)
      return []
    }
  }
}
