import type { RecordReader } from '../record-reader.ts'

/** What the program knows of a shape. */
export interface SheetObject {
  readonly kind: number
  readonly id: number
  /** The program shows it by itself, such as the arrow of a filter. */
  readonly isOwn: boolean
  /** of a check box or an option button */
  readonly isChecked: boolean
}

const ownFlag = 0x100
/** The parts that begin with whether a control is checked. The newer one counts where both are there. */
const checkParts: ReadonlySet<number> = new Set([0x0a, 0x12])

/** The record is a row of parts. Each has its number and length before it; the first says the kind. */
export function readSheetObject(record: RecordReader): SheetObject {
  record.skip(4)
  const [kind, id, flags] = [record.u16(), record.u16(), record.u16()]
  record.skip(Math.min(12, record.leftInPart))
  let isChecked = false
  while (record.leftInPart >= 6) {
    const part = record.u16()
    const length = record.u16()
    if (checkParts.has(part)) isChecked = record.clone().u16() !== 0
    record.skip(Math.min(length, record.leftInPart))
  }
  return { kind, id, isOwn: (flags & ownFlag) !== 0, isChecked }
}
