import { markRaw, nextTick, type Raw, toRaw } from 'vue'
import { categoryIndex } from '../rows/categories.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import { memberOf, type RowIndex, type TableRow } from '../table-types.ts'

type RowKeySet = ReadonlySet<unknown>

/** What is selected, by the keys of the rows: these last when other rows get the indexes. */
interface SelectionByKeys {
  readonly selected: RowKeySet
  readonly forced: RowKeySet
  /** One key each, or none */
  readonly anchor: RowKeySet
  readonly rangeEnd: RowKeySet
}

interface SavedSelection extends SelectionByKeys {
  /** The table's selection just afterwards; another set means that somebody has selected since. */
  left: ReadonlySet<RowIndex>
}

export interface KeptSelectionMembers {
  savedSelection: Raw<SavedSelection> | undefined
  keysOfIndexes(indexes: Iterable<RowIndex>): RowKeySet
  indexesOfKeys(keys: RowKeySet): RowIndex[]
  selectionByKeys(): SelectionByKeys
  selectByKeys(selection: SelectionByKeys): void
  /** Makes a change that gives the rows other indexes. Those that are still there stay selected. */
  keepSelection(change: () => void): void
  /** For changes that take their time: `restoreSelection` selects the same rows afterwards. */
  rememberSelection(): void
  /** Makes a change that may end the selection, which is remembered from before it. */
  rememberSelectionBefore(change: () => void): void
  restoreSelection(): Promise<void>
  /** For a change that doesn't come after all */
  forgetSelection(): void
}

/** Keeps the same rows selected when they move, though the selection holds their indexes. */
export const keptSelection = tableBehaviour<KeptSelectionMembers>({
  data: () => ({ savedSelection: undefined }),
  methods: {
    keysOfIndexes(indexes) {
      const find = this.rowFinder()
      const { rowKey } = this.fieldInfo
      const keys = new Set<unknown>()
      for (const index of indexes) {
        const row = find(index)
        if (row) keys.add(memberOf(row, rowKey))
      }
      return keys
    },
    indexesOfKeys(keys) {
      const found: RowIndex[] = []
      if (keys.size === 0) return found
      const { rowKey } = this.fieldInfo
      const look = (rows: readonly TableRow[], indexOf: (place: number) => RowIndex) => {
        for (const [place, row] of rows.entries()) {
          if (keys.has(memberOf(row, rowKey))) found.push(indexOf(place))
        }
      }
      if (!this.groupTable) look(this.current, place => place)
      else for (const { key, items } of this.categories) look(items, at => categoryIndex(key, at))
      return found
    },
    selectionByKeys() {
      return {
        selected: this.keysOfIndexes(toRaw(this.selectIndexes)),
        forced: this.keysOfIndexes(toRaw(this.forceSelectedItems)),
        anchor: this.keysOfIndexes([this.lastSelectIndex]),
        rangeEnd: this.keysOfIndexes([this.lastSelectRangeIndex]),
      }
    },
    selectByKeys({ selected, forced, anchor, rangeEnd }) {
      this.forceSelectedItems = new Set(this.indexesOfKeys(forced))
      this.lastSelectIndex = this.indexesOfKeys(anchor)[0] ?? -1
      this.lastSelectRangeIndex = this.indexesOfKeys(rangeEnd)[0] ?? -1
      const found = this.indexesOfKeys(selected)
      // Nothing selected before and after: another empty set would only have the table drawn again.
      if (found.length > 0 || this.selectIndexes.size > 0) this.selectIndexes = new Set(found)
    },
    keepSelection(change) {
      const selection = this.selectionByKeys()
      change()
      this.selectByKeys(selection)
    },
    rememberSelection() {
      const selection = toRaw(this.selectIndexes)
      // Nobody has selected since: what was remembered still holds, and may name rows that are gone now.
      if (this.savedSelection?.left === selection) return
      this.savedSelection = markRaw({ ...this.selectionByKeys(), left: selection })
    },
    rememberSelectionBefore(change) {
      this.rememberSelection()
      change()
      if (this.savedSelection) this.savedSelection.left = toRaw(this.selectIndexes)
    },
    forgetSelection() {
      this.savedSelection = undefined
    },
    async restoreSelection() {
      const saved = this.savedSelection
      this.forgetSelection()
      if (!saved) return
      this.selectByKeys(saved)
      const last = this.lastSelectIndex
      if (!this.autoScrollVisibleWhenSort || last === -1) return
      await nextTick()
      this.ensureRowVisible(last)
    },
  },
})
