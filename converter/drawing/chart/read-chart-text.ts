import { pxFromPt } from '#common/css-units.ts'
import { drawnFont, fontLike } from '#common/fonts/drawn-font.ts'
import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readFlag, readInteger } from '../read-values.ts'
import { degreesFromAngle } from '../units.ts'
import { readLabels } from './category-labels.ts'
import type { ChartTextStyle, ChartTitleJson } from './chart-json.ts'
import { childValue, readNumber } from './child-values.ts'

/** px of a size in hundredths of a point */
const fontPx = (size: string) => Math.round(pxFromPt(readInteger(size) / 100) * 10) / 10

/** Reads `c:txPr` or `c:rich`; undefined where it sets nothing. */
export function readTextStyle(
  body: XmlElement | undefined,
  source: ColorSource,
): ChartTextStyle | undefined {
  const paragraph = childElement(body, 'a:p')
  const run = descendant(paragraph, 'a:r', 'a:rPr')
  const usual = descendant(paragraph, 'a:pPr', 'a:defRPr')
  const attributes = { ...usual?.attributes, ...run?.attributes }
  const part = (name: string) => childElement(run, name) ?? childElement(usual, name)
  const style: ChartTextStyle = {}
  if (attributes.sz) style.fontSize = fontPx(attributes.sz)
  if (attributes.b) style.bold = readFlag(attributes.b)
  if (attributes.i) style.italic = readFlag(attributes.i)
  if (attributes.u && attributes.u !== 'none') style.underline = true
  const paint = readPaint(findFill(run) ?? findFill(usual), source)
  if (paint) style.color = paint.color
  const face = part('a:latin')?.attributes.typeface
  const font = face && readFontFamily(face, source)
  if (font) style.fontFamily = font
  return Object.keys(style).length ? style : undefined
}

/** Names that begin with a plus sign stand for the theme's fonts. */
export function resolveFont(face: string, { theme }: ColorSource): string | undefined {
  if (!face.startsWith('+')) return face
  return (face.startsWith('+mj') ? theme.majorFonts : theme.minorFonts).latin
}

/** A list for the browser, which would else take its own font for one that the device lacks. */
export function readFontFamily(face: string, source: ColorSource): string | undefined {
  const font = resolveFont(face, source)
  if (!font) return undefined
  return `${quoteFontName(drawnFont(font))}, ${fontLike(font) === 'Times New Roman' ? 'serif' : 'Arial, sans-serif'}`
}

/** Charts are drawn where text runs to the right. Unicode's embedding marks make each line run to the left. */
const fromRight = (text: string): string => text.replace(/.+/g, '\u202b$&\u202c')

/** Reads `c:title`. A title that names no text shows `automatic`. One with an empty text is meant to be empty. */
export function readTitle(
  title: XmlElement | undefined,
  source: ColorSource,
  automatic = '',
): ChartTitleJson | undefined {
  if (!title) return undefined
  const holder = childElement(title, 'c:tx')
  const rich = childElement(holder, 'c:rich')
  const words = rich ? readParagraphs(rich) : readLabels(holder).join(' ') || automatic
  if (!words) return undefined
  const look = rich ?? childElement(title, 'c:txPr')
  const text = readFlag(descendant(look, 'a:p', 'a:pPr')?.attributes.rtl) ? fromRight(words) : words
  const textStyle = readTextStyle(look, source)
  return textStyle ? { text, textStyle } : { text }
}

/** The left and upper side of a title that was moved, as shares of the chart's size. */
export function readTitlePlace(title: XmlElement | undefined): { left?: number; top?: number } {
  const place = descendant(title, 'c:layout', 'c:manualLayout')
  const startOf = (name: 'x' | 'y') =>
    childValue(place, `c:${name}Mode`) === 'edge'
      ? readNumber(childValue(place, `c:${name}`))
      : undefined
  const [left, top] = [startOf('x'), startOf('y')]
  return { ...(left !== undefined && { left }), ...(top !== undefined && { top }) }
}

/** The degrees by which a text is turned, counter-clockwise. Undefined for a level one, and for "as it fits". */
export function readTurn(text: XmlElement | undefined): number | undefined {
  const turn = degreesFromAngle(readInteger(childElement(text, 'a:bodyPr')?.attributes.rot))
  // Office programs write -1000 degrees for "as it fits".
  return Math.abs(turn) <= 90 ? -turn || undefined : undefined
}

/** The text of all paragraphs. `fields` has what fields stand for, such as the name of a series, by their id or type. */
export function readParagraphs(body: XmlElement, fields?: ReadonlyMap<string, string>): string {
  return childrenNamed(body, 'a:p')
    .map(paragraph =>
      elements(paragraph)
        .map(run => {
          if (run.name === 'a:br') return '\n'
          const text = childElement(run, 'a:t')
          const { id = '', type = '' } = run.attributes
          const field = run.name === 'a:fld' ? (fields?.get(id) ?? fields?.get(type)) : undefined
          return field ?? (text ? ownText(text) : '')
        })
        .join(''),
    )
    .join('\n')
    .trim()
}
