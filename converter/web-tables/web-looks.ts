import { toFormatCode } from '#common/number-format/codes-of-files/to-format-code.ts'
import type { FieldLook } from '../csv/field-styles.ts'
import { readPlainColor } from '../drawing/color/read-color.ts'
import { isBoldWeight } from '../is-bold-weight.ts'
import { unseenColor } from '../text/css-border.ts'
import { cssGround } from '../text/css-ground.ts'
import { cssSides } from '../text/css-length.ts'
import { isHiddenElement } from '../text/page-style.ts'
import { mostKept, type Place, StyleSheet } from '../text/style-sheet.ts'
import type { AlignmentJson, Borders, FontJson } from '../xlsx/styles/cell-format.ts'
import { namedFormats } from '../xlsx/styles/named-formats.ts'

export type Attributes = Readonly<Record<string, string>>
type Declarations = ReadonlyMap<string, string>

/**
 * What an element of a page hands on to the texts and cells in it. An element that changes nothing has the very object of the
 * one around it, and alike elements in it share one, too: looks are remembered by that object.
 */
export interface WebLook extends FieldLook {
  /** The cells have the format for texts: digits in them are no numbers. */
  readonly isText: boolean
  /** empty where numbers and dates are shown as they are written */
  readonly numberFormat: string
  readonly isHidden: boolean
}

/** An element that is still open. */
export interface OpenElement {
  readonly look: WebLook
  /** for selectors that ask what is around an element; undefined around the page */
  readonly place?: Place
}

export const plainLook: WebLook = {
  font: {},
  alignment: {},
  isText: false,
  numberFormat: '',
  isHidden: false,
}

const fonts = new Map<string, FontJson>([
  ['a', { u: true, c: '0563c1' }],
  ...'b strong th h1 h2 h3 h4 h5 h6'.split(' ').map(name => [name, { b: true }] as const),
  ...'i em'.split(' ').map(name => [name, { i: true }] as const),
  ...'u ins'.split(' ').map(name => [name, { u: true }] as const),
  ...'s strike del'.split(' ').map(name => [name, { s: true }] as const),
])
const usualAligns: ReadonlyMap<string, string> = new Map([
  ['th', 'center'],
  ['center', 'center'],
])
const lines: Borders = ['#808080', '#808080', '#808080', '#808080']
const noLines: Borders = [null, null, null, null]
const usedAttributes = ['style', 'bgcolor', 'align', 'color', 'border'] as const
/** Looks are remembered by these, so nothing else may be read for them. */
type UsedAttributes = { readonly [Name in (typeof usedAttributes)[number]]?: string }

/** Works out how the elements of a page look, from their names, attributes and the page's own style sheets. */
export class WebLooks {
  readonly #sheet = new StyleSheet()
  readonly #known = new Map<WebLook, Map<string, WebLook>>()
  #count = 0

  addSheet(css: string): void {
    this.#sheet.add(css)
    this.#known.clear()
  }

  inside(name: string, attributes: Attributes, outer: OpenElement): OpenElement {
    // Some pages give each cell an id of its own: it says next to nothing of the look, but would make each a new place.
    const place = this.#sheet.placeOf({ name, attributes: { ...attributes, id: '' } }, outer.place)
    const own = usedAttributes.map(attribute => attributes[attribute] ?? '')
    const key = [name, place.look.key, ...own].join('\n')
    const look = this.#keep(outer.look, key, () => this.#read(place, attributes, outer.look))
    return { look, place }
  }

  /** The look of a text of several lines. */
  wrapped(look: WebLook): WebLook {
    const alignment = { ...look.alignment, w: 'wrap' } as const
    return this.#keep(look, 'wrapped', () => ({ ...look, alignment }))
  }

  /** The look of a line outside of tables, which runs over the cells beside its own. */
  ofLine(look: WebLook): WebLook {
    return this.#keep(look, 'line', () => ({ ...plainLook, font: look.font }))
  }

  #keep(outer: WebLook, key: string, read: () => WebLook): WebLook {
    const known = this.#known.get(outer)?.get(key)
    if (known) return known
    const look = read()
    if (++this.#count % mostKept === 0) this.#known.clear()
    const inner = this.#known.get(outer) ?? new Map<string, WebLook>()
    this.#known.set(outer, inner.set(key, look))
    return look
  }

  #read(place: Place, attributes: UsedAttributes, outer: WebLook): WebLook {
    const { name } = place
    const css = this.#sheet.declarationsOf(place, attributes.style)
    const colorOf = (text: string | undefined) => readPlainColor(text)?.slice(1)
    const font = readFont(name, css, colorOf(attributes.color), outer.font)
    const format = readFormat(css.get('mso-number-format'))
    const look: WebLook = {
      font,
      fill: cssGround(css) ?? colorOf(attributes.bgcolor) ?? outer.fill,
      // The alignment of a table says where it stands, nothing of its texts.
      alignment: name === 'table' ? {} : (readAlign(name, css, attributes) ?? outer.alignment),
      border: readBorder(css, attributes.border) ?? outer.border,
      isText: format === undefined ? outer.isText : format === '@',
      numberFormat: format === undefined ? outer.numberFormat : toFormatCode(format),
      isHidden: outer.isHidden || isHiddenElement(name, css),
    }
    const isSame = JSON.stringify(look) === JSON.stringify(outer)
    return isSame ? outer : look
  }
}

/** Office programs escape nearly all signs of a code, and write quotes as "\\0022". */
function readFormat(text: string | undefined): string | undefined {
  const code = text
    ?.replace(/^(["'])(.*)\1$/s, '$2')
    .replace(/\\([\da-f]{4})|\\(.)/gis, (_, number, sign) =>
      number ? String.fromCharCode(Number.parseInt(number, 16)) : sign,
    )
  return code && (namedFormats.get(code) ?? code)
}

/** A style may also take away what an element has by its name, such as the bold letters of a heading. */
function readFont(
  name: string,
  css: Declarations,
  color: string | undefined,
  outer: FontJson,
): FontJson {
  const usual = { ...outer, ...fonts.get(name) }
  const weight = css.get('font-weight') ?? ''
  const style = css.get('font-style') ?? ''
  const line = css.get('text-decoration') ?? css.get('text-decoration-line') ?? ''
  const isBold = isBoldWeight(weight) || (usual.b && !/^(?:normal|lighter|[1-5]00)/.test(weight))
  const isItalic = /^(?:italic|oblique)/.test(style) || (usual.i && !style.startsWith('normal'))
  // The lines of an element go on through those in it, whatever these say.
  const { u, s } = line.startsWith('none') ? outer : usual
  const c = readPlainColor(css.get('color'))?.slice(1) ?? color ?? usual.c
  return {
    ...(isBold && { b: true }),
    ...(isItalic && { i: true }),
    ...((u || line.includes('underline')) && { u: true }),
    ...((s || line.includes('line-through')) && { s: true }),
    ...(c && { c }),
  }
}

function readAlign(
  name: string,
  css: Declarations,
  attributes: UsedAttributes,
): AlignmentJson | undefined {
  const text = css.get('text-align') ?? attributes.align ?? usualAligns.get(name)
  const h = (['left', 'center', 'right'] as const).find(align => align === text?.toLowerCase())
  return h && { h }
}

/** Undefined where nothing is said of it. */
function readBorder(css: Declarations, attribute: string | undefined): Borders | undefined {
  const styles = cssSides.flatMap(side => {
    const isUnseen = css.get(`border-${side}-color`) === unseenColor
    return isUnseen ? 'none' : (css.get(`border-${side}-style`) ?? [])
  })
  if (styles.some(style => /^(?:solid|double|dotted|dashed)$/.test(style))) return lines
  // An attribute without a number asks for a border, too.
  const isNone = styles.length > 0 || Number.parseInt(attribute ?? '', 10) === 0
  if (isNone) return noLines
  return attribute === undefined ? undefined : lines
}
