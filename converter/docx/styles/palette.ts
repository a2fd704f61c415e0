import { brightnessOf } from '../../drawing/color/brightness.ts'
import type { Theme } from '../../drawing/theme.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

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

const highlights = new Map([
  ['black', '#000000'],
  ['blue', '#0000ff'],
  ['cyan', '#00ffff'],
  ['green', '#00ff00'],
  ['magenta', '#ff00ff'],
  ['red', '#ff0000'],
  ['yellow', '#ffff00'],
  ['white', '#ffffff'],
  ['darkBlue', '#000080'],
  ['darkCyan', '#008080'],
  ['darkGreen', '#008000'],
  ['darkMagenta', '#800080'],
  ['darkRed', '#800000'],
  ['darkYellow', '#808000'],
  ['darkGray', '#808080'],
  ['lightGray', '#c0c0c0'],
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
    return highlights.get(property.attributes['w:val'] ?? '') ?? 'none'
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
    return mix(
      fill === undefined || fill === 'auto' ? '#ffffff' : fill,
      color === undefined || color === 'auto' ? '#000000' : color,
      share,
    )
  }

  #themeColor(name: string | undefined, tint?: string, shade?: string): string | undefined {
    if (!name || name === 'none') return undefined
    const color = this.#theme.colors.get(this.#mapping.get(name) ?? name)
    if (!color) return undefined
    return changeLightness(color, readByte(tint), readByte(shade))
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

function readByte(text: string | undefined): number {
  const value = Number.parseInt(text ?? 'ff', 16)
  return Number.isNaN(value) ? 1 : Math.min(value, 255) / 255
}

/** How much of a pattern its foreground colour covers: "pct25" a quarter, stripes about a third. */
function patternShare(pattern: string): number {
  if (pattern === 'clear') return 0
  if (pattern === 'solid') return 1
  const percent = /^pct(\d+)$/.exec(pattern)
  if (percent) return Math.min(Number(percent[1]), 100) / 100
  return pattern.startsWith('thin') ? 0.2 : 0.35
}

function channels(color: string): [number, number, number] {
  const value = Number.parseInt(color.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

function hex(red: number, green: number, blue: number): string {
  const value = (Math.round(red) << 16) | (Math.round(green) << 8) | Math.round(blue)
  return `#${value.toString(16).padStart(6, '0')}`
}

function mix(ground: string, color: string, share: number): string {
  const below = channels(ground)
  const above = channels(color)
  return hex(
    below[0] + (above[0] - below[0]) * share,
    below[1] + (above[1] - below[1]) * share,
    below[2] + (above[2] - below[2]) * share,
  )
}

/** A tint moves the colour's lightness towards white, a shade towards black; hue and saturation stay. */
function changeLightness(color: string, tint: number, shade: number): string {
  if (tint === 1 && shade === 1) return color
  const [red, green, blue] = channels(color)
  const high = Math.max(red, green, blue) / 255
  const low = Math.min(red, green, blue) / 255
  const lightness = (high + low) / 2
  const changed = shade === 1 ? lightness * tint + 1 - tint : lightness * shade
  // With hue and saturation fixed, every channel's distance from the lightness scales alike.
  const room = (value: number) => Math.min(value, 1 - value)
  const scale = room(lightness) === 0 ? 0 : room(changed) / room(lightness)
  const move = (channel: number) => (changed + (channel / 255 - lightness) * scale) * 255
  return hex(move(red), move(green), move(blue))
}
