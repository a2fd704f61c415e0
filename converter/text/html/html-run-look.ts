import { readPlainColor } from '../../drawing/color/read-color.ts'
import { firstFamily } from '../../fonts/first-family.ts'
import { isBoldWeight } from '../../is-bold-weight.ts'
import { plainGround, property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readCssLength, readCssShare } from '../css-length.ts'
import type { Attributes, Css } from './html-types.ts'

/** half points; larger letters than a page has room for */
const largestSize = 800

const on = (name: string): readonly XmlElement[] => [makeElement(name)]

const heading = (points: number): readonly XmlElement[] => [
  makeElement('w:b'),
  property('w:sz', points * 2),
]

const underline = property('w:u', 'single')

const typewriter = [makeElement('w:rFonts', { 'w:ascii': 'Courier New' })]

/** What the elements of these names say of their letters */
export const looks: ReadonlyMap<string, readonly XmlElement[]> = new Map([
  ['b', on('w:b')],
  ['strong', on('w:b')],
  ['th', on('w:b')],
  ['dt', on('w:b')],
  ['i', on('w:i')],
  ['em', on('w:i')],
  ['cite', on('w:i')],
  ['u', [underline]],
  ['ins', [underline]],
  ['s', on('w:strike')],
  ['strike', on('w:strike')],
  ['del', on('w:strike')],
  ['mark', [plainGround('ffff00')]],
  ['sup', [property('w:vertAlign', 'superscript')]],
  ['sub', [property('w:vertAlign', 'subscript')]],
  ['code', typewriter],
  ['kbd', typewriter],
  ['tt', typewriter],
  ['pre', typewriter],
  ['h1', heading(24)],
  ['h2', heading(18)],
  ['h3', heading(14)],
  ['h4', heading(12)],
  ['h5', heading(10)],
  ['h6', heading(8)],
])

export const linkLook = [property('w:color', '0563C1'), underline]

/** What `css` says of letters, and where it says nothing, `font`: the attributes of a `<font>` */
export function runOf(css: Css, font: Attributes): XmlElement[] {
  const result: XmlElement[] = []
  const weight = css.get('font-weight')
  if (weight) result.push(property('w:b', isBoldWeight(weight) ? 1 : 0))
  const style = css.get('font-style')
  if (style) result.push(property('w:i', style === 'italic' || style === 'oblique' ? 1 : 0))
  const line = css.get('text-decoration') ?? css.get('text-decoration-line') ?? ''
  if (line.includes('underline')) result.push(underline)
  if (line.includes('none')) result.push(property('w:u', 'none'))
  if (line.includes('line-through')) result.push(makeElement('w:strike'))
  if (css.get('text-transform') === 'uppercase') result.push(makeElement('w:caps'))
  const raised = css.get('vertical-align')
  if (raised === 'super' || raised === 'sub')
    result.push(property('w:vertAlign', `${raised}script`))
  const color = readPlainColor(css.get('color') ?? font.color)
  if (color) result.push(property('w:color', color.slice(1)))
  const name = firstFamily(css.get('font-family') ?? font.face)
  if (name) result.push(makeElement('w:rFonts', { 'w:ascii': name, 'w:eastAsia': name }))
  return result
}

const usualFontSize = 3
/** From `<font size="1">` to 7, in points */
const fontSizes = ['7.5pt', '10pt', '12pt', '13.5pt', '18pt', '24pt', '36pt']

/** The size that a `<font>` gives its letters. One such as "+1" counts from the usual size, which is 3. */
export function sizeOfFont(name: string, { size }: Attributes): string | undefined {
  if (name !== 'font' || !size) return undefined
  const step = /^[+-]/.test(size) ? usualFontSize + Number(size) : Number(size)
  return fontSizes[Math.max(1, Math.min(step, 7)) - 1]
}

const namedSizes: ReadonlyMap<string, string> = new Map([
  ['xx-small', '7pt'],
  ['x-small', '7.5pt'],
  ['small', '10pt'],
  ['medium', '12pt'],
  ['large', '13.5pt'],
  ['x-large', '18pt'],
  ['xx-large', '24pt'],
  ['smaller', '83%'],
  ['larger', '120%'],
])

/** 1/20 pt that letters of so many half points are high: the "em" of style sheets */
export const emOf = (halfPoints: number): number => halfPoints * 10

/** In half points. `outer` is what shares count from. */
export function fontSize(text: string | undefined, outer: number): number | undefined {
  const size = namedSizes.get(text ?? '') ?? text
  const share = readCssShare(size)
  const halfPoints =
    share === undefined ? (readCssLength(size, emOf(outer)) ?? 0) / emOf(1) : (share / 100) * outer
  return halfPoints >= 1 ? Math.round(Math.min(halfPoints, largestSize)) : undefined
}
