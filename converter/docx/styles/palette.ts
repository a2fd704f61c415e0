import { brightnessOf } from '../../drawing/color/brightness.ts'
import { fromHsl, mixTwo, parseHex, toHex, toHsl } from '../../drawing/color/paint-color.ts'
import type { Theme } from '../../drawing/theme.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { highlightColors } from './highlight-colors.ts'

/** "auto" is black, or white on a dark ground. */
export type TextColor = string

/** What the file's names for theme colours mean when its settings don't map them otherwise. */
const usualMapping = new Map([
  ['background1', 'lt1'],
  ['light1', 'lt1'],
  ['text1', 'dk1'],
  ['dark1', 'dk1'],
  ['background2', 'lt2'],
  ['light2', 'lt2'],
  ['text2', 'dk2'],
  ['dark2', 'dk2'],
  ['hyperlink', 'hlink'],
  ['followedHyperlink', 'folHlink'],
])

const mappingAttributes = new Map([
  ['background1', 'w:bg1'],
  ['text1', 'w:t1'],
  ['background2', 'w:bg2'],
  ['text2', 'w:t2'],
])

/** Turns the colours that text, shading and borders name into "#rrggbb". */
export class Palette {
  readonly #theme: Theme
  readonly #mapping: ReadonlyMap<string, string>

  constructor(theme: Theme, settings: XmlElement | undefined) {
    this.#theme = theme
    const mapped = childElement(settings, 'w:clrSchemeMapping')
    const mapping = new Map(usualMapping)
    for (const [name, attribute] of mappingAttributes) {
      const target = mapped?.attributes[attribute]
      if (target) mapping.set(name, usualMapping.get(target) ?? target)
    }
    this.#mapping = mapping
  }

  /** The colour in `w:val` or `w:color`, over which a theme colour wins. */
  color(property: XmlElement, attribute = 'w:val'): TextColor | undefined {
    const { attributes } = property
    const themed = this.#themeColor(
      attributes['w:themeColor'],
      attributes['w:themeTint'],
      attributes['w:themeShade'],
    )
    return themed ?? readHex(attributes[attribute])
  }

  highlight(property: XmlElement): string {
    return highlightColors.get(property.attributes['w:val'] ?? '') ?? 'none'
  }

  /** The one colour that comes nearest to a shading with its pattern; "none" lets the ground show. */
  shading(property: XmlElement): string {
    const { attributes } = property
    const pattern = attributes['w:val'] ?? 'clear'
    if (pattern === 'nil') return 'none'
    const fill =
      this.#themeColor(
        attributes['w:themeFill'],
        attributes['w:themeFillTint'],
        attributes['w:themeFillShade'],
      ) ?? readHex(attributes['w:fill'])
    const share = patternShare(pattern)
    if (share === 0) return fill === undefined || fill === 'auto' ? 'none' : fill
    const color = this.color(property, 'w:color')
    return mixTwo(
      fill === undefined || fill === 'auto' ? '#ffffff' : fill,
      color === undefined || color === 'auto' ? '#000000' : color,
      share,
    )
  }

  #themeColor(name: string | undefined, tint?: string, shade?: string): string | undefined {
    if (!name || name === 'none') return undefined
    const color = this.#theme.colors.get(this.#mapping.get(name) ?? name)
    if (!color) return undefined
    return changeLightness(color, readShare(tint), readShare(shade))
  }
}

/** Letters of the colour "auto" are white on a ground that is less light, of 255. */
const leastLight = 96

export function isDark(color: string): boolean {
  return brightnessOf(color) * 255 < leastLight
}

function readHex(text: string | undefined): TextColor | undefined {
  if (text === 'auto') return 'auto'
  return text && /^#?[0-9a-f]{6}$/i.test(text) ? `#${text.slice(-6).toLowerCase()}` : undefined
}

/** "80" (hexadecimal) is about a half. All of the colour where nothing is said. */
function readShare(text: string | undefined): number {
  const value = Number.parseInt(text ?? 'ff', 16)
  return Number.isNaN(value) ? 1 : Math.min(value, 255) / 255
}

/** How much of a pattern its foreground colour covers: "pct25" a quarter, thin stripes a fifth and others about a third. */
function patternShare(pattern: string): number {
  if (pattern === 'clear') return 0
  if (pattern === 'solid') return 1
  const percent = /^pct(\d+)$/.exec(pattern)
  if (percent) return Math.min(Number(percent[1]), 100) / 100
  return pattern.startsWith('thin') ? 0.2 : 0.35
}

/** A tint moves the colour's lightness towards white, a shade towards black; hue and saturation stay. */
function changeLightness(color: string, tint: number, shade: number): string {
  if (tint === 1 && shade === 1) return color
  const [hue, saturation, lightness] = toHsl(parseHex(color))
  const changed = shade === 1 ? lightness * tint + 1 - tint : lightness * shade
  return toHex(fromHsl([hue, saturation, changed]))
}
