/*
 * Works out how text inside an HTML element looks, in terms of Word's run properties. `lookInside`
 * takes the look of the outer element and gives a new one for the inner, so a caller starts with
 * `plainLook` and goes down the tree. What the element's name, its style and, for `font`, its
 * attributes say is laid over what is inherited, by property name. No look is changed once it is
 * made, so elements side by side can share their parent's.
 */
import { readPlainColor } from '../../drawing/color/read-color.ts'
import { hiddenElements, readStyle } from '../../text/page-style.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { property } from './word-elements.ts'

type Attributes = Readonly<Record<string, string>>

/** What an HTML element hands on to the text in it. */
export interface HtmlLook {
  /** by name, as a run has them */
  readonly run: ReadonlyMap<string, XmlElement>
  readonly link?: string
  readonly align?: string
  /** Spaces and line ends count. */
  readonly isPreformatted: boolean
  /**
   * Once set, it holds for everything inside: no inner element can show itself again.
   */
  readonly isHidden: boolean
}

export const plainLook: HtmlLook = { run: new Map(), isPreformatted: false, isHidden: false }

const on = (name: string): readonly XmlElement[] => [makeElement(name)]
/**
 * `w:sz` counts half points, so a heading of 24 points gets 48.
 */
const heading = (points: number): readonly XmlElement[] => [
  makeElement('w:b'),
  property('w:sz', points * 2),
]
const underline = property('w:u', 'single')
const typewriter = [makeElement('w:rFonts', { 'w:ascii': 'Courier New' })]

const looks: ReadonlyMap<string, readonly XmlElement[]> = new Map([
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

const linkLook = [property('w:color', '0563C1'), underline]

export function lookInside(name: string, attributes: Attributes, outer: HtmlLook): HtmlLook {
  const css = readStyle(attributes.style)
  // Later elements replace earlier ones of the same name, so the style has to come after the tag's
  // look: `<b style="font-weight: normal">` ends with `w:b` 0.
  const own = [...(looks.get(name) ?? []), ...runOf(css, name === 'font' ? attributes : {})]
  const link = name === 'a' ? attributes.href : undefined
  // Goes in front, so that a link's own colour replaces the usual one.
  if (link) own.unshift(...linkLook)
  // Copied before anything is set, as the outer map also serves the element's siblings. With
  // nothing to add, the same map is passed on.
  const run = own.length > 0 ? new Map(outer.run) : outer.run
  for (const element of own) (run as Map<string, XmlElement>).set(element.name, element)
  const space = css.get('white-space')
  // A `text-align` goes before the `align` attribute, and that before `center`. Any `white-space`
  // decides alone: `pre-wrap` keeps spaces, and `normal` ends that even within a `pre`.
  return {
    run,
    link: link || outer.link,
    align: css.get('text-align') ?? attributes.align ?? (name === 'center' ? name : outer.align),
    isPreformatted: space ? space.startsWith('pre') : name === 'pre' || outer.isPreformatted,
    isHidden: outer.isHidden || hiddenElements.has(name) || css.get('display') === 'none',
  }
}

function runOf(css: ReadonlyMap<string, string>, font: Attributes): XmlElement[] {
  const result: XmlElement[] = []
  const weight = css.get('font-weight')
  // Also written when it is 0, since a normal weight has to switch off bold from outside.
  if (weight) result.push(property('w:b', /^(bold|[6-9]00)/.test(weight) ? 1 : 0))
  const style = css.get('font-style')
  if (style) result.push(property('w:i', style === 'italic' || style === 'oblique' ? 1 : 0))
  const line = css.get('text-decoration') ?? css.get('text-decoration-line') ?? ''
  if (line.includes('underline')) result.push(underline)
  if (line.includes('line-through')) result.push(makeElement('w:strike'))
  const color = readPlainColor(css.get('color') ?? font.color)
  if (color) result.push(property('w:color', color.slice(1)))
  const ground = readPlainColor(css.get('background-color') ?? css.get('background'))
  if (ground) result.push(makeElement('w:shd', { 'w:val': 'clear', 'w:fill': ground.slice(1) }))
  const size = fontSize(css.get('font-size'))
  if (size) result.push(property('w:sz', size))
  // Of a list of fonts only the first counts: `'Courier New', monospace` gives Courier New.
  const [family] = (css.get('font-family') ?? font.face ?? '').split(',')
  const name = family?.replace(/["']/g, '').trim()
  if (name) result.push(makeElement('w:rFonts', { 'w:ascii': name, 'w:eastAsia': name }))
  return result
}

/**
 * A px is 3/4 of a point, thus 1.5 half points. An `em` counts as 12 points, whatever the size
 * outside.
 */
const halfPointsPerUnit = new Map([
  ['pt', 2],
  ['px', 1.5],
  ['em', 24],
  ['rem', 24],
])

function fontSize(text = ''): number | undefined {
  const [, number, unit = ''] = /^([\d.]+)([a-z]+)$/.exec(text) ?? []
  // `16px` gives 24. Words and percentages don't match, so the number is NaN, which isn't above 0,
  // and the size outside stays.
  const halfPoints = Math.round(Number(number) * (halfPointsPerUnit.get(unit) ?? 0))
  return halfPoints > 0 ? halfPoints : undefined
}
