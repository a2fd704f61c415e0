/*
 * Answers what editors ask about single sheets: cells, styles, merged cells, filters, validations,
 * drawings and the like. A query finds its sheet by id, goes on to the model or to the plugin in
 * charge, and turns what it finds into plain data where the caller needs that. Queries over a
 * block of cells mostly run through `mapRange`, which sets the shape of their result. The checks
 * before an edit return a `Message` when something stands in the way and undefined when nothing
 * does. `WorkbookQueries` builds on this class and uses its `sheet` lookup.
 */
import { pick } from 'es-toolkit'
import { LocalDataBridge } from '../../bridge/local-data-bridge.ts'
import type { CellTextState } from '../../cell/cell-text-desc.ts'
import type { ConditionalFormatPlugin } from '../../features/conditional-formats/conditional-format-plugin.ts'
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { FilterPlugin } from '../../features/filters/filter-plugin.ts'
import type { MergeCellPlugin } from '../../features/layout/merged-cells.ts'
import type { ValidationJson } from '../../features/validation/validation-json.ts'
import type { ValidationPlugin } from '../../features/validation/validation-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { MergedFormatChanges } from '../../model/control/sheet/merged-block-format.ts'
import type { FillData } from '../../model/plugin/editing-plugins.ts'
import type { Axis, Coord } from '../../model/range/coord.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import { Message } from '../../model/workbook/message.ts'
import type { FeatureJson, HyperlinkJson, RangeJson } from '../../model/workbook/snapshot.ts'
import { createMatrix } from '../../shared/matrix.ts'
import { toPlainValue } from '../commands/command-record.ts'
import type { CopiedBlock } from '../plugins/copied-block.ts'
import type { FillPlugin } from '../plugins/fill-plugin.ts'
import type { SortPlugin } from '../plugins/sort-plugin.ts'

/**
 * The parts of a copied block that a caller may choose. `rows`, `left` and `isCut` are missing
 * because `getAutofillObject` adds them in any case.
 */
type FillPart = Exclude<keyof CopiedBlock, 'rows' | 'left' | 'isCut' | keyof MergeChanges>
type MergeChanges = Pick<FillData, 'mergedBorders' | 'mergeRanges'>

/** One entry for each row, with one for each column */
export type Matrix<Value> = readonly (readonly Value[])[]

export interface LineInfo {
  readonly hidden: boolean
  readonly outlineLevel: number
  readonly collapse: boolean
  /** px; a row without a height of its own has none. */
  readonly size: number | undefined
}

/** What can be asked about a cell */
export interface CellAnswers {
  /** Rich text as its JSON */
  readonly v: unknown
  /** What it shows */
  readonly renderDesc: CellTextState | undefined
  /**
   * Undefined without a link, whereas `getRangeHyperlink` gives null.
   */
  readonly link: HyperlinkJson | undefined
  /** Its style's place; null where nothing is stored for the cell. */
  readonly xf: number | null
  readonly formulaValue: unknown
}

/**
 * One reader for each key of `CellAnswers`. The mapped type ties them together: a new key there
 * doesn't compile until it has a reader here that returns the right type.
 */
const cellReaders: {
  readonly [Key in keyof CellAnswers]: (sheet: Sheet, row: number, col: number) => CellAnswers[Key]
} = {
  v: (sheet, row, col) => toPlainValue(sheet.getDataAtCell(row, col)),
  renderDesc: (sheet, row, col) => sheet.getCellTextDesc(row, col)?.getState(),
  link: (sheet, row, col) => sheet.getCellProperty(row, col, 'link')?.toJSON(),
  xf: (sheet, row, col) => sheet.getCellModel(row, col)?.xfId ?? null,
  formulaValue: (sheet, row, col) => sheet.getCellFormulaValue(row, col),
}

/**
 * Both corners are included: rows 2 to 5 make 5 - 2 + 1 = 4 rows, and index 0 reads row 2. A
 * corner `to` that lies before `from` gives an empty matrix instead of a negative size, so a last
 * row of -1 doesn't mean the end of the sheet here.
 */
function mapRange<Value>(from: Coord, to: Coord, read: (row: number, col: number) => Value) {
  const rows = Math.max(0, to.row - from.row + 1)
  const cols = Math.max(0, to.col - from.col + 1)
  return createMatrix(rows, cols, (i, j) => read(from.row + i, from.col + j))
}

/**
 * What those who edit ask about a workbook. The answers come later, as from a workbook that lives
 * elsewhere. A sheet that isn't there has no cells and no features.
 */
export class SheetQueries extends LocalDataBridge {
  /**
   * Every query that takes a sheet id has to reckon with undefined, which is why the lookups below
   * are chained with `?.` and end in a fallback.
   */
  protected sheet(id: string): Sheet | undefined {
    return this.getWorkbook().getSheetById(id)
  }

  /**
   * Plugins are looked up by name and the cast isn't checked at run time, so name and type must be
   * changed together. This holds for the four lookups below as well.
   */
  #filter(id: string): FilterPlugin | undefined {
    return this.sheet(id)?.getPlugin('orliFilter') as FilterPlugin | undefined
  }

  #merges(id: string): MergeCellPlugin | undefined {
    return this.sheet(id)?.getPlugin('orliMergeCell') as MergeCellPlugin | undefined
  }

  #validations(id: string): ValidationPlugin | undefined {
    return this.sheet(id)?.getPlugin('orliValidation') as ValidationPlugin | undefined
  }

  #formats(id: string): ConditionalFormatPlugin | undefined {
    return this.sheet(id)?.getPlugin('orliConditionalFormat') as ConditionalFormatPlugin | undefined
  }

  #drawings(id: string): DrawingPlugin | undefined {
    return this.sheet(id)?.getPlugin('orliDrawingController') as DrawingPlugin | undefined
  }

  /**
   * Being `async`, the method turns an error thrown by the workbook into a rejected promise.
   */
  async setReadonly(isReadonly: boolean): Promise<void> {
    this.getWorkbook().setReadonly(isReadonly)
  }

  async setCommentable(isCommentable: boolean): Promise<void> {
    this.getWorkbook().setCommentable(isCommentable)
  }

  async getSheetDimension(id: string) {
    return this.getWorkbook().getSheetDimension(id)
  }

  /** Of every row, or of every column */
  async getLineInfo(id: string, axis: Axis): Promise<readonly LineInfo[]> {
    const sheet = this.sheet(id)
    if (!sheet) return []
    return Array.from({ length: sheet.countLines(axis) }, (_, index) => {
      // A line may have no stored info, in which case it counts as visible, at level 0 and not
      // collapsed.
      const info = sheet.getDataModel().getLineInfo(axis, index)
      // Rows and columns share this type of info, and only some of it has `h`; the test narrows it
      // before the height is read.
      const height = info && 'h' in info ? info.h : undefined
      return {
        hidden: info?.hidden ?? false,
        outlineLevel: info?.outlineLevel ?? 0,
        collapse: info?.collapse ?? false,
        size: axis === 'row' ? height : sheet.getColWidth(index),
      }
    })
  }

  async getFrozenRowColumn(id: string): Promise<Coord> {
    // Without a sheet or frozen panes both counts are 0, which `checkMergeRangesError` relies on
    // to find nothing cut.
    const panes = this.sheet(id)?.getPlugin('orliFreezeBar')
    return { row: panes?.fixedRowsTop ?? 0, col: panes?.fixedColumnsLeft ?? 0 }
  }

  /** Values; rich texts as their JSON */
  async getRangeData(id: string, from: Coord, to: Coord): Promise<Matrix<unknown>> {
    const sheet = this.sheet(id)
    // An unknown sheet gives no rows at all, not a matrix of empty values.
    if (!sheet) return []
    return mapRange(from, to, (row, col) => toPlainValue(sheet.getDataAtCell(row, col)))
  }

  /** What each cell has of a look of its own */
  async getRangeStyle(id: string, from: Coord, to: Coord) {
    const sheet = this.sheet(id)
    if (!sheet) return []
    return mapRange(from, to, (row, col) => sheet.getCellStyle(row, col)?.toStyleJSON() ?? null)
  }

  /** How each cell looks in the end */
  async getRangeComputedStyle(id: string, from: Coord, to: Coord) {
    const sheet = this.sheet(id)
    const styles = this.getWorkbook().getStyleManager()
    // Unlike the two queries above, this one keeps the shape of the range for an unknown sheet and
    // fills it with the default style, so callers find a style for each cell they asked about.
    return mapRange(from, to, (row, col) =>
      (sheet?.getComputedCellStyle(row, col) ?? styles.getDefaultStyle()).toStyleJSON(),
    )
  }

  async getRangeRenderedTexts(id: string, from: Coord, to: Coord): Promise<Matrix<string>> {
    return this.sheet(id)?.getRangeTexts(SheetRange.fromRange({ from, to })) ?? []
  }

  async getRangeHyperlink(id: string, from: Coord, to: Coord) {
    const sheet = this.sheet(id)
    return mapRange(from, to, (row, col) => {
      return sheet?.getCellProperty(row, col, 'link')?.toJSON() ?? null
    })
  }

  async getRangeValidId(id: string, from: Coord, to: Coord): Promise<Matrix<string | null>> {
    // Looked up once for the whole range. Without the plugin, each cell of the matrix is null.
    const validations = this.#validations(id)
    return mapRange(from, to, (row, col) => validations?.getCellValidation(row, col)?.id ?? null)
  }

  /** Only what is asked for is worked out. */
  async getRangeCellByKey<Key extends keyof CellAnswers>(
    id: string,
    from: Coord,
    to: Coord,
    keys: readonly Key[],
  ): Promise<Matrix<Pick<CellAnswers, Key>>> {
    const sheet = this.sheet(id)
    if (!sheet) return []
    return mapRange(from, to, (row, col) => {
      // Keys `v` and `xf` give `{ v, xf }` for each cell and call just those two readers, so a
      // formula's value or the text to be shown isn't worked out needlessly.
      const answers = keys.map(key => [key, cellReaders[key](sheet, row, col)])
      return Object.fromEntries(answers) as Pick<CellAnswers, Key>
    })
  }

  async getNonEmptyNeighborRange(id: string, range: RangeJson): Promise<RangeJson | null> {
    return this.sheet(id)?.getNonEmptyNeighborRange(range) ?? null
  }

  /** A merged cell would stand on both sides of the edge of frozen panes. */
  async checkMergeRangeError(id: string, range: SheetRange): Promise<Message | undefined> {
    return this.checkMergeRangesError(id, [range])
  }

  async checkMergeRangesError(
    id: string,
    ranges: readonly SheetRange[],
  ): Promise<Message | undefined> {
    const frozen = await this.getFrozenRowColumn(id)
    const isCut = ranges.some(range => {
      const [top, left, bottom, right] = range.toArray()
      // The frozen count is also the index of the first row that scrolls. With 2 frozen rows, a
      // merge of rows 1 to 2 is cut, as 1 < 2 and 2 <= 2, while rows 0 to 1 stay whole on the
      // frozen side. With 0 frozen rows `top < 0` can't hold.
      const cutsRows = top < frozen.row && frozen.row <= bottom
      return cutsRows || (left < frozen.col && frozen.col <= right)
    })
    return isCut ? Message.MERGE_FREEZED : undefined
  }

  async checkIncompleteMergedCells(id: string, range: SheetRange): Promise<boolean> {
    return this.#merges(id)?.containsIncompleteMergedCells(range) ?? false
  }

  async getMergedRange(id: string, row: number, col: number): Promise<SheetRange | undefined> {
    return this.#merges(id)?.getMergedRange(row, col)
  }

  async getMergedOverlap(id: string, ranges: readonly SheetRange[]): Promise<SheetRange[]> {
    // The overlaps are strung together in the order of the ranges, and repeats between ranges are
    // not removed here.
    return ranges.flatMap(range => this.#merges(id)?.getOverlap(range) ?? [])
  }

  async getMergedRangesArray(id: string): Promise<readonly RangeJson[]> {
    return this.#merges(id)?.serialize() ?? []
  }

  async getMergedCellFormatChanges(
    id: string,
    range: SheetRange,
    data: FillData,
  ): Promise<MergedFormatChanges> {
    return this.sheet(id)?.getMergedCellFormatChanges(range, data) ?? {}
  }

  /** The parts that are asked for of what cells hold, to be filled into others */
  async getAutofillObject(
    id: string,
    from: Coord,
    to: Coord,
    parts: readonly FillPart[],
    _direction: string | undefined,
    skipsFiltered: boolean,
    source = 'edit',
  ): Promise<FillData | null> {
    const sheet = this.sheet(id)
    const plugin = sheet?.getPlugin('orliAutofill') as FillPlugin | undefined
    if (!sheet || !plugin) return null
    // Rows hidden by a filter are left out only if the caller wants that; otherwise no row is
    // skipped.
    const isSkipped = (row: number) => skipsFiltered && sheet.isFilteredRow(row)
    const range = SheetRange.fromRange({ from, to })
    // These three are split off before the choice of parts and put back afterwards, so that the
    // result has them whatever `parts` says. The cast is needed because the type can't tell which
    // of the other parts are there.
    const { rows, left, isCut, ...block } = plugin.getAutofillData(range, isSkipped, source)
    return { ...pick(block, parts), rows, left, isCut } as FillData
  }

  /**
   * The arguments are typed after the plugin's own method and follow any change to it. Null means
   * that the sheet or its plugin is missing.
   */
  async getRowOrder(id: string, ...args: Parameters<SortPlugin['getRowOrder']>) {
    const plugin = this.sheet(id)?.getPlugin('orliSort') as SortPlugin | undefined
    return plugin?.getRowOrder(...args) ?? null
  }

  /** Why two neighbouring blocks can't change places */
  async checkMoveEnable(
    id: string,
    axis: Axis,
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
  ): Promise<Message | undefined> {
    // A filter can object to a move of rows only, so columns go straight on to the merged cells.
    // If both object, the filter's message is the one returned.
    const filter = axis === 'row' ? this.#filter(id) : undefined
    if (filter && !filter.checkMoveEnable(start, amount1, amount2, isBackward)) {
      return Message.MOVE_FIRST_FILTER
    }
    // Without the plugin there are no merged cells to tear apart, so the move passes.
    const isWhole = this.#merges(id)?.checkMoveEnable(axis, start, amount1, amount2) ?? true
    return isWhole ? undefined : Message.MOVE_MERGE_CELL
  }

  async generateWorksheetContent(id: string) {
    return this.getWorkbook().generateWorksheetContent(id) ?? null
  }

  async getActiveFilterData(id: string) {
    const plugin = this.#filter(id)
    const filter = plugin?.getFilterJSON()
    // A filter without a range counts as none, and the answer is null.
    if (!filter?.range) return null
    return { id: filter.id, range: filter.range, activeId: plugin?.getActiveId() }
  }

  /** For each row whether a filter hides it */
  async getFilteredRows(id: string, from: number, to: number): Promise<readonly boolean[]> {
    const sheet = this.sheet(id)
    if (!sheet) return []
    // Both ends are included: rows 3 to 5 give three entries, the first of them for row 3.
    return Array.from({ length: to - from + 1 }, (_, at) => sheet.isFilteredRow(from + at))
  }

  async getAutoFilterRange(id: string, range: SheetRange): Promise<SheetRange> {
    // Works in two steps: the filter plugin proposes a range, which is then grown so that it takes
    // in merged cells. If nothing is proposed, the caller's range comes back as it is, without
    // that growth.
    const found = this.#filter(id)?.getAutoFilterRange(range.toArray())
    if (!found) return range
    const grown = SheetRange.fromArray([...found])
    return this.#merges(id)?.expandSelection(grown) ?? grown
  }

  /** The id of a rule with the same settings */
  async checkExistValidation(id: string, json: FeatureJson, ranges: readonly SheetRange[]) {
    const validations = this.#validations(id)
    // The JSON is first made into a rule for the given ranges, because the comparison with the
    // existing rules works on rules. Null stands for no match as well as for JSON that gave no
    // rule.
    const rule = validations?.getValidationFromJson(json as ValidationJson, ranges)
    return rule ? (validations?.checkExistValid(rule) ?? null) : null
  }

  async createListRangeItems(id: string, validId: string, row: number, col: number) {
    return this.#validations(id)?.getValidation(validId)?.createListRangeItems(row, col) ?? []
  }

  async getCfJSONById(id: string, cfId: string) {
    // Undefined if nothing is found, unlike the neighbours that fall back to null or -1.
    return this.#formats(id)?.findCfJSON(cfId)
  }

  async getCfIndexById(id: string, cfId: string): Promise<number> {
    return this.#formats(id)?.findIndexById(cfId) ?? -1
  }

  async getChartPosition(id: string, chartId: string) {
    return this.#drawings(id)?.getChartById(chartId)?.getPosition() ?? null
  }

  async getImagesJSON(id: string): Promise<readonly object[]> {
    return (
      this.#drawings(id)
        ?.getImages()
        .map(image => image.getJSON()) ?? []
    )
  }

  async listPivotTableLocations(id: string) {
    // Asks the workbook's manager directly, without the class test that the functions in
    // `pivot-queries.ts` go through.
    return this.getWorkbook().getPivotTableManager().listPivotTableLocations(id)
  }
}
