import { escapeXml } from '#common/markup/escape-xml.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { Media } from '../art/media.ts'
import { tellUnread } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { ptFromTwips, pxFromTwips } from '../drawing/units.ts'
import { addNotes } from '../xlsx/add-notes.ts'
import { type CellPlace, SheetXml, valueXml } from '../xlsx/sheet-xml.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type CellTaker, cellReaders, readPlace } from './cell-records.ts'
import type { WorkbookCharts } from './charts/workbook-charts.ts'
import { CellGrid, usualDigits } from './drawings/cell-grid.ts'
import { DrawingWriter } from './drawings/drawing-writer.ts'
import { SheetDrawing } from './drawings/sheet-drawing.ts'
import { errorTexts } from './formulas/error-texts.ts'
import { SheetFormulas } from './formulas/sheet-formulas.ts'
import { readLinkTarget } from './link-target.ts'
import type { RecordReader } from './record-reader.ts'
import { laterHeadSize, listRecords, RecordType, type StoredRecord } from './records.ts'
import { readRange } from './rules/cell-ranges.ts'
import { SheetRules } from './rules/sheet-rules.ts'
import { SheetTables } from './sheet-tables.ts'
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

/** Writes the part of one sheet from its records, and that of its notes. */
export function addSheet(
  stream: Uint8Array,
  sheet: SheetRecord,
  globals: WorkbookGlobals,
  target: SheetTarget,
): void {
  const writer = new SheetWriter(sheet, globals, target)
  const { budget } = target.file
  const readAll = (read: (record: StoredRecord) => void) => {
    for (const record of listRecords(stream, sheet.start, globals.text, budget)) {
      try {
        read(record)
      } catch (error) {
        if (budget.isSpent) throw error
        tellUnread(`The record ${record.type} of a sheet`, error)
      }
    }
  }
  if (!globals.isOld) readAll(record => writer.formulas.collectShared(record))
  readAll(record => writer.read(record))
  writer.finish()
}

interface Note {
  readonly ref: string
  /** of the object that holds the text */
  readonly id: number
}

class SheetWriter implements CellTaker {
  readonly formulas: SheetFormulas
  readonly #globals: WorkbookGlobals
  readonly #target: SheetTarget
  readonly #xml = new SheetXml()
  readonly #notes: Note[] = []
  /** by the objects that hold them */
  readonly #noteTexts = new Map<number, string>()
  readonly #grid: CellGrid
  readonly #drawing = new SheetDrawing()
  readonly #rules: SheetRules
  readonly #tables = new SheetTables()
  /** how many digits the usual columns have room for */
  #baseWidth = usualDigits
  /** pt of the usual rows; 0 where the sheet doesn't say it */
  #rowHeight = 0
  /** Whether the panes stay in place: the record of the window says so before the one of the panes comes. */
  #isFrozen = false
  /** the id of the object that the next text belongs to */
  #lastObject = 0
  /** A cell whose formula gives a text: it is written once the record with that text comes. */
  #waiting:
    | { readonly place: CellPlace; readonly style: number; readonly formula: string }
    | undefined

  constructor(sheet: SheetRecord, globals: WorkbookGlobals, target: SheetTarget) {
    this.formulas = new SheetFormulas(globals, target.file.budget)
    this.#rules = new SheetRules(sheet, globals, target.overlays)
    this.#globals = globals
    this.#target = target
    this.#grid = new CellGrid(globals.fonts[0])
    this.#xml.defaultWidth = 0
  }

  read(record: StoredRecord): void {
    const read = sheetReaders.get(record.type) ?? cellReaders.get(record.type)
    if (read) read(this, record.open())
    else if (record.type === RecordType.start) this.#drawing.addChart(record.at)
    else this.#rules.read(record)
  }

  finish(): void {
    const { file, part, media, charts } = this.#target
    const height = this.#rowHeight > 0 ? ` defaultRowHeight="${this.#rowHeight}"` : ''
    this.#xml.format = ` baseColWidth="${this.#baseWidth}"${height}`
    this.#xml.rules.push(...this.#rules.write())
    file.add(part, this.#xml.write())
    if (!this.#globals.isOld) {
      const addChart = (start: number) => charts.add(start)
      const target = { file, media, addChart }
      new DrawingWriter(this.#drawing, this.#globals, target).write(this.#grid, part)
    }
    this.#tables.write(file, part)
    const notes = this.#notes.flatMap(({ ref, id }) => {
      const text = this.#noteTexts.get(id)
      return text === undefined ? [] : { ref, text }
    })
    addNotes(file, part, notes)
  }

  readRow(record: RecordReader): void {
    const row = record.u16()
    // the first and last column with cells
    record.skip(4)
    const height = record.u16()
    // unused
    record.skip(4)
    const flags = record.u16()
    const style = record.u16() & styleBits
    const level = flags & levelBits
    const isUsual = (height & usualHeightFlag) !== 0
    if (flags & rowFlag.isHidden) this.#grid.rows.set(row, 0)
    else if (!isUsual) this.#grid.rows.set(row, pxFromTwips(height))
    const attributes = [
      !isUsual && ` ht="${ptFromTwips(height)}"`,
      flags & rowFlag.hasOwnHeight && ' customHeight="1"',
      flags & rowFlag.isHidden && ' hidden="1"',
      flags & rowFlag.isFolded && ' collapsed="1"',
      level && ` outlineLevel="${level}"`,
      flags & rowFlag.hasStyle && ` s="${style}" customFormat="1"`,
    ]
    this.#xml.setRow(row, attributes.filter(Boolean).join(''))
  }

  readColumns(record: RecordReader): void {
    const [first, last] = [record.u16(), record.u16()]
    const width = record.u16() / columnUnits
    const [style, flags] = [record.u16(), record.u16()]
    const isHidden = (flags & hiddenColumn) !== 0
    const level = (flags >> 8) & levelBits
    this.#grid.setWidths(first, last, isHidden ? 0 : width)
    this.#xml.columns.push(
      `<col min="${first + 1}" max="${last + 1}" width="${width}" style="${style}"` +
        `${isHidden ? ' hidden="1"' : ''}${level ? ` outlineLevel="${level}"` : ''}/>`,
    )
  }

  readFormula(record: RecordReader): void {
    const [place, style] = readPlace(record)
    const result = record.bytes(8)
    // when to compute it, and notes of the program for itself
    record.skip(6)
    const formula = this.#globals.isOld ? '' : this.formulas.write(record, place)
    const [kind, , content] = result
    if (result[6] !== noNumber || result[7] !== noNumber) {
      const value = new DataView(result.buffer).getFloat64(0, true)
      this.addCell(place, style, formula + valueXml(value))
    } else if (kind === resultKind.text) this.#waiting = { place, style, formula }
    else if (kind === resultKind.boolean) {
      this.addCell(place, style, formula + valueXml(content!), 'b')
    } else if (kind === resultKind.error) {
      this.addCell(place, style, formula + valueXml(errorTexts.get(content!) ?? '#N/A'), 'e')
    } else this.addCell(place, style, formula + valueXml(''), 'str')
  }

  /** The text that the last formula gives. */
  readResult(record: RecordReader): void {
    const waiting = this.#waiting
    this.#waiting = undefined
    if (!waiting) return
    const text = valueXml(record.text(record.u16()))
    this.addCell(waiting.place, waiting.style, waiting.formula + text, 'str')
  }

  readObject(record: RecordReader): void {
    this.#lastObject = this.#drawing.readObject(record).id
  }

  readObjectText(record: RecordReader): void {
    const text = this.#drawing.readText(record)
    if (text) this.#noteTexts.set(this.#lastObject, text.text)
  }

  readDrawing(record: RecordReader): void {
    this.#drawing.readPiece(record)
  }

  readNote(record: RecordReader): void {
    const place = { row: record.u16(), col: record.u16() }
    // whether the note is always shown
    record.skip(2)
    this.#notes.push({ ref: coordToLabel(place), id: record.u16() })
  }

  readLink(record: RecordReader): void {
    const ref = readRange(record).label
    const { address, place } = readLinkTarget(record)
    const { file, part } = this.#target
    const id = address && file.relate(part, { type: 'hyperlink', target: address, external: true })
    const location = place && ` location="${escapeXml(place)}"`
    this.#xml.links.push(`<hyperlink ref="${ref}"${id && ` r:id="${id}"`}${location}/>`)
  }

  readWindow(record: RecordReader): void {
    const flags = record.u16()
    this.#isFrozen = (flags & windowFlag.isFrozen) !== 0
    this.#xml.view = [
      flags & windowFlag.showsGrid ? '' : ' showGridLines="0"',
      flags & windowFlag.showsZeros ? '' : ' showZeros="0"',
      flags & windowFlag.runsLeft ? ' rightToLeft="1"' : '',
    ].join('')
  }

  readTable(record: RecordReader): void {
    this.#tables.readTable(record)
  }

  readTableLook(record: RecordReader): void {
    this.#tables.readLook(record)
  }

  readPanes(record: RecordReader): void {
    const [left, top] = [record.u16(), record.u16()]
    if (this.#isFrozen) this.#xml.pane = `<pane xSplit="${left}" ySplit="${top}" state="frozen"/>`
  }

  readMerged(record: RecordReader): void {
    const count = record.u16()
    for (let index = 0; index < count; index++) {
      this.#xml.merge(readRange(record).label)
    }
  }

  /** Columns have room for so many digits, and some air around them. */
  readDefaultWidth(digits: number): void {
    this.#xml.defaultWidth = 0
    this.#baseWidth = digits
    this.#grid.setUsualRoom(digits)
  }

  /** Here the columns are as wide as so many digits, with the air around them. */
  readExactWidth(digits: number): void {
    this.#xml.defaultWidth = digits
    this.#grid.setUsualWidth(digits)
  }

  readDefaultHeight(record: RecordReader): void {
    // flags
    record.skip(2)
    const height = record.u16()
    this.#rowHeight = ptFromTwips(height)
    this.#grid.rows.usual = pxFromTwips(height)
  }

  readTab(record: RecordReader): void {
    const recordSize = 4
    record.skip(laterHeadSize + recordSize)
    const color = record.u32() & colorBits
    if (color < automaticColor) this.#xml.tabColor = `<tabColor indexed="${color}"/>`
  }

  addCell(place: CellPlace, style: number, content?: string, type?: string): void {
    this.#xml.addCell(place, style, content, type)
  }
}

/** the number of a tab's colour */
const colorBits = 127
/** From here on, the tab has no colour of its own. */
const automaticColor = 64

/** in a row's height: the row has the usual one of its sheet */
const usualHeightFlag = 0x8000
/** of a row's style; other flags share the number */
const styleBits = 0xfff
/** how many groups a row or column lies in */
const levelBits = 7
const rowFlag = { isFolded: 0x10, isHidden: 0x20, hasOwnHeight: 0x40, hasStyle: 0x80 } as const

/** in the width of a digit */
const columnUnits = 256
const hiddenColumn = 1

const windowFlag = { showsGrid: 0x02, isFrozen: 0x08, showsZeros: 0x10, runsLeft: 0x40 } as const

/** Both of the last two bytes of a formula's result, where it is no number. Its first byte tells what it is then. */
const noNumber = 0xff
const resultKind = { text: 0, boolean: 1, error: 2 } as const

type ReadSheetRecord = (sheet: SheetWriter, record: RecordReader) => void

const sheetReaders: ReadonlyMap<number, ReadSheetRecord> = new Map<number, ReadSheetRecord>([
  [RecordType.row, (sheet, record) => sheet.readRow(record)],
  [RecordType.columns, (sheet, record) => sheet.readColumns(record)],
  [RecordType.formula, (sheet, record) => sheet.readFormula(record)],
  [RecordType.result, (sheet, record) => sheet.readResult(record)],
  [RecordType.object, (sheet, record) => sheet.readObject(record)],
  [RecordType.drawing, (sheet, record) => sheet.readDrawing(record)],
  [RecordType.objectText, (sheet, record) => sheet.readObjectText(record)],
  [RecordType.note, (sheet, record) => sheet.readNote(record)],
  [RecordType.link, (sheet, record) => sheet.readLink(record)],
  [RecordType.window, (sheet, record) => sheet.readWindow(record)],
  [RecordType.panes, (sheet, record) => sheet.readPanes(record)],
  [RecordType.mergedCells, (sheet, record) => sheet.readMerged(record)],
  [RecordType.defaultColumnWidth, (sheet, record) => sheet.readDefaultWidth(record.u16())],
  [RecordType.standardWidth, (sheet, record) => sheet.readExactWidth(record.u16() / columnUnits)],
  [RecordType.defaultRowHeight, (sheet, record) => sheet.readDefaultHeight(record)],
  [RecordType.table, (sheet, record) => sheet.readTable(record)],
  [RecordType.laterTable, (sheet, record) => sheet.readTable(record)],
  [RecordType.tableLook, (sheet, record) => sheet.readTableLook(record)],
  [RecordType.tab, (sheet, record) => sheet.readTab(record)],
])
