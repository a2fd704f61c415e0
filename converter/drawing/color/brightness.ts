import { parseHex } from './paint-color.ts'

/** How light a colour such as "#ffcc00" looks: 0 to 1. Eyes see green best, and blue least. */
export function brightnessOf(color: string): number {
  const [red, green, blue] = parseHex(color)
  return 0.3 * red + 0.59 * green + 0.11 * blue
}
