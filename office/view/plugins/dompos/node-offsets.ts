import type { Point } from '#office/drawing/math/point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { type TableCellState, tableCellState } from '#office/schema/node-state.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { isFirstSegment } from '../../core/pm-element/segments.ts'
import { type Inset, noInset } from '../inset.ts'
import { DomPosBase } from './dom-pos-base.ts'

export interface OffsetOptions {
  /** from the content of the source, not from its edge */
  readonly includeSourceInset?: boolean
}

/** Says where nodes stand in those around them, by the sizes that layout has stored: the browser isn't asked. */
export class NodeOffsets extends DomPosBase {
  getDom(nodeOrElement: Node | Element): Element | undefined {
    return this.pm.getPlugin('draw')?.getDom(nodeOrElement)
  }

  // Insets: px between a node's element and its content

  computeInset(target: Node | Element): Inset | undefined {
    const element = this.getDom(target)
    return element && this.doComputeInset(element, new PmElement(element).getNodeType())
  }

  doComputeInset(element: Element, type: NodeType | undefined): Inset | undefined {
    const inset = type && this.computeNodeInset(element, type)
    if (!isBlockLike(type)) return inset
    const { l, t, r, b } = inset ?? noInset
    const pmElement = new PmElement(element)
    return {
      l: l + pmElement.getLeftPaddingWidth(),
      t: t + pmElement.getTopPaddingHeight(),
      r: r + pmElement.getRightPaddingWidth(),
      b: b + pmElement.getBottomPaddingHeight(),
    }
  }

  /** What the element's paddings don't tell. */
  computeNodeInset(element: Element, type: NodeType): Inset | undefined {
    return type.is('TableCell') ? this.computeNodeInsetTableCell(element) : undefined
  }

  computeNodeInsetTableCell(element: Element): Inset | undefined {
    const table = this.pm.getPlugin('table')
    return table?.getTableCellInset(element as HTMLElement)
  }

  // Offsets between nodes

  computeLeftInside(node: Node | Element, container: Node | Element, options?: OffsetOptions) {
    return this.computeOffsetInside(node, container, false, options)
  }

  computeTopInside(node: Node | Element, container: Node | Element, options?: OffsetOptions) {
    return this.computeOffsetInside(node, container, true, options)
  }

  computeOffsets(node: Node | Element, container: Node | Element, options?: OffsetOptions): Point {
    return {
      x: this.computeLeftInside(node, container, options),
      y: this.computeTopInside(node, container, options),
    }
  }

  /** Not a number when either isn't drawn, or the node isn't in the container. */
  computeOffsetInside(
    node: Node | Element,
    container: Node | Element,
    vertical: boolean,
    options?: OffsetOptions,
  ): number {
    const element = this.getDom(node)
    const outer = this.getDom(container)
    if (!element || !outer) return Number.NaN
    return this.doComputeOffsetInside(element, outer, vertical, options)
  }

  doComputeOffsetInside(
    element: Element,
    container: Element,
    vertical: boolean,
    { includeSourceInset = false }: OffsetOptions = {},
  ): number {
    if (!container.contains(element)) return Number.NaN
    let offset = 0
    let at: Element | undefined = element
    while (at && at !== container) {
      const pmElement = new PmElement(at)
      const type = pmElement.getNodeType()
      if (at !== element || includeSourceInset) {
        offset += this.doComputeInset(at, type)?.[vertical ? 't' : 'l'] ?? 0
      }
      offset += vertical
        ? this.computePreviousHeight(at, type)
        : this.computePreviousWidth(at, type)
      at = pmElement.parentNode()
    }
    return offset
  }

  /** What stands above the element in its parent. */
  computePreviousHeight(element: Element, type: NodeType | undefined): number {
    if (!isBlockLike(type)) return 0
    const pmElement = new PmElement(element)
    let height = pmElement.getBlockerPadding()
    if (type?.is('TableCell')) return height
    for (let at = pmElement.previousSibling(); at; at = pmElement.previousSibling()) {
      pmElement.reset(at)
      height += pmElement.getHeight() + pmElement.getBlockerPadding()
    }
    return height
  }

  /** Only cells stand beside each other. */
  computePreviousWidth(element: Element, type: NodeType | undefined): number {
    if (!type?.is('TableCell')) return 0
    const pmElement = new PmElement(element)
    let width = 0
    for (let at = pmElement.previousSibling(); at; at = pmElement.previousSibling()) {
      pmElement.reset(at)
      const cell = pmElement.getNode()
      if (cell && isFirstSegment(at) && takesWidth(tableCellState(cell)))
        width += pmElement.getWidth()
    }
    return width
  }
}

/** Pages and lines, which stand for no node, and what is laid out one below the other. */
function isBlockLike(type: NodeType | undefined): boolean {
  return !type || (type.is('EditableType') && !type.is('Inline'))
}

/**
 * Whether a cell adds to the width of what stands before another one in its row. The width of a merged cell includes the
 * cells that it covers in its own row; in the rows below, these count themselves.
 */
function takesWidth({ display, row_index, covered_idx }: Readonly<Partial<TableCellState>>) {
  if (display) return true
  return row_index !== undefined && covered_idx != null && covered_idx.row_index !== row_index
}
