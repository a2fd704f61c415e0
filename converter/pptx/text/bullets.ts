import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import { type ColorSource, readColor } from '../../drawing/color/read-color.ts'
import { readInteger, readShare } from '../../drawing/read-values.ts'
import { showIcons } from '../../fonts/icons.ts'
import { solidSignOf } from '../../fonts/solid-signs.ts'
import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

export type Bullet =
  | { readonly kind: 'none' }
  /** a sign that nobody sees, with its room before the text */
  | { readonly kind: 'blank' }
  | {
      readonly kind: 'sign'
      readonly sign: string
      /** the name of a picture that stands in its place */
      readonly picture?: string
    }
  | { readonly kind: 'number'; readonly scheme: string; readonly start: number }

/** What a style or paragraph says of the marker before its text. */
export interface BulletProperties {
  readonly bullet?: Bullet
  /** null: the text's own */
  readonly font?: string | null
  readonly color?: string | null
  /** a share of the text's size, or pt */
  readonly size?: { readonly share: number } | { readonly points: number }
  /** Whatever its size, it stands in the middle of its line, as in OpenDocument files. */
  readonly isCentered?: boolean
}

export function readBullet(properties: XmlElement, source: ColorSource): BulletProperties {
  const found: { -readonly [K in keyof BulletProperties]: BulletProperties[K] } = {}
  const bullet = readKind(properties)
  if (bullet) found.bullet = bullet
  const font = childElement(properties, 'a:buFont')?.attributes.typeface
  if (font) found.font = font
  else if (childElement(properties, 'a:buFontTx')) found.font = null
  const color = readColor(childElement(properties, 'a:buClr'), source)
  if (color) found.color = color.color
  else if (childElement(properties, 'a:buClrTx')) found.color = null
  const share = childElement(properties, 'a:buSzPct')
  const points = childElement(properties, 'a:buSzPts')
  if (share) found.size = { share: clampShare(readShare(share.attributes.val)) }
  else if (points) found.size = { points: readInteger(points.attributes.val) / 100 }
  else if (childElement(properties, 'a:buSzTx')) found.size = { share: 1 }
  // No slide file has this attribute: it is added where OpenDocument files are brought into this form.
  if ((share ?? points)?.attributes.centered) found.isCentered = true
  return found
}

/** The smallest and largest shares that files can name */
const [leastShare, mostShare] = [0.25, 4]

const clampShare = (share: number) => Math.min(mostShare, Math.max(leastShare, share))

/** Where a picture can't be drawn, a small square stands in for it, which is what most of these pictures show. */
export const pictureBullet = (picture: string | undefined): Bullet => ({
  kind: 'sign',
  sign: '▪',
  ...(picture && { picture }),
})

/** Some files name several signs, of which office programs show the first. */
const firstSign = (text: string): string => [...text.trim()][0] ?? ''

function readKind(properties: XmlElement): Bullet | undefined {
  if (childElement(properties, 'a:buNone')) return { kind: 'none' }
  const sign = childElement(properties, 'a:buChar')
  if (sign) {
    const { char = '•' } = sign.attributes
    return char.trim() ? { kind: 'sign', sign: firstSign(char) } : { kind: 'blank' }
  }
  const numbers = childElement(properties, 'a:buAutoNum')?.attributes
  if (numbers) {
    const start = Math.min(Math.max(readInteger(numbers.startAt ?? '1'), 1), maxStart)
    return { kind: 'number', scheme: numbers.type ?? 'arabicPeriod', start }
  }
  // Its attribute is none of the file's: `withNamedPictures` puts the picture's name there.
  const picture = childElement(properties, 'a:buBlip')
  return picture && pictureBullet(picture.attributes.picture)
}

/** A share of the text's size: from here on down, a large dot looks like the usual small one. */
const smallDot = 0.7

/** A bullet smaller than its text, with the sign and the size that make it look as it does for its author. */
export function withSeenSize(properties: BulletProperties): BulletProperties {
  const { bullet, font, size } = properties
  if (bullet?.kind !== 'sign' || !size || !('share' in size) || size.share >= 1) return properties
  const sign = signInFont(bullet.sign, font)
  const scale = solidSignOf(font ?? undefined, sign)?.scale
  const share = Math.min(1, size.share * (scale ?? 1))
  // A large dot this small would stand at the foot of its line, where the small one stands in the middle.
  if (sign === '●' && share <= smallDot) {
    const small: Bullet = { kind: 'sign', sign: '•' }
    return { ...properties, bullet: small, size: undefined, isCentered: undefined }
  }
  return scale ? { ...properties, size: { share } } : properties
}

/** A share of the text's size: signs from here on are replaced by `largeSigns`. */
const largeShare = 1.5

/** Larger forms of signs: the sign itself in a much larger font would push its line down. */
const largeSigns: ReadonlyMap<string, string> = new Map([
  ['•', '●'],
  ['▪', '■'],
])

/** A sign as it looks in its font, which other devices lack. */
export function bulletSign(sign: string, { font, size }: BulletProperties): string {
  const shown = signInFont(sign, font)
  const isLarge = size && 'share' in size && size.share >= largeShare
  return (isLarge && largeSigns.get(shown)) || shown
}

function signInFont(sign: string, font: string | null | undefined): string {
  // In a font for texts, only codes for private use stand for signs.
  const shown =
    font && isSymbolFont(font)
      ? symbolText(font, sign)
      : symbolText('', showIcons(font ?? '', sign))
  // Diagrams write their signs twice.
  const [first = ''] = shown.trim()
  // Codes for private use and halves of surrogate pairs (all that .ppt files keep of an emoji) have no shape to draw.
  return /^[\uD800-\uF8FF]?$/.test(first) ? '•' : first
}

const numberFormats: ReadonlyMap<string, string> = new Map([
  ['arabic', 'decimal'],
  ['arabicDb', 'decimalFullWidth'],
  ['alphaLc', 'lowerLetter'],
  ['alphaUc', 'upperLetter'],
  ['romanLc', 'lowerRoman'],
  ['romanUc', 'upperRoman'],
  ['arabic1', 'arabicAlpha'],
  ['arabic2', 'arabicAbjad'],
  ['hebrew2', 'hebrew2'],
  ['thaiAlpha', 'thaiLetters'],
  ['thaiNum', 'thaiNumbers'],
  ['hindiAlpha', 'hindiVowels'],
  ['hindiAlpha1', 'hindiConsonants'],
  ['hindiNum', 'hindiNumbers'],
  ['circleNumDb', 'decimalEnclosedCircle'],
  ['circleNumWdWhite', 'decimalEnclosedCircle'],
  ['circleNumWdBlack', 'decimalBlackCircle'],
  ['ea1Chs', 'chineseCounting'],
  ['ea1Cht', 'taiwaneseCounting'],
  ['ea1JpnChsDb', 'chineseCounting'],
  ['ea1JpnKor', 'taiwaneseCounting'],
])

/** The engine's name for a scheme's numbers, or that in `scriptNumbers`, and what stands around them. */
export function numberLook(scheme: string): { format: string; before: string; after: string } {
  const [, name = '', style = ''] = /^(.*?)(Period|ParenBoth|ParenR|Plain|Minus)?$/.exec(scheme)!
  const format = numberFormats.get(name) ?? 'decimal'
  if (style === 'ParenBoth') return { format, before: '(', after: ')' }
  const after = new Map([
    ['Period', name.endsWith('Db') ? '．' : '.'],
    ['ParenR', ')'],
    ['Minus', '-'],
  ]).get(style)
  return { format, before: '', after: after ?? '' }
}
