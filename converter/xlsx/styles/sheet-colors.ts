import { usualPalette } from '#common/number-format/usual-palette.ts'
import { fromHsl, parseHex, toHex, toHsl } from '../../drawing/color/paint-color.ts'
import type { Theme } from '../../drawing/theme.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'

/** By number; the light and dark pairs stand in another order than in the theme's own list. */
const themeColors = [
  'lt1',
  'dk1',
  'lt2',
  'dk2',
  'accent1',
  'accent2',
  'accent3',
  'accent4',
  'accent5',
  'accent6',
  'hlink',
  'folHlink',
]

/** The numbers from 0 to 7 mean the same colours as those from 8 to 15, with which the palette begins. */
const repeatedColors = 8

/** The number of the colour behind all cells */
const windowGround = 65

/** Reads the colours of a workbook, each to "#rrggbb". */
export class SheetColors {
  readonly #theme: Theme
  readonly #palette: readonly string[]

  constructor(theme: Theme, styleSheet: XmlElement | undefined) {
    this.#theme = theme
    const own = childrenNamed(
      descendant(styleSheet, 's:colors', 's:indexedColors'),
      's:rgbColor',
    ).map(({ attributes }) => readRgb(attributes.rgb))
    this.#palette = usualPalette.map((color, at) => own[at + repeatedColors] ?? `#${color}`)
  }

  /** Undefined for a colour that the program chooses, and for none. */
  read(color: XmlElement | undefined): string | undefined {
    if (!color) return undefined
    const { rgb, theme, indexed, tint } = color.attributes
    const base = readRgb(rgb) ?? this.#ofTheme(theme) ?? this.#ofPalette(indexed)
    return base && applyTint(base, Number(tint) || 0)
  }

  readIn(parent: XmlElement | undefined, name: string): string | undefined {
    return this.read(childElement(parent, name))
  }

  /** Of a line around a cell. Undefined where none is drawn. */
  ofLine(line: XmlElement | undefined): string | undefined {
    const { style = 'none' } = line?.attributes ?? {}
    return style === '' || style === 'none'
      ? undefined
      : (this.readIn(line, 's:color') ?? '#000000')
  }

  /** One of the theme's colours by its number, lighter or darker. */
  ofTheme(index: number, tint = 0): string {
    return applyTint(this.#ofTheme(String(index)) ?? '#000000', tint)
  }

  #ofTheme(index: string | undefined): string | undefined {
    return index === undefined
      ? undefined
      : this.#theme.colors.get(themeColors[Number(index)] ?? '')
  }

  #ofPalette(index: string | undefined): string | undefined {
    if (index === undefined) return undefined
    const number = Number(index)
    if (number === windowGround) return '#ffffff'
    return this.#palette[number < repeatedColors ? number : number - repeatedColors]
  }
}

function readRgb(text: string | undefined): string | undefined {
  const digits = /^(?:[\da-f]{2})?([\da-f]{6})$/i.exec(text ?? '')?.[1]
  return digits && `#${digits.toLowerCase()}`
}

/** From -1, black, to 1, white. */
function applyTint(color: string, tint: number): string {
  if (tint === 0) return color
  const [hue, saturation, luminance] = toHsl(parseHex(color))
  const share = Math.max(-1, Math.min(1, tint))
  const changed = share < 0 ? luminance * (1 + share) : luminance * (1 - share) + share
  return toHex(fromHsl([hue, saturation, changed]))
}
