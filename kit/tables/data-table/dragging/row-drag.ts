import { tableBehaviour } from '../table-behaviour.ts'

export interface RowDragMembers {
  buildDraggableCols(): void
  getLandedClass(index: number): string | undefined
  getDraggingClass(index: number): string | undefined
}

/** Lets rows be dragged to other places. */
export const TableRowDraggable = tableBehaviour<RowDragMembers>({
  methods: {
    buildDraggableCols() {},
    getLandedClass: () => undefined,
    getDraggingClass: () => undefined,
  },
})
