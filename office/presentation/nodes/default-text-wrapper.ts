/*
 * Adds to a node type a `div` for the prompt of an empty text. The class that uses it has to place
 * the result of `toDefaultTextWrapperDOM` in its own rendering; the lookup then finds it by the
 * shared class name.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { TypeClass } from '#office/schema/type-class.ts'

const className = 'orli-o-slide-default-text-wrapper'

/** Has a place where an editor says what to write into an empty text. Viewers hide it. */
export function DefaultTextWrapper<B extends TypeClass>(Base: B) {
  return class DefaultTextWrapperType extends Base {
    get isDefaultTextWrapper(): boolean {
      return true
    }

    /**
     * The count is tested first, so `firstChild` is there when it is read. Two empty paragraphs
     * give false, as does a node without children.
     */
    shouldShowDefaultText({ childCount, firstChild }: Node): boolean {
      return childCount === 1 && firstChild!.isTextblock && firstChild!.isEmpty
    }

    getDefaultTextWrapperAttrs(_node: Node): RenderAttrs {
      return {}
    }

    getDefaultTextWrapperDOM(dom: Element): Element | null {
      return dom.querySelector(`.${className}`)
    }

    toDefaultTextWrapperDOM(node: Node): RenderSpec {
      const attrs = this.getDefaultTextWrapperAttrs(node)
      // `class` comes after the spread and takes `attrs.class` in, so an override adds classes
      // without losing the fixed ones.
      return ['div', { ...attrs, class: [className, 'DocEngine-non-printable', attrs.class] }]
    }
  }
}
