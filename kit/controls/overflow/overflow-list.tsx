import { isEqual } from 'es-toolkit'
import { defineComponent, nextTick, type PropType, type VNode, type VNodeChild } from 'vue'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { oneOf } from '#kit/core/props.ts'
import { provide } from '#kit/core/provide.ts'
import { countFitting } from './count-fitting.ts'
import { OverflowListItem } from './overflow-list-item.tsx'
import { isSqueezed } from './spacer.ts'
import './overflow-list.css'

const collapseDirections = { START: 'start', END: 'end' } as const
type CollapseDirection = (typeof collapseDirections)[keyof typeof collapseDirections]

export interface ListedItem {
  readonly id?: string | number
}

/** What every slot of the list receives, in the order of the row */
export interface OverflowState<Item extends ListedItem = ListedItem> {
  readonly visibleItems: readonly Item[]
  readonly overflowItems: readonly Item[]
}

/**
 * A row that hides as many items at one of its ends as needed. It goes by a spacer that is squeezed
 * while the row is too long, so it need not know what else stands in the row.
 */
export const OverflowList = defineComponent({
  name: 'OverflowList',
  mixins: [provide('overflow-list')],
  props: {
    items: { type: Array as PropType<readonly ListedItem[]>, default: () => [] },
    /** The end that loses items */
    collapseDirection: {
      type: String as PropType<CollapseDirection>,
      default: collapseDirections.END,
      validator: oneOf(Object.values(collapseDirections)),
    },
    /** So many stay, whether they fit or not. */
    minVisibleItemsNum: { type: Number, default: 0 },
  },
  data: () => ({
    /** How many items show, from the end that keeps them */
    visibleNumber: 0,
    /**
     * `visibleNumber` from before, while all items show to be measured again. What didn't fit then stays
     * rendered, hidden, so that its open menu doesn't close.
     */
    heldNumber: undefined as number | undefined,
    /** px */
    prevWidth: 0,
    /** Resolves when all passes that were asked for have run. */
    measuring: Promise.resolve(),
    stopWatchingSize: undefined as (() => void) | undefined,
  }),
  computed: {
    isCollapsedFromStart(): boolean {
      return this.collapseDirection === collapseDirections.START
    },
    overflowState(): OverflowState {
      return this.split(this.visibleNumber)
    },
  },
  watch: {
    items: {
      immediate: true,
      async handler(items: readonly ListedItem[], old?: readonly ListedItem[]) {
        if (isEqual(items, old)) return
        this.showAllItems()
        await nextTick()
        this.onMeasure()
      },
    },
  },
  mounted() {
    this.prevWidth = this.$el.getBoundingClientRect().width
    this.stopWatchingSize = addResizeListener(this.$el, ({ contentRect }) =>
      this.onResize(contentRect.width),
    )
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
  },
  methods: {
    split(visibleNumber: number): OverflowState {
      const { items } = this
      if (this.isCollapsedFromStart) {
        const start = Math.max(0, items.length - visibleNumber)
        return { visibleItems: items.slice(start), overflowItems: items.slice(0, start) }
      }
      return {
        visibleItems: items.slice(0, visibleNumber),
        overflowItems: items.slice(visibleNumber),
      }
    },
    showAllItems(): void {
      if (this.visibleNumber < this.items.length) this.heldNumber ??= this.visibleNumber
      this.visibleNumber = this.items.length
    },
    async onResize(width: number): Promise<void> {
      const grows = width > this.prevWidth
      this.prevWidth = width
      if (grows) {
        this.showAllItems()
        await nextTick()
      }
      this.onMeasure()
    },
    /** Passes never run at the same time: each would take the other's items away. */
    onMeasure(): void {
      this.measuring = this.measuring.then(this.remeasure)
    },
    isSqueezed(): boolean {
      return isSqueezed(this.$refs.spacer)
    },
    async remeasure(): Promise<void> {
      if (this.isSqueezed()) this.hideHopelessItems()
      await nextTick()
      while (this.isSqueezed() && this.visibleNumber > this.minVisibleItemsNum) {
        this.visibleNumber -= 1
        await nextTick()
      }
      this.heldNumber = undefined
    },
    hideHopelessItems(): void {
      const root: HTMLElement = this.$el
      const items = [...root.querySelectorAll<HTMLElement>(':scope > .v-overflow-item')]
      const widths = items.map(item => item.getBoundingClientRect().width)
      if (this.isCollapsedFromStart) widths.reverse()
      const fitting = countFitting(widths, root.clientWidth)
      this.visibleNumber = Math.min(this.visibleNumber, Math.max(fitting, this.minVisibleItemsNum))
    },
    /** Hidden while all items show to be measured: it takes no room from them. */
    renderOverflow(): VNodeChild {
      const { overflowState, heldNumber } = this
      const isShown = overflowState.overflowItems.length > 0
      if (!isShown && heldNumber === undefined) return undefined
      const state = heldNumber === undefined ? overflowState : this.split(heldNumber)
      return (
        <span key="overflow" class="v-overflow-list-rest" hidden={!isShown}>
          {this.$slots['overflow-item']?.(state)}
        </span>
      )
    },
    getItemKey(item: ListedItem, index: number): string | number {
      return item.id ?? index
    },
  },
  render() {
    const { $slots, overflowState: state, isCollapsedFromStart } = this
    const spacer = <span ref="spacer" class="v-overflow-list-spacer" />
    const overflow = this.renderOverflow()
    const items: VNode[] = state.visibleItems.map((item, visibleIndex) => (
      <OverflowListItem key={this.getItemKey(item, visibleIndex)}>
        {{ default: () => $slots.default?.({ ...state, item, visibleIndex }) }}
      </OverflowListItem>
    ))
    return (
      <div class="v-overflow-list">
        {isCollapsedFromStart && spacer}
        {$slots['overflow-start-anchor']?.(state)}
        {isCollapsedFromStart && overflow}
        {items}
        {!isCollapsedFromStart && overflow}
        {$slots['overflow-end-anchor']?.(state)}
        {!isCollapsedFromStart && spacer}
      </div>
    )
  },
})
