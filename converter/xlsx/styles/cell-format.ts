import { brightnessOf } from '../../drawing/color/brightness.ts'

/** of workbooks that don't name theirs */
export const usualFont = 'Calibri'
/** pt, of fonts that don't say how large they are */
export const usualSize = 11

/** A font in the short form of snapshots. */
export interface FontJson {
  /** name */
  n?: string
  /** pt */
  sz?: number
  b?: true
  i?: true
  /** struck out */
  s?: true
  u?: true
  /** six hex digits */
  c?: string
  /** pt above the line */
  r?: number
}

export interface AlignmentJson {
  h?: 'left' | 'center' | 'right'
  v?: 'top' | 'middle' | 'bottom'
  w?: 'wrap'
  /** 1 left to right, 2 right to left */
  r?: 1 | 2
  /** levels by which the text stands in */
  i?: number
  /** degrees counterclockwise, or the letters one below the other */
  t?: number | 'stacked'
  /** made smaller to fit */
  s?: true
  /** Centred across the empty cells beside it that say the same. The engine knows merged cells for that. */
  across?: true
  /** repeated from side to side, also across the empty cells beside it that say the same */
  f?: true
}

/** Top, right, bottom, left: each "#rrggbb", or null for no line. */
export type Borders = readonly [
  top: string | null,
  right: string | null,
  bottom: string | null,
  left: string | null,
]

/** From corner to corner, down and up as seen from the left: each "#rrggbb", or null for no line. */
export type Diagonals = readonly [down: string | null, up: string | null]

/** How a cell looks, with everything resolved. */
export interface CellFormat {
  readonly font: FontJson
  /** six hex digits */
  readonly fill?: string | undefined
  readonly alignment: AlignmentJson
  readonly border?: Borders | undefined
  readonly diagonals?: Diagonals | undefined
  /** Empty for General. */
  readonly numberFormat: string
  readonly quotePrefix?: boolean
}

/** What a table or a rule lays over a cell's own look. */
export interface FormatOverlay {
  readonly font?: FontJson
  readonly fill?: string | undefined
  /** Sides without a line say nothing. */
  readonly border?: Borders | undefined
}

/** What the cell itself has wins; a table's look shows where it has nothing. */
export function layUnder(format: CellFormat, { font, fill, border }: FormatOverlay): CellFormat {
  // The colour of a table's letters suits the table's own fill. On that of the cell they may not be seen.
  const isSeen = font?.c && (!format.fill || canBeRead(font.c, format.fill))
  const { c: color, ...others } = font ?? {}
  return {
    ...format,
    font: {
      ...others,
      ...format.font,
      ...(color && isSeen && isPlain(format.font) && { c: color }),
    },
    fill: format.fill ?? fill,
    border: mergeBorders(format.border, border),
  }
}

/** Whether letters are clearly brighter or darker than what is behind them. Both are six hex digits. */
function canBeRead(color: string, fill: string): boolean {
  return Math.abs(brightnessOf(`#${color}`) - brightnessOf(`#${fill}`)) > leastDifference
}

/** Of the way from black to white, about 80 of 255 steps. Letters that differ less from their ground are hard to read. */
const leastDifference = 0.31

/** Whether nobody has coloured the letters: programs store black for them then. */
function isPlain({ c }: FontJson): boolean {
  return c === undefined || c === '000000'
}

function mergeBorders(own: Borders | undefined, under: Borders | undefined): Borders | undefined {
  if (!own || !under) return own ?? under
  return [own[0] ?? under[0], own[1] ?? under[1], own[2] ?? under[2], own[3] ?? under[3]]
}
