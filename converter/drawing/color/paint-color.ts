import { hexDigits } from '#common/hex-digits.ts'

export interface PaintColor {
  /** "#rrggbb" */
  readonly color: string
  /** 0 to 1 */
  readonly opacity: number
}

/** Red, green and blue, 0 to 1, as they are written: not in proportion to the light they give. */
export type Rgb = readonly [red: number, green: number, blue: number]

/** Hue in turns, saturation and luminance, 0 to 1. */
export type Hsl = readonly [hue: number, saturation: number, luminance: number]

export function parseHex(color: string): Rgb {
  const value = Number.parseInt(color.slice(1, 7), 16)
  return [(value >> 16) / 255, ((value >> 8) & 255) / 255, (value & 255) / 255]
}

export const toHex = (rgb: Rgb): string =>
  `#${hexDigits(rgb.map(part => Math.round(toShare(part) * 255)))}`

/** The nearest number from 0 to 1. */
export const toShare = (value: number): number => Math.min(1, Math.max(0, value || 0))

export function toHsl([r, g, b]: Rgb): Hsl {
  const max = Math.max(r, g, b)
  const min = Math.min(r, g, b)
  const spread = max - min
  const luminance = (max + min) / 2
  if (!spread) return [0, 0, luminance]
  const sector =
    max === r ? (g - b) / spread + 6 : max === g ? (b - r) / spread + 2 : (r - g) / spread + 4
  return [(sector / 6) % 1, spread / (1 - Math.abs(2 * luminance - 1)), luminance]
}

/** By the formula with which CSS defines `hsl()`. */
export function fromHsl([hue, saturation, luminance]: Hsl): Rgb {
  const reach = saturation * Math.min(luminance, 1 - luminance)
  const part = (offset: number) => {
    const k = (offset + hue * 12) % 12
    return luminance - reach * Math.max(-1, Math.min(k - 3, 9 - k, 1))
  }
  return [part(0), part(8), part(4)]
}

/** How much light a part of a colour gives, as sRGB defines it, and the part that gives so much light. */
export const toLight = (part: number): number =>
  part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
export const fromLight = (light: number): number =>
  light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055

/** "#rrggbb", with two more digits for a colour that is seen through. */
export function cssColor({ color, opacity }: PaintColor): string {
  const alpha = Math.round(opacity * 255)
  return alpha >= 255 ? color : color + hexDigits([alpha])
}

/** The colour that `cssColor` wrote. */
export const paintOfCss = (color: string): PaintColor => ({
  color: color.slice(0, 7),
  opacity: color.length > 7 ? Number.parseInt(color.slice(7, 9), 16) / 255 : 1,
})

/** `color` on `ground`, of which it covers that share. */
export function mixTwo(ground: string, color: string, share: number): string {
  const parts = [
    { color: ground, opacity: 1, weight: 1 - share },
    { color, opacity: 1, weight: share },
  ]
  return mixColors(parts).color
}

/** Mixes colours in proportion to their weights. */
export function mixColors(parts: readonly (PaintColor & { weight: number })[]): PaintColor {
  const total = parts.reduce((sum, { weight }) => sum + weight, 0) || 1
  const sum = [0, 0, 0]
  let opacity = 0
  for (const part of parts) {
    const share = part.weight / total
    parseHex(part.color).forEach((value, at) => {
      sum[at]! += value * share
    })
    opacity += part.opacity * share
  }
  return { color: toHex([sum[0]!, sum[1]!, sum[2]!]), opacity }
}
