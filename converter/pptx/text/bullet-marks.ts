import { markerPadding } from '#common/text/engine-measures.ts'
import type { MarkJson } from '../../document-json.ts'
import { solidLineFactor } from '../../fonts/font-lines.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import { round } from '../../round.ts'
import type { BulletProperties } from './bullets.ts'
import { fontOf, marksOf, usualSize } from './marks.ts'
import { type RunProperties, unfilled } from './run-properties.ts'
import { textWidth } from './text-width.ts'

/** A marker looks like the text that it stands before, but for what is said of it alone. */
export function bulletMarks(
  properties: BulletProperties,
  text: RunProperties,
): readonly MarkJson[] {
  const { font, color, size } = properties
  const textSize = text.size ?? usualSize
  const own = size && ('points' in size ? size.points : size.share * textSize)
  const isSign = isSymbolFont(font ?? undefined)
  const isOwnFont = font && !isSign && !font.startsWith('+')
  const latin = isOwnFont && !isHigher(font, fontOf(text)) ? font : text.latin
  const look: RunProperties = {
    // A larger one would move its line down.
    size: Math.min(own ?? textSize, textSize),
    isShrunk: text.isShrunk,
    bold: text.bold,
    italic: text.italic,
    color: color ?? (text.color === unfilled ? (text.outline?.color ?? unfilled) : text.color),
    // Signs of symbol fonts are Unicode by now, which those fonts don't have. They look alike before all texts.
    latin: isSign ? undefined : latin,
  }
  const raise = properties.isCentered ? riseToMiddle(properties, look.size!, textSize) : 0
  return raise > leastRaise ? [...marksOf(look), { _: 'text_raise', value: raise }] : marksOf(look)
}

/** What letters have above their line beyond what they have below it, in shares of their size */
const usualRise = 0.69
const symbolRise = 0.51
const pictureRise = 0.75
/** Less isn't seen. */
const leastRaise = 0.03

/** How far a marker of this size stands above its line in the middle of the text, in shares of its own size. */
function riseToMiddle({ bullet, font }: BulletProperties, size: number, textSize: number): number {
  const isPicture = bullet?.kind === 'sign' && bullet.picture !== undefined
  const own = isPicture ? pictureRise : isSymbolFont(font ?? undefined) ? symbolRise : usualRise
  return round((usualRise * textSize - own * size) / 2 / size)
}

/** The lines of such a font would move down behind their markers. */
const isHigher = (font: string, other: string): boolean =>
  solidLineFactor(font) > solidLineFactor(other)

/** Usual fonts have these wider than the symbol fonts that they stand in for, and others nearly as wide. */
const widerSigns = /[►▶◄◀▲▼❑❒]/

/** A sign that needs less than this share of its size is too wide for its author, too. */
const smallestSign = 0.5

/**
 * Like `bulletMarks`, for a marker with so many px before its text. A stand-in that is wider than the sign of its author would push
 * the text away from where its other lines begin.
 */
export function fittingBulletMarks(
  bullet: BulletProperties,
  text: RunProperties,
  marker: string,
  room: number,
): readonly MarkJson[] {
  const marks = bulletMarks(bullet, text)
  const isWider = isSymbolFont(bullet.font ?? undefined) && widerSigns.test(marker)
  if (room <= 0 || !isWider) return marks
  const share = room / textWidth(marker, marks)
  if (share >= 1 || share < smallestSign) return marks
  const points = share * (markedSize(marks) ?? 0)
  return bulletMarks({ ...bullet, size: { points } }, text)
}

/** px that the engine's own marker needs */
export const markerWidth = (text: string, marks: readonly MarkJson[]): number =>
  textWidth(text, marks) + 2 * markerPadding
