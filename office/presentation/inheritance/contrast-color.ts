import { seenBrightness } from '#common/seen-brightness.ts'

export type ContrastColor = '000000' | 'ffffff'

/**
 * The grey, of 255, that gives off half as much light as white: screens show a channel's value to the power of 2.2. Black
 * stands out from brighter colours, white from all others.
 */
const halfLight = 186

/** Black or white, whichever stands out from the colour (six hexadecimal digits) on a white page. */
export function contrastColor(color = '', opacity: unknown = 1): ContrastColor {
  const value = Number.parseInt(color, 16)
  if (!(value >= 0)) return '000000'
  const share = Number(opacity)
  const blend = (channel: number) => Math.round(channel * share + 255 * (1 - share))
  const red = blend((value >> 16) & 255)
  const green = blend((value >> 8) & 255)
  const blue = blend(value & 255)
  return seenBrightness(red, green, blue) > halfLight ? '000000' : 'ffffff'
}
