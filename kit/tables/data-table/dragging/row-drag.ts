import { markRaw, nextTick, type Raw, toRaw } from 'vue'
import { own } from '#common/own.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { getPivotColumn } from '#kit/core/pivot-column.ts'
import { mountInstance } from '#kit/core/render/mount-instance.ts'
import { DragDropTarget } from '../../drag/drag-drop-target.ts'
import { DragZone } from '../../drag/drag-zone.ts'
import { Ghost } from '../../drag/ghost.tsx'
import { positionOf } from '../../drag/pointer-position.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { DraggableOptions } from '../table-props.ts'
import type { TableRow } from '../table-types.ts'
import { moveBeside } from './move-beside.ts'
import './dragging.css'

/** For apps: the values of `showIcon` in the options of dragging */
export const DRAG_ICON_SHOWN = { ALWAYS: 'always', HOVER: 'hover', NEVER: 'never' } as const

/** px at either end of a row that takes others in, where they land beside it */
const besideZone = 3

const landedClasses = {
  INSERT_TOP: 'landed-up',
  INSERT_BOTTOM: 'landed-down',
  INSERT_INNER: 'landed-inner',
  INSERT_UNKNOWN: 'landed-unknown',
} as const

type InsertType = keyof typeof landedClasses

export interface RowDragStates {
  readonly isDragging: boolean
  /** Among the current rows, like the other two */
  readonly draggingIndexes: readonly number[]
  /** The row that was taken hold of */
  readonly triggerIndex: number
  readonly landedIndex: number
  readonly insertType: InsertType
}

const nowhere = { landedIndex: -1, insertType: 'INSERT_UNKNOWN' } as const

interface RowDrags {
  readonly id: string
  zone: DragZone | undefined
  removeZone: (() => void) | undefined
  /** By the elements of the rows: most stay when others come into view. */
  readonly sources: Map<HTMLElement, { source: DragDropTarget; remove: () => void }>
  indicator: HTMLElement | undefined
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
  removeRowDrags(): void
  addRowSource(element: HTMLElement, index: number): void
  askDragHook(name: HookName, event: Event, zone: unknown, source: unknown): unknown
  startRowDrag(source: DragDropTarget): void
  /** Notes where the dragged rows would land, and marks that place. */
  landRow(event: Event): void
  /** `y` is px from the top of the row, `height` px that it has. */
  insertTypeAt(index: number, y: number, height: number): InsertType
  canLandedRowInner(row: TableRow | undefined): boolean
  /** Gives what takes the ghost's content away. */
  renderDraggingGhost(ghost: HTMLElement): () => void
  dropRows(): void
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
      zone: undefined,
      removeZone: undefined,
      sources: new Map(),
      indicator: undefined,
      rows: [],
    }),
  }),
  computed: {
    dragOptions() {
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
        this.removeRowDrags()
        this.buildDraggableCols()
      },
    },
  },
  mounted() {
    void nextTick().then(() => this.buildDraggableCols())
  },
  beforeUnmount() {
    this.removeRowDrags()
  },
  methods: {
    removeRowDrags() {
      const { sources } = this.rowDrags
      for (const { remove } of sources.values()) remove()
      sources.clear()
      this.rowDrags.removeZone?.()
      this.rowDrags.zone = undefined
    },
    buildDraggableCols() {
      const { $ddm: manager } = getAppProperties(this)
      const body = this.$refs['table-body']
      const table = body instanceof HTMLElement ? body.querySelector('table') : undefined
      if (!this.isDraggable || this.groupTable || !manager || !table) {
        this.removeRowDrags()
        return
      }
      if (this.rowDrags.zone?.el !== table) {
        this.removeRowDrags()
        const { draggingId } = this.dragOptions
        const zone = new DragZone(table, { draggingId }, { componentName: 'DataTable' })
        this.rowDrags.zone = zone
        this.rowDrags.removeZone = manager.registerDragZone(zone)
      }
      const drawn = new Set<HTMLElement>()
      for (const { index, item } of this.currentVisible) {
        const element = this.rowElement(index)
        if (!element || this.isItemDisabled(item) || !this.isItemDraggable(item)) continue
        drawn.add(element)
        this.addRowSource(element, index)
      }
      for (const [element, { remove }] of this.rowDrags.sources) {
        if (drawn.has(element)) continue
        remove()
        this.rowDrags.sources.delete(element)
      }
    },
    addRowSource(element, index) {
      const payload = { index, componentName: 'DataTable' }
      const { sources, zone } = this.rowDrags
      const known = sources.get(element)
      if (known) {
        known.source.payload = payload
        return
      }
      const source = new DragDropTarget(
        element,
        {
          ghostCls: 'v-table-dd-ghost',
          draggingId: this.dragOptions.draggingId,
          startDrag: (_x, _y, started) => this.startRowDrag(started),
          renderGhost: ghost => this.renderDraggingGhost(ghost),
          onDragEnter: (event, entered, from) =>
            this.askDragHook('onDragEnter', event, entered, from),
          onDragOver: (event, over, from) => {
            if (this.askDragHook('onDragOver', event, over, from) === false) return
            if (over === this.rowDrags.zone) this.landRow(event)
          },
          onDragOut: (event, left, from) => {
            if (this.askDragHook('onDragOut', event, left, from) === false) return
            if (this.rowDrags.indicator) this.rowDrags.indicator.hidden = true
            this.rowDraggableStates = { ...this.rowDraggableStates, ...nowhere }
          },
          onDrop: (event, last, from) => void this.askDragHook('onDrop', event, last, from),
          onValidDrop: (_event, landed) => {
            // Rows that land in another table are that table's business.
            if (landed === this.rowDrags.zone) this.dropRows()
          },
          endDrag: () => this.endRowDrag(),
        },
        payload,
      )
      if (zone) source.registerDragZone(zone)
      const remove = getAppProperties(this).$ddm?.registerDragTarget(source)
      sources.set(element, { source, remove: () => remove?.() })
    },
    askDragHook(name, event, zone, source) {
      const hook = own(this.dragOptions as Readonly<Record<string, unknown>>, name)
      return typeof hook === 'function' ? hook(event, zone, source) : undefined
    },

    startRowDrag({ payload }) {
      const index = Number(payload.index)
      const body = this.$refs['table-body'] as HTMLElement
      const indicator = body.appendChild(document.createElement('div'))
      indicator.className = 'data-table-draggable-indicator'
      indicator.hidden = true
      this.rowDrags.indicator = indicator
      // A row that can't be selected is dragged alone, whatever is selected beside it.
      if (!this.isRowSelected(index)) this.selectRow(index)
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
      const { destroyFn, anchorEl } = mountInstance(this.$.appContext.app, Ghost, {
        nums: draggingIndexes.length,
        // The ghost takes markup, a cell's value is none.
        title: htmlEncode(String(title ?? '')),
        ...this.getDraggingGhostProps?.(column?.field, row, triggerIndex),
      })
      ghost.append(anchorEl)
      return destroyFn
    },
    landRow(event) {
      const { clientX, clientY } = positionOf(event)
      const row = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('tr[index]')
      const { indicator } = this.rowDrags
      if (!row || !indicator || !this.$el.contains(row)) return
      const index = Number(row.getAttribute('index'))
      const { top, height } = row.getBoundingClientRect()
      const insertType = this.insertTypeAt(index, clientY - top, height)
      this.rowDraggableStates = { ...this.rowDraggableStates, landedIndex: index, insertType }

      const body = indicator.parentElement?.getBoundingClientRect()
      indicator.className = 'data-table-draggable-indicator'
      if (insertType !== 'INSERT_UNKNOWN') indicator.classList.add(landedClasses[insertType])
      indicator.style.top = `${top - (body?.top ?? 0)}px`
      indicator.style.height = `${height}px`
      indicator.hidden = false
    },
    insertTypeAt(index, y, height) {
      const row = this.current[index]
      if (!row || !this.isItemDraggable(row)) return 'INSERT_UNKNOWN'
      const isDragged = this.rowDraggableStates.draggingIndexes.includes(index)
      if (isDragged) return 'INSERT_UNKNOWN'
      const takesRows = this.canLandedRowInner(row)
      if (!this.dragOptions.allowReorder) return takesRows ? 'INSERT_INNER' : 'INSERT_UNKNOWN'
      if (!takesRows) return y > height / 2 ? 'INSERT_BOTTOM' : 'INSERT_TOP'
      if (y > height - besideZone) return 'INSERT_BOTTOM'
      return y < besideZone ? 'INSERT_TOP' : 'INSERT_INNER'
    },
    canLandedRowInner(row) {
      return this.rowInfoOf(row)?.allowDrop ?? this.dragOptions.allowRowDrop ?? false
    },

    dropRows() {
      const states = this.rowDraggableStates
      const { draggingIndexes, insertType, landedIndex } = states
      const { current } = this
      if (draggingIndexes.length === 0 || insertType === 'INSERT_UNKNOWN') return
      if (!current[landedIndex] || !this.areDraggedRowsInPlace()) return
      const isReorder = insertType === 'INSERT_TOP' || insertType === 'INSERT_BOTTOM'
      const isFiltered = current !== this.rowList
      if (this.customActionOnValidDrop) {
        const rows = this.customActionOnValidDrop(current.map(this.asGiven), states).map(toRaw)
        // The function only had the rows that the filter found: the list of all stays as it is.
        this.keepSelection(() => {
          if (isFiltered) this.filterResult = markRaw(rows)
          else this.setRowList(rows)
        })
      } else if (isReorder) {
        const moved = draggingIndexes.map(index => current[index]!)
        const side = insertType === 'INSERT_TOP' ? 'before' : 'after'
        const reorder = (rows: readonly TableRow[]) =>
          moveBeside(rows, moved, current[landedIndex], side)
        this.keepSelection(() => {
          if (isFiltered) this.filterResult = markRaw(reorder(current))
          this.setRowList(reorder(this.rowList))
        })
      }
      // Leaves rows that are selected by force, and where the next range begins: `keepSelection` has moved these along.
      this.clearSelection()
      const data = this.current.map(this.asGiven)
      const isBuiltIn = isReorder && !this.customActionOnValidDrop
      // Owners get the indexes backwards, except from `customActionOnValidDrop`.
      const indexes = isBuiltIn ? [...draggingIndexes].reverse() : draggingIndexes
      $emit(this, 'drop', { data, draggableStates: { ...states, draggingIndexes: indexes } })
      $emit(this, 'reorder', data)
    },
    areDraggedRowsInPlace() {
      const { draggingIndexes } = this.rowDraggableStates
      return this.rowDrags.rows.every((row, i) => {
        const now = this.current[draggingIndexes[i]!]
        return row && now && this.keyOfRow(row) === this.keyOfRow(now)
      })
    },
    endRowDrag() {
      this.rowDrags.indicator?.remove()
      this.rowDrags.indicator = undefined
      this.rowDraggableStates = {
        ...this.rowDraggableStates,
        isDragging: false,
        draggingIndexes: [],
        triggerIndex: -1,
      }
    },

    getLandedClass(index) {
      const { isDragging, landedIndex, insertType } = this.rowDraggableStates
      if (!isDragging || landedIndex !== index) return undefined
      return `is-landed ${landedClasses[insertType]}`
    },
    getDraggingClass(index) {
      const { isDragging, draggingIndexes } = this.rowDraggableStates
      return isDragging && draggingIndexes.includes(index) ? 'is-dragging' : undefined
    },
  },
})
