/*
 * Works out the reading direction of a cell while it is rendered and keeps it in the cell's `dir`
 * property. Hooks on changed values, alignments and shared styles clear that property, so the next
 * rendering finds it anew from the text and the reading order.
 */
import { getTextDirection } from '#common/text/characters/text-direction.ts'
import type { CellModel } from '../model/cells/cell-model.ts'
import type { CellProperties } from '../model/cells/cell-properties.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { sharedStyleHooks } from '../model/plugin/line-hooks.ts'
import { SheetPlugin } from '../model/plugin/sheet-plugin.ts'
import { isRichText } from '../model/style/rich-text.ts'
import type { Coord } from '../range/coord.ts'

/** Finds out in which direction each cell that is drawn reads. */
export class CellDirectionPlugin extends SheetPlugin {
  static readonly pluginName = 'orliCellDirection'

  constructor(sheet: Sheet) {
    super(sheet, CellDirectionPlugin.pluginName)
  }

  override enablePlugin(): void {
    this.addHook('afterChangeResolve', (_: Sheet, cells: readonly Coord[]) => {
      for (const { row, col } of cells) this.clearDirection(row, col)
    })
    this.addHook('afterAlignmentChange', (_, changes) => {
      for (const [row, col] of changes) this.clearDirection(row, col)
    })
    for (const hook of sharedStyleHooks) {
      // Of the hook's arguments only the kind of style and, in the fourth, the cells it changed
      // matter here.
      this.addHook(hook, (_, ...[kind, , , { cellChanges }]) => {
        if (kind !== 'Alignment') return
        for (const [row, col] of cellChanges) this.clearDirection(row, col)
      })
    }
  }

  afterDataRenderer(row: number, col: number, cell: CellModel, properties: CellProperties): void {
    // A direction once found stays until it is cleared, so whatever else comes to influence it
    // needs a hook above.
    if (properties.dir !== undefined) return
    const { value } = cell
    const text = isRichText(value)
      ? value.getText()
      : this.sheet.getCellTextDesc(row, col)?.getText()
    properties.dir = getTextDirection(text ?? '', cell.getCellStyle().getAlignment().readingOrder)
  }

  clearDirection(row: number, col: number): void {
    // Cells without a direction are skipped, so clearing writes no needless meta for them.
    if (this.sheet.getCellProperty(row, col, 'dir'))
      this.sheet.setCellMeta(row, col, [['dir', undefined]])
  }
}
