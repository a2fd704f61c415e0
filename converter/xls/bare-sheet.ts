import { detectCharset } from '#common/charsets/charset.ts'
import { joinBytes } from '../container/join-bytes.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { listRecords, RecordType } from './records.ts'
import { sheetKind, type WorkbookGlobals } from './workbook-globals.ts'

/** Bytes of texts that tell their character set */
const sampleSize = 20_000

/** Bytes before a cell's text: its row, column, style and length */
const labelHeadSize = 8
const lineFeed = 10

/** The globals that a sheet without a workbook lacks. Its texts are in an unnamed character set, which is found out. */
export function readBareSheet(bytes: Uint8Array, budget: ReadingBudget): WorkbookGlobals {
  return {
    text: { charset: detectCharset(joinBytes(collectTexts(bytes, budget))) },
    isOld: true,
    isDamaged: false,
    from1904: false,
    country: 0,
    author: '',
    fonts: [],
    numberFormats: new Map(),
    cellFormats: [],
    palette: [],
    sheets: [{ name: 'Sheet1', start: 0, isHidden: false, kind: sheetKind.cells }],
    texts: [],
    names: [],
    external: { books: [], references: [] },
    pictures: [],
  }
}

function collectTexts(bytes: Uint8Array, budget: ReadingBudget): Uint8Array[] {
  const texts: Uint8Array[] = []
  let size = 0
  for (const { type, open } of listRecords(bytes, 0, { charset: undefined }, budget)) {
    if (type !== RecordType.label) continue
    const record = open()
    if (record.leftInPart <= labelHeadSize) continue
    record.skip(labelHeadSize)
    const text = record.rest()
    texts.push(text, Uint8Array.of(lineFeed))
    size += text.length
    if (size > sampleSize) break
  }
  return texts
}
