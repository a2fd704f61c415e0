/*
 * Makes the rows in view draggable and carries out the drop. Whenever the visible rows change,
 * their elements are registered through `RowSources` with the app's drag manager, together with
 * callbacks. During a drag these note the dragged rows, then the landing place under the pointer,
 * then reorder the list and emit `drop` and `reorder`, and finally reset. What the template shows
 * is in the reactive `rowDraggableStates`, which is replaced as a whole at each step; `rowDrags`
 * holds the rest outside Vue's tracking. A drop has to be handled before the end of the drag,
 * which empties the dragged indexes.
 */
import { markRaw, nextTick, type Raw, toRaw } from 'vue'
import { own } from '#common/own.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { getPivotColumn } from '#kit/core/pivot-column.ts'
import { mountInstance } from '#kit/core/render/mount-instance.ts'
import type { DragDropTarget, DragSourceOptions } from '../../drag/drag-drop-target.ts'
import { Ghost } from '../../drag/ghost.tsx'
import { positionOf } from '../../drag/pointer-position.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { DraggableOptions } from '../table-props.ts'
import type { TableRow } from '../table-types.ts'
import { moveBeside } from './move-beside.ts'
import {
  type InsertType,
  insertTypeAt,
  LandingMark,
  type LandingRules,
  landedClasses,
} from './row-landing.ts'
import { RowSources } from './row-sources.ts'
import './dragging.css'

/** For apps: the values of `showIcon` in the options of dragging */
export const DRAG_ICON_SHOWN = { ALWAYS: 'always', HOVER: 'hover', NEVER: 'never' } as const

/**
 * Outside a drag there are no dragging indexes and the trigger is -1. The landing fields may keep
 * their last values after a drag, so read them together with `isDragging`.
 */
export interface RowDragStates {
  readonly isDragging: boolean
  /** Among the current rows, like the other two */
  readonly draggingIndexes: readonly number[]
  /** The row that was taken hold of */
  readonly triggerIndex: number
  readonly landedIndex: number
  readonly insertType: InsertType
}

/**
 * Spread over the states when a drag starts or leaves a zone. The unknown type makes `dropRows` do
 * nothing.
 */
const nowhere = { landedIndex: -1, insertType: 'INSERT_UNKNOWN' } as const

/**
 * Has to stay raw: `RowSources` and `LandingMark` have private fields, which can't be reached
 * through a reactive proxy.
 */
interface RowDrags {
  /** By which other zones know the rows, where the owner gives them no such id */
  readonly id: string
  readonly sources: RowSources
  /** Only during a drag */
  mark: LandingMark | undefined
  /** What is dragged, as the table may get other rows meanwhile */
  rows: readonly (TableRow | undefined)[]
}

type HookName = 'onDragEnter' | 'onDragOver' | 'onDragOut' | 'onDrop'

export interface RowDragMembers {
  rowDraggableStates: RowDragStates
  rowDrags: Raw<RowDrags>
  readonly dragOptions: DraggableOptions
  /** Makes the rows draggable: its name says columns. */
  buildDraggableCols(): void
  rowDragOptions(): DragSourceOptions
  /**
   * Gives undefined without a hook. A hook that returns false on `onDragOver` or `onDragOut` keeps
   * the table from doing its own part.
   */
  askDragHook(name: HookName, event: Event, zone: unknown, source: unknown): unknown
  startRowDrag(source: DragDropTarget): void
  /** Notes where the dragged rows would land, and marks that place. */
  landRow(event: Event): void
  landingRules(index: number): LandingRules
  canLandedRowInner(row: TableRow | undefined): boolean
  /** Gives what takes the ghost's content away. */
  renderDraggingGhost(ghost: HTMLElement): () => void
  dropRows(): void
  /** For `customActionOnValidDrop`, which decides where the dragged rows stand now */
  takeRowsOfOwner(rows: readonly TableRow[]): void
  moveDraggedRows(side: 'before' | 'after'): void
  /** False where the table got other rows during the drag. */
  areDraggedRowsInPlace(): boolean
  endRowDrag(): void
  getLandedClass(index: number): string | undefined
  getDraggingClass(index: number): string | undefined
}

/** Lets rows be dragged beside others, or into them. */
export const TableRowDraggable = tableBehaviour<RowDragMembers>({
  data: () => ({
    rowDraggableStates: { isDragging: false, draggingIndexes: [], triggerIndex: -1, ...nowhere },
    rowDrags: markRaw({
      id: `dragging-${uuid()}`,
      sources: new RowSources(),
      mark: undefined,
      rows: [],
    }),
  }),
  computed: {
    dragOptions() {
      // A plain `true` or `false` only sets `allowReorder`. An object is laid over the defaults,
      // so `{ allowRowDrop: true }` still allows reordering.
      const { isDraggable, rowDrags } = this
      const options = typeof isDraggable === 'object' ? isDraggable : { allowReorder: isDraggable }
      return { allowReorder: true, allowRowDrop: false, draggingId: rowDrags.id, ...options }
    },
  },
  watch: {
    currentVisible: {
      flush: 'post',
      handler(): void {
        this.buildDraggableCols()
      },
    },
    isDraggable: {
      flush: 'post',
      handler(): void {
        // Known rows only get a new index from `follow` and keep the options they were registered
        // with, such as `draggingId`. Clearing makes them register anew.
        this.rowDrags.sources.clear()
        this.buildDraggableCols()
      },
    },
  },
  mounted() {
    // The watchers don't run for their first values, so the rows that are there from the start are
    // registered here.
    void nextTick().then(() => this.buildDraggableCols())
  },
  beforeUnmount() {
    this.rowDrags.sources.clear()
  },
  methods: {
    buildDraggableCols() {
      const { $ddm: manager } = getAppProperties(this)
      const body = this.$refs['table-body']
      const table = body instanceof HTMLElement ? body.querySelector('table') : undefined
      const { sources } = this.rowDrags
      // Also undoes earlier registrations, for instance when the table becomes a grouped one.
      if (!this.isDraggable || this.groupTable || !manager || !table) {
        sources.clear()
        return
      }
      const rows = new Map<HTMLElement, number>()
      for (const { index, item } of this.currentVisible) {
        const element = this.rowElement(index)
        // A row left out here loses its registration too, as `follow` removes the sources that are
        // not in the map.
        if (!element || this.isItemDisabled(item) || !this.isItemDraggable(item)) continue
        rows.set(element, index)
      }
      sources.follow(manager, table, rows, this.rowDragOptions())
    },
    // The callbacks read the state of the table when they are called; only `draggingId` is fixed
    // when the options are made.
    rowDragOptions() {
      const { sources } = this.rowDrags
      return {
        ghostCls: 'v-table-dd-ghost',
        draggingId: this.dragOptions.draggingId,
        startDrag: (_x, _y, started) => this.startRowDrag(started),
        renderGhost: ghost => this.renderDraggingGhost(ghost),
        onDragEnter: (event, entered, from) =>
          this.askDragHook('onDragEnter', event, entered, from),
        onDragOver: (event, over, from) => {
          if (this.askDragHook('onDragOver', event, over, from) === false) return
          // Over the zone of another table nothing is marked here, as `landRow` only knows rows of
          // this one.
          if (sources.isOwnZone(over)) this.landRow(event)
        },
        onDragOut: (event, left, from) => {
          if (this.askDragHook('onDragOut', event, left, from) === false) return
          this.rowDrags.mark?.hide()
          // Without this, a release outside the table would still drop the rows at the last marked
          // place.
          this.rowDraggableStates = { ...this.rowDraggableStates, ...nowhere }
        },
        // The result is ignored, so this hook can't prevent the drop.
        onDrop: (event, last, from) => void this.askDragHook('onDrop', event, last, from),
        onValidDrop: (_event, landed) => {
          // Rows that land in another table are that table's business.
          if (sources.isOwnZone(landed)) this.dropRows()
        },
        endDrag: () => this.endRowDrag(),
      }
    },
    askDragHook(name, event, zone, source) {
      const hook = own(this.dragOptions, name)
      return typeof hook === 'function' ? hook(event, zone, source) : undefined
    },

    // Must run before `renderDraggingGhost`, which reads the trigger and the number of rows from
    // the states set here.
    startRowDrag({ payload }) {
      const index = Number(payload.index)
      const body = this.$refs['table-body']
      if (body instanceof HTMLElement) this.rowDrags.mark = new LandingMark(body)
      // A row that can't be selected is dragged alone, whatever is selected beside it.
      if (!this.isRowSelected(index)) this.selectRow(index)
      // Asked again because `selectRow` may have refused. The indexes are sorted as numbers, since
      // a plain sort would put 10 before 9; with 9, 2 and 8 selected, the result is 2, 8, 9.
      const dragged = this.isRowSelected(index)
        ? [...toRaw(this.selectIndexes)].map(Number).sort((a, b) => a - b)
        : [index]
      this.rowDrags.rows = dragged.map(place => this.current[place])
      this.rowDraggableStates = {
        isDragging: true,
        draggingIndexes: dragged,
        triggerIndex: index,
        ...nowhere,
      }
    },
    renderDraggingGhost(ghost) {
      const { triggerIndex, draggingIndexes } = this.rowDraggableStates
      const { column } = getPivotColumn(this.columns, 0)
      const row = this.getRow(triggerIndex)
      const title = row ? this.getCellValue(column?.field, row, triggerIndex) : ''
      // The props from `getDraggingGhostProps` come last, so they win over `nums` and `title`.
      const { destroyFn, anchorEl } = mountInstance(this.$.appContext.app, Ghost, {
        nums: draggingIndexes.length,
        // The ghost takes markup, a cell's value is none.
        title: htmlEncode(String(title ?? '')),
        ...this.getDraggingGhostProps?.(column?.field, row, triggerIndex),
      })
      ghost.append(anchorEl)
      return destroyFn
    },
    // Finds the row by the pointer instead of the event's target. For a row with its top at 100
    // and a height of 30, a pointer at 120 gives y = 20, past the middle, so rows that may only
    // land beside it go below.
    landRow(event) {
      const { clientX, clientY } = positionOf(event)
      const row = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('tr[index]')
      const { mark } = this.rowDrags
      // Where no row of this table is under the pointer, the last place noted stays valid.
      if (!row || !mark || !this.$el.contains(row)) return
      const index = Number(row.getAttribute('index'))
      const rect = row.getBoundingClientRect()
      const place = { y: clientY - rect.top, height: rect.height }
      const insertType = insertTypeAt(place, this.landingRules(index))
      this.rowDraggableStates = { ...this.rowDraggableStates, landedIndex: index, insertType }
      mark.show(rect, insertType)
    },
    // Dragged rows refuse a landing, so the landing row is never one of those that `moveBeside`
    // takes out of the list. Rows that can't be dragged refuse it as well.
    landingRules(index) {
      const row = this.current[index]
      const isDragged = this.rowDraggableStates.draggingIndexes.includes(index)
      if (!row || !this.isItemDraggable(row) || isDragged) {
        return { allowBeside: false, allowInside: false }
      }
      return {
        allowBeside: Boolean(this.dragOptions.allowReorder),
        allowInside: this.canLandedRowInner(row),
      }
    },
    canLandedRowInner(row) {
      // The row's own `allowDrop` comes first: false there refuses even when `allowRowDrop` is
      // true.
      return this.rowInfoOf(row)?.allowDrop ?? this.dragOptions.allowRowDrop ?? false
    },

    dropRows() {
      const states = this.rowDraggableStates
      const { draggingIndexes, insertType, landedIndex } = states
      if (draggingIndexes.length === 0 || insertType === 'INSERT_UNKNOWN') return
      if (!this.current[landedIndex] || !this.areDraggedRowsInPlace()) return
      // For a landing inside a row the table moves nothing itself. The owner learns of it from the
      // events or decides in `customActionOnValidDrop`.
      const isReorder = insertType === 'INSERT_TOP' || insertType === 'INSERT_BOTTOM'
      if (this.customActionOnValidDrop) {
        const rows = this.current.map(this.asGiven)
        this.takeRowsOfOwner(this.customActionOnValidDrop(rows, states))
      } else if (isReorder) {
        this.moveDraggedRows(insertType === 'INSERT_TOP' ? 'before' : 'after')
      }
      // Leaves rows that are selected by force, and where the next range begins: `keepSelection` has moved these along.
      this.clearSelection()
      // Read after the move, so both events carry the new order. Under a filter these are only the
      // rows it found.
      const data = this.current.map(this.asGiven)
      const isBuiltIn = isReorder && !this.customActionOnValidDrop
      // Owners get the indexes backwards, except from `customActionOnValidDrop`.
      const indexes = isBuiltIn ? [...draggingIndexes].reverse() : draggingIndexes
      $emit(this, 'drop', { data, draggableStates: { ...states, draggingIndexes: indexes } })
      $emit(this, 'reorder', data)
    },
    takeRowsOfOwner(given) {
      const rows = given.map(toRaw)
      this.keepSelection(() => {
        // The owner only had the rows that the filter found: the list of all stays as it is.
        if (this.current !== this.rowList) this.filterResult = markRaw(rows)
        else this.setRowList(rows)
      })
    },
    moveDraggedRows(side) {
      // Kept from before the change: setting `filterResult` replaces the current rows, and
      // `landedIndex` would then point at another one.
      const { current } = this
      const { draggingIndexes, landedIndex } = this.rowDraggableStates
      const moved = draggingIndexes.map(index => current[index]!)
      // Works with row objects, as an index means different rows in the two lists. With 0 to 5 in
      // all and 0, 2, 4 shown, moving 0 after 4 gives 2, 4, 0 and 1, 2, 3, 4, 0, 5.
      const reorder = (rows: readonly TableRow[]) =>
        moveBeside(rows, moved, current[landedIndex], side)
      this.keepSelection(() => {
        if (current !== this.rowList) this.filterResult = markRaw(reorder(current))
        this.setRowList(reorder(this.rowList))
      })
    },
    areDraggedRowsInPlace() {
      const { draggingIndexes } = this.rowDraggableStates
      // Compares keys instead of objects, so a list that was loaded again with the same rows at
      // these indexes still accepts the drop.
      return this.rowDrags.rows.every((row, i) => {
        const now = this.current[draggingIndexes[i]!]
        return row && now && this.keyOfRow(row) === this.keyOfRow(now)
      })
    },
    endRowDrag() {
      this.rowDrags.mark?.remove()
      this.rowDrags.mark = undefined
      this.rowDraggableStates = {
        ...this.rowDraggableStates,
        isDragging: false,
        draggingIndexes: [],
        triggerIndex: -1,
      }
    },

    getLandedClass(index) {
      const { isDragging, landedIndex, insertType } = this.rowDraggableStates
      // The landing index outlives the drag, so without the first check the class would stay on
      // the row.
      if (!isDragging || landedIndex !== index) return undefined
      return `is-landed ${landedClasses[insertType]}`
    },
    getDraggingClass(index) {
      const { isDragging, draggingIndexes } = this.rowDraggableStates
      return isDragging && draggingIndexes.includes(index) ? 'is-dragging' : undefined
    },
  },
})
