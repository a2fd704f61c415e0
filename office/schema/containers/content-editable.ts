import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { isValidListBlock } from '../lists/list-paragraph.ts'
import type { TypeClass } from '../type-class.ts'

/** A container of blocks with a cursor and a selection of its own, such as the body or a header. */
export function ContentEditable<B extends TypeClass>(Base: B) {
  return class ContentEditableType extends Base {
    static getSelfPropertyName(): string {
      return 'ContentEditable'
    }

    override get canSelectionLeave(): boolean {
      return false
    }

    override get unbreakable(): boolean {
      return true
    }

    hasVisibleContent({ childCount, firstChild }: Node): boolean {
      if (childCount !== 1 || !firstChild) return childCount > 1
      const isPlain = firstChild.is('Paragraph') && !isValidListBlock(firstChild)
      return !isPlain || !firstChild.isEmpty
    }

    /** The element that the cursor and the marks of the selection go into. */
    getIndicatorWrapperDOM(dom: Element): Element | null {
      return dom
    }

    override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> | undefined {
      return { 'div[orliedit]': null }
    }

    /** All text starts from the document's font, whatever the page around it has. */
    override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
      const rendered = super.renderAttrsDom(attrs, node, options)
      if (options.target === 'clipboard') return rendered
      const style = { ...(rendered.inline_style ?? {}), ...this.schema.getDefaultContentStyles() }
      return { ...rendered, inline_style: style }
    }

    override toCopyDOM(_node: Node, _options: RenderOptions): RenderSpec | null {
      return ['div', { orliedit: true }, contentHole]
    }
  }
}
