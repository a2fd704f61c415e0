import { makeColor } from '../../../drawing/color/solid-fill.ts'
import { unitsFromShare } from '../../../drawing/units.ts'
import { showOpenSigns } from '../../../fonts/open-signs.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { fontOf } from '../../font-of.ts'
import { hundredthsOfPt, readColor, readEmu, readPt, readShare } from '../../lengths.ts'
import type { OdfStyles } from '../../odf-styles.ts'

/** What one level of a list puts before its text, in the form of modern drawings. */
export interface ListLevel {
  /** EMU from the paragraph's own indent to its text */
  readonly left: number
  /** how much further out the sign begins; not above 0 */
  readonly hanging: number
  readonly bullet: readonly XmlElement[]
  /** It is black or white, whichever is seen on the ground, whatever colour the text has. */
  readonly isAutomatic: boolean
  /** the path of the picture that stands in the place of the sign */
  readonly picture: string | undefined
  /** for the picture, where its height is known */
  readonly pictureSize: XmlElement | undefined
}

/** How many levels list styles describe */
export const levelCount = 10

/** Pictures before paragraphs are as high as capitals: this share of the size that their letters have. */
const capitals = 0.75

/** What modern files call the formats of numbers, without what stands around these. */
const schemes: ReadonlyMap<string, string> = new Map([
  ['1', 'arabic'],
  ['a', 'alphaLc'],
  ['A', 'alphaUc'],
  ['i', 'romanLc'],
  ['I', 'romanUc'],
  ['أ, ب, ت, ...', 'arabic1'],
  ['א, י, ק, ...', 'hebrew2'],
  ['א, ב, ג, ...', 'hebrew2'],
  ['ก, ข, ค, ...', 'thaiAlpha'],
  ['क, ख, ग, ...', 'hindiAlpha'],
  ['①, ②, ③, ...', 'circleNumDb'],
  ['一, 二, 三, ...', 'ea1Chs'],
])

const known = new WeakMap<XmlElement, ListLevel[]>()

/** Undefined for a list that says nothing of the level. */
export function readListLevel(
  list: XmlElement | undefined,
  level: number,
  styles: OdfStyles,
): ListLevel | undefined {
  if (!list) return undefined
  let levels = known.get(list)
  if (!levels) {
    levels = []
    for (const element of elements(list)) {
      const number = Number(element.attributes['text:level'])
      if (number >= 1 && number <= levelCount) levels[number - 1] = readLevel(element, styles)
    }
    known.set(list, levels)
  }
  return levels[level]
}

function readLevel(element: XmlElement, styles: OdfStyles): ListLevel {
  const properties = childElement(element, 'style:list-level-properties')
  const label = childElement(properties, 'style:list-level-label-alignment')?.attributes
  const { attributes = {} } = properties ?? {}
  const width = readEmu(attributes['text:min-label-width']) ?? 0
  const left = label
    ? (readEmu(label['fo:margin-left']) ?? 0)
    : (readEmu(attributes['text:space-before']) ?? 0) + width
  const hanging = label ? (readEmu(label['fo:text-indent']) ?? 0) : -width
  const picture = element.attributes['xlink:href']
  const look = childElement(element, 'style:text-properties')?.attributes
  const height = readPt(attributes['fo:height'])
  return {
    left,
    hanging: Math.min(0, hanging),
    bullet: makeBullet(element, styles),
    isAutomatic: readColor(look?.['fo:color']) === undefined,
    picture,
    pictureSize: height ? sizeInPoints(height / capitals) : undefined,
  }
}

/** No slide file has `centered`: it keeps a sign in the middle of its line, whatever its size. */
const sizeInPoints = (points: number) =>
  makeElement('a:buSzPts', { val: hundredthsOfPt(points), centered: 1 })

function makeBullet(element: XmlElement, styles: OdfStyles): XmlElement[] {
  const sign = makeSign(element)
  if (sign.name === 'a:buNone') return [sign]
  const { attributes = {} } = childElement(element, 'style:text-properties') ?? {}
  const share = readShare(attributes['fo:font-size'])
  const points = readPt(attributes['fo:font-size'])
  const color = readColor(attributes['fo:color'])
  const font = fontOf('', new Map(Object.entries(attributes)), styles)
  return [
    sign,
    points
      ? sizeInPoints(points)
      : makeElement('a:buSzPct', { val: unitsFromShare(share ?? 1), centered: 1 }),
    ...(color ? [makeElement('a:buClr', {}, [makeColor(color)])] : []),
    ...(font ? [makeElement('a:buFont', { typeface: font })] : []),
  ]
}

function makeSign({ name, attributes }: XmlElement): XmlElement {
  const sign = showOpenSigns(attributes['text:bullet-char'] ?? '')
  if (sign) return makeElement('a:buChar', { char: sign })
  if (name === 'text:list-level-style-image') return makeElement('a:buChar', { char: '▪' })
  const format = attributes['style:num-format']
  if (!format) return makeElement('a:buNone')
  const scheme = schemes.get(format) ?? 'arabic'
  const [before, after] = [
    attributes['style:num-prefix'] ?? '',
    attributes['style:num-suffix'] ?? '',
  ]
  const around = after.includes(')') ? (before.includes('(') ? 'ParenBoth' : 'ParenR') : 'Period'
  return makeElement('a:buAutoNum', {
    type: scheme + (after.trim() === '' ? 'Plain' : around),
    startAt: attributes['text:start-value'],
  })
}
