import { viewOf } from '#common/view-of.ts'
import { bmpField } from '../images/bmp.ts'

const side = 8
/** in a file with the usual header */
const colorsOffset = 54
/** bytes of that header, of two colours and of the dots */
const smallestFile = colorsOffset + 2 * 4 + side * 4

/** As much ink as ground */
export const unknownPattern = 'pct50'

/**
 * The name of the pattern that comes nearest to a bitmap of 8 x 8 dots in two colours, as which older files
 * store it. `file` is a bitmap file.
 */
export function patternName(file: Uint8Array): string {
  if (file.length < smallestFile) return unknownPattern
  const view = viewOf(file)
  const pixels = view.getUint32(bmpField.pixels, true)
  const isSmall =
    view.getInt32(bmpField.width, true) === side && view.getUint16(bmpField.bitsOfPixel, true) === 1
  if (!isSmall || pixels + side * 4 > file.length) return unknownPattern
  // Stored from the bottom up, each row in four bytes. The dark colour is the ink; the first byte of both tells which one it is.
  const inkIsSet = file[colorsOffset]! > file[colorsOffset + 4]!
  const rows = Array.from({ length: side }, (_, row) => {
    const dots = file[pixels + (side - 1 - row) * 4]!
    return inkIsSet ? dots : ~dots & 255
  })
  const share = rows.reduce((sum, row) => sum + countDots(row), 0) / side ** 2
  const direction = directionOf(rows)
  // Whoever draws a pattern takes any share, not only those that have a name.
  if (!direction) return `pct${Math.max(5, Math.min(90, Math.round(share * 100)))}`
  // In 8 dots, wide patterns have one slanting line, and others two.
  const isWide = /Diag$/.test(direction) && rows.some((row, at) => row !== rows[(at + 4) % side])
  return (isWide ? 'wd' : share < 0.5 ? 'lt' : 'dk') + direction
}

/** Each row of a line that slants is the row before, moved by one dot. Undefined for dots. */
function directionOf(rows: readonly number[]): string | undefined {
  const follows = (change: (row: number) => number) =>
    rows.every((row, at) => rows[(at + 1) % side] === change(row))
  if (rows.every(row => row === 0 || row === 255)) return 'Horz'
  if (follows(row => row)) return 'Vert'
  if (follows(row => ((row << 1) | (row >> 7)) & 255)) return 'UpDiag'
  return follows(row => ((row >> 1) | (row << 7)) & 255) ? 'DnDiag' : undefined
}

function countDots(row: number): number {
  let count = 0
  for (let rest = row; rest > 0; rest >>= 1) count += rest & 1
  return count
}
