import { viewOf } from '#common/view-of.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { endOfRecord, findRecords, isRecordHead, recordHeadSize } from './record-heads.ts'
import { RecordReader, type TextFormat } from './record-reader.ts'

/** The kinds of records that are read here, by the numbers that files have for them. */
export const RecordType = {
  formula: 0x06,
  endOfPart: 0x0a,
  iteration: 0x11,
  externalSheets: 0x17,
  name: 0x18,
  note: 0x1c,
  dateMode: 0x22,
  externalName: 0x23,
  password: 0x2f,
  font: 0x31,
  continuation: 0x3c,
  panes: 0x41,
  charset: 0x42,
  defaultColumnWidth: 0x55,
  author: 0x5c,
  object: 0x5d,
  columns: 0x7d,
  sheet: 0x85,
  country: 0x8c,
  palette: 0x92,
  standardWidth: 0x99,
  filter: 0x9d,
  filterColumn: 0x9e,
  numbers: 0xbd,
  blanks: 0xbe,
  richLabel: 0xd6,
  cellFormat: 0xe0,
  mergedCells: 0xe5,
  pictures: 0xeb,
  drawing: 0xec,
  sharedTexts: 0xfc,
  sharedText: 0xfd,
  textPlaces: 0xff,
  externalBook: 0x1ae,
  ruleCells: 0x1b0,
  rule: 0x1b1,
  objectText: 0x1b6,
  link: 0x1b8,
  validation: 0x1be,
  blank: 0x201,
  number: 0x203,
  label: 0x204,
  boolean: 0x205,
  result: 0x207,
  row: 0x208,
  arrayFormula: 0x221,
  defaultRowHeight: 0x225,
  window: 0x23e,
  smallNumber: 0x27e,
  numberFormat: 0x41e,
  sharedFormula: 0x4bc,
  start: 0x809,
  tab: 0x862,
  table: 0x872,
  tableLook: 0x877,
  laterTable: 0x878,
  laterRuleCells: 0x879,
  laterRule: 0x87a,
  ruleAddition: 0x87b,
  formatChecksum: 0x87c,
  formatAddition: 0x87d,
  theme: 0x896,
} as const

/** Files of 1997 and later have at least this version; older ones write texts and some records in another way. */
export const version1997 = 0x600
/** that of 1995 */
export const oldestVersion = 0x500

/** bytes before the content of records that programs up to 2003 don't know */
export const laterHeadSize = 12

export interface StoredRecord {
  readonly type: number
  /** where its first byte is in the stream of the workbook */
  readonly at: number
  /** Whether its last bytes may be damaged, as what follows it is. */
  readonly isDamaged: boolean
  /** Reads from the record's start, each time it is called. */
  open(): RecordReader
}

/** What the first record of a part says of its kind */
const cellsPart = 0x10
const chartPart = 0x20
/** Of all sheets, only charts have records of these types. */
const chartTypes = { first: 0x1001, last: 0x1068 } as const

/** Records that are taken from the budget at a time */
const countedAtOnce = 4096

/**
 * The records from a place on to the end of that part of the workbook. Of the parts inside it, such as charts in their sheet,
 * only the first record comes. Behind a damaged place they go on with the next one that is whole, and `tellDamage` is told where.
 */
export function* listRecords(
  bytes: Uint8Array,
  from: number,
  text: TextFormat,
  budget: ReadingBudget,
  tellDamage: (goesOnAt: number) => void = () => {},
): Generator<StoredRecord> {
  const view = viewOf(bytes)
  const isWholeAt = (place: number) => place === bytes.length || isRecordHead(view, place)
  let at = from
  let count = 0
  // Where records go on behind the last damaged place
  let goesOnAt: number | undefined
  const hasStart =
    isWholeAt(at) && from + 8 <= bytes.length && view.getUint16(from, true) === RecordType.start
  let depth = hasStart ? 0 : 1
  if (!isWholeAt(at)) {
    at = goesOnAt = findRecords(bytes, at)
    tellDamage(at)
  }
  // Of all parts, only charts may stand inside another one, which goes on behind them.
  const part = hasStart ? view.getUint16(from + 6, true) : undefined
  const isChart = part === chartPart
  const isBehindPart = (place: number) =>
    place + recordHeadSize > bytes.length || view.getUint16(place, true) === RecordType.start
  while (at + recordHeadSize <= bytes.length) {
    if (++count % countedAtOnce === 0) budget.addElements(countedAtOnce)
    const start = at
    const type = view.getUint16(at, true)
    const parts: Uint8Array[] = []
    let isWhole: boolean
    let isDamaged = false
    do {
      const content = at + recordHeadSize
      const end = content + view.getUint16(at + 2, true)
      isWhole = type === RecordType.endOfPart || isWholeAt(end)
      // Either what follows is damaged, or the size itself.
      at = isWhole ? end : findRecords(bytes, content)
      if (!isWhole) {
        goesOnAt = at
        tellDamage(at)
        // Behind a record of an unknown type, others follow. One that is cut off has sound bytes.
        const isCutOff = end > bytes.length && at === bytes.length
        isDamaged =
          !isCutOff && (end + recordHeadSize > bytes.length || endOfRecord(view, end) !== at)
      }
      parts.push(bytes.subarray(content, Math.min(end, at)))
    } while (
      isWhole &&
      at + recordHeadSize <= bytes.length &&
      view.getUint16(at, true) === RecordType.continuation
    )
    if (type === RecordType.start) depth++
    // A chart that has lost its start: its values are no cells. Its first record may only be what the damage ends with.
    const isOfChart = type >= chartTypes.first && type <= chartTypes.last
    const isBehindDamage = goesOnAt !== undefined && start > goesOnAt
    if (isOfChart && isBehindDamage && part === cellsPart && depth === 1) depth++
    if (type === RecordType.endOfPart) {
      // Bytes behind a damaged place may look like an end.
      if (goesOnAt !== undefined && depth <= 1 && !isChart && !isBehindPart(at)) continue
      if (--depth <= 0) return
    }
    if (depth <= 1 || (depth === 2 && type === RecordType.start)) {
      yield { type, at: start, isDamaged, open: () => new RecordReader(parts, text) }
    }
  }
}
