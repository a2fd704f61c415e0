/*
 * Registers the header as a drag zone and its cells as things to drag, and turns a drop into a new
 * order of columns. During a drag the callbacks pass their findings on through
 * `colDraggableStates`: the start notes the dragged column, each move notes the landing place, and
 * the drop reads both. Registrations belong to particular header cells, so they are thrown away
 * and built again when columns, the setting or the layout change. The order is only emitted;
 * `this.columns` is left as it is.
 */
import { markRaw, nextTick, type Raw, toRaw } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { addClass } from '#kit/core/dom/elements.ts'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import { $emit } from '#kit/core/events/registry.ts'
import {
  DragDropTarget,
  type DraggableElement,
  type DragSourceOptions,
} from '../../drag/drag-drop-target.ts'
import { DragZone } from '../../drag/drag-zone.ts'
import { positionOf } from '../../drag/pointer-position.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableColumn } from '../table-types.ts'
import { moveBeside } from './move-beside.ts'
import './dragging.css'

export interface ColumnDragStates {
  readonly isDragging: boolean
  /** In the first row of the header */
  readonly draggingIndex: number
  /** Of the column before which the dragged one lands; their number for the end */
  readonly landedIndex: number
  readonly draggingKey: string | undefined
  /** "n/a" for the end */
  readonly landedKey: string | undefined
  /** Of the column under the pointer */
  readonly position: 'before' | 'after'
}

/**
 * Can be shared by all tables, since states are replaced by new objects and not written to.
 */
const idle: ColumnDragStates = {
  isDragging: false,
  draggingIndex: -1,
  landedIndex: -1,
  draggingKey: undefined,
  landedKey: undefined,
  position: 'before',
}

export interface ColumnMoveMembers {
  colDraggableStates: ColumnDragStates
  /** `remove` unregisters what the last build has registered; `marks` show where a column lands. */
  columnDrags: Raw<{ remove: (() => void)[]; marks: HTMLElement[] }>
  buildMoveableCols(): void
  makeColumnDrag(
    cell: HTMLElement,
    zone: DragZone,
    index: number,
    key: string | undefined,
  ): DragDropTarget
  removeMoveableColsDD(): void
  landColumn(event: Event): void
  showColumnMarks(cell: HTMLElement, isAtStart: boolean): void
  dropColumn(): void
}

/** Puts columns into another order by their headers. The owner gets the order, and applies it. */
export const TableColumnMoveable = tableBehaviour<ColumnMoveMembers>({
  data: () => ({ colDraggableStates: idle, columnDrags: markRaw({ remove: [], marks: [] }) }),
  watch: {
    currentVisibleColumns: {
      flush: 'post',
      // Runs after Vue has patched the page, because the build looks up the header cells there;
      // earlier it would find the old ones.
      handler(): void {
        this.buildMoveableCols()
      },
    },
    columnMoveable(): void {
      this.buildMoveableCols()
    },
    isMobile: {
      flush: 'post',
      // Cards come without a header, and a header that returns has new cells, which need
      // registering after they are drawn.
      handler(): void {
        this.buildMoveableCols()
      },
    },
  },
  mounted() {
    // Waits until the updates queued during mounting have reached the page.
    void nextTick().then(() => this.buildMoveableCols())
  },
  beforeUnmount() {
    this.removeMoveableColsDD()
  },
  methods: {
    removeMoveableColsDD() {
      for (const remove of this.columnDrags.remove) remove()
      // Emptied so that a second call, such as a rebuild followed by unmounting, doesn't
      // unregister anything twice.
      this.columnDrags.remove = []
    },
    buildMoveableCols() {
      // Comes before the early return, so that switching `columnMoveable` off or losing the header
      // also ends the old registrations.
      this.removeMoveableColsDD()
      const header = this.headerTable()
      const { $ddm: manager } = getAppProperties(this)
      if (!this.columnMoveable || !header || !manager) return
      const zone = new DragZone(header)
      this.columnDrags.remove.push(manager.registerDragZone(zone))
      // In a grouped header only the cells of the first row can be dragged, and `draggingIndex`
      // counts within that row.
      const row: readonly TableColumn[] = this.isGroupHeading
        ? this.firstColumnRow
        : this.currentVisibleColumns
      for (const [index, column] of row.entries()) {
        const cell = this.getHeaderCell(index)
        // Skipped columns still count in `index`, which therefore keeps matching the place of the
        // cell in its row.
        if (!cell || this.isSelectionModeColumn(column)) continue
        const source = this.makeColumnDrag(cell, zone, index, this.keyOfColumn(column))
        source.registerDragZone(zone)
        this.columnDrags.remove.push(manager.registerDragTarget(source))
      }
    },
    makeColumnDrag(cell, zone, index, key) {
      // `splice(0)` empties the shared array itself, and its length of 0 tells `showColumnMarks`
      // to create marks for the next landing.
      const removeMarks = () => this.columnDrags.marks.splice(0).forEach(mark => void mark.remove())
      // The class `col-resizable` checked here is set by the column resizing while the pointer
      // moves over a cell's edge, so one press never starts both.
      const options: DragSourceOptions = {
        ghostCls: 'v-table-dd-ghost col-moveable-ghost',
        renderGhost: ghost => fillGhost(ghost, cell),
        // A press at the edge resizes the column.
        onBeforeDrag: () => !cell.classList.contains('col-resizable'),
        startDrag: () => {
          const dragged = { isDragging: true, draggingIndex: index, draggingKey: key }
          // Built from `idle`, so that no landing place of an earlier drag remains.
          this.colDraggableStates = { ...idle, ...dragged }
        },
        onDragOver: event => this.landColumn(event),
        onDragOut: () => {
          removeMarks()
          // Without a landed key, `dropColumn` does nothing, so a release outside the header
          // changes no order.
          this.colDraggableStates = { ...this.colDraggableStates, landedKey: undefined }
        },
        onValidDrop: (_event, landedZone) => {
          // Zones are compared by identity: a drop on the header of another table is ignored here.
          if (landedZone === zone) this.dropColumn()
        },
        endDrag: () => {
          removeMarks()
          // The click that the release brings comes first, and must not sort.
          setTimeout(() => {
            this.colDraggableStates = idle
          }, 0)
        },
      }
      return new DragDropTarget(cell, options, { index, key })
    },
    landColumn(event) {
      const { clientX, clientY } = positionOf(event)
      // The cell is looked up by pointer position. Outside the header, or between cells, the last
      // landing place stays as it was.
      const cell = document.elementFromPoint(clientX, clientY)?.closest<DraggableElement>('th')
      if (!cell || !this.headerTable()?.contains(cell)) return
      const key = cell.getAttribute('name')
      const { left, width } = cell.getBoundingClientRect()
      const isInLeftHalf = clientX < left + width / 2
      // Reading direction swaps the halves. With a cell from 100 to 180 and the pointer at 130,
      // the middle is 140: this is the start when reading left to right, and the end when reading
      // right to left.
      const isAtStart = isInLeftHalf !== isRightToLeft(cell)

      const columns = this.columns.map(toRaw)
      // The header cell carries its column's key in `name`. No match gives -1, which makes the
      // search below begin at the first column.
      const hovered = columns.findIndex(column => this.keyOfColumn(column) === key)
      const isOwnColumn = hovered >= 0
      // A column that isn't the caller's is the one that selects rows: behind it, others may land.
      if (isOwnColumn && !cell._markDraggable) return
      const isInFirstRow = (column: TableColumn) => !column.hide && !column.groupKey
      // Behind a column is before the next one that stands in the same row of the header.
      const next = columns.findIndex((column, i) => i > hovered && isInFirstRow(column))
      // For columns A, B (hidden), C and D, the end half of A gives index 2, so the dragged one
      // lands before C and not before B. The end half of D finds no next column and gives 4, the
      // number of columns.
      const landedIndex = isOwnColumn && isAtStart ? hovered : next < 0 ? columns.length : next
      const landed = columns[landedIndex]
      this.colDraggableStates = {
        ...this.colDraggableStates,
        landedIndex,
        landedKey: landed ? this.keyOfColumn(landed) : 'n/a',
        position: isAtStart ? 'before' : 'after',
      }
      this.showColumnMarks(cell, isOwnColumn && isAtStart)
    },
    showColumnMarks(cell, isAtStart) {
      const { marks } = this.columnDrags
      // One pair of marks is made on the first landing and then only moved, until `removeMarks`
      // clears it.
      if (marks.length === 0) {
        for (const place of ['top', 'bottom']) {
          const mark = document.body.appendChild(document.createElement('div'))
          addClass(mark, `col-moveable-indicator ${place}`)
          marks.push(mark)
        }
      }
      const { landedKey, draggingKey } = this.colDraggableStates
      const { left, right, top } = cell.getBoundingClientRect()
      const isRtl = isRightToLeft(cell)
      // The start edge is on the left in left-to-right text and on the right otherwise; the end
      // edge is the opposite one.
      const x = isAtStart === isRtl ? right : left
      const bottom = this.headerTable()?.getBoundingClientRect().bottom ?? 0
      for (const [i, mark] of marks.entries()) {
        mark.classList.toggle('col-moveable-indicator--hidden', landedKey === draggingKey)
        // The measured places are relative to the window, while marks in the body are placed on
        // the page, hence the added scroll distance.
        mark.style.left = `${x + window.scrollX}px`
        mark.style.top = `${(i === 0 ? top : bottom) + window.scrollY}px`
      }
    },
    dropColumn() {
      const { draggingKey, landedKey } = this.colDraggableStates
      // Either the pointer never found a place to land, or it left again before the release.
      if (landedKey === undefined) return
      // The key "n/a" matches no column, so a landing at the end passes undefined on as the
      // neighbour.
      const find = (key: string | undefined) =>
        this.columns.find(column => this.keyOfColumn(column) === key)
      const dragged = find(draggingKey)
      if (!dragged) return
      // Owners are told of a drop at the old place, too, with the order as it was.
      const columns =
        landedKey === draggingKey
          ? [...this.columns]
          : moveBeside(this.columns, [dragged], find(landedKey), 'before')
      $emit(this, 'update:columns', columns)
    },
  },
})

/** Texts only: a title is no markup. */
function fillGhost(ghost: HTMLElement, cell: HTMLElement): () => void {
  const content = document.createElement('div')
  content.className = 'v-ghost col-moveable'
  const icon = document.createElement('span')
  icon.className = 'dd-drop-icon'
  const title = document.createElement('span')
  title.className = 'col-desc'
  // `innerText` takes the text as shown, leaving out hidden parts of the cell.
  title.textContent = cell.innerText
  content.append(icon, title)
  ghost.append(content)
  // Takes back only what was added here; the ghost element belongs to the caller.
  return () => content.remove()
}
