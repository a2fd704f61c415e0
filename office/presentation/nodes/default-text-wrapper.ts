import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'

const className = 'orli-o-slide-default-text-wrapper'

/** Where an editor says what to write into an empty text. Viewers hide it. */
export const defaultTextWrapper = {
  shouldShow({ childCount, firstChild }: Node): boolean {
    return childCount === 1 && firstChild!.isTextblock && firstChild!.isEmpty
  },

  render(attrs: RenderAttrs = {}): RenderSpec {
    return ['div', { ...attrs, class: [className, 'DocEngine-non-printable', attrs.class] }]
  },

  find(dom: Element): Element | null {
    return dom.querySelector(`.${className}`)
  },
}
