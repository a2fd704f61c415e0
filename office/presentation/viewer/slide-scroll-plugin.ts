import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { ScrollOptions } from '#office/layout/viewer/scroll/scroll-delta.ts'
import { ScrollPlugin } from '#office/layout/viewer/scroll/scroll-plugin.ts'
import { rectOfElements } from '#office/layout/viewer/scroll/selection-rect.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { BoxNode } from '../floating/box-nodes.ts'
import type { SvgElementType } from '../nodes/svg-element.ts'
import type { TableBlockType } from '../nodes/table-block.ts'

export class SlideScrollPlugin extends ScrollPlugin {
  /** What holds all slides has no place of its own, and editors show selected slides in a list. */
  override isSelectionScrollable(selection: MultiSelection): boolean {
    if (selection.is('SlideContainer')) return false
    if (selection.is('Slide')) return this.pm.getMode() !== 'editor'
    return super.isSelectionScrollable(selection)
  }

  override getSelectionRect(
    selection: MultiSelection,
    options?: ScrollOptions,
  ): BoundingBox | undefined {
    if (!selection.is('Floating')) return super.getSelectionRect(selection, options)
    const elements: Element[] = []
    selection.forEachBox(box => {
      const element = findShown(box as BoxNode)
      if (element) elements.push(element)
    })
    return rectOfElements(this.pm, elements)
  }
}

/** Groups have no size of their own on the page, and the box of a table keeps the one that it was stored with. */
function findShown(box: BoxNode): Element | null | undefined {
  const svg = box.getSvgElementNode()
  if (svg) return svg.dom && (svg.type as SvgElementType).getSvgDOM(svg.dom)
  const block = box.getTextBlockNode()
  return block?.dom && (block.type as TableBlockType).getEditableAreaDOM(block.dom)
}
