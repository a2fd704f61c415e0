import { pxFromPt } from '#common/css-units.ts'
import { mostMerged, sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { readFlag } from '../drawing/read-values.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { type Area, readArea } from './area.ts'
import { CellReader, type CellTable, type SheetLook } from './cells/read-cells.ts'
import { scanCells } from './cells/scan-cells.ts'
import type { SettledCell } from './cells/settled-cell.ts'
import { findSpreadTexts } from './cells/spread-texts.ts'
import { UncomputedCells } from './cells/uncomputed-cells.ts'
import type { CellPicture } from './drawings/cell-pictures.ts'
import type { WorkbookSheet } from './read-workbook.ts'
import type { ColSpanJson } from './sheet-json.ts'
import type { SheetSource } from './sheet-source.ts'
import { breaksMark, linesMark } from './sheet-xml.ts'
import { ColorScales } from './sheets/color-scales.ts'
import { defaultColumnWidth, isFromGoogle, readColumns } from './sheets/columns.ts'
import { readConditionalFormats } from './sheets/conditional-formats.ts'
import { findDigitWidth } from './sheets/digit-width.ts'
import { readFilter } from './sheets/filter.ts'
import { fitColumns } from './sheets/fitted-columns.ts'
import { freezeLines } from './sheets/frozen-lines.ts'
import { readLinks } from './sheets/links.ts'
import { readNotes } from './sheets/notes.ts'
import { RuleOperands } from './sheets/rule-operands.ts'
import type { SheetFrame } from './sheets/sheet-frame.ts'
import { countCols, countRows, usualRowHeight } from './sheets/sheet-size.ts'
import { readValidations } from './sheets/validations.ts'
import { applyTableLooks } from './tables/apply-table-look.ts'
import type { SheetTable } from './tables/read-tables.ts'
import { TableLook } from './tables/table-look.ts'

/** What there is to read of a sheet. */
export interface SheetContent extends SheetFrame {
  readonly tables: readonly SheetTable[]
  /** Reads no more rows than any screen shows. The rest of the sheet looks empty. */
  readonly isTop?: boolean
}

export interface ReadSheet {
  readonly snapshot: SheetSnapshot & { readonly cells?: CellTable }
  /** six hex digits */
  readonly tabColor?: string | undefined
  readonly settled: readonly SettledCell[]
  /** The sheet's rules ask which cells have formulas. */
  readonly asksForFormulas: boolean
  readonly pictures: readonly CellPicture[]
  /** Damage has taken some or all of its cells. */
  readonly lacksCells: boolean
}

type GlobalJson = NonNullable<SheetSnapshot['global']>

/** More than any screen shows, and some to scroll through. */
const topRows = 100
/** A sheet's rows are read as texts of many rows each (`SheetFrame.rows`). Its top has at least so many of these. */
const topTexts = 4

export function readSheet(
  { part, name }: WorkbookSheet,
  content: SheetContent,
  source: SheetSource,
): ReadSheet {
  const { root } = content
  const { file, colors, styles } = source
  const digitWidth = findDigitWidth(root, source.digits)
  const size = readDefaultSize(root, digitWidth)
  const reader = readCells(content, source, readLook(root, name, size.h))
  const merged = readMerged(root)
  const operands = new RuleOperands(source.formulas, name)
  const storedSpans = readColumns(root, digitWidth, styles)
  const colSpans = fitColumns(reader, storedSpans, merged, styles, {
    digitWidth,
    fontSize: source.usualFontSize,
    columnWidth: size.w,
  })
  const columns = reader.settled.some(mayFillOthers)
    ? styleColumns(colSpans, styles.idOf())
    : colSpans
  const snapshot = {
    rowCount: countShownRows(content, reader, size.h),
    colCount: countCols({ lines: colSpans, size: size.w, used: reader.colCount }),
    global: { ...size, ...readLines(root) },
    cells: reader.cells,
    mergeCells: [...merged, ...findSpreadTexts(reader.cells, styles, merged)].map(
      ({ top, left, bottom, right }) => [top, left, bottom, right] as const,
    ),
    ...freezeLines(root, reader.rows, columns),
    ...(viewSays(root, 'rightToLeft', '0') && { rightToLeft: true }),
    hyperlinks: readLinks(root, file.relationshipsOf(part)),
    notes: readNotes(file, part, colors),
    ...readRules(content, source, operands, reader.settled),
  } satisfies SheetSnapshot
  return {
    snapshot,
    settled: reader.settled,
    asksForFormulas: operands.asksForFormulas,
    pictures: reader.pictures,
    lacksCells: content.isCut,
    tabColor: colors.readIn(childElement(root, 's:sheetPr'), 's:tabColor')?.slice(1),
  }
}

function readLook(root: XmlElement, name: string, rowHeight: number | undefined): SheetLook {
  const format = childElement(root, 's:sheetFormatPr')?.attributes
  return {
    name,
    rowHeight,
    isRowHeightFixed: readFlag(format?.customHeight),
    hidesZeros: !viewSays(root, 'showZeros', '1'),
    // Elsewhere, cells that don't wrap show a text of several lines in one.
    writerShowsBreaks: isFromGoogle(root) || format?.[breaksMark] !== undefined,
  }
}

/** What changes the look of cells by what they hold, what they may hold, and what hides their rows. */
function readRules(
  { root, tables }: SheetContent,
  { colors, overlays }: SheetSource,
  operands: RuleOperands,
  settled: readonly SettledCell[],
): Pick<SheetSnapshot, 'cfs' | 'validation' | 'filter'> {
  const uncomputed = new UncomputedCells(settled)
  // The engine has one filter for a sheet: its own, or else that of a table.
  const filter = childElement(root, 's:autoFilter') ?? tables.find(table => table.filter)?.filter
  return {
    cfs: readConditionalFormats(root, { operands, colors, overlays, uncomputed }),
    validation: readValidations(root, operands),
    filter: readFilter(filter, overlays) ?? null,
  }
}

function countShownRows(
  { root, rows, isTop = false }: SheetContent,
  reader: CellReader,
  rowHeight = usualRowHeight,
): number {
  const hidesOthers = readFlag(childElement(root, 's:sheetFormatPr')?.attributes.zeroHeight)
  // The file may have more rows than were read: below the top, or without cells.
  const used = Math.max(reader.rowCount, isTop || hidesOthers ? rows.readCount() : 0)
  return countRows({ lines: reader.rows, size: rowHeight, used }, hidesOthers)
}

function readMerged(root: XmlElement): Area[] {
  return childrenNamed(childElement(root, 's:mergeCells'), 's:mergeCell')
    .slice(0, mostMerged)
    .flatMap(({ attributes }) => readArea(attributes.ref) ?? [])
}

/** Which lines are seen between cells. */
function readLines(root: XmlElement): Pick<GlobalJson, 'hidesGrid' | 'keepsLines'> {
  const format = childElement(root, 's:sheetFormatPr')?.attributes
  return {
    ...((isChartTab(root) || !viewSays(root, 'showGridLines', '1')) && { hidesGrid: true }),
    ...(format?.[linesMark] !== undefined && { keepsLines: true }),
  }
}

/** Whether a formula may fill cells beside its own: any that the engine computes may give a list. */
const mayFillOthers = ({ formula, hasResult, isZero }: SettledCell): boolean =>
  formula.size !== undefined || !hasResult || isZero

/** Formulas may fill cells that the file doesn't have, which need a style then: that of cells without one. */
function styleColumns(spans: readonly ColSpanJson[], style: number): ColSpanJson[] {
  return [
    { start: 1, end: sheetLimits.cols, s: style },
    ...spans.map(span => ({ s: style, ...span })),
  ]
}

/** The cells with their looks, also those that tables and colour scales give them. */
function readCells(
  { root, rows, tables, isTop = false }: SheetContent,
  source: SheetSource,
  look: SheetLook,
): CellReader {
  const { colors, styles } = source
  const scales = new ColorScales(root, colors)
  const addNumber = (row: number, col: number, value: number) => scales.add(row, col, value)
  const reader = new CellReader(source, look, scales.isEmpty ? undefined : addNumber)
  let textCount = 0
  for (const text of rows) {
    scanCells(text, reader)
    if (isTop && ++textCount >= topTexts && reader.rowCount >= topRows) break
  }
  const lastRow = isTop ? reader.rowCount - 1 : Number.POSITIVE_INFINITY
  const looks = tables.flatMap(table => {
    const { styleName, area } = table
    const style = styleName === undefined ? undefined : source.tableStyles.find(styleName)
    return style ? new TableLook(styleName!, area, style, table) : []
  })
  applyTableLooks(reader.cells, looks, styles, lastRow)
  scales.paint(reader.cells, styles, new UncomputedCells(reader.settled))
  return reader
}

function readDefaultSize(root: XmlElement, digitWidth: number): { h?: number; w: number } {
  const height = Number(childElement(root, 's:sheetFormatPr')?.attributes.defaultRowHeight)
  return {
    w: defaultColumnWidth(root, digitWidth),
    ...(height > 0 && { h: Math.round(pxFromPt(height)) }),
  }
}

/** It shows a chart alone, and has no cells. */
const isChartTab = ({ name }: XmlElement): boolean => name === 's:chartsheet'

function viewSays(
  root: XmlElement,
  name: 'showGridLines' | 'showZeros' | 'rightToLeft',
  usual: '0' | '1',
): boolean {
  const view = descendant(root, 's:sheetViews', 's:sheetView')
  return readFlag(view?.attributes[name] ?? usual)
}
