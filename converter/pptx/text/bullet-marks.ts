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

/** A marker looks like the text behind it, except for what the file says of the marker itself. */
export function bulletMarks(
  properties: BulletProperties,
  text: RunProperties,
): readonly MarkJson[] {
  const { font, color, size } = properties
  const textSize = text.size ?? usualSize
  const own = size && ('points' in size ? size.points : size.share * textSize)
  const isSign = isSymbolFont(font ?? undefined)
  // Names such as "+mj-lt" stand for a font of the theme, which isn't looked up for markers.
  const isOwnFont = font && !isSign && !font.startsWith('+')
  const latin = isOwnFont && !isHigher(font, fontOf(text)) ? font : text.latin
  const look: RunProperties = {
    // A larger one would move its line down.
    size: Math.min(own ?? textSize, textSize),
    isShrunk: text.isShrunk,
    bold: text.bold,
    italic: text.italic,
    color: color ?? (text.color === unfilled ? (text.outline?.color ?? unfilled) : text.color),
    // Signs of symbol fonts have been turned into Unicode, which those fonts lack: all are drawn in the usual font.
    latin: isSign ? undefined : latin,
  }
  const raise = properties.isCentered ? riseToMiddle(properties, look.size!, textSize) : 0
  return raise > leastRaise ? [...marksOf(look), { _: 'text_raise', value: raise }] : marksOf(look)
}

/*
 * How far the middle of a marker is above the baseline, in sizes of its font. For a font it is half of what its lines have
 * more above the baseline than below: (0.905 - 0.212) / 2 in Arial.
 */

/** of markers in fonts for texts */
const middleOfLetters = 0.345
/** of markers in symbol fonts */
const middleOfSigns = 0.255
/** of pictures that stand in the place of a sign */
const middleOfPictures = 0.375
/** A share of the marker's size: nobody sees less. */
const leastRaise = 0.03

/** How far a marker of this size stands above its line in the middle of the text, in shares of its own size. */
function riseToMiddle({ bullet, font }: BulletProperties, size: number, textSize: number): number {
  const isPicture = bullet?.kind === 'sign' && bullet.picture !== undefined
  const own = isPicture
    ? middleOfPictures
    : isSymbolFont(font ?? undefined)
      ? middleOfSigns
      : middleOfLetters
  return round((middleOfLetters * textSize - own * size) / size)
}

/** A marker in a font of higher lines would push its own line down. */
const isHigher = (font: string, other: string): boolean =>
  solidLineFactor(font) > solidLineFactor(other)

/** Signs that are wider in usual fonts than in the symbol fonts they come from; others are nearly as wide there. */
const widerSigns = /[►▶◄◀▲▼❑❒]/

/** A share of its size. A sign that would have to be smaller to fit its room didn't fit for the author, either. */
const smallestSign = 0.5

/**
 * Like `bulletMarks`, for a marker that has `room` px before its text. One that is wider here than for its author is
 * drawn smaller, so that the text begins where its other lines do.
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
