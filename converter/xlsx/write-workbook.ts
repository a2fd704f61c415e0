import { SheetConstants } from '#sheet/shared/constants.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { CellTable } from './cells/read-cells.ts'
import { showSigns } from './cells/show-signs.ts'
import { computeUnsettled, type SettledWorkbook } from './cells/unsettled-formulas.ts'
import { WrittenDates } from './cells/written-dates.ts'
import { addDrawings } from './drawings/add-drawings.ts'
import { placeCellPictures } from './drawings/cell-pictures.ts'
import { readDrawings } from './drawings/read-drawings.ts'
import { writeNames } from './formulas/workbook-names.ts'
import { type PivotSurroundings, readPivots } from './pivots/read-pivots.ts'
import type { ReadSheet } from './read-sheet.ts'
import type { WorkbookInfo, WorkbookSheet } from './read-workbook.ts'
import type { SheetSource } from './sheet-source.ts'
import { findSavedDay } from './styles/workbook-origin.ts'
import type { WorkbookPayload } from './workbook-payload.ts'

/** What somebody wants to do with a workbook. */
export interface WorkbookUse {
  /** How much is read of pivot tables. */
  readonly readPivotTables: typeof readPivots
  /**
   * The workbook is going to be changed, so its formulas are there to be computed. Else their stored results stand, as
   * long as these can be right.
   */
  readonly isEditable: boolean
  /** Only the beginning of a workbook is there: cells are missing that formulas read, so none is computed. */
  readonly isBeginning: boolean
}

/** Puts the sheets together with what needs the cells of all of them: names, pivot tables, charts and formulas. */
export function writeWorkbook(
  file: OfficePackage,
  info: WorkbookInfo,
  sheets: readonly (WorkbookSheet & ReadSheet)[],
  source: SheetSource,
  { readPivotTables = readPivots, isEditable = false, isBeginning = false }: Partial<WorkbookUse>,
): WorkbookPayload {
  const content = {
    define: writeNames(info.names, source.formulas),
    ...readPivotTables(file, info.sheets, toPivotSource(sheets, source)),
    ...withDrawings(sheets, source),
  }
  const dates = new WrittenDates(
    new Map(sheets.map(({ name, snapshot }) => [name, cellsOf(snapshot)])),
    { language: source.programLanguage, savedDay: findSavedDay(file) },
  )
  // Last, as charts and pivot tables look for results in the cells.
  const settled = isBeginning ? undefined : toSettled(sheets, dates, info, source)
  const needsFormulas = source.computesAll || (settled !== undefined && computeUnsettled(settled))
  if (!isEditable) {
    for (const { snapshot } of sheets) showSigns(cellsOf(snapshot), source.styles)
  }
  // A workbook that is changed may get new formulas, even where the results of its own stand.
  const hasFormulas = needsFormulas || isEditable || sheets.some(hasRules)
  const language = source.programLanguage
  const index = {
    ...writeIndex(sheets),
    needsFormulas,
    ...(hasFormulas && {
      fileFormulas: { isDayFirst: dates.isDayFirst(), ...(language && { language }) },
    }),
  }
  return { object_id: '', content: { index, style: source.styles.json, ...content } }
}

/** Whether it has rules, whose formulas are computed even where all cells have their results. */
function hasRules({ snapshot: { cfs, validation } }: ReadSheet): boolean {
  return Boolean(cfs?.length || Object.keys(validation ?? {}).length)
}

function toPivotSource(
  sheets: readonly (WorkbookSheet & ReadSheet)[],
  { formulas, numberFormats, styles }: SheetSource,
): PivotSurroundings {
  const { font } = styles.formatOf(styles.idOf())
  return {
    formulas,
    cells: new Map(sheets.map(({ id, snapshot }) => [id, cellsOf(snapshot)])),
    codeOf: id => numberFormats.get(id),
    font: { name: font.n, size: font.sz },
  }
}

function toSettled(
  sheets: readonly (WorkbookSheet & ReadSheet)[],
  dates: WrittenDates,
  { names, isOutdated, isIterative, hasUnsureZeros }: WorkbookInfo,
  { formulas, styles }: SheetSource,
): SettledWorkbook {
  return {
    sheets,
    formulas,
    styles,
    definitions: names.map(({ formula }) => formula),
    dates,
    isOutdated,
    isIterative,
    hasUnsureZeros,
  }
}

/** To be changed in place: `showSigns` and `computeUnsettled` do so until the workbook is handed out. */
export const cellsOf = ({ cells = {} }: ReadSheet['snapshot']): CellTable => cells

export function writeIndex(sheets: readonly (WorkbookSheet & Pick<ReadSheet, 'tabColor'>)[]) {
  const tabs = sheets.map(({ id, name, isHidden, tabColor }) => {
    const tab = { title: name, ...(tabColor && { tabColor }), ...(isHidden && { hidden: true }) }
    return [id, tab] as const
  })
  return {
    order: sheets.map(({ id }) => id),
    sheets: Object.fromEntries(tabs),
    // New sheets go on counting from here.
    maxIndex: sheets.reduce((most, { number }) => Math.max(most, number), 0),
    schemaVersion: SheetConstants.SCHEMA_VERSION,
  }
}

/** The sheets by id. Their charts come last, as they show cells of any sheet. */
function withDrawings(sheets: readonly (WorkbookSheet & ReadSheet)[], source: SheetSource) {
  const cells = new Map(sheets.map(({ name, snapshot }) => [name, snapshot.cells ?? {}]))
  const damagedSheets = new Set(sheets.flatMap(sheet => (sheet.lacksCells ? sheet.name : [])))
  const withoutResult = new Set<object>(
    sheets.flatMap(({ settled }) => settled.flatMap(one => (one.hasResult ? [] : [one.entry]))),
  )
  const lacksResult = (cell: object) => withoutResult.has(cell)
  const codeOf = (style?: number) =>
    style === undefined ? undefined : source.styles.formatOf(style).numberFormat
  return Object.fromEntries(
    sheets.map(({ id, part, snapshot, pictures }) => [
      id,
      addDrawings(snapshot, [
        ...placeCellPictures(pictures, snapshot, source),
        ...readDrawings(part, snapshot, { ...source, cells, damagedSheets, codeOf, lacksResult }),
      ]),
    ]),
  )
}
