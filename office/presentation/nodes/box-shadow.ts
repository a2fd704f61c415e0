import { isPaintColor } from '#office/drawing/paint-color.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** A box's shadow. Lengths in px, `x` and `y` along the box's own sides. */
export interface BoxShadow {
  readonly x: number
  readonly y: number
  /** how far its edge fades */
  readonly blur: number
  /** how far the line around the box reaches outside, which adds to the shadow */
  readonly spread?: number
  readonly color: string
  /** radii of the corners of a rectangle that fills the box; absent for other outlines, and where one can see through */
  readonly corner?: { readonly x: number; readonly y: number }
}

const length = AttrSpec.create({ default: 0, normalizer: 'number' })

export const boxShadowAttr = AttrSpec.createOptional({
  deep: {
    x: length,
    y: length,
    blur: length,
    spread: AttrSpec.createOptional({ normalizer: 'number' }),
    color: AttrSpec.create({ default: '#000000' }),
    corner: AttrSpec.createOptional({ deep: { x: length, y: length } }),
  },
})

/**
 * CSS for a box that throws a shadow. A filter finds the outline by itself, but has the browser draw the box
 * twice and blur it whenever a part of it scrolls into view: most boxes do with a plain shadow.
 */
export function shadowStyle({ attrs }: Node): Record<string, string> {
  const shadow = attrs.shadow as BoxShadow | undefined
  if (!shadow || !isPaintColor(shadow.color)) return {}
  const { x, y, spread = 0, color, corner } = shadow
  const blur = Math.max(0, shadow.blur)
  // A filter takes the standard deviation of the blur, which is half its length.
  if (!corner) return { filter: `drop-shadow(${x}px ${y}px ${blur / 2}px ${color})` }
  return {
    'box-shadow': `${x}px ${y}px ${blur}px ${spread}px ${color}`,
    'border-radius': `${corner.x}px / ${corner.y}px`,
  }
}
