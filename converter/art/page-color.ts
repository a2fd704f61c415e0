import type { Shape } from './shape.ts'
import { filledFlag, option } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'

/**
 * What the shape behind a text gives its pages, in six hex digits. Undefined for white ones, and for a picture or several
 * colours.
 */
export function pageColorOf({ options }: Shape): string | undefined {
  const color = options.number(option.fillColor)
  if (color === undefined || (options.number(option.fillType) ?? 0) !== 0) return undefined
  if (options.flag(option.fillFlags, filledFlag) === false) return undefined
  const hex = readStoredColor(color, options, [])
  return hex === 'ffffff' ? undefined : hex
}
