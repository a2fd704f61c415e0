import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import { type ColorSource, readColor } from '../../drawing/color/read-color.ts'
import { readInteger, readShare } from '../../drawing/read-values.ts'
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
