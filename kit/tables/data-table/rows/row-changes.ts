import { markRaw, nextTick, type Raw } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import { memberOf, type TableRow } from '../table-types.ts'
import { RowSnapshot } from './row-snapshot.ts'

export interface RowChangesMembers {
  /** The rows as they were; there is none until some have come. */
  snapshot: Raw<RowSnapshot> | undefined
  getInitialValue(index: number, field: string | undefined): unknown
  isDirty(): boolean
  /** From now on, the rows count as unchanged. */
  commit(): void
  /** The next rows that come count as unchanged. */
  forgetChanges(): void
  /** Hands the owner the rows as they were when they first came, or at the last `commit`. */
  resetField(): void
  resetItems(ids: unknown): void
  getDirtyRows(): (TableRow | undefined)[]
  /** The owner gives them back as its `currentData`. */
  emitRestored(rows: readonly TableRow[]): void
}

/** Tells what has changed in the rows since they came, and brings it back. */
export const rowChanges = tableBehaviour<RowChangesMembers>({
  data: () => ({ snapshot: undefined }),
  methods: {
    getInitialValue(index, field) {
      const row = this.current[index]
      const saved = row && this.snapshot?.dataOf(row)
      return saved && memberOf(saved, field)
    },
    isDirty() {
      return this.snapshot?.isDirty(this.rowList) ?? false
    },
    commit() {
      this.snapshot = markRaw(new RowSnapshot(this.rowList, this.fieldInfo, this.rowKeys))
    },
    forgetChanges() {
      this.snapshot = undefined
    },
    resetField() {
      this.emitRestored(this.snapshot?.restore() ?? [])
    },
    resetItems(ids) {
      const list = Array.isArray(ids) ? ids : [ids]
      this.emitRestored(this.snapshot?.restoreSome(this.rowList, list) ?? [])
    },
    getDirtyRows() {
      return this.snapshot?.dirtyRows(this.rowList) ?? []
    },
    emitRestored(rows) {
      $emit(this, 'update:current-data', rows)
      void nextTick().then(() => this.form?.instance.validate())
    },
  },
})
