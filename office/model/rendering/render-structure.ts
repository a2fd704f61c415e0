import { renderDomSpec } from './render-dom-spec.ts'
import type { RenderSpec } from './render-spec.ts'

/** The DOM of one node or mark, without its content. */
export interface RenderedStructure {
  readonly dom: globalThis.Node
  /** the element with the content hole */
  readonly childContainer: Element | null
}

/** Builds the DOM of a spec, which has a single content hole at most, alone in its element. */
export function buildStructure(spec: RenderSpec, document: Document): RenderedStructure {
  let childContainer: Element | null = null
  const dom = renderDomSpec(spec, document, (element, structure, slot, firstChildSlot) => {
    if (childContainer) {
      throw new RangeError('Each structure must have at most one content hole.')
    }
    childContainer = element
    if (slot > firstChildSlot || slot < structure.length - 1) {
      throw new RangeError('Content hole must be the only child of its parent node.')
    }
  })
  return { dom, childContainer }
}
