import type { EnteredCf } from '../../features/conditional-formats/convert-cf-rule.ts'
import { escapeSheetName } from '../../formula/syntax/labels.ts'
import type { FillData } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition } from '../../model/plugin/filter-records.ts'
import type { Axis, Coord } from '../../model/range/coord.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { BorderValue } from '../../model/style/border-sides.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import { Message } from '../../model/workbook/message.ts'
import type { FeatureJson, RangeJson } from '../../model/workbook/snapshot.ts'
import type { PivotTableJsons } from '../../pivot/pivot-json.ts'
import type { CellEntry } from '../commands/command-record.ts'
import type { SortKey, SortSettings } from '../plugins/sort-plugin.ts'
import { buildAllBorder, buildBorder, buildNoBorder } from './border-edits.ts'
import { findBlockSize, findDuplicateRows } from './duplicate-rows.ts'
import * as filters from './filter-edits.ts'
import * as layout from './layout-edits.ts'
import { buildLink, buildNoLink, buildNoNote, buildNote, completeLocation } from './link-edits.ts'
import { buildMerged, buildUnmerged } from './merge-edits.ts'
import {
  buildEmptied,
  buildFilled,
  buildMovedRange,
  buildPasted,
  type FillDirection,
} from './range-edits.ts'
import { demand, type Records } from './refusal.ts'
import { buildReplaced, type ReplaceAllQuery } from './replace-edits.ts'
import * as rules from './rule-edits.ts'
import { buildNoDuplicates, buildSorted, buildSplitText } from './sort-edits.ts'
import type { SplitTextOptions } from './split-text.ts'
import * as structure from './structure-edits.ts'
import * as values from './value-edits.ts'
import { keepsCopy } from './workbook-action-base.ts'
import { WorkbookPivotAction } from './workbook-pivot-action.ts'

type Ranges = SheetRange | readonly SheetRange[]

const toList = (ranges: Ranges): SheetRange[] => [ranges].flat() as SheetRange[]
const selectionOf = (range: SheetRange) => ({ ranges: [range.toArray()], activeIndex: 0 })

/** The one door for every edit of a spreadsheet: each is checked, asked about, run and remembered. */
export class WorkbookAction extends WorkbookPivotAction {
  setValues(id: string, changes: readonly CellEntry[], source?: string) {
    return this.edit(context => values.buildValues(context, id, changes, source))
  }

  setStyleMeta(id: string, ranges: Ranges, type: StyleType, key: string, value: unknown) {
    return this.edit(it => values.buildStyleMeta(it, id, toList(ranges), type, key, value))
  }

  setDataAndFormat(id: string, ranges: Ranges, changes: readonly CellEntry[], code: string | null) {
    return this.edit(it => values.buildDataAndFormat(it, id, toList(ranges), changes, code))
  }

  setFormat(id: string, ranges: Ranges, code: string | null) {
    return this.edit(it => values.buildFormat(it, id, toList(ranges), code))
  }

  fillDatetime(id: string, value: unknown, ranges: Ranges, code: string | null) {
    return this.edit(it => values.buildDatetime(it, id, value, toList(ranges), code))
  }

  clearFormat(id: string, ranges: Ranges) {
    return this.edit(it => values.buildClearedFormat(it, id, toList(ranges)))
  }

  setBorder(id: string, ranges: Ranges, kind: string, border: BorderValue) {
    return this.edit(it => buildBorder(it, id, toList(ranges), kind, border))
  }

  setAllBorder(id: string, ranges: Ranges, border: BorderValue) {
    return this.edit(it => buildAllBorder(it, id, toList(ranges), border))
  }

  removeBorder(id: string, ranges: Ranges) {
    return this.edit(it => buildNoBorder(it, id, toList(ranges)))
  }

  mergeCells(id: string, ranges: Ranges) {
    return this.edit(it => buildMerged(it, id, toList(ranges)))
  }

  unmergeCells(id: string, ranges: Ranges) {
    return this.edit(it => buildUnmerged(it, id, toList(ranges)))
  }

  async isMerged(id: string, range?: SheetRange | RangeJson | null): Promise<boolean> {
    if (!range || !this.dataBridge.getWorkbook().hasSheet(id)) return true
    const wanted = 'toArray' in range ? range : SheetRange.fromArray([...range])
    const { row, col } = wanted.getTopLeftCorner()
    return (await this.dataBridge.getMergedRange(id, row, col))?.isEqual(wanted) ?? false
  }

  async hasCrossingMergeCells(id: string, ranges: Ranges): Promise<boolean> {
    for (const range of toList(ranges)) {
      if (await this.dataBridge.checkIncompleteMergedCells(id, range)) return true
    }
    return false
  }

  fixRow(id: string, row: number) {
    return this.edit(it => layout.buildFixed(it, id, 'row', row))
  }

  fixCol(id: string, col: number) {
    return this.edit(it => layout.buildFixed(it, id, 'col', col))
  }

  hideRows(id: string, ranges: Ranges) {
    return this.edit(it => layout.buildHidden(it, id, 'row', toList(ranges), true))
  }

  hideCols(id: string, ranges: Ranges) {
    return this.edit(it => layout.buildHidden(it, id, 'col', toList(ranges), true))
  }

  showRows(id: string, ranges: Ranges) {
    return this.edit(it => layout.buildHidden(it, id, 'row', toList(ranges), false))
  }

  showCols(id: string, ranges: Ranges) {
    return this.edit(it => layout.buildHidden(it, id, 'col', toList(ranges), false))
  }

  group(id: string, axis: Axis, range: SheetRange) {
    return this.edit(it => layout.buildGrouped(it, id, axis, range, true))
  }

  ungroup(id: string, axis: Axis, range: SheetRange) {
    return this.edit(it => layout.buildGrouped(it, id, axis, range, false))
  }

  expandGroup(id: string, axis: Axis, index: number, level: number) {
    return this.edit(it => layout.buildFolded(it, id, axis, index, level, false))
  }

  collapseGroup(id: string, axis: Axis, index: number, level: number) {
    return this.edit(it => layout.buildFolded(it, id, axis, index, level, true))
  }

  expandAllGroup(id: string, axis: Axis) {
    return this.edit(it => layout.buildFolded(it, id, axis, 0, 0, false))
  }

  collapseAllGroup(id: string, axis: Axis) {
    return this.edit(it => layout.buildFolded(it, id, axis, 0, 0, true))
  }

  removeGroup(id: string, axis: Axis, index: number, level: number) {
    return this.edit(it => layout.buildUngrouped(it, id, axis, index, level))
  }

  removeAllGroup(id: string, axis: Axis) {
    return this.edit(it => layout.buildAllUngrouped(it, id, axis))
  }

  resizeRows(id: string, ranges: Ranges, sizes: number | readonly (readonly number[])[]) {
    return this.edit(it => layout.buildResized(it, id, 'row', toList(ranges), sizes))
  }

  resizeCols(id: string, ranges: Ranges, sizes: number | readonly (readonly number[])[]) {
    return this.edit(it => layout.buildResized(it, id, 'col', toList(ranges), sizes))
  }

  createFilter(id: string, selected: SheetRange): Promise<{ range: SheetRange }> {
    return this.#filter(id, selected, range => filters.buildFilter(this.context, id, range))
  }

  createFilterView(
    id: string,
    filterId: string,
    selected: SheetRange,
    name: string,
  ): Promise<{ range: SheetRange }> {
    return this.#filter(id, selected, range =>
      filters.buildFilterView(this.context, id, filterId, range, name),
    )
  }

  /** Gives the range that was filtered, or would have been if it had more than one cell. */
  async #filter(
    id: string,
    selected: SheetRange,
    build: (range: SheetRange) => Promise<Records>,
  ): Promise<{ range: SheetRange }> {
    const range = await filters.findFilterRange(this.context, id, selected)
    await this.edit(() => build(range)).catch((error: unknown) => {
      const { message } = error as { readonly message?: unknown }
      if (message !== Message.FILTER_AT_LEAST_TWO) throw error
    })
    return { range }
  }

  createPrivateFilterView(
    id: string,
    range: RangeJson,
    name: string,
    conditions: readonly (FilterCondition | null)[],
  ) {
    const area = SheetRange.fromArray([...range])
    return this.edit(it => filters.buildPrivateFilterView(it, id, area, name, conditions))
  }

  disableFilter(id: string, filterId: string) {
    return this.edit(it => filters.buildFilterOff(it, id, filterId))
  }

  setFilter(id: string, filterId: string, col: number, condition: FilterCondition | null) {
    return this.edit(it => filters.buildFilterCondition(it, id, filterId, col, condition))
  }

  updateFilterViewName(id: string, filterId: string, name: string) {
    return this.edit(it => filters.buildFilterViewName(it, id, filterId, name))
  }

  updateFilterViewRange(id: string, filterId: string, range: SheetRange) {
    return this.edit(it => filters.buildFilterViewRange(it, id, filterId, range))
  }

  setActiveFilterView(id: string, filterId: string | null) {
    return this.edit(it => filters.buildActiveFilterView(it, id, filterId))
  }

  applyLink(
    id: string,
    row: number,
    col: number,
    display: string | null | undefined,
    typed: string,
    setValue = true,
  ) {
    const link = { row, col, display: display || typed, setValue }
    return this.edit(it => buildLink(it, id, { ...link, location: completeLocation(typed) }))
  }

  /** To a place of the workbook itself */
  applyInternalLink(
    id: string,
    row: number,
    col: number,
    display: string,
    target: { readonly sheetId: string; readonly range: string },
    setValue = true,
  ) {
    return this.edit(it => {
      const name = it.workbook.getSheetById(target.sheetId)?.getName()
      demand(name)
      const location = `${escapeSheetName(name)}!${target.range}`
      return buildLink(it, id, { row, col, display, location, setValue })
    })
  }

  removeLink(id: string, ranges: Ranges) {
    return this.edit(it => buildNoLink(it, id, toList(ranges)))
  }

  applyNote(id: string, range: SheetRange, note: string) {
    return this.edit(it => buildNote(it, id, range, note))
  }

  removeNote(id: string, ranges: Ranges) {
    return this.edit(it => buildNoNote(it, id, toList(ranges)))
  }

  sort(id: string, range: SheetRange, keys: readonly SortKey[], settings: SortSettings = {}) {
    return this.edit(it => buildSorted(it, id, range, keys, settings))
  }

  getRemoveDuplicatesResult(range: SheetRange, columns: readonly boolean[], hasHeader = false) {
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    const result = sheet ? findDuplicateRows(sheet, range, columns, hasHeader) : undefined
    return result ?? { error: { message: Message.REMOVE_DUP_NOT_ALIGNED } }
  }

  /** What is selected, or the data around it, with a larger range where that may be meant. */
  getRemoveDuplicatesRanges(): { range: SheetRange; suggestRange?: SheetRange } | undefined {
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    const selected = this._getUserSelections()?.ranges ?? []
    const tell = (message: Message): undefined => void this.fail(message).catch(() => {})
    if (selected.length > 1) return tell(Message.REMOVE_DUP_MULTI_RANGE)
    const [only] = selected as readonly RangeJson[]
    if (!sheet || !only) return tell(Message.REMOVE_DUP_NO_DATA)
    let range = SheetRange.fromArray([...only]).normalize()
    for (;;) {
      const size = findBlockSize(sheet, range)
      if (!size) return tell(Message.REMOVE_DUP_NOT_ALIGNED)
      const region = SheetRange.fromArray([...sheet.getNonEmptyNeighborRange(range.toArray())])
      const isWhole = region.isEqual(range)
      const isEmpty = sheet
        .getRangeTexts(range)
        .flat()
        .every(text => !text)
      if (!isEmpty && range.getHeight() > size.height) {
        const isNarrow = range.getWidth() <= size.width && !isWhole
        return isNarrow ? { range, suggestRange: region } : { range }
      }
      if (isWhole) return tell(isEmpty ? Message.REMOVE_DUP_NO_DATA : Message.REMOVE_DUP_ONE_ROW)
      this.hot?.selectRanges([region.toArray()])
      range = region
    }
  }

  async removeDuplicates(range: SheetRange, columns: readonly boolean[], hasHeader = false) {
    const sheet = this.dataBridge.getWorkbook().getCurrentSheet()
    let counts: readonly number[] = []
    return this.whileAllowed(async () => {
      await this.execCompound(async () => {
        demand(sheet)
        const plan = await buildNoDuplicates(this.context, sheet, range, columns, hasHeader)
        const { dataCount, remainDataCount, cellHeight } = plan.result
        counts = [(dataCount - remainDataCount) * cellHeight, remainDataCount * cellHeight]
        return plan.records
      })
      void this.uiBridge.onMessage(Message.REMOVE_DUP_DONE, counts)
      return this.done()
    })
  }

  createValidation(id: string, settings: FeatureJson, ranges: Ranges) {
    return this.edit(it => rules.buildValidation(it, id, settings, toList(ranges)))
  }

  removeValidation(id: string, ranges: Ranges) {
    return this.edit(it => rules.buildNoValidation(it, id, toList(ranges)))
  }

  addCf(id: string, entered: EnteredCf) {
    return this.edit(it => rules.buildCf(it, id, entered))
  }

  updateCf(id: string, cfId: string, entered: EnteredCf) {
    return this.edit(it => rules.buildChangedCf(it, id, cfId, entered))
  }

  updateCfRanges(id: string, cfId: string, ranges: readonly string[]) {
    return this.editUnselected(it => rules.buildCfRanges(it, id, cfId, ranges))
  }

  reorderCf(id: string, cfId: string, index: number) {
    return this.edit(it => rules.buildCfPlace(it, id, cfId, index))
  }

  removeCf(id: string, cfId: string) {
    return this.edit(it => rules.buildNoCf(it, id, cfId))
  }

  applyInsertRowCol(
    id: string,
    cmd: 'insert_row' | 'insert_col',
    indexes: number | readonly number[],
    amounts: number | readonly number[],
    refIndexes: number | readonly number[],
  ) {
    const axis = cmd === 'insert_row' ? 'row' : 'col'
    const insertions = structure.getInsertRowColChanges(indexes, amounts, refIndexes)
    return this.edit(it => structure.buildInserted(it, id, axis, insertions), keepsCopy)
  }

  removeRowColByRanges(id: string, cmd: 'remove_row' | 'remove_col', ranges: Ranges) {
    const axis = cmd === 'remove_row' ? 'row' : 'col'
    return this.edit(it => structure.buildRemoved(it, id, axis, toList(ranges)), keepsCopy)
  }

  moveRow(id: string, start: number, amount1: number, amount2: number, isBackward: boolean) {
    const move = [start, amount1, amount2, isBackward] as const
    return this.edit(it => structure.buildMovedLines(it, id, 'row', ...move))
  }

  moveCol(id: string, start: number, amount1: number, amount2: number, isBackward: boolean) {
    const move = [start, amount1, amount2, isBackward] as const
    return this.edit(it => structure.buildMovedLines(it, id, 'col', ...move))
  }

  insertCells(id: string, ranges: Ranges, direction: string) {
    return this.edit(it => structure.buildInsertedCells(it, id, toList(ranges), direction))
  }

  removeCells(id: string, ranges: Ranges, direction: string) {
    return this.edit(it => structure.buildRemovedCells(it, id, toList(ranges), direction))
  }

  moveRange(id: string, source: SheetRange, targetId: string, target: SheetRange, confirm = false) {
    const move = { id, source, targetId, target }
    const selection = selectionOf(target)
    return this.edit(it => buildMovedRange(it, move, confirm), undefined, selection)
  }

  pasteRange(
    id: string,
    target: SheetRange,
    data: FillData,
    pivotTables: readonly PivotTableJsons[] = [],
  ) {
    const selection = selectionOf(target)
    return this.edit(it => buildPasted(it, id, target, data, pivotTables), keepsCopy, selection)
  }

  autofill(id: string, from: Coord, to: Coord, source: SheetRange, direction: FillDirection) {
    return this.edit(it => buildFilled(it, id, from, to, source, direction))
  }

  removeRanges(id: string, ranges: Ranges) {
    return this.edit(it => buildEmptied(it, id, toList(ranges)))
  }

  splitTextOfRange(range: SheetRange | null | undefined, options: SplitTextOptions = {}) {
    return this.edit(it => {
      const sheet = it.workbook.getCurrentSheet()
      demand(sheet && range?.getWidth() === 1)
      return buildSplitText(it, sheet, range, options, target => {
        const before = this._getUserSelections()?.ranges as readonly RangeJson[] | undefined
        this.hot?.selectRanges([target.toArray()])
        return () => this.hot?.selectRanges(before ?? [])
      })
    })
  }

  /** Whatever fails on the way is a refusal. */
  replaceAll(query: ReplaceAllQuery): Promise<boolean> {
    return this.edit(it => buildReplaced(it, query)).catch(() => this.fail())
  }
}

/** As in a viewer: a refusal is shown, and nobody has to catch it. */
export class ViewerWorkbookAction extends WorkbookAction {
  /** Where the person can't be named, nobody has the right to edit. */
  protected override async whileAllowed<Result>(
    run: () => Promise<Result>,
  ): Promise<Result | false> {
    try {
      await this.uiBridge.getUserInfo()
    } catch {
      return this.fail()
    }
    return super.whileAllowed(run)
  }

  override async fail(message?: Message): Promise<false> {
    if (message !== undefined) await this.uiBridge.onAlert(message)
    return false
  }

  override done(options = { resetCopySelection: true }): Promise<boolean> {
    return super.done(options)
  }
}
