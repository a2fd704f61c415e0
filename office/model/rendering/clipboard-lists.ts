import type { Node } from '../nodes/node.ts'
import {
  isListBlockType,
  type ListBlockType,
  listIdOf,
  listLevelOf,
} from '../schema/list-block-type.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import type { RenderContainer, RenderSpec } from './render-spec.ts'
import type { RenderedStructure } from './render-structure.ts'

/** Who draws the items of the lists, and the lists themselves. */
interface ListDrawer {
  readonly options: RenderOptions
  /** How many items of the list were copied so far, by level. `ClipboardLists` counts on in the array itself. */
  getListCounts(listId: string): number[]
  renderStructure(spec: RenderSpec | null): RenderedStructure | null
}

/**
 * Puts neighbouring list paragraphs into list elements, one for each level, as other programs
 * expect them on the clipboard. In the model they are plain paragraphs.
 */
export class ClipboardLists {
  readonly #drawer: ListDrawer
  #listId: string | null = null
  /** of the open lists, by level */
  #containers: Element[] = []

  constructor(drawer: ListDrawer) {
    this.#drawer = drawer
  }

  /**
   * The element that the next child goes into; `outside` is the one around all lists. A list paragraph is counted as an
   * item here, so this is to be called once for each child.
   */
  containerFor(node: Node, outside: () => RenderContainer): RenderContainer {
    const { type } = node
    if (!isListBlockType(type) || !type.isValidListBlock(node)) {
      this.#containers = []
      this.#listId = null
      return outside()
    }

    const listId = listIdOf(node) ?? ''
    const level = listLevelOf(node)
    if (listId !== this.#listId) this.#containers = []
    this.#listId = listId

    const counts = this.#drawer.getListCounts(listId)
    const open = this.#containers.slice(0, level + 1)
    while (open.length <= level) {
      const outer = open.at(-1) ?? outside()
      open.push(this.#openList(outer, node, type, open.length, counts[open.length] ?? 0))
    }
    counts[level] = (counts[level] ?? 0) + 1
    this.#containers = open
    return open[level]!
  }

  #openList(
    outer: RenderContainer,
    node: Node,
    type: ListBlockType,
    level: number,
    index: number,
  ): Element {
    const options = { ...this.#drawer.options, list_level: level, list_index: index }
    const list = this.#drawer.renderStructure(type.getPseudoListType().toDOM(node, options))
    if (!list?.childContainer) {
      throw new Error('The render result of `PseudoListType` must be `Element`.')
    }
    outer.appendChild(list.dom)
    return list.childContainer
  }
}
