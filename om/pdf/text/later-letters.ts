import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { least, leastGap, placeOf } from './line-places.ts'

/** A piece with letters, behind the marks that are drawn before it. */
interface Unit {
  readonly pieces: readonly TextItem[]
  readonly start: number
  readonly end: number
}

/** of a line's height, by which signs may lie over each other */
const mostOverlap = 0.25

/**
 * Where a font lacks some letters, office programs leave their places free and draw them in another font when the rest
 * of the line is there. Gives all from left to right then, with the spaces that are left, or null for any other line.
 */
export function withLaterLetters(pieces: readonly TextItem[]): readonly TextItem[] | null {
  const units = readUnits(pieces)
  if (!reachBack(units) && !reachBack(units.toReversed())) return null
  const sorted = [...units].sort((one, other) => one.start - other.start)
  const height = Math.max(...pieces.map(piece => piece.height))
  const isFree = sorted.every(
    ({ start }, index) => index === 0 || start > sorted[index - 1]!.end - mostOverlap * height,
  )
  if (!isFree) return null
  return sorted.flatMap(({ pieces, start }, index) => {
    const before = sorted[index - 1]
    const gap = before ? start - before.end : 0
    return gap > leastGap * height ? [spaceBehind(before!, gap), ...pieces] : pieces
  })
}

/** Whether any stands between those before it, which other lines go on from. */
function reachBack(units: readonly Unit[]): boolean {
  let [first, last] = [Infinity, -Infinity]
  return units.some(({ start }) => {
    const isBetween = first < start && start < last
    first = Math.min(first, start)
    last = Math.max(last, start)
    return isBetween
  })
}

function readUnits(pieces: readonly TextItem[]): readonly Unit[] {
  const [line] = pieces
  const units: Unit[] = []
  let marks: TextItem[] = []
  for (const piece of pieces) {
    if (piece.str.trim() === '') continue
    marks.push(piece)
    if (piece.width < least) continue
    const start = placeOf(piece, line!)
    units.push({ pieces: marks, start, end: start + piece.width })
    marks = []
  }
  const last = units.at(-1)
  if (last && marks.length > 0) {
    units[units.length - 1] = { ...last, pieces: [...last.pieces, ...marks] }
  }
  return units
}

function spaceBehind({ pieces, start, end }: Unit, width: number): TextItem {
  const piece = pieces.findLast(one => one.width >= least)!
  const [a, b, c, d, x, y] = piece.transform
  const shift = (end - start) / Math.hypot(a, b)
  return { ...piece, str: ' ', width, transform: [a, b, c, d, x + a * shift, y + b * shift] }
}
