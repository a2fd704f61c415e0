import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { StyleJson } from '../../model/style/style-json.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { CanvasDrawer } from '../canvas-drawer.ts'
import type { RenderOptions } from '../render-types.ts'
import { SheetRenderer } from '../sheet-renderer.ts'

export interface RenderedSheet {
  readonly sheet: Sheet
  readonly renderer: SheetRenderer
  /** The colour of a device pixel as six hex digits. */
  colorAt(x: number, y: number): string
}

interface Settings extends RenderOptions {
  /** Device pixels for each sheet pixel: 1 where nobody says it. */
  readonly scale?: number
  readonly styles?: StyleJson
  /** Runs before the sheet is drawn. */
  readonly prepare?: (sheet: Sheet) => void
}

function createStyledSheet(snapshot: SheetSnapshot, styles: StyleJson = {}): Sheet {
  const workbook = createWorkbook({}, { plugins: SHEET_PLUGINS })
  workbook.getStyleManager().init(styles)
  return workbook.createSheet({ sheetId: 'sh_1', snapshot }, 0, { title: 'Sheet1' })!
}

/** Draws these rows and columns of a sheet, columns being 60 wide and rows 21 high. */
export function renderSheet(
  snapshot: SheetSnapshot,
  rows: readonly number[],
  cols: readonly number[],
  { styles, prepare, scale = 1, ...options }: Settings = {},
): RenderedSheet {
  const sheet = createStyledSheet({ global: { w: 60 }, ...snapshot }, styles)
  prepare?.(sheet)
  const canvas = document.createElement('canvas')
  canvas.width = 600 * scale
  canvas.height = 300 * scale
  const drawer = new CanvasDrawer(canvas, { scale, rtl: sheet.isRtl() })
  const renderer = new SheetRenderer(drawer, sheet, rows, cols, options)
  sheet.setRenderHeights(renderer.measureGrid())
  renderer.generateRenderInfo()
  renderer.drawAll([])
  const colorAt = (x: number, y: number): string => {
    const [red, green, blue] = drawer.context.getImageData(x, y, 1, 1).data
    return [red, green, blue].map(part => part!.toString(16).padStart(2, '0')).join('')
  }
  return { sheet, renderer, colorAt }
}
