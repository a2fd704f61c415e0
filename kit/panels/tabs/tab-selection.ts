import { defineComponent, markRaw, type PropType } from 'vue'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import type { TabHead } from './tab-props.ts'

interface RegisteredTab extends TabHead {
  /** `uid` grows with every component, so it gives the order in which tabs were made. */
  readonly $: { readonly uid: number }
}

interface SelectOptions {
  readonly autoScroll?: boolean
  readonly autoFocus?: boolean
}

/** Which tabs there are, and the one that is chosen. */
export const tabSelection = defineComponent({
  props: {
    modelValue: String,
    /** At this breakpoint and below, a tab that is chosen scrolls into view. */
    mobileBreakpoint: mobileBreakpointProp,
    /** Heads in place of those of the panes */
    navTabsList: {
      type: [Array, Boolean] as PropType<readonly TabHead[] | false>,
      default: false,
    },
    /** Refuses another tab by answering with false. */
    beforeTabChange: {
      type: Function as PropType<(from: { key?: string }, to: { key: string }) => unknown>,
      default: () => {},
    },
  },
  emits: eventNames('update:model-value'),
  data: () => ({
    activatedTabKey: undefined as string | undefined,
    /** By the `uid` of their component */
    tabs: new Map<number, RegisteredTab>(),
    /** Calls of `selectTab` so far, and which of them has led to the active tab */
    selections: 0,
    activeSelection: 0,
  }),
  computed: {
    orderedTabs(): readonly RegisteredTab[] {
      const tabs = [...this.tabs.values()]
      return tabs.sort((a, b) => (a.order ?? 0) - (b.order ?? 0) || a.$.uid - b.$.uid)
    },
    heads(): readonly TabHead[] {
      return this.navTabsList || this.orderedTabs
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
  },
  watch: {
    activatedTabKey(key: string | undefined) {
      $emit(this, 'update:model-value', key)
    },
    modelValue(key: string | undefined) {
      void this.selectKey(key, this.heads)
    },
  },
  async mounted() {
    await this.selectKey(this.modelValue, this.orderedTabs)
    // A head that the owner gave may have no pane, and be the active one all the same.
    if (this.navTabsList) this.activatedTabKey = this.modelValue
  },
  methods: {
    addTab(tab: RegisteredTab): void {
      this.tabs.set(tab.$.uid, markRaw(tab))
    },
    removeTab(tab: RegisteredTab): void {
      this.tabs.delete(tab.$.uid)
    },
    getActiveTab(): RegisteredTab | undefined {
      return this.orderedTabs.find(({ tabKey }) => tabKey === this.activatedTabKey)
    },
    async selectKey(key: string | undefined, heads: readonly TabHead[]): Promise<void> {
      const head = heads.find(({ tabKey }) => tabKey === key)
      if (head) await this.selectTab(head, { autoScroll: this.isMobile })
    },
    /** False where the owner refuses, or allows it only after a later choice. */
    async selectTab(
      { tabKey }: TabHead,
      { autoScroll = false, autoFocus = false }: SelectOptions = {},
    ): Promise<boolean> {
      this.selections += 1
      const selection = this.selections
      const old = this.activatedTabKey
      if (tabKey !== old) {
        const answer = await this.beforeTabChange({ key: old }, { key: tabKey })
        if (answer === false || selection < this.activeSelection) return false
      }
      this.activeSelection = selection
      const head = this.findHead(tabKey)
      if (autoFocus) head?.focus({ preventScroll: true })
      const boundary = head?.parentElement
      // The page around the strip stays where it is.
      if (autoScroll && head) scrollTo(head, { behavior: 'smooth', inline: 'center', boundary })
      this.activatedTabKey = tabKey
      return true
    },
    findHead(key: string): HTMLElement | undefined {
      const root: HTMLElement = this.$el
      const heads = root.querySelectorAll<HTMLElement>(':scope > .v-tabs-bar [role="tab"]')
      return [...heads].find(({ id }) => id === `tab-${key}`)
    },
    focusPrevTab(): void {
      this.focusTabBeside(-1)
    },
    focusNextTab(): void {
      this.focusTabBeside(1)
    },
    /**
     * Chooses the nearest tab before (-1) or after (1) the active one, going on at the other end. Only tabs
     * with a pane count, whatever heads the owner gave.
     */
    focusTabBeside(step: -1 | 1): void {
      const tabs = this.orderedTabs
      const active = tabs.findIndex(({ tabKey }) => tabKey === this.activatedTabKey)
      // Where none is active, the first one comes next, and the last one before.
      const start = active < 0 && step < 0 ? 0 : active
      for (let i = 1; i <= tabs.length; i += 1) {
        const tab = tabs.at((start + step * i) % tabs.length)
        // Without another to choose, the search ends at the active tab, even if it is disabled by now.
        if (!tab || ((tab.disabled || tab.hidden) && tab !== tabs[active])) continue
        void this.selectTab(tab, { autoScroll: this.isMobile, autoFocus: true })
        return
      }
    },
  },
})
