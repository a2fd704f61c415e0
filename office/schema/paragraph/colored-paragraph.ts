import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { paragraphState } from '../node-state.ts'
import { directionOf } from './direction.ts'
import { BasicParagraph } from './paragraph.ts'

export const coloredAttrs = {
  backgroundColor: AttrSpec.createOptional({ empty_value: 'transparent' }),
} satisfies AttrMap

/** A paragraph that may stand on a colour. */
export class ColoredParagraph extends BasicParagraph {
  override get cssAttrs(): AttrMap {
    return { ...super.cssAttrs, ...coloredAttrs }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    const color = this.getCssAttrs(node).backgroundColor
    if (!color) return rendered
    return addInlineStyle(
      rendered,
      options.target === 'clipboard' ? ground(color) : pageGround(node, color),
    )
  }

  override parseAttrsFromParser(
    attrs: AttrValues,
    parser: RunningParse,
    context: ParseContext,
  ): AttrValues {
    const parsed = super.parseAttrsFromParser(attrs, parser, context)
    const color = parser.getMarkValue('background_color')
    return color ? { ...parsed, backgroundColor: color } : parsed
  }
}

const ground = (color: string): Record<string, string> => ({ 'background-color': color })

/**
 * The paragraph's colour on pages. It lies behind the lines and the marker alone, though the paragraph's element is as wide
 * as the text around it. And it reaches below the next paragraph: browsers smooth the edges of enlarged blocks, which would
 * leave a light line between two dark ones. Only the picture of a border can do both.
 */
function pageGround(node: Node, color: string): Record<string, string> {
  const { parent_text_rect_info: room, text_rect_info: lines } = paragraphState(node)
  // The value goes into a longer CSS text, in which anything but a colour could be an address to load.
  const paint = normalizeColor(color, { simple: true })
  if (!room || !lines || !paint || paint === 'transparent') return ground(color)
  const first = paragraphState(node).first_text_rect_info ?? lines
  // px by which the first line begins before the others, as one with a marker does
  const hanging = Math.max(0, lines.left - first.left)
  const align = String(paragraphState(node).css_attrs?.textAlign ?? 'left')
  const isMirrored = hanging > 0 && directionOf(node, node.textDescendants(), align) === 'rtl'
  const start = lines.left - room.left - (isMirrored ? 0 : hanging)
  const end = room.left + room.width - lines.left - lines.width - (isMirrored ? hanging : 0)
  const [left, right] = [Math.max(0, start), Math.max(0, end)]
  const inside = `transparent ${left}px, ${paint} ${left}px calc(100% - ${right}px), transparent 0`
  const outside = `0 ${Math.max(0, -end)}px var(--orli-o-below-ground, 0) ${Math.max(0, -start)}px`
  return { 'border-image': `linear-gradient(to right, ${inside}) 0 fill / 0 / ${outside}` }
}
