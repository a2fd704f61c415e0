import { viewOf } from '#common/view-of.ts'
import { recordHeadSize } from './record-heads.ts'
import { RecordType } from './records.ts'
import { type SheetRecord, sheetKind } from './workbook-globals.ts'

/** The first byte of the record that each part of a workbook begins with */
const firstByte = RecordType.start & 255
/** Bytes of its content, which begins with the version and the kind of part */
const contentSizes: ReadonlySet<number> = new Set([8, 16])
const versions: ReadonlySet<number> = new Set([0x500, 0x600])
/** the kinds of parts that are sheets, by what that record has for them */
const sheetKinds: ReadonlyMap<number, number> = new Map([
  [0x10, sheetKind.cells],
  [0x20, sheetKind.chart],
])

interface PartStart {
  readonly at: number
  readonly version: number
  readonly kind: number
}

/** Where parts of a workbook begin, told by the bytes alone. */
export function* findPartStarts(bytes: Uint8Array): Generator<PartStart> {
  const view = viewOf(bytes)
  const last = bytes.length - recordHeadSize - 4
  for (let at = bytes.indexOf(firstByte); at !== -1; at = bytes.indexOf(firstByte, at + 1)) {
    if (at > last) return
    if (view.getUint16(at, true) !== RecordType.start) continue
    const version = view.getUint16(at + 4, true)
    if (!contentSizes.has(view.getUint16(at + 2, true)) || !versions.has(version)) continue
    yield { at, version, kind: view.getUint16(at + 6, true) }
  }
}

/**
 * The sheets of a workbook with a damaged list. Of those that are still in it, all is known. Cells that follow the list begin a
 * sheet at `first`, whose own first record is damaged, too.
 */
export function findLostSheets(
  bytes: Uint8Array,
  listed: readonly SheetRecord[],
  first?: number,
): SheetRecord[] {
  const isInFile = ({ start }: SheetRecord) => start > 0 && start < bytes.length
  const known = new Map(listed.filter(isInFile).map(sheet => [sheet.start, sheet]))
  const sheets: SheetRecord[] = []
  if (first !== undefined && !Array.from(known.keys()).some(start => start <= first)) {
    sheets.push({ start: first, isHidden: false, kind: sheetKind.cells, name: 'Sheet1' })
  }
  for (const { at, kind } of findPartStarts(bytes)) {
    const sheet = known.get(at)
    const found = sheetKinds.get(kind)
    if (sheet) {
      sheets.push(sheet)
      known.delete(at)
    } else if (found !== undefined && (found !== sheetKind.chart || isBehindPart(bytes, at))) {
      const name = `Sheet${sheets.length + 1}`
      sheets.push({ start: at, isHidden: false, kind: found, name })
    }
  }
  // Others have lost their first record, but maybe no cell.
  return [...sheets, ...known.values()].sort((a, b) => a.start - b.start)
}

/** Charts in a sheet begin like those that are one, but not where another part ends. */
function isBehindPart(bytes: Uint8Array, at: number): boolean {
  const end = [RecordType.endOfPart, 0, 0, 0]
  return end.every((byte, index) => bytes[at - end.length + index] === byte)
}
