import { defineComponent } from 'vue'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { VirtualScrollbar } from '#kit/core/scrollbar/virtual-scrollbar.tsx'

/** What the list of a select asks of the area in which its rows scroll, whether these are all drawn or not. */
export interface RowScroller {
  /** Scrolls no further than it takes. The row has this index, -1 for none, and its element this id. */
  showRow(index: number, id: string): void
  scrollToTop(): void
  /** Scrolls whatever is around the element as far as it takes to see it. */
  ensureVisible(element: Element): void
  /** The list has other options, and has been drawn with them. */
  onNewOptions(): void
  /** The list shows that it is loading instead of its options, or these again. */
  onLoadingChange(): void
}

/** For a list that draws all of its rows. */
export const AllRows = defineComponent({
  extends: Scrollbar,
  methods: {
    showRow(_index: number, id: string): void {
      const row = id && this.getScrollEl()?.querySelector(`#${id}`)
      if (row) this.ensureVisible(row)
    },
    scrollToTop(): void {
      this.resetScrollTop()
      this.update()
    },
    /** The person stays where they were in the list. */
    onNewOptions(): void {},
    onLoadingChange(): void {},
  },
})

/** For a long list, which only draws the rows in view. */
export const RowsInView = defineComponent({
  extends: VirtualScrollbar,
  methods: {
    /** The place of a row is known before it is drawn. */
    showRow(index: number): void {
      const view = this.getScrollEl()
      if (index === -1 || !view) return
      const { itemSize = 0 } = this
      const { scrollTop, clientHeight } = view
      const top = index * itemSize
      const hiddenBelow = top + itemSize - (scrollTop + clientHeight)
      if (top < scrollTop || hiddenBelow > clientHeight) this.scrollToIndex(index)
      else if (hiddenBelow > 0) this.setScroll(undefined, scrollTop + hiddenBelow)
    },
    scrollToTop(): void {
      this.resetScrollTop()
      this.update()
      this.updateVisible()
    },
    onNewOptions(): void {
      this.scrollToTop()
    },
    onLoadingChange(): void {
      this.updateVisible()
    },
  },
})
