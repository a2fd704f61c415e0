import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import type { RecordReader } from '../record-reader.ts'

/** The cells that a rule holds for. */
export interface CellRanges {
  /** "A1:B2 C4:C4" */
  readonly ranges: string
  /** Formulas count from here: the upper left corner of all ranges together. */
  readonly first: CellPlace
}

export function readRange(record: RecordReader): {
  readonly label: string
  readonly first: CellPlace
} {
  const [top, bottom, left, right] = [record.u16(), record.u16(), record.u16(), record.u16()]
  const first = { row: top, col: left }
  return { label: `${coordToLabel(first)}:${coordToLabel({ row: bottom, col: right })}`, first }
}

/** Undefined for an empty list. */
export function readRanges(record: RecordReader): CellRanges | undefined {
  const ranges = Array.from({ length: record.u16() }, () => readRange(record))
  if (ranges.length === 0) return undefined
  return {
    ranges: ranges.map(({ label }) => label).join(' '),
    first: {
      row: Math.min(...ranges.map(({ first }) => first.row)),
      col: Math.min(...ranges.map(({ first }) => first.col)),
    },
  }
}
