/*
 * Turns the attributes and style declarations of an HTML table and its cells into Word property
 * elements. `tableProperties` describes the whole table, `cellLook` a single cell, and `readWidth`
 * gives a width to the table or to whatever else its caller measures. For widths and vertical
 * alignment a style declaration wins over the attribute. The one shared state is a cache of cell
 * frames, which relies on a `Css` map staying unchanged once it has been used.
 */
import { wholeNumber } from '../../docx/property-values.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import { plainGround, property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { cssOfSize, cssSides, readCssLength, readCssShare } from '../css-length.ts'
import { readHtmlBorder } from './html-border.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'

/** The attributes of `w:tblW` or `w:tcW`: 1/20 pt, or a share in fiftieths of a percent */
export type Width = { readonly 'w:w': number; readonly 'w:type': 'dxa' | 'pct' }

export function tableProperties(attributes: Attributes, css: Css): XmlElement[] {
  const { border, cellpadding } = attributes
  const align = wordIn(attributes, 'align')
  const properties: XmlElement[] = []
  const width = readWidth(attributes, css)
  if (width) properties.push(makeElement('w:tblW', width))
  // An automatic left margin outweighs `align`: with `align="right"` the table is still centred.
  const isCentered = css.get('margin-left') === 'auto'
  if (align === 'center' || align === 'right' || isCentered) {
    properties.push(property('w:jc', isCentered ? 'center' : align!))
  }
  // An empty `border` attribute counts as lines; only a missing one or exactly "0" gives none.
  const hasLines = border !== undefined && border !== '0'
  const line = { 'w:val': 'single', 'w:sz': '4', 'w:color': '808080' }
  const inner = hasLines ? ['insideH', 'insideV'].map(side => makeElement(`w:${side}`, line)) : []
  // A border from the style sheet replaces the grey line of its side, so a table without `border`
  // can still have single sides drawn.
  const outer = cssSides.flatMap(side => {
    const own = readHtmlBorder(css, side)
    return own ?? (hasLines ? makeElement(`w:${side}`, line) : [])
  })
  if (inner.length + outer.length > 0) {
    properties.push(makeElement('w:tblBorders', {}, [...outer, ...inner]))
  }
  const padding = wholeNumber(cellpadding)
  if (padding !== undefined) {
    const room = { 'w:w': String(twipsFromPx(padding)), 'w:type': 'dxa' }
    const margins = ['w:left', 'w:right'].map(side => makeElement(side, room))
    properties.push(makeElement('w:tblCellMar', {}, margins))
  }
  return properties
}

const verticalAligns: ReadonlyMap<string, string> = new Map([
  ['top', 'top'],
  ['bottom', 'bottom'],
  ['baseline', 'top'],
])

/**
 * Keyed by the map object, not its content; weak, so a frame can go together with its styles.
 */
const frames = new WeakMap<Css, readonly XmlElement[]>()

/** The lines around a cell and the room in it. Cells that look alike share what is said of them. */
function frameOf(css: Css): readonly XmlElement[] {
  const known = frames.get(css)
  if (known) return known
  const borders = cssSides.flatMap(side => readHtmlBorder(css, side) ?? [])
  const margins = cssSides.flatMap(side => {
    const room = readCssLength(css.get(`padding-${side}`))
    return room === undefined ? [] : makeElement(`w:${side}`, { 'w:w': room, 'w:type': 'dxa' })
  })
  const frame = [
    ...(borders.length > 0 ? [makeElement('w:tcBorders', {}, borders)] : []),
    ...(margins.length > 0 ? [makeElement('w:tcMar', {}, margins)] : []),
  ]
  frames.set(css, frame)
  return frame
}

export function cellLook(
  attributes: Attributes,
  css: Css,
  ground: string | undefined,
): XmlElement[] {
  // A declared value hides `valign` even if it isn't in the map: `middle`, like no value, ends as
  // `center`.
  const said = css.get('vertical-align') ?? wordIn(attributes, 'valign') ?? ''
  const align = verticalAligns.get(said) ?? 'center'
  return [...frameOf(css), ...(ground ? [plainGround(ground)] : []), property('w:vAlign', align)]
}

export function readWidth({ width }: Attributes, css: Css): Width | undefined {
  const text = css.get('width') ?? cssOfSize(width)
  const share = readCssShare(text)
  // A share of 25 percent becomes 1250.
  if (share !== undefined) return { 'w:w': Math.round(50 * share), 'w:type': 'pct' }
  // Zero, negative or unreadable lengths give undefined, so that `HtmlTable` can fall back to the
  // column's width.
  const length = readCssLength(text) ?? 0
  return length > 0 ? { 'w:w': length, 'w:type': 'dxa' } : undefined
}
