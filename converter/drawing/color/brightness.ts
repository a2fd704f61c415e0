import { seenBrightness } from '#common/seen-brightness.ts'
import { parseHex } from './paint-color.ts'

/** How light a colour such as "#ffcc00" looks: 0 to 1. */
export function brightnessOf(color: string): number {
  const [red, green, blue] = parseHex(color)
  return seenBrightness(red, green, blue)
}
