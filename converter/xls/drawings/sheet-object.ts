import { attempt } from '../../attempt.ts'
import type { RecordReader } from '../record-reader.ts'

/** The kinds of objects that are told apart, by the numbers that files have for them. */
export const objectKind = {
  button: 7,
  checkBox: 11,
  optionButton: 12,
  field: 13,
  label: 14,
  spinButtons: 16,
  scrollBar: 17,
  list: 18,
  groupBox: 19,
  dropDownList: 20,
  note: 25,
} as const

/** What the program knows of a shape. */
export interface SheetObject {
  /** one of `objectKind`, or another number */
  readonly kind: number
  readonly id: number
  /** The program shows it by itself, such as the arrow of a filter. */
  readonly isOwn: boolean
  /** of a check box or an option button */
  readonly isChecked: boolean
  readonly scroll: ScrollState | undefined
  /** of a control for macros */
  readonly stored: ControlPlace | undefined
}

/** Where the workbook keeps what a control says. */
export interface ControlPlace {
  /** such as "Forms.Label.1" */
  readonly name: string
  /** bytes */
  readonly start: number
  readonly size: number
}

/** What a scroll bar or a pair of spin buttons shows. */
interface ScrollState {
  readonly value: number
  readonly least: number
  readonly most: number
  readonly isLying: boolean
}

const ownFlag = 0x100
/** The parts that begin with whether a control is checked. Where both are there, the newer one comes last and counts. */
const checkParts: ReadonlySet<number> = new Set([0x0a, 0x12])
const scrollPart = 0x0c
const pictureFlagsPart = 0x08
const pictureSourcePart = 0x09
/** Both are set for a control for macros that the workbook keeps among its `controls`. */
const storedFlags = 0x30

/** bytes of a part's number and length */
const partHeadSize = 4

/** The smallest parts that are read say one thing in two bytes. */
const leastPart = partHeadSize + 2

/** The record is a row of parts, each behind its number and length. The first says the kind, the last is empty. */
export function readSheetObject(record: RecordReader): SheetObject {
  record.skip(partHeadSize)
  const [kind, id, flags] = [record.u16(), record.u16(), record.u16()]
  // unused
  record.skip(Math.min(12, record.leftInPart))
  let isChecked = false
  let scroll: ScrollState | undefined
  let isStored = false
  let stored: ControlPlace | undefined
  while (record.leftInPart >= leastPart) {
    const part = record.u16()
    const length = record.u16()
    if (checkParts.has(part)) isChecked = record.clone().u16() !== 0
    if (part === scrollPart && length >= 16) scroll = readScroll(record.clone())
    if (part === pictureFlagsPart) isStored = (record.clone().u16() & storedFlags) === storedFlags
    if (part === pictureSourcePart && isStored) {
      stored = attempt('The place of a control', () => readControlPlace(record.clone()))
    }
    record.skip(Math.min(length, record.leftInPart))
  }
  return { kind, id, isOwn: (flags & ownFlag) !== 0, isChecked, scroll, stored }
}

function readScroll(part: RecordReader): ScrollState {
  // unused
  part.skip(4)
  const [value, least, most] = [part.u16(), part.u16(), part.u16()]
  // by how much a click on its ends or beside its handle moves it
  part.skip(4)
  return { value, least, most, isLying: part.u16() !== 0 }
}

/** The name of the control's kind stands behind a formula, and its place behind both. */
function readControlPlace(part: RecordReader): ControlPlace {
  const source = part.clone()
  // the size of the formula with the name, which is told again below
  source.skip(2)
  const formulaSize = source.u16()
  // 4 unused bytes, the formula, and a mark before the name
  source.skip(4 + formulaSize + 1)
  const nameLength = source.u8()
  // unused
  source.skip(1)
  const name = source.text(nameLength)
  part.skip(part.u16())
  return { name, start: part.u32(), size: part.u32() }
}
