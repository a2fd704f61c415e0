/*
 * Prepares a sheet's drawings for printing: the layout turns each position into a box, whose size
 * goes into loading the picture and whose edges give the cells beneath it. Row heights have to be
 * final by then, so `PrintLayout.measure` comes first.
 */
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { ChartRecord } from '../../model/plugin/drawing-record.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { type DrawingPicture, findPicturesOf, loadPicture } from '../drawings/load-picture.ts'
import { type DrawingBox, DrawingPositionConverter, sizeOfBox } from '../view/drawing-positions.ts'
import type { PrintLayout } from './print-layout.ts'

/** A picture or chart, ready to be painted. */
export interface PrintedDrawing {
  readonly box: DrawingBox
  /** The cells that it lies over. */
  readonly range: SheetRange
  readonly picture: DrawingPicture
  readonly isChart: boolean
}

/** All of a sheet, in the order in which they cover each other. What can't be drawn is left out. */
export async function loadDrawings(
  sheet: Sheet,
  layout: PrintLayout,
  uiBridge: UIBridge,
  pixelRatio: number,
): Promise<PrintedDrawing[]> {
  const plugin = sheet.getDrawingPlugin() as DrawingPlugin | undefined
  if (!plugin) return []
  const converter = new DrawingPositionConverter(layout)
  const findPicture = findPicturesOf(sheet, uiBridge)
  // Pictures load side by side, yet `Promise.all` keeps the stacking order of the list. One load
  // that rejects fails the whole call.
  const drawings = await Promise.all(
    plugin.listStacked().map(async drawing => {
      const box = converter.drawingPositionToBBox(drawing.getPosition())
      const { top, left, bottom, right } = box
      const picture = await loadPicture(drawing, sizeOfBox(box), findPicture, pixelRatio)
      if (!picture) return null
      // The lower and right edges lie just past the drawing. With rows of 20 px, a bottom of 40 is
      // looked up as 39, still in the second row.
      const range = new SheetRange(
        layout.getRowByOffset(top),
        layout.getColByOffset(left),
        layout.getRowByOffset(bottom - 1),
        layout.getColByOffset(right - 1),
      )
      return { box, range, picture, isChart: drawing instanceof ChartRecord }
    }),
  )
  return drawings.filter(drawing => drawing !== null)
}
