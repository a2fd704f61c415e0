import { colord, extend } from 'colord'
import names from 'colord/plugins/names'
import { localName } from '../../xml/local-name.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger, readShare } from '../read-values.ts'
import type { Theme } from '../theme.ts'
import { wholeTurn } from '../units.ts'
import { colorTransforms, type TransformedColor } from './color-transforms.ts'
import { fromHsl, fromLight, type PaintColor, parseHex, type Rgb, toHex } from './paint-color.ts'

// Only with this does `colord` know colours by their names.
extend([names])

/** What the colours of a file refer to. */
export interface ColorSource {
  readonly theme: Theme
  /** Which of the theme's colours a document means by "tx1", "bg1", … when it isn't the usual one. */
  readonly aliases?: ReadonlyMap<string, string>
  /** the colour of the shape that uses a style of the theme */
  readonly placeholder?: PaintColor
}

const usualAliases: ReadonlyMap<string, string> = new Map([
  ['tx1', 'dk1'],
  ['bg1', 'lt1'],
  ['tx2', 'dk2'],
  ['bg2', 'lt2'],
])

/** Reads the colour that stands in an element, such as `a:srgbClr` in `a:solidFill`. */
export function readColor(
  parent: XmlElement | undefined,
  source: ColorSource,
): PaintColor | undefined {
  if (!parent) return undefined
  for (const element of elements(parent)) {
    const start = readBaseColor(element, source)
    if (start) return transform(start, element)
  }
  return undefined
}

/** A colour by its name in CSS, or as three or six hexadecimal digits. Undefined for a transparent one. */
export function readPlainColor(text: string | undefined): string | undefined {
  if (!text) return undefined
  const color = colord(/^([\da-f]{3}|[\da-f]{6})$/i.test(text) ? `#${text}` : text)
  return color.isValid() && color.alpha() > 0 ? color.alpha(1).toHex() : undefined
}

function transform(start: TransformedColor, element: XmlElement): PaintColor {
  let color = start
  for (const child of elements(element)) {
    const change = colorTransforms.get(localName(child))
    if (!change) continue
    // `hueMod` isn't among them: it is a factor.
    const isAngle = child.name.endsWith(':hue') || child.name.endsWith(':hueOff')
    const value = isAngle
      ? readInteger(child.attributes.val) / wholeTurn
      : readShare(child.attributes.val)
    color = change(color, value)
  }
  return { color: toHex(color.rgb), opacity: color.opacity }
}

function readBaseColor(element: XmlElement, source: ColorSource): TransformedColor | undefined {
  const { attributes } = element
  switch (element.name) {
    case 'a:srgbClr':
      return opaque(readPlainColor(attributes.val))
    case 'a:sysClr':
      return opaque(readPlainColor(attributes.lastClr) ?? systemColor(attributes.val))
    case 'a:prstClr':
      return opaque(readPlainColor(presetName(attributes.val)))
    case 'a:schemeClr':
      return schemeColor(attributes.val, source)
    case 'a:hslClr':
      return {
        rgb: fromHsl([
          readInteger(attributes.hue) / wholeTurn,
          readShare(attributes.sat),
          readShare(attributes.lum),
        ]),
        opacity: 1,
      }
    case 'a:scrgbClr': {
      const part = (text: string | undefined) => fromLight(readShare(text))
      const rgb: Rgb = [part(attributes.r), part(attributes.g), part(attributes.b)]
      return { rgb, opacity: 1 }
    }
    default:
      return undefined
  }
}

function opaque(color: string | undefined): TransformedColor | undefined {
  return color ? { rgb: parseHex(color), opacity: 1 } : undefined
}

/** For files that don't say which colour it was on their author's screen (`lastClr`). */
const systemColor = (name: string | undefined) =>
  name === 'window' || name === 'highlightText' ? '#ffffff' : '#000000'

/** Office files shorten some of the names: "dkBlue", "ltGray", "medAquamarine". */
const presetName = (name = '') =>
  name
    .replace(/^dk/, 'dark')
    .replace(/^lt/, 'light')
    .replace(/^med(?!ium)/, 'medium')
    .toLowerCase()

function schemeColor(name = '', source: ColorSource): TransformedColor | undefined {
  if (name === 'phClr') {
    const { placeholder } = source
    return placeholder && { rgb: parseHex(placeholder.color), opacity: placeholder.opacity }
  }
  const own = source.aliases?.get(name) ?? usualAliases.get(name) ?? name
  return opaque(source.theme.colors.get(own))
}
