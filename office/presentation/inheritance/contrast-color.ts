import { seenBrightness } from '#common/seen-brightness.ts'

export type ContrastColor = '000000' | 'ffffff'

/** Black stands out better than white from what is brighter, of 255. */
const darkestLight = 186

/** Black or white, whichever stands out from the colour (six hexadecimal digits) on a white page. */
export function contrastColor(color = '', opacity: unknown = 1): ContrastColor {
  const value = Number.parseInt(color, 16)
  if (!(value >= 0)) return '000000'
  const share = Number(opacity)
  const blend = (channel: number) => Math.round(channel * share + 255 * (1 - share))
  const red = blend((value >> 16) & 255)
  const green = blend((value >> 8) & 255)
  const blue = blend(value & 255)
  return seenBrightness(red, green, blue) > darkestLight ? '000000' : 'ffffff'
}
