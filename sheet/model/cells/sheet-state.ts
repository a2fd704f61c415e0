import { isDefined } from '#common/is-defined.ts'
import type { CellTextDesc } from '../../cell/cell-text-desc.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isError } from '../../syntax/error-values.ts'
import type { HiddenLines, SheetPlugins, SpillingFormula } from '../plugin/sheet-plugins.ts'
import { isRichText } from '../style/rich-text.ts'
import type { RangeJson } from '../workbook/snapshot.ts'
import type { CellModel, CellValue } from './cell-model.ts'
import type { CellProperties, ConditionalStyle, HyperlinkState } from './cell-properties.ts'
import type {
  ColAttributes,
  LineAttributes,
  RowAttributes,
  SheetAttributes,
} from './line-attributes.ts'
import type { SheetBase } from './sheet-base.ts'
import { pickSpilledValue } from './spilled-value.ts'

/** A sheet that knows what is hidden and what formulas fill. */
interface ShownSheet extends SheetBase {
  readonly hidden: HiddenLines | undefined
  readonly formula: SheetPlugins['orliFormula'] | undefined
  isHiddenCol(col: number): boolean
  /** px, 0 for a hidden column */
  getColWidth(col: number): number
}

/** A cell as a user interface shows it. */
export interface CellState extends Omit<CellProperties, 'link' | 'formulaItem'> {
  /** Value, note and style, as in `CellJson` */
  v?: Exclude<CellValue, object> | object
  n?: string | undefined
  s?: number
  link?: HyperlinkState | null | undefined
  formulaItem?: object | undefined
  /** What conditional formats lay over it. */
  cfStyle?: ConditionalStyle | null | undefined
  /** The id of its validation rule, and whether the value breaks it. */
  validId?: string | undefined
  orliInvalid?: boolean | undefined
  /** Of a formula; an error is {error: its text}. */
  cellFormulaValue?: unknown
  renderDesc?: CellTextDesc | undefined
}

const worksheetParts = {
  rowCount: (sheet: ShownSheet) => sheet.countRows(),
  colCount: (sheet: ShownSheet) => sheet.countCols(),
  rows: getRowStates,
  cols: getColStates,
  global: (sheet: ShownSheet): SheetAttributes => sheet.getDataModel().getGlobalInfo(),
  cells: getCellStates,
  formulaDimensions: getFormulaDimensions,
  rtl: (sheet: ShownSheet) => sheet.isRtl(),
}

const pluginParts = {
  freeze: (sheet: ShownSheet) => sheet.getPlugin('orliFreezeBar'),
  merge: (sheet: ShownSheet) => sheet.getPlugin('orliMergeCell'),
  cf: (sheet: ShownSheet) => sheet.getPlugin('orliConditionalFormat'),
  filter: (sheet: ShownSheet) => sheet.getPlugin('orliFilter'),
  validation: (sheet: ShownSheet) => sheet.getPlugin('orliValidation'),
  drawing: (sheet: ShownSheet) => sheet.getPlugin('orliDrawingController'),
}

export type WorksheetPart = keyof typeof worksheetParts
export type PluginPart = keyof typeof pluginParts

/** The named parts of a sheet, and of what its plugins have. Other names are passed over. */
export function getWorksheetState(
  sheet: ShownSheet,
  keys: readonly string[] = Object.keys(worksheetParts),
): Partial<Record<WorksheetPart, unknown>> {
  const known = keys.filter(key => Object.hasOwn(worksheetParts, key)) as WorksheetPart[]
  return Object.fromEntries(known.map(key => [key, worksheetParts[key](sheet)]))
}

export function getPluginState(
  sheet: ShownSheet,
  keys: readonly string[] = Object.keys(pluginParts),
): Partial<Record<PluginPart, unknown>> {
  const known = keys.filter(key => Object.hasOwn(pluginParts, key)) as PluginPart[]
  return Object.fromEntries(known.map(key => [key, pluginParts[key](sheet)?.getStateJSON()]))
}

/** What a row or column has beside its size. */
export function getLineState({ s, outlineLevel, collapse }: LineAttributes = {}): LineAttributes {
  return {
    ...(s !== undefined && { s }),
    ...(outlineLevel !== undefined && { outlineLevel }),
    ...(collapse !== undefined && { collapse }),
  }
}

/** One record for each row of the sheet. A row that only a filter view hides isn't `hidden` there. */
export function getRowStates(sheet: ShownSheet): RowAttributes[] {
  const worksheet = sheet.getDataModel()
  return Array.from({ length: sheet.countRows() }, (_, row) => {
    const info = worksheet.getRowInfo(row)
    const hidden = sheet.hidden?.isHiddenRow(row) ?? false
    return { hidden, ...getLineState(info), ...(info?.h && { h: info.h }) }
  })
}

export function getColStates(sheet: ShownSheet): ColAttributes[] {
  const worksheet = sheet.getDataModel()
  return Array.from({ length: sheet.countCols() }, (_, col) => ({
    hidden: sheet.isHiddenCol(col),
    w: sheet.getColWidth(col),
    ...getLineState(worksheet.getColInfo(col)),
  }))
}

/** The areas that formulas fill. */
export function getFormulaDimensions(sheet: ShownSheet): RangeJson[] {
  const dependencies = sheet.getFormulaDepManager()
  // The formulas may not be loaded yet.
  if (!dependencies) return []
  return dependencies
    .getSpillContainer()
    .getAllFormulaRanges()
    .filter(range => range.getSpillItem())
    .map(range => SheetRange.fromRange(range.getRange()).toArray())
}

/** All stored cells by row and column, and those that a formula fills. */
export function getCellStates(sheet: ShownSheet): Record<number, Record<number, CellState>> {
  const states: Record<number, Record<number, CellState>> = {}
  const spilling: SpillingFormula[] = []
  sheet.getDataModel().forEachCellModel((cell, row, col) => {
    states[row] ??= {}
    states[row][col] = { ...getModelCellState(sheet, cell), ...getRuleState(sheet, row, col) }
    const item = cell.getFormulaItem()
    if (isSpilling(item)) spilling.push(item)
  })
  addSpilledStates(sheet, spilling, states)
  return states
}

/** Each cell shows the first formula that fills it, unless a formula of its own gives it a value. */
function addSpilledStates(
  sheet: ShownSheet,
  formulas: readonly SpillingFormula[],
  states: Record<number, Record<number, CellState>>,
): void {
  const filled = new Set<CellState>()
  for (const item of formulas) {
    const area = item.spillRange?.getRange()
    if (!area || !canSpill(item)) continue
    SheetRange.fromRange(area).forAll((row, col) => {
      states[row] ??= {}
      const state = states[row][col]
      if (state && (filled.has(state) || isDefined(state.cellFormulaValue))) return
      const merged = { ...state, ...getSpillCellState(sheet, item, row, col) }
      states[row][col] = merged
      filled.add(merged)
    })
  }
}

/** Also of a cell that only shows what a formula elsewhere puts there. */
export function getCellState(sheet: ShownSheet, row: number, col: number): CellState | undefined {
  const cell = sheet.getCellModel(row, col)
  const state = cell && {
    ...getModelCellState(sheet, cell),
    ...getRuleState(sheet, row, col),
  }
  if (cell && !isEmptyValue(cell.value)) return state
  const item = sheet.formula?.getSpillItem(row, col)
  const spilled = item ? getSpillCellState(sheet, item, row, col) : undefined
  return spilled ? { ...state, ...spilled } : state
}

/** What the rules of the sheet say of a cell. */
function getRuleState(sheet: ShownSheet, row: number, col: number): CellState {
  const validations = sheet.getPlugin('orliValidation')
  const validId = validations?.getCellValidation(row, col)?.id
  return {
    cfStyle: sheet.getPlugin('orliConditionalFormat')?.getComputedCfStyle(row, col) ?? undefined,
    validId,
    orliInvalid: validId === undefined ? undefined : validations?.getCellInvalid(row, col),
  }
}

export function getModelCellState(sheet: ShownSheet, cell: CellModel): CellState {
  const { value, note, xfId } = cell
  const { link, formulaItem, pivot, dir, comment } = cell.properties ?? {}
  return {
    v: isRichText(value) ? value.toJSON() : value,
    n: note,
    s: xfId,
    link: link ? link.getStateJSON() : link,
    comment,
    pivot,
    dir,
    formulaItem: formulaItem?.getStateJSON(),
    cellFormulaValue: isValued(formulaItem) ? toPlainValue(formulaItem.getValue()) : null,
    renderDesc: sheet.renderCache?.getModelCellDesc(cell),
  }
}

/** Undefined while the formula waits to be computed, or where its list has no room. */
export function getSpillCellState(
  sheet: ShownSheet,
  item: SpillingFormula,
  row: number,
  col: number,
): CellState | undefined {
  if (!canSpill(item)) return undefined
  const value = pickSpilledValue(item.getValue(), row - item.row, col - item.col)
  return {
    cellFormulaValue: toPlainValue(value),
    renderDesc: sheet.renderCache?.getCellTextDesc(row, col),
  }
}

function canSpill({ needUpdate, needCheckSpill, spillError }: SpillingFormula): boolean {
  return !needUpdate && !needCheckSpill && !spillError
}

function isSpilling(item: object | undefined): item is SpillingFormula {
  return item !== undefined && 'spillRange' in item && item.spillRange !== null
}

function isValued(item: object | undefined): item is { getValue(): unknown } {
  return item !== undefined && 'getValue' in item
}

/** Of a list its first value; errors become plain records. */
function toPlainValue(value: unknown): unknown {
  const first = getFirstValue(value)
  return isError(first) ? { error: first.message } : (first ?? null)
}
