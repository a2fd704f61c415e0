import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { EditableType } from '#office/model/schema/editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** One laid-out line of a paragraph. No document holds such nodes: they only give lines their elements. */
export class TextLineType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'TextLineType'
  }

  get isLine(): boolean {
    return true
  }

  get isPseudoType(): boolean {
    return true
  }

  /** The element that is moved to where the line stands. */
  getLocationDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getContentDOM(dom: Element): Element | null {
    return this.getLocationDOM(dom)?.firstElementChild ?? null
  }

  /** The element that the cursor and the marks of the selection go into. */
  getIndicatorWrapperDOM(dom: Element): Element | null {
    return this.getLocationDOM(dom)
  }

  override toRenderDOM(_node: Node, _options: RenderOptions): RenderSpec {
    const line = `${this.classPrefix}line`
    return [
      'div',
      { class: line },
      [
        'div',
        { class: `${line}-location` },
        ['div', { class: `${line}-content` }, ['span', contentHole]],
      ],
    ]
  }
}
