import { colored, type ExactColor, type ExactColors } from './exact-colors.ts'
import type { RecordReader } from './record-reader.ts'

/** its number in the palette, or the exact colour */
export type CellColor = number | ExactColor

interface BorderRecord {
  readonly style: number
  readonly color: CellColor
}

/** Alignments, lines and patterns are the numbers of the file: `styles-part.ts` writes what they stand for. */
export interface CellFormatRecord {
  readonly font: number
  readonly numberFormat: number
  readonly horizontal: number
  readonly vertical: number
  readonly wraps: boolean
  /** Up to 90 degrees counterclockwise, then from 91 on clockwise; 255 for letters below each other. */
  readonly rotation: number
  readonly shrinks: boolean
  readonly indent: number
  /** 1 from left to right, 2 from right to left */
  readonly readingOrder: number
  /** Left, right, top, bottom. */
  readonly borders: readonly BorderRecord[]
  /** from corner to corner */
  readonly diagonal?: BorderRecord & { readonly isDown: boolean; readonly isUp: boolean }
  readonly pattern: number
  readonly patternColor: CellColor
  readonly groundColor: CellColor
  /** where the font has only the nearest colour of the palette */
  readonly textColor?: ExactColor
}

/** Stands for a damaged one. */
export const plainCellFormat: CellFormatRecord = {
  font: 0,
  numberFormat: 0,
  horizontal: 0,
  vertical: 2,
  wraps: false,
  rotation: 0,
  shrinks: false,
  indent: 0,
  readingOrder: 0,
  borders: [],
  pattern: 0,
  patternColor: 0,
  groundColor: 0,
}

const borderPlaces = [colored.left, colored.right, colored.top, colored.bottom]

export function withExactColors(format: CellFormatRecord, colors: ExactColors): CellFormatRecord {
  const { borders, diagonal, patternColor, groundColor } = format
  return {
    ...format,
    borders: borders.map((border, side) => ({
      ...border,
      color: colors.get(borderPlaces[side]!) ?? border.color,
    })),
    diagonal: diagonal && {
      ...diagonal,
      color: colors.get(colored.diagonal) ?? diagonal.color,
    },
    patternColor: colors.get(colored.pattern) ?? patternColor,
    groundColor: colors.get(colored.ground) ?? groundColor,
    textColor: colors.get(colored.text),
  }
}

/** Bits are told from the lowest on. */
export function readCellFormat(record: RecordReader): CellFormatRecord {
  const font = record.u16()
  const numberFormat = record.u16()
  skipStyle(record)
  const alignment = record.u8()
  const rotation = record.u8()
  const indents = record.u8()
  // which properties the format has in place of its style's
  record.skip(1)
  // 4 bits for the line at each side, 7 each for the colours left and right, and 2 for the diagonals
  const sides = record.u32()
  // 7 bits each for the colours at the top, at the bottom and of diagonals, 4 for their line, 1 unused, and the pattern
  const more = record.u32()
  // 7 bits for each colour
  const fill = record.u16()
  const border = (style: number, color: number) => ({ style: style & 15, color: color & 127 })
  return {
    font,
    numberFormat,
    ...readAlignment(alignment),
    rotation,
    shrinks: (indents & 16) !== 0,
    indent: indents & 15,
    readingOrder: indents >> 6,
    borders: [
      border(sides, sides >> 16),
      border(sides >> 4, sides >> 23),
      border(sides >> 8, more),
      border(sides >> 12, more >> 7),
    ],
    diagonal: {
      ...border(more >> 21, more >> 14),
      isDown: (sides & (1 << 30)) !== 0,
      isUp: (sides & (1 << 31)) !== 0,
    },
    pattern: more >>> 26,
    patternColor: fill & 127,
    groundColor: (fill >> 7) & 127,
  }
}

/** Like `readCellFormat`, in files before 1997. */
export function readOldCellFormat(record: RecordReader): CellFormatRecord {
  const font = record.u16()
  const numberFormat = record.u16()
  skipStyle(record)
  const alignment = record.u8()
  // the rotation, and which properties the format has in place of its style's
  record.skip(1)
  // 7 bits for each colour, 2 unused, 6 for the pattern, then the line (3) and colour (7) at the bottom
  const fill = record.u32()
  // 3 bits each for the lines at the top, left and right, and 7 for each of their colours
  const sides = record.u32()
  const border = (style: number, color: number) => ({ style: style & 7, color: color & 127 })
  return {
    font,
    numberFormat,
    ...readAlignment(alignment),
    rotation: 0,
    shrinks: false,
    indent: 0,
    readingOrder: 0,
    borders: [
      border(sides >> 3, sides >> 16),
      border(sides >> 6, sides >> 23),
      border(sides, sides >> 9),
      border(fill >> 22, fill >> 25),
    ],
    pattern: (fill >> 16) & 63,
    patternColor: fill & 127,
    groundColor: (fill >> 7) & 127,
  }
}

/** Whether the cell is locked, and the named style that its format was made from */
const skipStyle = (record: RecordReader) => record.skip(2)

function readAlignment(bits: number): { horizontal: number; vertical: number; wraps: boolean } {
  return { horizontal: bits & 7, wraps: (bits & 8) !== 0, vertical: (bits >> 4) & 7 }
}
