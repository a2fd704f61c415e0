import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { findChildContainer, lastPmChild } from '#office/view/core/pm-element/children.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import { spansBefore } from '#office/view/core/pm-element/table-height.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'

/**
 * The table that is being drawn row by row. What is there of it stands on its pages already, and further rows
 * go where it ends.
 */
export class GrowingTable {
  #table: Element | undefined
  /** since the pages were last filled */
  #addedCount = 0
  /** a cell of the last row reaches into rows that aren't there yet, and made that row higher instead */
  #isReachingDown = false

  constructor(paginator: PaginatorPlugin, draw: DrawPlugin) {
    const options = { checker: 'Table' }
    paginator.bindEvent(draw, 'childContainer', this.onTableDrawChildContainer, this, options)
    paginator.bindEvent(draw, 'change', this.onTableChange, this, options)
  }

  onTableDrawChildContainer(table: Node, _element: Element, container: Element): Element {
    const last = table.dom && lastSegment(table.dom)
    return (last && findChildContainer(last)) ?? container
  }

  onTableChange(
    _table: Node,
    element: Element,
    _posOrChanged: unknown,
    added?: readonly Element[],
  ): void {
    if (!added) return
    if (element !== this.#table) this.#isReachingDown = false
    this.#table = element
    this.#addedCount += added.length
  }

  /** Sums up the new rows, before pages are filled. */
  update(): void {
    if (!this.#table || this.#addedCount === 0) return
    const first = new PmElement(this.#table)
    if (!this.#isReachingDown) {
      // Pages that are full stay as they are.
      const before = first.getData<number>('table_appended_count') ?? 0
      first.setData('table_appended_count', before + this.#addedCount)
    }
    this.#addedCount = 0

    const last = new PmElement(first.getLastSegment())
    last.updatePaddingSize()
    last.updateContentSize()
    const row = lastPmChild(last.childContainer()!)
    this.#isReachingDown = row !== undefined && spansBefore(row).length > 0
  }
}
