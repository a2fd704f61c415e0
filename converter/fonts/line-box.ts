import { pxFromPt } from '#common/css-units.ts'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import { fontBoxOf } from '#common/text/measuring/canvas-measures.ts'
import { round } from '../round.ts'

/** What lines are written in; the size is in pt. */
interface TextFont {
  readonly name: string
  readonly size: number
}

/** px; fonts say how high their letters are in whole ones, which is exact enough in this size */
const measuredSize = 100

/** px from the middle of a line to its baseline: letters stand in the middle, with their descent */
export function baselineBelowMiddle({ name, size }: TextFont): number {
  const { ascent, descent } = fontBoxOf(cssFamilies(name), `${measuredSize}px`)
  return (pxFromPt(size) * (ascent - descent)) / (2 * measuredSize)
}

/** Lines `height` px high whose letters stand in their middle. Those in letters of other sizes are higher or lower. */
export function middleLine(height: number, font: TextFont): LineBox {
  const baseline = height / 2 + baselineBelowMiddle(font)
  return roundBox({ height, baseline, size: font.size })
}

export function roundBox({ height, baseline, spacing, rise, ...rest }: LineBox): LineBox {
  return {
    height: round(Math.max(leastLine, height)),
    baseline: round(Math.max(0, baseline)),
    ...rest,
    ...(spacing && { spacing: round(spacing) }),
    ...(rise && { rise: round(rise) }),
  }
}

/** px; lines without a height are taken for a mistake, see `readLineBox` */
const leastLine = 0.1

/** The same letters in closer lines, or in ones that are further apart. */
export function closerBox(
  { height, baseline, spacing = 0, ...rest }: LineBox,
  share: number,
): LineBox {
  // Lines lose as much below their letters as above them, and what only keeps them apart (`spacing`) goes first.
  const above = ((1 - share) * height) / 2
  return roundBox({
    height: share * height,
    baseline: baseline - above,
    ...rest,
    spacing: Math.max(spacing - above, 0),
  })
}

/** For letters of that share of their size. */
export function smallerBox(
  { height, baseline, size, spacing = 0, rise = 0, ...rest }: LineBox,
  share: number,
): LineBox {
  const box = roundBox({
    height: share * height,
    baseline: share * baseline,
    ...rest,
    spacing: share * spacing,
    rise: share * rise,
  })
  return size ? { ...box, size: share * size } : box
}

export const isSameBox = (a: LineBox, b: LineBox): boolean =>
  a.height === b.height &&
  a.baseline === b.baseline &&
  a.size === b.size &&
  a.isLeast === b.isLeast &&
  a.spacing === b.spacing &&
  a.rise === b.rise

/** Looks up the fonts that most texts have. The first look takes a browser up to 40 ms, which is better spent before a file is there. */
export function meetUsualFonts(): void {
  for (const name of ['Calibri', 'Times New Roman'])
    baselineBelowMiddle({ name, size: usualFont.size })
}
