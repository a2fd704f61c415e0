import { type Colord, colord, extend } from 'colord'
import names from 'colord/plugins/names'

extend([names])

/** Red, green and blue from 0 to 255 */
export interface Rgb {
  readonly r: number
  readonly g: number
  readonly b: number
}

export interface Hsv {
  /** degrees, from 0 to 360 */
  readonly hue: number
  /** percent, as `value` */
  readonly saturation: number
  readonly value: number
}

/** A colour text with an opacity from 0 to 1 */
export interface ColorOption {
  readonly color: string
  readonly alpha: number
}

/** Nothing for a text that is no colour. */
export function readColor(text: string): Colord | undefined {
  const color = colord(text.trim())
  return color.isValid() ? color : undefined
}

/** "#" and six upper-case digits, without the opacity */
export function toHex(color: string | Rgb): string {
  return colord(color).alpha(1).toHex().toUpperCase()
}

/** For the style of an element; white where there is no colour, black for a text that is none. */
export function toPaint({ color, alpha }: Partial<ColorOption>): string {
  return colord(color || '#FFFFFF')
    .alpha(alpha ?? 1)
    .toRgbString()
}

/** Unrounded, so that a colour comes back from it unchanged. */
export function toHsv({ r, g, b }: Rgb): Hsv {
  const max = Math.max(r, g, b)
  const range = max - Math.min(r, g, b)
  return {
    hue: range === 0 ? 0 : 60 * hueSector({ r, g, b }, max, range),
    saturation: max === 0 ? 0 : (range / max) * 100,
    value: (max / 255) * 100,
  }
}

/** From 0, red, over 2, green, and 4, blue, to 6, red again */
function hueSector({ r, g, b }: Rgb, max: number, range: number): number {
  if (max === r) return ((g - b) / range + 6) % 6
  return max === g ? (b - r) / range + 2 : (r - g) / range + 4
}

export function toRgb({ hue, saturation, value }: Hsv): Rgb {
  // All three channels lose and gain light along the same curve, each a third of the circle after the other.
  const channel = (offset: number) => {
    const sector = (offset + hue / 60) % 6
    const loss = Math.max(0, Math.min(sector, 4 - sector, 1))
    return Math.round(255 * (value / 100) * (1 - (saturation / 100) * loss))
  }
  return { r: channel(5), g: channel(3), b: channel(1) }
}
