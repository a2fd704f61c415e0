import { CellTextDesc } from '../../cell/cell-text-desc.ts'
import { computeCellText } from '../../cell/compute-cell-text.ts'
import type { CellModel } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLineHook, sharedStyleHooks } from '../../model/plugin/line-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import { type Axis, axes, type Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { RowHeights } from './row-heights.ts'

/** For all cells that show nothing. */
const emptyDesc = new CellTextDesc()

type CellChange = readonly [row: number, col: number, ...rest: unknown[]]

/**
 * Keeps what each cell shows, and how high its texts make a row. A cell's text is worked out when it is
 * first looked at after a change: until then its property "_text" is absent.
 */
export class RenderCachePlugin extends SheetPlugin {
  static readonly pluginName = 'orliRenderCache'

  readonly #heights = new RowHeights()

  constructor(sheet: Sheet) {
    super(sheet, RenderCachePlugin.pluginName)
  }

  override enablePlugin(): void {
    this.#followValues()
    this.#followLooks()
    this.#followLines()
  }

  getCellTextDesc(row: number, col: number): CellTextDesc {
    const cell = this.sheet.getCellModel(row, col)
    if (!cell || !hasContent(cell)) {
      const isSpilled = this.sheet.formula?.getSpillItem(row, col)
      return isSpilled ? computeCellText(this.sheet, row, col) : emptyDesc
    }
    const known = cell.getProperty('_text')
    if (known) return known as CellTextDesc
    const desc = computeCellText(this.sheet, row, col)
    // Until a formula has its value, the cell shows what there was.
    if (!cell.getFormulaItem()?.needUpdate) cell.setProperty('_text', desc)
    return desc
  }

  getCellText(row: number, col: number): string {
    return this.getCellTextDesc(row, col).v
  }

  /** As `getCellText`, for those who go through a whole sheet: keeps nothing. */
  readCellText(row: number, col: number): string {
    const cell = this.sheet.getCellModel(row, col)
    const isNew = cell && hasContent(cell) && !cell.getProperty('_text')
    return (isNew ? computeCellText(this.sheet, row, col) : this.getCellTextDesc(row, col)).v
  }

  /** What is known of the cell by now. */
  getModelCellDesc(cell: CellModel): CellTextDesc {
    return (cell.getProperty('_text') as CellTextDesc | undefined) ?? emptyDesc
  }

  /** Makes the cell ready to be drawn. */
  renderData(row: number, col: number, cell: CellModel): CellTextDesc {
    const desc = this.getCellTextDesc(row, col)
    this.sheet.prepareLook(row, col, cell)
    return desc
  }

  /** The cell changed: its text, and perhaps the height of its row. */
  clearCellCache(row: number, col: number): void {
    if (this.sheet.getCellProperty(row, col, '_text')) {
      this.sheet.setCellMeta(row, col, [['_text', undefined]])
    }
    this.clearCellHeightCache(row, col)
  }

  /** How many cells have no text yet */
  getNeedRenderSize(): number {
    let size = 0
    this.sheet.getDataModel().forEachCellModel(cell => {
      if (isPending(cell)) size++
    })
    return size
  }

  /** Works out the missing texts, one with each step. */
  *calcNeedRenderCell(): Generator<void> {
    const pending: Coord[] = []
    this.sheet.getDataModel().forEachCellModel((cell, row, col) => {
      if (isPending(cell)) pending.push({ row, col })
    })
    for (const { row, col } of pending) {
      this.getCellTextDesc(row, col)
      yield
    }
  }

  /** The grid tells how high the texts are that it has drawn, in px. */
  setRenderHeights(heights: readonly { row: number; col: number; height: number }[]): void {
    const usual = this.sheet.getDefaultRowHeight()
    let isChanged = false
    for (const { row, col, height } of heights) {
      if (this.#heights.measure(row, col, height, usual)) isChanged = true
    }
    if (isChanged) this.#notifyHeights()
  }

  setHeightCache(row: number, col: number, height: number): void {
    this.setRenderHeights([{ row, col, height }])
  }

  isMeasured(row: number): boolean {
    return this.#heights.has(row)
  }

  /** Changes nothing: gives the height that the texts of the row need, at least the given one. */
  modifyRowHeight(row: number, height: number): number {
    return this.#heights.heightOf(row, height)
  }

  clearRowHeightsCache(row: number): void {
    if (this.#heights.forgetRow(row)) this.#notifyHeights()
  }

  clearCellHeightCache(row: number, col: number): void {
    this.#heights.forgetCell(row, col)
  }

  /** Also drops the texts in all rows whose heights were known. */
  clearAllHeightCache(): void {
    const worksheet = this.sheet.getDataModel()
    for (const row of this.#heights.clear()) {
      worksheet.getRow(row)?.forEach((_, col) => {
        this.clearCellCache(row, col)
      })
    }
    this.#notifyHeights()
  }

  #notifyHeights(): void {
    this.sheet.getWorkbook().getNotifier()?.onRenderHeightChange(this.sheet.sheetId)
  }

  #followValues(): void {
    this.addHook('afterChangeResolve', (_: Sheet, cells: readonly Coord[]) => {
      for (const { row, col } of cells) this.clearCellCache(row, col)
    })
    this.addHook('afterMovePlainCells', (_, source, target) => {
      this.#forgetHeights(source)
      this.#forgetHeights(target)
    })
    const clearLink = (_: Sheet, { row, col }: Coord) => this.clearCellCache(row, col)
    this.addHook('afterAddInternalLink', clearLink)
    this.addHook('afterRemoveInternalLink', clearLink)
  }

  #followLooks(): void {
    const clearCells = (cells: readonly CellChange[]) => {
      for (const [row, col] of cells) this.clearCellHeightCache(row, col)
    }
    for (const hook of ['afterFontChange', 'afterAlignmentChange'] as const) {
      this.addHook(hook, (_: Sheet, cells: readonly CellChange[]) => clearCells(cells))
    }
    for (const hook of sharedStyleHooks) {
      this.addHook(hook, (_, ...[kind, , , { cellChanges }]) => {
        if (kind === 'Font' || kind === 'Alignment') clearCells(cellChanges)
      })
    }
    for (const hook of ['afterCreateValidation', 'afterRemoveValidation'] as const) {
      this.addHook(hook, (_: Sheet, _rule: unknown, range: SheetRange) =>
        this.#forgetHeights(range),
      )
    }
    this.addHook('afterCreateFilter', (_: Sheet, range: SheetRange) =>
      this.#forgetHeaderHeights(range),
    )
    for (const hook of ['afterEnableFilter', 'afterDisableFilter'] as const) {
      this.addHook(hook, () => {
        const range = this.sheet.getFilterPlugin()?.filter?.range
        if (range) this.#forgetHeaderHeights(range)
      })
    }
    for (const hook of ['afterMergeCells', 'afterUnmergeCells'] as const) {
      this.addHook(hook, (_: Sheet, { from }: SheetRange) =>
        this.clearCellHeightCache(from.row, from.col),
      )
    }
    this.addHook('afterRowResize', (_: Sheet, from: number, to: number) => {
      if (this.#heights.forgetRows(from, to)) this.#notifyHeights()
    })
    this.addHook('afterColumnResize', (_: Sheet, from: number, to: number) => {
      if (this.#heights.forgetColumns(from, to)) this.#notifyHeights()
    })
  }

  /** Only heights that are kept can be stale, so a range over whole columns costs no more than these. */
  #forgetHeights({ from, to }: SheetRange): void {
    this.#heights.forgetBlock(from, to)
  }

  /** The header of a filter, whose buttons take room from the texts. */
  #forgetHeaderHeights({ from, to }: SheetRange): void {
    this.#heights.forgetBlock(from, { row: from.row, col: to.col })
  }

  #followLines(): void {
    const { sheet } = this
    const tell = (axis: Axis, index: number, count: number) =>
      sheet.getWorkbook().getNotifier()?.onRenderHeightAlterGrid(sheet.sheetId, axis, index, count)
    for (const axis of axes) {
      this.addHook(getLineHook('afterCreate', axis), (_: Sheet, index: number, count: number) => {
        this.#heights.insert(axis, index, count)
        // Texts may come back with the lines.
        this.#forgetHeights(sheet.getLineRange(axis, index, index + count - 1))
        tell(axis, index, count)
      })
      this.addHook(getLineHook('afterRemove', axis), (_: Sheet, index: number, count: number) => {
        this.#heights.remove(axis, index, count)
        tell(axis, index, -count)
      })
      this.addHook(getLineHook('beforeMove', axis), (_: Sheet, move: MoveSections) => {
        this.#heights.move(axis, move)
        sheet.getWorkbook().getNotifier()?.onRenderHeightMove(sheet.sheetId, axis, move)
      })
    }
  }
}

/** An apostrophe alone is content, too. */
function hasContent(cell: CellModel): boolean {
  return !isEmptyValue(cell.value) || cell.getCellStyle().quotePrefix
}

function isPending(cell: CellModel): boolean {
  return !cell.getProperty('_text') && hasContent(cell)
}
