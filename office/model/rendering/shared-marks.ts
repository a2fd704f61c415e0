import { firstElementDescendant } from '../dom/tree.ts'
import type { Mark } from '../marks/mark.ts'
import type { Node } from '../nodes/node.ts'
import type { RenderContainer } from './render-spec.ts'

/**
 * A mark around the last child that was drawn, and the element that the next child goes into if it has the mark, too.
 */
interface OpenMark {
  readonly mark: Mark
  readonly container: RenderContainer
}

/** Has neighbours share the elements of the marks that they both begin with. */
export class SharedMarks {
  readonly #renderMark: (mark: Mark) => Element | null
  /** the outermost first */
  #open: OpenMark[] = []

  constructor(renderMark: (mark: Mark) => Element | null) {
    this.#renderMark = renderMark
  }

  /** The element that the next child goes into; `outside` is the one around all marks. */
  containerFor({ marks }: Node, outside: () => RenderContainer): RenderContainer {
    const firstNew = this.#open.findIndex(({ mark }, i) => !marks[i]?.eq(mark))
    if (firstNew !== -1) this.#open = this.#open.slice(0, firstNew)
    let container = this.#open.at(-1)?.container ?? outside()
    for (const mark of marks.slice(this.#open.length)) {
      const element = this.#renderMark(mark)
      if (element) {
        container.appendChild(element)
        container = innermost(element)
      }
      this.#open.push({ mark, container })
    }
    return container
  }
}

/** Where the marked content goes in a mark's element. */
export function innermost(element: Element): Element {
  return firstElementDescendant(element) ?? element
}
