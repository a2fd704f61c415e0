import { hexDigits } from '#common/hex-digits.ts'
import { option } from './option-numbers.ts'
import type { ShapeOptions } from './shape-options.ts'

/** The bits of a colour that say what its lower bytes are, if they aren't red, green and blue. */
const inScheme = 0x0800_0000
const ofShape = 0x1000_0000
/** Up to this one, the highest byte says how screens with few colours show a plain one. */
const highestPlain = 2

/** The other colours of its shape that a colour may refer to, by number */
const ownColors: ReadonlyMap<number, number> = new Map([
  [0xf0, option.fillColor],
  [0xf1, option.lineColor],
  [0xf2, option.lineColor],
  [0xf4, option.fillColor],
  [0xf5, option.fillBackColor],
  [0xf7, option.fillColor],
])

type Change = (channel: number, amount: number) => number

/** What is done to the colour that another one refers to, by number: it gets darker, lighter and so on. */
const changes: readonly (Change | undefined)[] = [
  undefined,
  (channel, amount) => (channel * amount) / 255,
  (channel, amount) => 255 - ((255 - channel) * amount) / 255,
  (channel, amount) => channel + amount,
  (channel, amount) => channel - amount,
  (channel, amount) => amount - channel,
  (channel, amount) => (channel < amount ? 0 : 255),
]

/**
 * "rrggbb" for a colour as shapes store it. `scheme` has the colours that files name by number. Undefined
 * for one of the system, which differs from computer to computer.
 */
export function readStoredColor(
  value: number,
  options: ShapeOptions,
  scheme: readonly string[],
): string | undefined {
  if (value & inScheme) return scheme[value & 255]
  if (!(value & ofShape))
    return value >>> 24 <= highestPlain ? channelsToHex(channelsOf(value)) : undefined
  const own = ownColors.get(value & 255)
  const base = own === undefined ? undefined : options.number(own)
  // A colour may name another one, which names none again.
  if (base === undefined || base & ofShape) return undefined
  const color = readStoredColor(base, options, scheme)
  const change = changes[(value >> 8) & 15]
  if (!color || !change) return color
  const amount = (value >> 16) & 255
  const channels = color.match(/../g)!.map(channel => Number.parseInt(channel, 16))
  return channelsToHex(channels.map(channel => change(channel, amount)))
}

function channelsOf(value: number): number[] {
  return [value & 255, (value >> 8) & 255, (value >> 16) & 255]
}

function channelsToHex(channels: readonly number[]): string {
  return hexDigits(channels.map(channel => Math.max(0, Math.min(255, Math.round(channel)))))
}
