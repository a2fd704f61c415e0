/*
 * Lets a press near the end edge of a header cell shift the border between that column and the
 * next. Moving over the cell first records on the column whether the pointer is close enough, and
 * the press relies on that record. During the drag only three marks on the table show the limits
 * and the new place. Widths change on release, when one column gains exactly what the other gives
 * up, so their sum stays the same.
 */
import { markRaw, type Raw } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { on } from '#kit/core/dom/events.ts'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import { canDrag, followDrag } from '#kit/core/dom/pointer-drag.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { ColumnRecord } from '../columns/column-widths.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableColumn } from '../table-types.ts'
import './dragging.css'

/** px from a column's edge in which a press takes hold of it */
const edgeZone = 10

const indicatorClass = 'col-resizable-indicator'

/** How far the two columns beside an edge can go, and where the pointer is */
interface ResizeMarks {
  readonly start: HTMLElement
  readonly line: HTMLElement
  readonly end: HTMLElement
}

export interface ColumnResizeMembers {
  resizeMarks: Raw<ResizeMarks> | undefined
  /**
   * Notes whether the pointer is at the column's edge: only then does a press resize the column. Here and
   * in the next one, the column and its position change nothing: the key says it all.
   */
  onHeaderCellMouseMove(column: TableColumn, key: string, event: MouseEvent): void
  onHeaderCellMouseDown(column: TableColumn, key: string, position: number, event: MouseEvent): void
  /** The two columns whose common edge the pointer can move */
  columnsAtEdge(key: string): readonly [ColumnRecord, ColumnRecord] | undefined
  showResizeMarks(column: ColumnRecord, next: ColumnRecord, offset: number): void
  hideResizeMarks(): void
}

/** Moves the edge between two columns with the pointer. */
export const TableColumnResize = tableBehaviour<ColumnResizeMembers>({
  data: () => ({ resizeMarks: undefined }),
  mounted() {
    const create = () => {
      const mark = document.createElement('div')
      mark.className = `${indicatorClass} ${indicatorClass}--hidden`
      return mark
    }
    const marks = { start: create(), line: create(), end: create() }
    // Added by hand, outside what Vue draws, which is why `beforeUnmount` has to remove them by
    // hand as well.
    this.takeContainer()?.append(marks.start, marks.line, marks.end)
    this.resizeMarks = markRaw(marks)
  },
  beforeUnmount() {
    for (const mark of Object.values(this.resizeMarks ?? {})) mark.remove()
  },
  methods: {
    // With columns a, b and c, the key of b gives b and c. The last column has no neighbour to
    // trade width with, so c gives undefined and its end edge can't be dragged.
    columnsAtEdge(key) {
      const place = this.columnRecords.findIndex(({ id }) => id === key)
      const [column, next] = this.columnRecords.slice(place, place + 2)
      return place >= 0 && column && next ? [column, next] : undefined
    },
    onHeaderCellMouseMove(_column, key, { currentTarget: cell, clientX }) {
      if (!(cell instanceof HTMLElement)) return
      const { left, right } = cell.getBoundingClientRect()
      // Measured from the end edge in reading direction. With the right edge at 300, a pointer at
      // 293 is 7 away and can resize; at 290 it is 10 away and can't.
      const distance = isRightToLeft(cell) ? clientX - left : right - clientX
      const columns = this.columnsAtEdge(key)
      const canResize = columns !== undefined && distance < edgeZone
      if (columns) columns[0].canResize = canResize
      // Column moving checks this class before it starts a drag, so it must be taken off again
      // once the pointer leaves the edge.
      cell.classList.toggle('col-resizable', canResize)
    },
    onHeaderCellMouseDown(_column, key, _position, press) {
      const columns = this.columnsAtEdge(key)
      if (!columns?.[0].canResize || !canDrag(press)) return
      press.stopPropagation()
      const [column, next] = columns
      // Widths as they were at the press. `offset` is replaced on each move, not added up, and is
      // applied to these two.
      const widths = [column.getCurrentWidth(), next.getCurrentWidth()] as const
      const direction = isRightToLeft(this.$el) ? -1 : 1
      let offset = 0
      followDrag(press, {
        onMove: dx => {
          // With widths of 120 and 100 and minimums of 50 and 60, the offset stays between -70 and
          // 40, so a move of 55 ends at 160 and 60. The `Math.max` keeps the upper limit from
          // going below 0 when the next column is already narrower than its minimum.
          offset = clampValue(
            Math.ceil(dx * direction),
            column.getMinWidth() - widths[0],
            Math.max(widths[1] - next.getMinWidth(), 0),
          )
          this.showResizeMarks(column, next, offset)
        },
        onEnd: () => {
          this.hideResizeMarks()
          swallowClick()
          if (offset !== 0) {
            this.setColumnWidth(column, widths[0] + offset)
            this.setColumnWidth(next, widths[1] - offset)
          }
          // Sent after every such drag, even when the offset is 0 and no width was set.
          $emit(this, 'column-resize', this.colsData)
        },
      })
    },
    showResizeMarks(column, next, offset) {
      const [cell, nextCell] = [column.headerEl, next.headerEl]
      if (!this.resizeMarks || !cell || !nextCell) return
      const isRtl = isRightToLeft(cell)
      const box = this.$el.getBoundingClientRect()
      const edges = [cell, nextCell].map(element => element.getBoundingClientRect())
      // Distances from the table's start edge, to match `insetInlineStart`. With the table at 20
      // and cells at 120 and 240, they are 100 and 220. Given the widths and minimums above and an
      // offset of 15, the marks stand at 150, 235 and 260.
      const [from, to] = edges.map(rect => (isRtl ? box.right - rect.right : rect.left - box.left))
      const places = {
        start: from! + column.getMinWidth(),
        line: to! + offset,
        end: to! + next.getCurrentWidth() - next.getMinWidth(),
      }
      for (const [name, place] of Object.entries(places)) {
        const mark = this.resizeMarks[name as keyof ResizeMarks]
        mark.style.insetInlineStart = `${place}px`
        mark.classList.toggle('is-line', name === 'line')
        mark.classList.remove(`${indicatorClass}--hidden`)
      }
    },
    // The marks stay in the page and are only hidden, ready for the next drag.
    hideResizeMarks() {
      for (const mark of Object.values(this.resizeMarks ?? {})) {
        mark.classList.add(`${indicatorClass}--hidden`)
      }
    },
  },
})

/** The release makes a click, which would sort the table. */
function swallowClick(): void {
  // Capturing on the document stops the click before it reaches the header cell.
  const stop = on(document, 'click', event => event.stopPropagation(), { capture: true })
  // Taken off right after the release, so that if no click follows, the user's next one still gets
  // through.
  setTimeout(stop, 0)
}
