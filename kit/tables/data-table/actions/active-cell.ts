import { markRaw, nextTick, type Raw } from 'vue'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { focusWithoutScroll } from '#kit/core/dom/elements.ts'
import { isArrowKey } from '#kit/core/dom/keys.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { HeadingColumn, RowIndex, TableColumn } from '../table-types.ts'

/** The cell that the Tab key reaches, and that the arrow keys move */
export interface ActiveCell {
  /** Among the current rows; -1 is the header */
  readonly row: number
  readonly col: number
  /** Its element, the only one with a tab stop: once another cell is active, it was the previous one. */
  readonly prevCell: HTMLElement | undefined
}

export interface ActiveCellMembers {
  activeIndexes: Raw<ActiveCell>
  /** Whether the active cell had the focus when it was last drawn */
  isCellFocused: boolean
  /** False where there is no such cell, as without a row or a column. The event changes nothing. */
  setActiveCell(event: Event | undefined, row?: number, col?: number): boolean
  setActiveCellWithFocus(event: KeyboardEvent, row: number, col: number): void
  focusActiveCell(): boolean
  /** Gives the cell the focus back that it lost with its element, and takes it from nobody. */
  refocusActiveCell(): void
  selectCellByKeydown(event: KeyboardEvent): void
  /** In the first row of the header */
  getHeaderCell(position: number): HTMLElement | undefined
  /** The header cell of a column of the rows: in the second row where it stands below a heading */
  headOfColumn(position: number): HTMLElement | undefined
  /** Row -1 is the header. */
  getCell(row: RowIndex, position: number): HTMLElement | undefined
  moveTabStop(cell: HTMLElement | undefined): void
  /** Gives the active cell the tab stop; while it isn't drawn, the header leads into the table. */
  showTabStop(): void
  activeRow(): RowIndex
  /** A row has been drawn: the active cell may be back. */
  takeRow(row: RowIndex): void
  /** A row has another index: an active cell in it goes along. */
  followRow(row: RowIndex, element: HTMLElement): void
  /** A row goes, and the tab stop must not go with it. */
  leaveRow(element: HTMLElement): void
  /**
   * Makes a cell active that has the focus, or in which something has it. For a grouped table, `GroupNode`
   * remembers it.
   */
  activateCell(row: RowIndex, position: number): void
  /** A header cell has the focus; a heading stands for the first column below it. */
  activateHead(column: TableColumn | HeadingColumn): void
}

/** Moves through the cells by key, and selects the rows that it reaches. */
export const activeCell = tableBehaviour<ActiveCellMembers>({
  data: () => ({
    activeIndexes: markRaw({ row: -1, col: 0, prevCell: undefined }),
    isCellFocused: false,
  }),
  watch: {
    // New columns have new cells, of which one must be the tab stop.
    activeColumns: {
      flush: 'post',
      handler(): void {
        this.showTabStop()
      },
    },
    isMobile: {
      flush: 'post',
      handler(): void {
        this.showTabStop()
      },
    },
  },
  mounted() {
    // Without a first tab stop the keyboard would never get into the table.
    this.setActiveCell(undefined, -1, 0)
  },
  methods: {
    // By default, a row and a column that don't exist: row -1 is the header.
    setActiveCell(_event, row = -2, col = -1) {
      if (row < -1 || row >= this.current.length) return false
      if (col < 0 || col >= this.activeColumns.length) return false
      this.moveTabStop(this.getCell(row, col))
      this.activeIndexes = markRaw({ ...this.activeIndexes, row, col })
      return true
    },
    moveTabStop(cell) {
      this.activeIndexes.prevCell?.setAttribute('tabindex', '-1')
      cell?.setAttribute('tabindex', '0')
      this.activeIndexes = markRaw({ ...this.activeIndexes, prevCell: cell })
    },
    showTabStop() {
      const { row, col } = this.activeIndexes
      const cell = this.groupTable ? this.groupNode()?.getActiveCell() : this.getCell(row, col)
      this.moveTabStop(cell ?? this.headOfColumn(0))
    },
    activeRow() {
      return this.groupTable ? (this.groupNode()?.activeRow() ?? -1) : this.activeIndexes.row
    },
    takeRow(row) {
      if (row === this.activeRow()) this.showTabStop()
    },
    followRow(row, element) {
      const cell = this.activeIndexes.prevCell
      if (cell?.parentElement !== element || row === this.activeRow()) return
      this.activateCell(row, [...element.children].indexOf(cell))
    },
    leaveRow(element) {
      if (element.contains(this.activeIndexes.prevCell ?? null)) {
        this.moveTabStop(this.headOfColumn(0))
      }
    },
    activateCell(row, position) {
      const groups = this.groupNode()
      if (groups) groups.activateCell(row, position)
      else this.setActiveCell(undefined, Number(row), position)
    },
    activateHead(column) {
      const [first = column] = (column as HeadingColumn)._subColumns ?? []
      const key = this.keyOfColumn(first)
      const position = this.activeColumns.findIndex(own => this.keyOfColumn(own) === key)
      this.activateCell(-1, position)
    },
    setActiveCellWithFocus(event, row, col) {
      if (!this.setActiveCell(event, row, col)) return
      if (row >= 0) {
        const { result, payload } = this.clickRow(row, event)
        if (result) $emit(this, 'on-rowclick', payload)
      }
      this.focusActiveCell()
    },
    focusActiveCell() {
      const { row, col } = this.activeIndexes
      if (!this.setActiveCell(undefined, row, col)) return false
      const cell = this.activeIndexes.prevCell
      focusWithoutScroll(cell)
      return cell !== undefined && document.activeElement === cell
    },
    refocusActiveCell() {
      const { activeElement } = document
      if (activeElement === this.activeIndexes.prevCell) this.isCellFocused = true
      // The page has the focus itself once the element that had it is gone.
      else if (activeElement !== document.body) this.isCellFocused = false
      if (!this.isCellFocused) return
      void nextTick().then(() => this.focusActiveCell())
    },
    selectCellByKeydown(event) {
      if (!isArrowKey(event) || isTyping(event.target)) return
      event.preventDefault()
      const { row, col } = this.activeIndexes
      const { rows, columns } = gridStep(event, this.$el)
      // Among the rows that show: the others may be filtered away, or on another page.
      const shown = [-1, ...this.currentPagingData.map(({ index }) => index)]
      const target = shown[Math.max(shown.indexOf(row), 0) + rows]
      if (target !== undefined) this.setActiveCellWithFocus(event, target, col + columns)
    },
    getHeaderCell(position) {
      const cells = this.headerTable()?.rows[0]?.cells
      return cells?.[position]
    },
    headOfColumn(position) {
      const column = this.activeColumns[position]
      if (!this.isGroupHeading || !column) return this.getHeaderCell(position)
      const below = this.secondColumnRow.indexOf(column)
      if (below >= 0) return this.headerTable()?.rows[1]?.cells[below]
      const key = this.keyOfColumn(column)
      return this.getHeaderCell(
        this.firstColumnRow.findIndex(head => !head._isGroup && this.keyOfColumn(head) === key),
      )
    },
    getCell(row, position) {
      if (row === -1) return this.headOfColumn(position)
      const cell = this.rowElement(row)?.children[position]
      return cell instanceof HTMLElement ? cell : undefined
    },
  },
})
