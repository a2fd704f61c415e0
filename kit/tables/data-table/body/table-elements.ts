import { markRaw, type Raw } from 'vue'
import { scrollWithin } from '#kit/core/dom/scrolling.ts'
import type { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { GroupNode } from '../groups/group-node.tsx'
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowIndex } from '../table-types.ts'
import { RowElements } from './row-elements.ts'

export interface TableElementsMembers {
  readonly rowElements: Raw<RowElements>
  takeContainer(): HTMLElement | undefined
  /** The scroll area of the rows; an empty table has none. */
  scrollbar(): InstanceType<typeof Scrollbar> | undefined
  /** The table of the header; there is none while rows are cards. */
  headerTable(): HTMLTableElement | undefined
  groupNode(): InstanceType<typeof GroupNode> | undefined
  /** Of a row that is drawn */
  rowElement(index: RowIndex): HTMLElement | undefined
  /** px, with what is unfolded below the row */
  heightOfRow(index: RowIndex): number | undefined
  ensureRowVisible(index: RowIndex): void
}

/** Finds the elements and components of which the table is drawn. */
export const tableElements = tableBehaviour<TableElementsMembers>({
  data: () => ({ rowElements: markRaw(new RowElements()) }),
  methods: {
    takeContainer() {
      return this.$refs.container as HTMLElement | undefined
    },
    // Vue's references are null once their element is gone, hence `?? undefined`.
    scrollbar() {
      return (this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined) ?? undefined
    },
    headerTable() {
      return (this.$refs.header as HTMLTableElement | undefined) ?? undefined
    },
    groupNode() {
      return (this.$refs['group-node'] as InstanceType<typeof GroupNode> | undefined) ?? undefined
    },
    rowElement(index) {
      return this.rowElements.get(index)
    },
    heightOfRow(index) {
      const row = this.rowElement(index)
      const next = row?.nextElementSibling
      const expansion = next?.classList.contains('expandable-row') ? next : undefined
      return row && row.offsetHeight + (expansion?.getBoundingClientRect().height ?? 0)
    },
    ensureRowVisible(index) {
      const scrollbar = this.scrollbar()
      const row = this.rowElement(index)
      const view = scrollbar?.getScrollEl()
      // Only the table scrolls: rows may be selected while the person is elsewhere on the page.
      if (row && view) scrollWithin(view, row)
      else if (this.virtualScroll && !this.groupTable) {
        const position = this.currentPagingData.findIndex(entry => entry.index === index)
        if (position >= 0) scrollbar?.setScroll(undefined, this.topOfRow(position))
      }
    },
  },
})
