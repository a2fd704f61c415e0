/*
 * Turns the records of one sheet into its XML part, along with its drawings, tables and notes.
 * `addSheet` goes through the records up to twice: first for shared formulas, then to hand each
 * record to a reader chosen by its type. The readers fill the helpers of one `SheetWriter`,
 * several of which write into the same `SheetXml`. Nothing is added to the package as a part of
 * the sheet until `finish`, which completes that XML before writing it.
 */
import { escapeXml } from '#common/markup/escape-xml.ts'
import type { Media } from '../art/media.ts'
import { tellUnread } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { type CellPlace, SheetXml } from '../xlsx/sheet-xml.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type CellTaker, cellReaders } from './cell-records.ts'
import type { WorkbookCharts } from './charts/workbook-charts.ts'
import { DrawingWriter } from './drawings/drawing-writer.ts'
import { SheetDrawing } from './drawings/sheet-drawing.ts'
import { FormulaCells } from './formula-cells.ts'
import { SheetFormulas } from './formulas/sheet-formulas.ts'
import { readLinkTarget } from './link-target.ts'
import type { RecordReader } from './record-reader.ts'
import { listRecords, RecordType, type StoredRecord } from './records.ts'
import { readRange } from './rules/cell-ranges.ts'
import { SheetRules } from './rules/sheet-rules.ts'
import { SheetNotes } from './sheet-notes.ts'
import { SheetSizes } from './sheet-sizes.ts'
import { SheetTables } from './sheet-tables.ts'
import { SheetWindow } from './sheet-window.ts'
import type { SheetRecord, WorkbookGlobals } from './workbook-globals.ts'

interface SheetTarget {
  readonly file: BuiltPackage
  /** the part's name */
  readonly part: string
  readonly media: Media
  readonly charts: WorkbookCharts
  /** The looks that conditional formats give to cells (`s:dxf`). All sheets add theirs, and name them by place. */
  readonly overlays: XmlElement[]
}

/** What is left of a sheet */
interface SheetState {
  /**
   * Set if the sheet starts behind the end of the stream or `listRecords` reports damage. A record
   * whose reader throws doesn't set it.
   */
  readonly isDamaged: boolean
  /** Whether a cell has a value or a text, or anything lies over the cells. */
  readonly hasContent: boolean
  /**
   * Counts each call of `addCell`, so cells with a style but no content are included.
   */
  readonly cellCount: number
  /** how many of them are behind the last column that there can be */
  readonly strayCount: number
}

/**
 * Columns count from 0: 255 is the last that fits, 256 the first stray one.
 */
const mostColumns = 256

/** Writes the part of one sheet from its records, and that of its notes. */
export function addSheet(
  stream: Uint8Array,
  sheet: SheetRecord,
  globals: WorkbookGlobals,
  target: SheetTarget,
): SheetState {
  const writer = new SheetWriter(sheet, globals, target)
  const { budget } = target.file
  let isDamaged = sheet.start >= stream.length
  const tellDamage = () => {
    isDamaged = true
  }
  // An error in a reader costs only its own record, and the loop goes on. Errors from
  // `listRecords` itself are outside the `try` and end the sheet.
  const readAll = (read: (record: StoredRecord) => void) => {
    for (const record of listRecords(stream, sheet.start, globals.text, budget, tellDamage)) {
      try {
        read(record)
      } catch (error) {
        // With the budget spent, going on to the next record is pointless, so the error goes up to
        // the caller.
        if (budget.isSpent) throw error
        tellUnread(`The record ${record.type} of a sheet`, error)
      }
    }
  }
  // Shared formulas have to be known before the second pass writes the cells that may refer to
  // them. Old workbooks skip this, since their cells get an empty formula anyway.
  if (!globals.isOld) readAll(record => writer.formulas.collectShared(record))
  readAll(record => writer.read(record))
  writer.finish()
  const { hasContent, cellCount, strayCount } = writer
  return { isDamaged, hasContent, cellCount, strayCount }
}

/**
 * Holds the state of one sheet between its records. It is also the `CellTaker` that `FormulaCells`
 * and the cell readers report to, so every cell comes through `addCell`, where the counts are
 * kept.
 */
class SheetWriter implements CellTaker {
  readonly formulas: SheetFormulas
  readonly #globals: WorkbookGlobals
  readonly #target: SheetTarget
  /**
   * Must stay above `window`: fields are set in order, and that one takes this object when it is
   * made.
   */
  readonly #xml = new SheetXml()
  readonly sizes: SheetSizes
  readonly window = new SheetWindow(this.#xml)
  readonly notes = new SheetNotes()
  readonly formulaCells: FormulaCells
  readonly #drawing = new SheetDrawing()
  readonly #rules: SheetRules
  readonly tables = new SheetTables()
  /**
   * Asked once for the whole workbook, as going through all texts for each cell would be slow.
   */
  readonly #hasTexts: boolean
  hasContent = false
  cellCount = 0
  strayCount = 0

  constructor(sheet: SheetRecord, globals: WorkbookGlobals, target: SheetTarget) {
    this.formulas = new SheetFormulas(globals, target.file.budget)
    this.#rules = new SheetRules(sheet, globals, target.overlays)
    this.#globals = globals
    this.#hasTexts = globals.texts.some(({ text }) => text !== '')
    this.#target = target
    this.sizes = new SheetSizes(this.#xml, globals.fonts[0])
    this.formulaCells = new FormulaCells(this, (record, place) =>
      globals.isOld ? '' : this.formulas.write(record, place),
    )
  }

  /**
   * Looks for a reader among `sheetReaders`, then `cellReaders`. A start record without a reader
   * marks a chart, of which only the position is kept here; whatever remains goes to the rules,
   * which ignore types they don't know.
   */
  read(record: StoredRecord): void {
    const { type, isDamaged } = record
    // Formulas are named on their own because their reader is in `sheetReaders`. Damaged records
    // of other kinds are still read.
    const isCell = cellReaders.has(type) || type === RecordType.formula
    // It would show a wrong value, or in the wrong place.
    if (isCell && isDamaged) return
    const read = sheetReaders.get(type) ?? cellReaders.get(type)
    if (read) read(this, record.open())
    else if (type === RecordType.start) this.#drawing.addChart(record.at)
    else this.#rules.read(record)
  }

  finish(): void {
    const { file, part, media, charts } = this.#target
    // This and the next two steps still change the XML, so they must come before `write`: sizes
    // set the sheet's format, for example.
    this.sizes.finish()
    this.formulaCells.finish()
    this.#xml.rules = this.#rules.write()
    file.add(part, this.#xml.write())
    if (!this.#globals.isOld) {
      const addChart = (start: number) => charts.add(start)
      const target = { file, media, addChart }
      // Comes after all records are read, because the grid needs the final widths and heights to
      // place the objects.
      new DrawingWriter(this.#drawing, this.#globals, target).write(this.sizes.grid, part)
    }
    this.tables.write(file, part)
    this.notes.addTo(file, part)
  }

  readObject(record: RecordReader): void {
    this.#drawing.readObject(record)
    // Once true it stays so; an object counts as content even if the cells are empty.
    this.hasContent ||= this.#drawing.lastObject !== undefined
  }

  readObjectText(record: RecordReader): void {
    const text = this.#drawing.readText(record)
    const object = this.#drawing.lastObject
    // The text is filed under the object's number. Notes find it by that number only in `addTo`,
    // so either record may come first.
    if (text && object) this.notes.addText(object.id, text.text)
  }

  readDrawing(record: RecordReader): void {
    this.#drawing.readPiece(record)
  }

  readLink(record: RecordReader): void {
    const ref = readRange(record).label
    const { address, place } = readLinkTarget(record)
    const { file, part } = this.#target
    // Only a link with an address needs a relation. For a place within the workbook the address is
    // empty, so `r:id` is left out and `location` says where to go.
    const id = address && file.relate(part, { type: 'hyperlink', target: address, external: true })
    const location = place && ` location="${escapeXml(place)}"`
    this.#xml.links.push(`<hyperlink ref="${ref}"${id && ` r:id="${id}"`}${location}/>`)
  }

  readMerged(record: RecordReader): void {
    const count = record.u16()
    for (let index = 0; index < count; index++) {
      this.#xml.merge(readRange(record).label)
    }
  }

  addCell(place: CellPlace, style: number, content?: string, type?: string): void {
    // Content of type 's' points to a shared text and is filled even if that text is empty. Such
    // cells therefore count only if the workbook has some text that isn't empty. A number 0
    // counts, as '0' is a filled string.
    this.hasContent ||= Boolean(content) && (type !== 's' || this.#hasTexts)
    this.cellCount++
    // Stray cells are counted but still written.
    if (place.col >= mostColumns) this.strayCount++
    this.#xml.addCell(place, style, content, type)
  }
}

type ReadSheetRecord = (sheet: SheetWriter, record: RecordReader) => void

/**
 * Readers by record type. A type listed here wins over the same one in `cellReaders`, and must not
 * be one that `SheetRules` waits for, or the rules would never see it.
 */
const sheetReaders: ReadonlyMap<number, ReadSheetRecord> = new Map<number, ReadSheetRecord>([
  [RecordType.row, (sheet, record) => sheet.sizes.readRow(record)],
  [RecordType.columns, (sheet, record) => sheet.sizes.readColumns(record)],
  [RecordType.formula, (sheet, record) => sheet.formulaCells.read(record)],
  [RecordType.result, (sheet, record) => sheet.formulaCells.readResult(record)],
  [RecordType.object, (sheet, record) => sheet.readObject(record)],
  [RecordType.drawing, (sheet, record) => sheet.readDrawing(record)],
  [RecordType.objectText, (sheet, record) => sheet.readObjectText(record)],
  [RecordType.note, (sheet, record) => sheet.notes.read(record)],
  [RecordType.link, (sheet, record) => sheet.readLink(record)],
  [RecordType.window, (sheet, record) => sheet.window.read(record)],
  [RecordType.panes, (sheet, record) => sheet.window.readPanes(record)],
  [RecordType.mergedCells, (sheet, record) => sheet.readMerged(record)],
  [RecordType.defaultColumnWidth, (sheet, record) => sheet.sizes.readDefaultWidth(record)],
  [RecordType.standardWidth, (sheet, record) => sheet.sizes.readExactWidth(record)],
  [RecordType.defaultRowHeight, (sheet, record) => sheet.sizes.readDefaultHeight(record)],
  [RecordType.table, (sheet, record) => sheet.tables.readTable(record)],
  [RecordType.laterTable, (sheet, record) => sheet.tables.readTable(record)],
  [RecordType.tableLook, (sheet, record) => sheet.tables.readLook(record)],
  [RecordType.tab, (sheet, record) => sheet.window.readTab(record)],
])
