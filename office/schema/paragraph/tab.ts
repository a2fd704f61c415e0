/*
 * Draws a tab as an empty `span` for display and as one with four spaces for copying. Both start
 * from the same rendered attributes, which carry the inline-block style and the decoration lines.
 * The copy also gets the `data-orli-schema` value that `matchDOMTag` looks for, so a copied tab
 * can be parsed as a tab again.
 */
import { filterSet } from '#office/model/marks/mark-set.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { NonTextInlineType } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { underlineLook } from '../marks/text-decorations.ts'

/** Goes on at the paragraph's next tab stop. The layout gives it its width. */
export class TabType extends NonTextInlineType {
  static override getSelfPropertyName(): string {
    return 'Tab'
  }

  override getAltText(): string {
    return '\t'
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'span[data-orli-schema="tab"]': (dom, context) => this.parseDOM(dom, context) }
  }

  /** An inline block doesn't take on the lines of the text around it, so it gets its own. */
  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    // The underline is looked for among the decoration marks alone. Its look is spread last, so it
    // wins where both set the same property, and without an underline the spread adds nothing.
    const lines = filterSet(node.marks, ({ type }) => type.is('TextDecoration'))
    const underline = lines.find(({ type }) => type.is('Underline'))
    return addInlineStyle(super.renderAttrsDom(attrs, node, options), {
      display: 'inline-block',
      ...setToStyle(lines),
      ...(underline && underlineLook(underline)),
    })
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options)]
  }

  override toCopyDOM(node: Node, options: RenderOptions): RenderSpec {
    // Without `pre`, a browser would collapse the four spaces into one.
    const attrs = addInlineStyle(this.renderAttrs(null, node, options), { 'white-space': 'pre' })
    return ['span', { ...attrs, 'data-orli-schema': 'tab' }, ' '.repeat(4)]
  }
}
