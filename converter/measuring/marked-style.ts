/*
 * Turns the marks of a piece of text into the style by which it is measured. `styleOf` looks up or
 * reads the style for marks in a usual font, and `inFont` then exchanges the family for letters of
 * another script. `markerStyle` reads its style afresh each time and adapts it to list markers.
 * The styles that `styleOf` has read are shared by all callers, so they must not be changed.
 */
import { cssFamilies } from '#common/fonts/css-families.ts'
import { scriptSize, usualFont } from '#common/text/engine-measures.ts'
import type { DrawingStyle } from '#common/text/lines/drawing-style.ts'
import type { LetterFit } from '#common/text/measuring/letter-fit.ts'
import { bulletFont, drawsBullets } from '#office/schema/lists/formats/list-formats.ts'
import type { MarkJson } from '../document-json.ts'
import { hasMark } from '../has-mark.ts'
import { engineLook, type UsualLook } from './usual-look.ts'

export type Marks = readonly MarkJson[]
type FontMark = Partial<Record<'value' | 'eastAsia' | 'complexScript' | 'hint' | 'fit', unknown>>

/** How letters with certain marks are drawn, as the line breaker takes it. */
interface MarkedStyle {
  readonly style: DrawingStyle
  readonly fonts: Readonly<Record<'latin' | 'eastAsia' | 'complexScript', string>>
  readonly hint: string
  readonly isUnderlined: boolean
}

/**
 * One array for all text without marks, so that `styleOf` finds its style again by identity.
 */
export const noMarks: Marks = []
const engineFamily = usualFont.family

/** The texts of a document share a few sets of marks. */
const knownStyles = new WeakMap<UsualLook['font'], WeakMap<Marks, MarkedStyle>>()

export const inFont = ({ style, fonts }: MarkedStyle, font: string): DrawingStyle =>
  font === fonts.latin ? style : withFamily(style, font)

/**
 * The reference style of raised or lowered letters has a family too, and both have to change
 * together.
 */
function withFamily(style: DrawingStyle, font: string): DrawingStyle {
  const fontFamily = cssFamilies(font)
  const reference = style.verticalAlignReferenceStyle
  return {
    ...style,
    fontFamily,
    ...(reference && { verticalAlignReferenceStyle: { ...reference, fontFamily } }),
  }
}

/**
 * Both maps go by identity, not by content: equal marks in another array are read again, and an
 * array that is changed after its first use keeps its old style.
 */
export function styleOf(marks: Marks, { font }: UsualLook): MarkedStyle {
  let known = knownStyles.get(font)
  if (!known) {
    known = new WeakMap()
    knownStyles.set(font, known)
  }
  let style = known.get(marks)
  if (!style) {
    style = readStyle(marks, font)
    known.set(marks, style)
  }
  return style
}

function readStyle(marks: Marks, { family, size }: UsualLook['font']): MarkedStyle {
  const find = (name: MarkJson['_']) => marks.find(({ _ }) => _ === name)
  const isOn = (name: MarkJson['_']) => hasMark(marks, name)
  const usualFamily: FontMark = typeof family === 'string' ? { value: family } : family
  const ownFamily: FontMark | undefined = find('font_family')
  // The text's own font mark wins field by field. If it names only `value`, the usual font still
  // gives the families for other scripts; what neither names falls back to the engine's family.
  const { value, eastAsia, complexScript, hint, fit } = { ...usualFamily, ...ownFamily }
  const sized = find('font_size')
  const points = Number(sized ? (sized.exact ?? sized.value) : size)
  const spacing = find('letter_spacing')
  const around: DrawingStyle = {
    fontStyle: isOn('em') ? 'italic' : 'normal',
    fontWeight: isOn('strong') ? 'bold' : 'normal',
    fontSize: `${points}pt`,
    ...(spacing && { letterSpacing: `${spacing.value}pt` }),
    ...(fit !== undefined && { letterFit: fit as LetterFit }),
  }
  const fonts = {
    latin: String(value ?? engineFamily),
    eastAsia: String(eastAsia ?? engineFamily),
    complexScript: String(complexScript ?? engineFamily),
  }
  const fontFamily = cssFamilies(fonts.latin)
  const verticalAlign = isOn('superscript') ? 'super' : isOn('subscript') ? 'sub' : undefined
  // Order matters here: the smaller `fontSize` of raised and lowered letters has to come after
  // `around` to replace its size. The reference style keeps the full size, from which they are
  // shifted.
  const style = {
    ...around,
    fontFamily,
    // The engine's own font makes the line higher, too, in the size of the piece.
    additionalLineStyles: around,
    ...(verticalAlign && {
      verticalAlign,
      fontSize: `${points * scriptSize}pt`,
      verticalAlignReferenceStyle: { ...around, fontFamily },
    }),
  }
  return { style, fonts, hint: String(hint ?? 'default'), isUnderlined: isOn('underline') }
}

/** A marker's text has only what its list says of it. Bullets are drawn in a font of their own. */
export function markerStyle(marks: Marks, lineHeight: number, isBullet: boolean): DrawingStyle {
  // The engine's font is the base here, not the usual font of the document.
  const { style, fonts } = readStyle(marks, engineLook.font)
  const { additionalLineStyles: _, ...look } = style
  const own = { ...look, lineHeight }
  // A bullet stays in the list's font if that font draws bullets itself. Otherwise it changes to
  // the bullet font, and the list's font still counts for the height of the line through
  // `additionalLineStyles`.
  if (!isBullet || drawsBullets(fonts.latin)) return own
  return {
    ...own,
    fontFamily: cssFamilies(bulletFont),
    fontWeight: 'normal',
    additionalLineStyles: own,
  }
}
