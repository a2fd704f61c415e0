import { positiveModulo } from '#common/positive-modulo.ts'
import { fromHsl, fromLight, type Rgb, toHsl, toLight, toShare } from './paint-color.ts'

/** A colour on its way through the changes that a file lists for it. */
export interface TransformedColor {
  readonly rgb: Rgb
  readonly opacity: number
}

/** `value` is a share: 1 for 100 %. */
type Transform = (color: TransformedColor, value: number) => TransformedColor

type Change = (part: number, value: number) => number
const set: Change = (_, value) => value
const modulate: Change = (part, value) => part * value
const offset: Change = (part, value) => part + value

const mapParts = (
  [red, green, blue]: Rgb,
  change: (part: number, at: 0 | 1 | 2) => number,
): Rgb => [change(red, 0), change(green, 1), change(blue, 2)]

const changeRgb =
  (change: (rgb: Rgb, value: number) => Rgb): Transform =>
  (color, value) => ({ ...color, rgb: change(color.rgb, value) })

/**
 * Keeps a changed hue, saturation and luminance in their ranges. Saturation has no upper end: what it makes of red, green
 * and blue is limited afterwards.
 */
const limitHsl = [
  (hue: number) => positiveModulo(hue, 1),
  (saturation: number) => Math.max(0, saturation),
  toShare,
] as const

const changeHsl = (at: 0 | 1 | 2, change: Change): Transform =>
  changeRgb((rgb, value) => {
    const hsl: [number, number, number] = [...toHsl(rgb)]
    hsl[at] = limitHsl[at](change(hsl[at], value))
    return mapParts(fromHsl(hsl), toShare)
  })

const changeLight = (change: Change, only?: 0 | 1 | 2): Transform =>
  changeRgb((rgb, value) =>
    mapParts(rgb, (part, at) =>
      only === undefined || only === at ? fromLight(toShare(change(toLight(part), value))) : part,
    ),
  )

const changeOpacity =
  (change: Change): Transform =>
  (color, value) => ({ ...color, opacity: toShare(change(color.opacity, value)) })

/** The three elements that change a part of a colour: one sets it, one multiplies it, and one adds to it. */
const family = (name: string, make: (change: Change) => Transform): [string, Transform][] => [
  [name, make(set)],
  [`${name}Mod`, make(modulate)],
  [`${name}Off`, make(offset)],
]

/** The changes that files may make to colours, by the element's name without prefix. */
export const colorTransforms: ReadonlyMap<string, Transform> = new Map<string, Transform>([
  ...family('alpha', changeOpacity),
  ...family('hue', change => changeHsl(0, change)),
  ...family('sat', change => changeHsl(1, change)),
  ...family('lum', change => changeHsl(2, change)),
  ...family('red', change => changeLight(change, 0)),
  ...family('green', change => changeLight(change, 1)),
  ...family('blue', change => changeLight(change, 2)),
  ['shade', changeLight(modulate)],
  ['tint', changeLight((light, value) => light * value + 1 - value)],
  ['gamma', changeRgb(rgb => mapParts(rgb, fromLight))],
  ['invGamma', changeRgb(rgb => mapParts(rgb, toLight))],
  ['inv', changeLight(light => 1 - light)],
  ['comp', changeHsl(0, hue => hue + 0.5)],
  [
    'gray',
    changeRgb(([r, g, b]) => {
      // The shares that red, green and blue have in the brightness of white.
      const light = 0.2126 * toLight(r) + 0.7152 * toLight(g) + 0.0722 * toLight(b)
      const part = fromLight(light)
      return [part, part, part]
    }),
  ],
])
