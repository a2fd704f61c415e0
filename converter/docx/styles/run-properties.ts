import { clamp } from 'es-toolkit'
import type { Shadow } from '../../drawing/figure.ts'
import type { Theme, ThemeFonts } from '../../drawing/theme.ts'
import { readUnderline, type Underline } from '../../drawing/underline.ts'
import { ptFromTwips } from '../../drawing/units.ts'
import { seenFont } from '../../fonts/replaced-fonts.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { defined, isOn, readTwips, wholeNumber } from '../property-values.ts'
import { isNoLine } from './borders.ts'
import type { Palette, TextColor } from './palette.ts'
import {
  type LetterEdge,
  type LetterGradient,
  readEdge,
  readEffect,
  readGlow,
  readTextFill,
} from './text-effects.ts'

/** Properties that flip when several kinds of style set them: emphasis inside an emphasized heading stands upright. */
const toggles = [
  'bold',
  'italic',
  'complexBold',
  'complexItalic',
  'caps',
  'smallCaps',
  'strike',
  'hidden',
] as const

const emphases = ['none', 'dot', 'underDot', 'comma', 'circle'] as const

/** How a piece of text looks, as far as one style or one run says it. */
export interface RunProperties extends Partial<Record<(typeof toggles)[number], boolean>> {
  readonly styleId?: string
  readonly doubleStrike?: boolean
  readonly underline?: Underline
  readonly underlineColor?: TextColor
  readonly color?: TextColor
  readonly gradient?: LetterGradient
  /** "none" takes an inherited one away */
  readonly highlight?: string
  readonly shading?: string
  /** pt */
  readonly size?: number
  readonly complexSize?: number
  /** pt between letters, beyond what the font has */
  readonly spacing?: number
  readonly latinFont?: string
  readonly eastAsiaFont?: string
  readonly complexFont?: string
  /** "eastAsia" for signs that both fonts have, such as quotes, in that of East Asian letters */
  readonly fontHint?: string
  readonly script?: 'super' | 'sub' | 'baseline'
  /** pt above the line, in full size */
  readonly raise?: number
  /** Letters are only lines around their paper. */
  readonly outlined?: boolean
  readonly edge?: LetterEdge
  /** around the whole text, `width` pt wide; undefined colours take an inherited one away */
  readonly frame?: { readonly color: TextColor | undefined; readonly width: number }
  /** the small signs at its letters */
  readonly emphasis?: (typeof emphases)[number]
  /** Letters stand out of their paper, or are pressed into it. */
  readonly relief?: boolean
  /** around the letters, or beside them; one without any reach takes an inherited one away */
  readonly glow?: Shadow
  readonly shadow?: Shadow
  /** pt: smaller letters never stand closer together than others. 0 for none that do. */
  readonly kernedFrom?: number
  /** whether some letters become one sign */
  readonly ligatures?: boolean
  /** how wide letters are in terms of the font's */
  readonly stretch?: number
  /** East Asian letters stand on the grid that the page has for them. */
  readonly snapsToGrid?: boolean
  /** Right-to-left and South Asian text has a font, a size and weights of its own. */
  readonly complex?: boolean
  readonly runsLeft?: boolean
}

type Reader = (property: XmlElement, palette: Palette, theme: Theme) => RunProperties

/** The shadow of `w:shadow`, which says nothing of its look. */
const plainShadow = { color: '#a0a0a0', opacity: 1, deg: 45, blur: 0, turns: false }
/** px: one to the right and one down */
const plainDistance = 1.4

const readers = new Map<string, Reader>([
  ['w:rStyle', property => ({ styleId: property.attributes['w:val'] })],
  ['w:b', property => ({ bold: isOn(property) })],
  ['w:bCs', property => ({ complexBold: isOn(property) })],
  ['w:i', property => ({ italic: isOn(property) })],
  ['w:iCs', property => ({ complexItalic: isOn(property) })],
  ['w:caps', property => ({ caps: isOn(property) })],
  ['w:smallCaps', property => ({ smallCaps: isOn(property) })],
  ['w:strike', property => ({ strike: isOn(property) })],
  ['w:dstrike', property => ({ doubleStrike: isOn(property) })],
  ['w:vanish', property => ({ hidden: isOn(property) })],
  [
    'w:u',
    (property, palette) => ({
      underline: readLine(property),
      underlineColor: palette.color(property, 'w:color') ?? 'auto',
    }),
  ],
  ['w:color', (property, palette) => ({ color: palette.color(property) })],
  ['w:highlight', (property, palette) => ({ highlight: palette.highlight(property) })],
  ['w:shd', (property, palette) => ({ shading: palette.shading(property) })],
  ['w:sz', property => ({ size: readSize(property) })],
  ['w:szCs', property => ({ complexSize: readSize(property) })],
  ['w:spacing', property => ({ spacing: readSpacing(property) })],
  ['w:rFonts', (property, _palette, theme) => readFonts(property, theme)],
  ['w:vertAlign', property => ({ script: readScript(property) })],
  ['w:position', property => ({ raise: readPoints(property) })],
  ['w:outline', property => ({ outlined: isOn(property) })],
  ['w:emboss', property => ({ relief: isOn(property) })],
  ['w:imprint', property => ({ relief: isOn(property) })],
  ['w:kern', property => ({ kernedFrom: readPoints(property) })],
  ['w14:ligatures', ({ attributes }) => ({ ligatures: attributes['w14:val'] !== 'none' })],
  ['w:w', property => ({ stretch: readStretch(property) })],
  ['w:snapToGrid', property => ({ snapsToGrid: isOn(property) })],
  ['w:bdr', (property, palette) => ({ frame: readFrame(property, palette) })],
  ['w:em', ({ attributes }) => ({ emphasis: emphases.find(name => name === attributes['w:val']) })],
  ['w:rtl', property => ({ complex: isOn(property), runsLeft: isOn(property) })],
  ['w:cs', property => ({ complex: isOn(property) })],
  [
    'w:shadow',
    property => ({ shadow: { ...plainShadow, distance: isOn(property) ? plainDistance : 0 } }),
  ],
  ['w14:glow', (property, _palette, theme) => ({ glow: readGlow(property, theme) })],
  [
    'w14:shadow',
    (property, _palette, theme) => ({ shadow: readEffect(property, 'a:outerShdw', theme) }),
  ],
  ['w14:textOutline', (property, _palette, theme) => ({ edge: readEdge(property, theme) })],
  // Stands after the plain colour, which older programs show.
  ['w14:textFill', (property, _palette, theme) => readTextFill(property, theme)],
])

/** pt */
const [thinnestFrame, widestFrame] = [0.25, 6]
/** The width of a frame's line, in eighths of a point, where the file doesn't tell it. */
const usualEighths = 4

function readFrame(property: XmlElement, palette: Palette): RunProperties['frame'] {
  const { 'w:val': line = 'none', 'w:sz': eighths } = property.attributes
  const color = isNoLine(line) ? undefined : (palette.color(property, 'w:color') ?? 'auto')
  const width = (wholeNumber(eighths) ?? usualEighths) / 8
  return { color, width: clamp(width, thinnestFrame, widestFrame) }
}

/** A colour alone says nothing of the line. */
function readLine(property: XmlElement): Underline | undefined {
  const name = property.attributes['w:val']
  if (name === undefined) return undefined
  return isOn(property) ? readUnderline(name) : 'none'
}

export function readRunProperties(
  element: XmlElement | undefined,
  palette: Palette,
  theme: Theme,
): RunProperties {
  const result: RunProperties = {}
  if (!element) return result
  for (const property of elements(element)) {
    const reader = readers.get(property.name)
    if (reader) Object.assign(result, defined(reader(property, palette, theme)))
  }
  return result
}

/** Equal for elements that mean the same, whatever else (languages, revisions) they carry. */
export function runPropertiesKey(element: XmlElement): string {
  let key = ''
  for (const property of element.children) {
    if (typeof property !== 'string' && readers.has(property.name)) key += elementKey(property)
  }
  return key
}

function elementKey({ name, attributes, children }: XmlElement): string {
  let key = name
  for (const attribute in attributes) key += ` ${attribute}=${attributes[attribute]}`
  for (const child of children) if (typeof child !== 'string') key += `(${elementKey(child)})`
  return `${key};`
}

/**
 * What a style of another kind makes of the text: toggles that it has on flip those below, and those that it has off leave
 * them as they are. What the document's `defaults` switch on, no style switches off.
 */
export function overlayStyle(
  below: RunProperties,
  style: RunProperties,
  defaults: RunProperties,
): RunProperties {
  const result: RunProperties = { ...below, ...style }
  for (const toggle of toggles) {
    if (defaults[toggle]) result[toggle] = true
    else if (style[toggle] && below[toggle]) result[toggle] = false
    else if (style[toggle] === false) result[toggle] = below[toggle] ?? false
  }
  return result
}

/** pt; word processors take no larger letters */
const largestSize = 1638

/** pt; undefined for what can't be a size */
export function readSize(property: XmlElement): number | undefined {
  const size = readPoints(property)
  return size && size > 0 ? Math.min(size, largestSize) : undefined
}

/** pt. Files count in halves of one; some programs write a unit. */
function readPoints(property: XmlElement): number | undefined {
  const value = property.attributes['w:val']
  if (value && /[a-z]/.test(value)) return readLength(value)
  const count = wholeNumber(value)
  return count === undefined ? undefined : count / 2
}

/** Word processors stretch letters no further. */
const mostPercent = 600

function readStretch(property: XmlElement): number | undefined {
  const percent = wholeNumber(property.attributes['w:val'])
  return percent && percent > 0 ? Math.min(percent, mostPercent) / 100 : undefined
}

const readSpacing = (property: XmlElement) => readLength(property.attributes['w:val'])

/** pt */
function readLength(text: string | undefined): number | undefined {
  const twips = readTwips(text)
  return twips === undefined ? undefined : ptFromTwips(twips)
}

function readScript(property: XmlElement): RunProperties['script'] {
  const value = property.attributes['w:val']
  if (value === 'superscript') return 'super'
  return value === 'subscript' ? 'sub' : 'baseline'
}

function readFonts({ attributes }: XmlElement, theme: Theme): RunProperties {
  const themed = (name: string | undefined): string | undefined => {
    if (!name) return undefined
    const fonts: ThemeFonts = name.startsWith('major') ? theme.majorFonts : theme.minorFonts
    if (name.endsWith('EastAsia')) return fonts.eastAsia
    return name.endsWith('Bidi') ? fonts.complexScript : fonts.latin
  }
  return {
    latinFont: seenFont(
      themed(attributes['w:asciiTheme']) ??
        attributes['w:ascii'] ??
        themed(attributes['w:hAnsiTheme']) ??
        attributes['w:hAnsi'],
    ),
    // Themes name none where they leave it to the language.
    eastAsiaFont:
      seenFont(themed(attributes['w:eastAsiaTheme']) ?? attributes['w:eastAsia']) || undefined,
    complexFont: seenFont(themed(attributes['w:cstheme']) ?? attributes['w:cs']),
    fontHint: attributes['w:hint'],
  }
}
