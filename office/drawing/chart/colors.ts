import { isPaintColor } from '../paint-color.ts'

/** "#RRGGBBAA" as the rgba() text that a canvas of any age reads; every other colour as it is. */
export function parseHexColor(color: string): string {
  if (!/^#[\da-f]{8}$/i.test(color)) return color
  const [red, green, blue, alpha = 0] = [1, 3, 5, 7].map(at =>
    Number.parseInt(color.slice(at, at + 2), 16),
  )
  return `rgba(${red},${green},${blue},${Math.round((alpha / 255) * 100) / 100})`
}

/** What is painted where there is no colour. */
export const unseenColor = '#FFFFFF00'

/** The stored colour if it is one: of anything else the chart library might load a picture. */
export function colorOr(fallback: string, stored: unknown): string {
  return isPaintColor(stored) ? stored : fallback
}
