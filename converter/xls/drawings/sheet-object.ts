import type { RecordReader } from '../record-reader.ts'

/** What the program knows of a shape. */
export interface SheetObject {
  readonly kind: number
  readonly id: number
  /** The program shows it by itself, such as the arrow of a filter. */
  readonly isOwn: boolean
  /** of a check box or an option button */
  readonly isChecked: boolean
  readonly scroll: ScrollState | undefined
}

/** What a scroll bar or a pair of spin buttons shows. */
interface ScrollState {
  readonly value: number
  readonly least: number
  readonly most: number
  readonly isLying: boolean
}

const ownFlag = 0x100
/** The parts that begin with whether a control is checked. The newer one counts where both are there. */
const checkParts: ReadonlySet<number> = new Set([0x0a, 0x12])
const scrollPart = 0x0c

/** The record is a row of parts. Each has its number and length before it; the first says the kind. */
export function readSheetObject(record: RecordReader): SheetObject {
  record.skip(4)
  const [kind, id, flags] = [record.u16(), record.u16(), record.u16()]
  record.skip(Math.min(12, record.leftInPart))
  let isChecked = false
  let scroll: ScrollState | undefined
  while (record.leftInPart >= 6) {
    const part = record.u16()
    const length = record.u16()
    if (checkParts.has(part)) isChecked = record.clone().u16() !== 0
    if (part === scrollPart && length >= 16) scroll = readScroll(record.clone())
    record.skip(Math.min(length, record.leftInPart))
  }
  return { kind, id, isOwn: (flags & ownFlag) !== 0, isChecked, scroll }
}

function readScroll(part: RecordReader): ScrollState {
  part.skip(4)
  const [value, least, most] = [part.u16(), part.u16(), part.u16()]
  part.skip(4)
  return { value, least, most, isLying: part.u16() !== 0 }
}
