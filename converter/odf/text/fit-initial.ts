import { ptFromPx } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { inkOf } from '../../equations/equation-box.ts'
import { lineFactor } from '../../fonts/font-lines.ts'
import { baselineBelowMiddle } from '../../fonts/line-box.ts'

/** What modern files have above the baseline of an initial, as a share of its lines; they lower it by the rest. */
const shareAbove = 0.8
/** px */
const measuredSize = 100
/** How far letters reach up and down, as a share of their size, where nothing can measure them */
const usualReach: Reach = { above: 0.72, below: 0 }
/** From top to foot, as a share of their size. Lower signs, such as dashes and quotes, get the size of capital letters. */
const leastHeight = 0.4

/** Office programs that write OpenDocument files set lines so. */
const lineHabits = { hasLineGaps: true, partsEastAsianLines: false }

/** The lines beside an initial */
interface LinesBeside {
  readonly font: string
  /** pt of their letters */
  readonly size: number
  /** 1 for single ones */
  readonly spacing: number
  /** how many there are */
  readonly lines: number
}

/** pt */
export interface FittedLetters {
  readonly size: number
  /** the height of all lines beside them */
  readonly room: number
  /** how far they stand below the place that modern files give them */
  readonly lowered: number
}

/** Has letters reach from the top of the first line's capitals down to the last line's baseline. */
export function fitLetters(
  letters: string,
  ownFont: string,
  { font, size, spacing, lines }: LinesBeside,
): FittedLetters {
  const single = size * lineFactor(font, lineHabits)
  const line = single * spacing
  const room = lines * line
  const height = (lines - 1) * line + size * reachOf('H', font).above
  const { above, below } = reachOf(letters, ownFont)
  const large = height / (above + below)
  const name = drawnFont(font)
  const lastBaseline =
    (lines - 1) * line + single / 2 + ptFromPx(baselineBelowMiddle({ name, size }))
  return { size: large, room, lowered: lastBaseline - below * large - shareAbove * room }
}

/** How far letters reach from their baseline, as a share of their size */
interface Reach {
  readonly above: number
  readonly below: number
}

function reachOf(letters: string, font: string): Reach {
  const ink = inkOf(letters, { marks: [], font: drawnFont(font), size: measuredSize })
  if (!ink || ink.top - ink.bottom < leastHeight * measuredSize) return usualReach
  return { above: ink.top / measuredSize, below: Math.max(0, -ink.bottom / measuredSize) }
}
