import { runToEnd } from '#common/waiting/run-in-slices.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'
import { attempt } from '../attempt.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { Watcher } from '../reading.ts'
import type { CellTable } from './cells/read-cells.ts'
import { showSigns } from './cells/show-signs.ts'
import { computeUnsettled, type SettledWorkbook } from './cells/unsettled-formulas.ts'
import { WrittenDates } from './cells/written-dates.ts'
import { addDrawings } from './drawings/add-drawings.ts'
import { placeCellPictures } from './drawings/cell-pictures.ts'
import { readDrawings } from './drawings/read-drawings.ts'
import { writeNames } from './formulas/workbook-names.ts'
import { type PivotSurroundings, readPivots } from './pivots/read-pivots.ts'
import { type ReadSheet, readSheet, type SheetContent } from './read-sheet.ts'
import { readWorkbook, type WorkbookInfo, type WorkbookSheet } from './read-workbook.ts'
import { readSheetSource, type SheetSource } from './sheet-source.ts'
import { readSheetFrame } from './sheets/sheet-frame.ts'
import { findSavedDay } from './styles/workbook-origin.ts'
import { readTables } from './tables/read-tables.ts'
import type { WorkbookPayload } from './workbook-payload.ts'

/** bytes of XML in all sheets, which take a third of a second */
const longSize = 4 * 1024 * 1024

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

/** Turns an Excel file into the workbook that the engine shows. Throws when it holds no sheets. */
export function convertXlsx(
  file: OfficePackage,
  images: DrawnImages,
  use?: Partial<WorkbookUse>,
): WorkbookPayload {
  return runToEnd(convertTopFirst(file, images, undefined, use))
}

/**
 * Like `convertXlsx`, in steps. Where it takes long, a watcher first gets what a screen shows of the first visible
 * sheet, with the stored results of formulas. The index of that names all sheets, but none of the others comes along.
 */
export function* convertTopFirst(
  file: OfficePackage,
  images: DrawnImages,
  watcher?: Watcher,
  use: Partial<WorkbookUse> = {},
): Generator<WorkbookPayload, WorkbookPayload> {
  const workbook = file.readXml(file.mainPart)
  const info = workbook && readWorkbook(file, workbook)
  if (!info?.sheets.length) throw new Error(`"${file.mainPart}" names no sheets.`)

  const tables = new Map(
    info.sheets.map(({ id, part, name }) => [id, readTables(file, part, name)] as const),
  )
  const source = readSheetSource(
    file,
    images,
    info,
    [...tables.values()].flat(),
    use.isEditable ?? false,
  )
  let isAnyRead = false
  const readContent = ({ id, part, name }: WorkbookSheet): SheetContent | undefined => {
    const bytes = file.readBytes(part)
    const frame = bytes && attempt(`The sheet "${name}"`, () => readSheetFrame(bytes, file.budget))
    isAnyRead ||= frame !== undefined
    return frame && { ...frame, tables: tables.get(id)! }
  }
  const first = watcher && findFirstShown(file, info)
  const firstContent = first && readContent(first)
  if (firstContent && !firstContent.rows.isEmpty) {
    const top = attempt('The top', () => readTop(first, firstContent, info, source))
    if (top) yield top
  }

  const sheets = info.sheets.map(sheet => {
    const content = sheet === first && firstContent ? firstContent : readContent(sheet)
    return { ...sheet, ...(content ? readSheet(sheet, content, source) : emptySheet) }
  })
  // Nobody should take a workbook for empty that has lost its cells.
  if (!isAnyRead) throw new Error('None of the sheets can be read.')
  return writeWorkbook(file, info, sheets, source, use)
}

function writeWorkbook(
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
  if (!source.computesAll) {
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

/** The sheet whose top is to be shown before all is read; undefined for a workbook that doesn't take long. */
function findFirstShown(file: OfficePackage, { sheets }: WorkbookInfo): WorkbookSheet | undefined {
  const size = sheets.reduce((sum, { part }) => sum + file.sizeOf(part), 0)
  return size > longSize ? sheets.find(({ isHidden }) => !isHidden) : undefined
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
const cellsOf = ({ cells = {} }: ReadSheet['snapshot']) => cells as CellTable

const emptySheet: ReadSheet = { snapshot: {}, settled: [], asksForFormulas: false, pictures: [] }

function readTop(
  sheet: WorkbookSheet,
  content: SheetContent,
  info: WorkbookInfo,
  source: SheetSource,
): WorkbookPayload {
  const styles = source.styles.startAnew()
  const top = { ...content, isTop: true }
  const { snapshot } = readSheet(sheet, top, { ...source, styles, computesAll: false })
  showSigns(cellsOf(snapshot), styles)
  return {
    object_id: '',
    content: { index: writeIndex(info.sheets), style: styles.json, [sheet.id]: snapshot },
  }
}

function writeIndex(sheets: readonly (WorkbookSheet & Pick<ReadSheet, 'tabColor'>)[]) {
  const tabs = sheets.map(({ id, name, isHidden, tabColor }) => {
    const tab = { title: name, ...(tabColor && { tabColor }), ...(isHidden && { hidden: true }) }
    return [id, tab] as const
  })
  return {
    order: sheets.map(({ id }) => id),
    sheets: Object.fromEntries(tabs),
    // New sheets go on counting from here.
    maxIndex: Math.max(...sheets.map(({ number }) => number)),
    schemaVersion: SheetConstants.SCHEMA_VERSION,
  }
}

/** The sheets by id. Their charts come last, as they show cells of any sheet. */
function withDrawings(sheets: readonly (WorkbookSheet & ReadSheet)[], source: SheetSource) {
  const cells = new Map(sheets.map(({ name, snapshot }) => [name, snapshot.cells ?? {}]))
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
        ...readDrawings(part, snapshot, { ...source, cells, codeOf, lacksResult }),
      ]),
    ]),
  )
}
