import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { firstSegment, lastSegment } from '#office/view/core/pm-element/segments.ts'
import { spansBefore } from '#office/view/core/pm-element/table-height.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    /**
     * How many rows were added below those that a table's pages have. Each has raised the table's version by one, as drawing
     * reports every row by itself: `versionOf` in `known-cuts.ts` takes them off again.
     */
    table_appended_count: number
  }
}

/**
 * The table that is being drawn row by row. What is there of it stands on its pages already, and further rows
 * go where it ends.
 */
export class GrowingTable {
  /** The table that has got the rows in `#added`. */
  #table: Element | undefined
  /**
   * The table that the next rows are drawn into, known before they are there, and one of its segments: there may be thousands
   * before the last.
   */
  #target: { readonly dom: Element; readonly segment: Element } | undefined
  /** since the pages were last filled */
  #added: Element[] = []

  constructor(paginator: PaginatorPlugin, draw: DrawPlugin) {
    const options = { checker: 'Table' }
    paginator.bindEvent(draw, 'childContainer', this.onTableDrawChildContainer, this, options)
    paginator.bindEvent(draw, 'change', this.onTableChange, this, options)
  }

  onTableDrawChildContainer(table: Node, _element: Element, container: Element): Element {
    const { dom } = table
    if (!dom) return container
    const known = this.#target?.segment
    // A table that is drawn a second time has the same node, but other elements.
    const isSame = known && this.#target?.dom === dom && peekRecord(known)?.node === table
    const segment = lastSegment(isSame ? known : dom)
    this.#target = { dom, segment }
    return findChildContainer(segment) ?? container
  }

  onTableChange(
    _table: Node,
    element: Element,
    _posOrChanged: unknown,
    added?: readonly Element[],
  ): void {
    if (!added) return
    if (element !== this.#table) this.#added = []
    this.#table = element
    this.#added.push(...added)
  }

  /**
   * Sums up the new rows, before pages are filled. Gives the row above them if it isn't as high any more: a
   * cell that reaches further down had to have all its room there.
   */
  update(): Element | undefined {
    const [firstAdded] = this.#added
    if (!this.#table || !firstAdded) return undefined
    const above = firstAdded.previousElementSibling
    const stretched = above && spansBefore(above).length > 0 ? firstSegment(above) : undefined
    const table = new PmElement(this.#table)
    if (!stretched) {
      // The new rows change nothing on pages that are full.
      const before = table.getData('table_appended_count') ?? 0
      table.setData('table_appended_count', before + this.#added.length)
    }
    this.#added = []

    const last = new PmElement(table.getLastSegment())
    last.updatePaddingSize()
    last.updateContentSize()
    return stretched
  }
}
