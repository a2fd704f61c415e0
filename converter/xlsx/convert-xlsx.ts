import { runToEnd } from '#common/waiting/run-in-slices.ts'
import { attempt } from '../attempt.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { Watcher } from '../reading.ts'
import { elements } from '../xml/xml-element.ts'
import { showSigns } from './cells/show-signs.ts'
import { readAnchors } from './drawings/lost-anchors.ts'
import { type ReadSheet, readSheet, type SheetContent } from './read-sheet.ts'
import { readWorkbook, type WorkbookInfo, type WorkbookSheet } from './read-workbook.ts'
import { readSheetSource, type SheetSource } from './sheet-source.ts'
import { readSheetFrame } from './sheets/sheet-frame.ts'
import { readTables } from './tables/read-tables.ts'
import type { WorkbookPayload } from './workbook-payload.ts'
import { cellsOf, type WorkbookUse, writeIndex, writeWorkbook } from './write-workbook.ts'

/** bytes of XML in all sheets, which take a third of a second */
const longSize = 4 * 1024 * 1024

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
  const info = readWorkbook(file, file.readXml(file.mainPart))
  if (info.sheets.length === 0) throw new Error('The workbook has no sheets.')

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
    return { ...sheet, ...(content ? readSheet(sheet, content, source) : lostSheet) }
  })
  // Nobody should take a workbook for empty that has lost its cells.
  if (!isAnyRead && !info.sheets.some(({ part }) => hasDrawing(file, part))) {
    throw new Error('None of the sheets can be read.')
  }
  return writeWorkbook(file, info, sheets, source, use)
}

/** The sheet whose top is to be shown before all is read; undefined for a workbook that doesn't take long. */
function findFirstShown(file: OfficePackage, { sheets }: WorkbookInfo): WorkbookSheet | undefined {
  const size = sheets.reduce((sum, { part }) => sum + file.sizeOf(part), 0)
  return size > longSize ? sheets.find(({ isHidden }) => !isHidden) : undefined
}

const lostSheet: ReadSheet = {
  snapshot: {},
  settled: [],
  asksForFormulas: false,
  pictures: [],
  lacksCells: true,
}

/** Charts have their values with them. */
const hasDrawing = (file: OfficePackage, sheetPart: string): boolean =>
  [...file.relationshipsOf(sheetPart).values()].some(({ type, target }) => {
    const root = type === 'drawing' ? readAnchors(file, target, {}) : undefined
    return root !== undefined && elements(root).length > 0
  })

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
