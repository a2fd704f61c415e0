import { isDefined } from '#common/is-defined.ts'
import { Media } from '../art/media.ts'
import { attempt } from '../attempt.ts'
import { BuiltPackage } from '../container/built-package.ts'
import { findRelated } from '../container/find-related.ts'
import { workbookPart } from '../container/main-part.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { openPackage } from '../container/open-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { unsureZerosMark } from '../xlsx/read-workbook.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { readBareSheet } from './bare-sheet.ts'
import { WorkbookCharts } from './charts/workbook-charts.ts'
import { countryLanguages } from './country-languages.ts'
import { writeFormula } from './formulas/formula-text.ts'
import { isBareSheet } from './is-bare-sheet.ts'
import { readGlobals } from './read-globals.ts'
import { listRecords, oldestVersion, RecordType, version1997 } from './records.ts'
import { makeTexts } from './shared-texts.ts'
import { addSheet } from './sheet-part.ts'
import { makeStyles } from './styles-part.ts'
import { workbookStreams } from './workbook-encryption.ts'
import { sheetKind, type WorkbookGlobals } from './workbook-globals.ts'

/** Brings a binary workbook of 1995 to 2003 into the parts of a modern one. */
export function openXls(streams: StreamFile, budget: ReadingBudget): OfficePackage {
  const name = workbookStreams.find(stream => streams.hasOwn(stream))
  const stream = name && streams.read(name)
  if (!stream) throw new Error('The file holds no workbook.')
  const usualVersion = name === 'Workbook' ? version1997 : oldestVersion
  return buildWorkbook(stream, budget, streams.read('Ctls'), usualVersion)
}

/**
 * Calc stores 0 for each text that a formula gives in a cell with a number format. Other programs compute its files
 * anew.
 */
const authorWithZeros = 'Calc'

/**
 * `stream` has the records of a workbook, `controls` what its controls for macros say. Of one that has lost all that tell its
 * version, `usualVersion` is taken.
 */
export function buildWorkbook(
  stream: Uint8Array,
  budget: ReadingBudget,
  controls?: Uint8Array,
  usualVersion?: number,
): OfficePackage {
  const globals = isBareSheet(stream)
    ? readBareSheet(stream, budget)
    : { ...readGlobals(stream, budget, usualVersion), controls }
  const file = new BuiltPackage(workbookPart, budget)
  const addPart = (type: string, target: string, content: XmlElement) => {
    file.add(target, content)
    file.relate(workbookPart, { type, target, external: false })
  }
  addLanguage(file, globals)
  const theme = globals.theme && attempt('The theme', () => readTheme(globals.theme!, budget))
  if (theme) addPart('theme', 'xl/theme/theme1.xml', theme)
  addPart('sharedStrings', 'xl/sharedStrings.xml', makeTexts(globals))
  const { sheets, overlays } = addSheets(stream, globals, file)
  addPart('styles', 'xl/styles.xml', makeStyles(globals, overlays))
  file.add(
    workbookPart,
    makeElement('s:workbook', {}, [
      makeElement('s:workbookPr', { date1904: globals.from1904 ? 1 : undefined }),
      makeElement('s:sheets', {}, sheets),
      makeElement('s:definedNames', {}, listNames(globals)),
      makeElement('s:calcPr', {
        iterate: isIterative(stream, globals, budget) ? 1 : undefined,
        [unsureZerosMark]: globals.author === authorWithZeros ? 1 : undefined,
      }),
    ]),
  )
  return file
}

/** Names the author's language, which tells how dates are written. */
function addLanguage(file: BuiltPackage, { country }: WorkbookGlobals): void {
  const language = countryLanguages.get(country)
  if (!language) return
  const target = 'docProps/core.xml'
  const element = makeElement('dc:language', {}, [language])
  file.add(target, makeElement('cp:coreProperties', {}, [element]))
  file.relate('', { type: 'core-properties', target, external: false })
}

/** What building a sheet takes, however empty it is, as a number of elements */
const elementsOfSheet = 100

/** Gives what the workbook says of its sheets, and what their rules change of cells. */
function addSheets(
  stream: Uint8Array,
  globals: WorkbookGlobals,
  file: BuiltPackage,
): { readonly sheets: readonly XmlElement[]; readonly overlays: readonly XmlElement[] } {
  const media = new Media(file)
  const charts = new WorkbookCharts(stream, globals, file, media)
  const overlays: XmlElement[] = []
  const ends = endsOfSheets(stream, globals)
  let { isDamaged } = globals
  let hasContent = false
  let cellCount = 0
  let strayCount = 0
  const sheets = globals.sheets.map((sheet, index) => {
    file.budget.addElements(elementsOfSheet)
    const { name, isHidden, kind } = sheet
    // Names know their sheet by its place, which macros keep though they aren't shown.
    if (kind !== sheetKind.cells && kind !== sheetKind.chart)
      return makeElement('s:sheet', { name })
    const target = `xl/worksheets/sheet${index + 1}.xml`
    if (kind === sheetKind.chart) {
      charts.addSheet(sheet.start, target)
      hasContent = true
    } else {
      const records = stream.subarray(0, ends[index])
      const parts = { file, part: target, media, charts, overlays }
      const state = addSheet(records, sheet, globals, parts)
      isDamaged ||= state.isDamaged
      hasContent ||= state.hasContent
      cellCount += state.cellCount
      strayCount += state.strayCount
    }
    const id = file.relate(workbookPart, { type: 'worksheet', target, external: false })
    return makeElement('s:sheet', { name, 'r:id': id, state: isHidden ? 'hidden' : undefined })
  })
  // Encrypted cells are anywhere. The record that says so is lost, or the workbook wouldn't be read.
  if (isDamaged && strayCount > cellCount / 2) throw new Error('The workbook has a password.')
  // An empty sheet would look as if that were all.
  if (isDamaged && !hasContent) throw new Error('Nothing is left in the sheets.')
  return { sheets, overlays }
}

/**
 * Each sheet ends where another one begins, if not before. In damaged files, thousands may begin at the same place:
 * only the first of them has any records, so that these aren't read again and again.
 */
function endsOfSheets(stream: Uint8Array, { sheets }: WorkbookGlobals): number[] {
  const starts = [...new Set(sheets.map(({ start }) => start))].sort((a, b) => a - b)
  const ends = new Map(starts.map((start, index) => [start, starts[index + 1] ?? stream.length]))
  return sheets.map(({ start }) => {
    const end = ends.get(start)!
    ends.set(start, start)
    return end
  })
}

/** The theme is stored as a small office file of its own. */
function readTheme(archive: Uint8Array, budget: ReadingBudget): XmlElement | undefined {
  const file = openPackage(archive, budget)
  const part = findRelated(file.relationshipsOf(file.mainPart), 'theme')
  return part === undefined ? undefined : file.readXml(part)
}

/** Whether formulas may read their own results. Each sheet says it before its cells. */
function isIterative(
  stream: Uint8Array,
  { sheets, text }: WorkbookGlobals,
  budget: ReadingBudget,
): boolean {
  const start = sheets.find(({ kind }) => kind === sheetKind.cells)?.start
  if (start === undefined) return false
  for (const { type, open } of listRecords(stream, start, text, budget)) {
    if (type === RecordType.iteration) return open().u16() === 1
    if (type === RecordType.row) return false
  }
  return false
}

/** The defined names, but for those that refer to another workbook. */
function listNames(globals: WorkbookGlobals): XmlElement[] {
  return globals.names.filter(isDefined).flatMap(stored => {
    const { name, sheet, isBuiltIn, formulaSize, openFormula } = stored
    if (isBuiltIn || formulaSize === 0) return []
    try {
      const formula = { size: formulaSize, record: openFormula() }
      const text = writeFormula(formula, { row: 0, col: 0 }, globals)
      const localSheetId = sheet > 0 ? sheet - 1 : undefined
      return makeElement('s:definedName', { name, localSheetId }, [text])
    } catch {
      // Formulas that use the name have their stored results.
      return []
    }
  })
}
