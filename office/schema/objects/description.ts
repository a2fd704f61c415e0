import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'

/** What the author says that a picture, shape or chart shows, for those who don't see it. */
export const description = AttrSpec.createOptional({ empty_value: '' })

export function describedAs(node: Node): RenderAttrs {
  const alt = node.getAttrValue<string>('alt')
  return alt ? { role: 'img', 'aria-label': alt } : {}
}
