import { mixColors } from '../drawing/color/paint-color.ts'
import { filledFlag, fillTypes, option } from './option-numbers.ts'
import type { Shape } from './shape.ts'
import { readStoredColor } from './stored-color.ts'

/**
 * The colour of a text's pages in six hex digits, from the shape behind them. Pages have one colour: several are mixed.
 * Undefined for white pages, and for a picture.
 */
export function pageColorOf({ options }: Shape): string | undefined {
  const type = options.number(option.fillType) ?? fillTypes.solid
  if (type === fillTypes.texture || type === fillTypes.picture) return undefined
  if (options.flag(option.fillFlags, filledFlag) === false) return undefined
  const colorAt = (id: number) => {
    const color = options.number(id)
    return color === undefined ? undefined : readStoredColor(color, options, [])
  }
  const first = colorAt(option.fillColor)
  // Gradients and patterns have two.
  const last = type === fillTypes.solid ? first : colorAt(option.fillBackColor)
  if (first === undefined && last === undefined) return undefined
  const parts = [first, last].map(hex => ({ color: `#${hex ?? 'ffffff'}`, opacity: 1, weight: 1 }))
  const hex = mixColors(parts).color.slice(1)
  return hex === 'ffffff' ? undefined : hex
}
