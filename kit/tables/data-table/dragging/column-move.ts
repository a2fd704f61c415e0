import { tableBehaviour } from '../table-behaviour.ts'

export interface ColumnDragStates {
  readonly isDragging: boolean
  /** In the first row of the header */
  readonly draggingIndex: number
  readonly landedIndex: number
  readonly draggingKey: string | undefined
  readonly landedKey: string | undefined
  readonly position: 'before' | 'after'
}

export interface ColumnMoveMembers {
  colDraggableStates: ColumnDragStates
  buildMoveableCols(): void
  removeMoveableColsDD(): void
}

/** Puts columns into another order by their headers. */
export const TableColumnMoveable = tableBehaviour<ColumnMoveMembers>({
  data: () => ({
    colDraggableStates: {
      isDragging: false,
      draggingIndex: -1,
      landedIndex: -1,
      draggingKey: undefined,
      landedKey: undefined,
      position: 'before',
    },
  }),
  methods: {
    buildMoveableCols() {},
    removeMoveableColsDD() {},
  },
})
