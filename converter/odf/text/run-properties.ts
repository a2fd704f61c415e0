/*
 * Turns the properties of a stretch of text into the `w:rPr` element of its runs.
 * `makeRunProperties` returns the element that it made before for the same map, or has
 * `writeProperties` build one from small helpers, which return undefined for what has no
 * counterpart to write. As elements are kept by the identity of the map, neither the map nor the
 * element may be changed afterwards.
 */
import { isBoldWeight } from '../../is-bold-weight.ts'
import { plainGround, property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders } from '../borders.ts'
import { fontOf, type LettersSuffix } from '../font-of.ts'
import { readColor, readPt, readShare, readTwips, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { isSlanted } from '../slanted.ts'
import { isStruck } from '../struck.ts'
import { readTextPosition } from '../text-position.ts'
import { indianFonts } from './script-looks.ts'

/** What modern files call each line */
const underlines: ReadonlyMap<string, readonly [thin: string, thick: string]> = new Map([
  ['solid', ['single', 'thick']],
  ['dotted', ['dotted', 'dottedHeavy']],
  ['dash', ['dash', 'dashedHeavy']],
  ['long-dash', ['dashLong', 'dashLongHeavy']],
  ['dot-dash', ['dotDash', 'dashDotHeavy']],
  ['dot-dot-dash', ['dotDotDash', 'dashDotDotHeavy']],
  ['wave', ['wave', 'wavyHeavy']],
])

/** Texts have few looks, each of which belongs to the styles of one file and never changes. */
const written = new WeakMap<Properties, XmlElement>()

/**
 * Equal maps that are different objects get an element each. `styles` isn't part of the key, so a
 * map has to come with the same styles every time. The element that is returned may stand in many
 * runs at once.
 */
export function makeRunProperties(properties: Properties, styles: OdfStyles): XmlElement {
  let element = written.get(properties)
  if (!element) {
    element = writeProperties(properties, styles)
    written.set(properties, element)
  }
  return element
}

function writeProperties(properties: Properties, styles: OdfStyles): XmlElement {
  const get = (name: string) => properties.get(name)
  // Only undefined leaves the element out; a 0 is written.
  const valued = (name: string, value: string | number | undefined) =>
    value === undefined ? undefined : property(name, value)
  const flag = (name: string, isOn: boolean) => (isOn ? makeElement(name) : undefined)
  const weight = get('fo:font-weight')
  const size = readPt(get('fo:font-size'))
  // `w:sz` counts half-points, so 10.5 pt gives 21. `size` stays in points, as `makePosition`
  // needs it.
  const halfPoints = size === undefined ? undefined : Math.round(size * 2)
  const ground = readColor(get('text:background-color'))
  return makeElement('w:rPr', {}, [
    makeFonts(properties, styles),
    flag('w:b', isBoldWeight(weight)),
    flag('w:i', isSlanted(properties)),
    flag('w:strike', isStruck(properties)),
    valued('w:em', emphasisOf(get('style:text-emphasize'))),
    flag('w:outline', get('style:text-outline') === 'true'),
    flag('w:shadow', (get('fo:text-shadow') ?? 'none') !== 'none'),
    flag('w:emboss', get('style:font-relief') === 'embossed'),
    flag('w:imprint', get('style:font-relief') === 'engraved'),
    flag('w:caps', get('fo:text-transform') === 'uppercase'),
    flag('w:smallCaps', get('fo:font-variant') === 'small-caps'),
    valued('w:lang', languageOf(properties)),
    flag('w:vanish', get('text:display') === 'none'),
    valued('w:sz', halfPoints),
    valued('w:szCs', halfPoints),
    valued('w:color', readColor(get('fo:color'))),
    valued('w:spacing', readTwips(get('fo:letter-spacing'))),
    valued('w:w', toPercent(readShare(get('style:text-scale')))),
    makeUnderline(properties),
    makePosition(get('style:text-position'), size),
    ground ? plainGround(ground) : undefined,
    makeFrame(properties),
  ])
}

function makeUnderline(properties: Properties): XmlElement | undefined {
  const get = (name: string) => properties.get(`style:text-underline-${name}`)
  // The width picks the thin or the thick name: `dash` with `bold` gives `dashedHeavy`. `double`
  // replaces either name, but only where the style is in the table, so a style of `none` gives no
  // line even then.
  const isThick = /^(?:bold|thick)$/.test(get('width') ?? '')
  const line = underlines.get(get('style') ?? '')?.[isThick ? 1 : 0]
  if (!line) return undefined
  return makeElement('w:u', {
    'w:val': get('type') === 'double' ? 'double' : line,
    'w:color': readColor(get('color')),
  })
}

/** With its country, as numbers are written in different ways in countries with the same language. */
function languageOf(properties: Properties): string | undefined {
  const language = properties.get('fo:language')
  const country = properties.get('fo:country') ?? 'none'
  return language && country !== 'none' ? `${language}-${country}` : language
}

/** Modern files have the same line at all sides of a word. */
function makeFrame(properties: Properties): XmlElement | undefined {
  // The first side found with a line stands for all. It is passed on under the name that
  // paragraphs use, `fo:border`, so that `makeBorders` can read it, and one of the sides that come
  // back is enough.
  const lines = ['border', 'border-top', 'border-left'].map(name => properties.get(`text:${name}`))
  const border = lines.find(Boolean)
  const [side] = border ? makeBorders(new Map([['fo:border', border]])) : []
  return side && makeElement('w:bdr', side.attributes)
}

const toPercent = (share: number | undefined) => share && Math.round(share * 100)

function makeFonts(properties: Properties, styles: OdfStyles): XmlElement | undefined {
  const find = (suffix: LettersSuffix) => fontOf(suffix, properties, styles)
  const western = find('')
  // Without a font for these letters, or with one that only has Indian letters, `w:cs` gets the
  // western font.
  const complex = find('-complex') ?? western
  return makeElement('w:rFonts', {
    'w:ascii': western,
    'w:hAnsi': western,
    'w:eastAsia': find('-asian') ?? western,
    'w:cs': indianFonts.test(complex ?? '') ? western : complex,
  })
}

/**
 * `raise` is a share of the font size, and `w:position` counts half-points: 0.25 at 12 pt gives
 * 0.25 × 12 × 2 = 6. Where no scale was read, 0 stands in, so the letters become an index or
 * exponent.
 */
function makePosition(text: string | undefined, size = usualFontSize): XmlElement | undefined {
  const { raise, scale = 0 } = readTextPosition(text)
  if (raise === 0) return undefined
  // Letters that keep their size are only moved. Others are an index or exponent, which has its own place and size.
  return scale < 1
    ? makeElement('w:vertAlign', { 'w:val': raise > 0 ? 'superscript' : 'subscript' })
    : makeElement('w:position', { 'w:val': Math.round(raise * size * 2) })
}

const emphasisSigns: ReadonlyMap<string, string> = new Map([
  ['accent', 'comma'],
  ['circle', 'circle'],
  ['disc', 'dot'],
  ['dot', 'dot'],
])

/** The small signs at letters: "dot above" and the like. */
function emphasisOf(emphasize = ''): string | undefined {
  // `dot below` gives `underDot`, and so does `disc below`, as both signs are called `dot`. For
  // other signs the place makes no difference, and a word that isn't in the table gives no sign.
  const [sign = '', place] = emphasize.split(' ')
  const name = emphasisSigns.get(sign)
  return name === 'dot' && place === 'below' ? 'underDot' : name
}
