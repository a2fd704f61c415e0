/*
 * Draws the text block that holds a table, with a layer for highlights before the table and one
 * for indicators after it. The layers are siblings, so either can be changed without touching the
 * table's own DOM. The size of the highlight is asked from the table, because its rows grow with
 * their text.
 */
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import { mixinWrappedSvgHighlight } from '../highlights/outline-highlight.ts'
import type { SlideTableType } from './tables.ts'
import { AbstractTextBlockType } from './text-blocks.ts'

const parts = new DrawnParts('highlight', 'editableArea', 'indicators')

/** Holds the table of a table box, and the lists of its cells. */
export class TableBlockType extends mixinWrappedSvgHighlight(AbstractTextBlockType) {
  get isTableBlock(): boolean {
    return true
  }

  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'indicators')
  }

  override getHighlightSvgWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'highlight')
  }

  getEditableAreaDOM(dom: Element): Element | null {
    return parts.find(dom, 'editableArea')
  }

  /**
   * The table is the block's first child node, so its element is the first one in the editable
   * area.
   */
  getTableDOM(dom: Element): Element | null {
    return this.getEditableAreaDOM(dom)?.firstElementChild ?? null
  }

  override getHighlightSize(node: Node): PageSize {
    // The first child has to be a table. Before it is drawn its height comes out as 0, since
    // `getTableSize` measures the DOM.
    const table = node.child(0)
    return (table.type as SlideTableType).getTableSize(table)
  }

  // For editors; nothing here calls these two.

  displayHighlight(node: Node): void {
    this.#setHighlightDisplay(node, '')
  }

  hideHighlight(node: Node): void {
    this.#setHighlightDisplay(node, 'none')
  }

  /**
   * Does nothing while the block has no DOM. An empty `display` removes the inline value, so the
   * style sheet decides again; `none` hides the layer but keeps its content.
   */
  #setHighlightDisplay({ dom }: Node, display: string): void {
    const wrapper = dom && this.getHighlightSvgWrapperDOM(dom)
    if (wrapper) (wrapper as HTMLElement).style.display = display
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const attrs = {
      class: 'orli-o-slide-text-block',
      inline_style: { position: 'absolute', width: '100%', height: '100%' },
    }
    const content = {
      class: `${this.className}-content`,
      inline_style: { position: 'absolute', 'pointer-events': 'auto' },
    }
    const children = parts.draw({
      highlight: ['div'],
      editableArea: ['div', content, contentHole],
      indicators: drawingSpecs.createIndicatorWrapper(0, 0),
    })
    return ['div', this.renderAttrs(attrs, node, options), ...children]
  }
}
