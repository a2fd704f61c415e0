import { clamp } from 'es-toolkit'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'

/** px. In a wider blur nothing is seen of a letter's shadow, and browsers would still work it out for each piece of a line. */
const mostBlur = 20

const length = new AttrSpec({ default: 0, normalizer: 'number' })

export const shadowAttrs = {
  /** the colour, with its opacity */
  value: new AttrSpec({
    default: '#000000ff',
    normalizer: value => normalizeColor(value, { format: 'hexa' }),
  }),
  /** px to the right */
  x: length,
  /** px down */
  y: length,
  /** px over which its edge fades */
  blur: length,
} satisfies AttrMap

/** The shadow that letters throw on the ground behind them. */
export class TextShadowType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'TextShadow'
  }

  override get attrs(): AttrMap {
    return shadowAttrs
  }

  override get cssName(): string {
    return 'text-shadow'
  }

  override get cssDefaultValue(): string {
    return 'none'
  }

  override getCssValue({ attrs: { value, x, y, blur } }: Mark): string {
    return `${x}px ${y}px ${clamp(Number(blur), 0, mostBlur)}px ${value}`
  }
}
