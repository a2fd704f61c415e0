import { hexDigits } from '#common/hex-digits.ts'
import { usualPalette } from '#common/number-format/usual-palette.ts'
import type { RecordReader } from './record-reader.ts'

/** The first eight colours never change. */
export const fixedColors = [
  '000000',
  'ffffff',
  'ff0000',
  '00ff00',
  '0000ff',
  'ffff00',
  'ff00ff',
  '00ffff',
]
const firstOwn = fixedColors.length
/** The system's colours for the ground of windows and of charts */
const paper: ReadonlySet<number> = new Set([65, 78])

interface HasPalette {
  readonly palette: readonly string[]
}

/** "rrggbb" of a colour by its number. The system's colours are taken to be black on white. */
export function colorOf(number: number, { palette }: HasPalette): string {
  if (number < firstOwn) return fixedColors[number]!
  const own = number - firstOwn
  return palette[own] ?? usualPalette[own] ?? (paper.has(number) ? 'ffffff' : '000000')
}

/** the fixed ones, those of the palette and the system's */
const colorCount = 82

/** All colours that drawings name by number. */
export function listColors(globals: HasPalette): string[] {
  return Array.from({ length: colorCount }, (_, number) => colorOf(number, globals))
}

/** "rrggbb" from red, green, blue and a byte that means nothing. */
export function readColor(record: RecordReader): string {
  const channels = [record.u8(), record.u8(), record.u8()]
  record.skip(1)
  return hexDigits(channels)
}
