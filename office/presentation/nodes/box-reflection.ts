import { clamp } from 'es-toolkit'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** The mirror image of a box on the ground below it. */
export interface BoxReflection {
  /** px between the two */
  readonly distance: number
  /** 0 to 1, at its upper end; it fades from there on */
  readonly opacity: number
  /** share of the box that is seen in it */
  readonly reach: number
}

const number = AttrSpec.create({ default: 0, normalizer: 'number' })

export const boxReflectionAttr = AttrSpec.createOptional({
  deep: { distance: number, opacity: number, reach: number },
})

/** CSS for such a box. Browsers that can't reflect leave it out. */
export function reflectionStyle({ attrs }: Node): Record<string, string> {
  const reflection = attrs.reflection as BoxReflection | undefined
  if (!reflection) return {}
  const { distance, opacity, reach } = reflection
  const seen = `rgba(0, 0, 0, ${clamp(opacity, 0, 1)}), transparent ${clamp(reach, 0, 1) * 100}%`
  return { '-webkit-box-reflect': `below ${distance}px linear-gradient(to top, ${seen})` }
}
