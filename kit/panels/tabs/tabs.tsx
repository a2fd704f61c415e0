import { defineComponent, markRaw, type PropType, withDirectives } from 'vue'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { hiddenAtLeft, scrollTo } from '#kit/core/dom/scrolling.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, provide } from '#kit/core/provide.ts'
import { noop } from '#kit/core/values.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { TabFooter } from './tab-footer.tsx'
import type { TabHead } from './tab-props.ts'
import '#kit/core/theme.css'
import './tabs.css'

interface RegisteredTab extends TabHead {
  /** `uid` grows with every component, so it gives the order in which tabs were made. */
  readonly $: { readonly uid: number }
}

interface SelectOptions {
  readonly autoScroll?: boolean
  readonly autoFocus?: boolean
}

type Reach = 'reachYStart' | 'reachYEnd'

/** Several pages of content of which one shows, under a row of their names. */
export const Tabs = defineComponent({
  name: 'Tabs',
  mixins: [useConfigConsumer('tabs'), provide('tabs'), inject('info-board')],
  props: {
    modelValue: String,
    /** Whether there is a footer; an info board has none in any case. */
    fbar: { type: Boolean, default: true },
    /** Deprecated: use `fbar`. */
    hasFbar: { type: Boolean, default: true },
    confirmText: String,
    cancelText: String,
    layoutType: { type: String, default: 'content' },
    layoutOrder: { type: Number, default: 0 },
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
    /** Names the class by which style sheets tell this look from older ones: "v7" */
    styleVersion: { type: Number, default: 7 },
  },
  emits: eventNames(
    'update:model-value',
    'tab-click',
    'cancel',
    'confirm',
    // Both with whether the content of the active pane is scrolled to that end
    'reachYStart',
    'reachYEnd',
  ),
  data: () => ({
    activatedTabKey: undefined as string | undefined,
    /** By the `uid` of their component */
    tabs: new Map<number, RegisteredTab>(),
    /** The content of the active pane is scrolled to its upper end, to its lower end. */
    reachYStart: true,
    reachYEnd: true,
    /** Where the strip of heads is scrolled to: one of its ends, or between them */
    navbarScrollingTo: 'middle' as 'left' | 'middle' | 'right',
    /** The strip is wider than its room: heads fade out at each end behind which there are more. */
    showNavbarFilter: false,
    stopWatchingSize: noop,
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
    /** Differs whenever the strip may have got another width. */
    headTexts(): string {
      return JSON.stringify(this.heads.map(({ tab, hidden }) => [tab, hidden]))
    },
    /** The one head that Tab reaches: the active one, or where there is none, the first */
    reachableKey(): string | undefined {
      const active = this.heads.find(({ tabKey }) => tabKey === this.activatedTabKey)
      return (active ?? this.heads.find(({ disabled, hidden }) => !disabled && !hidden))?.tabKey
    },
    inInfoBoard(): boolean {
      return this['info-board'] !== undefined
    },
    hasFooter(): boolean {
      return !this.inInfoBoard && this.fbar && this.hasFbar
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
    // Panes report their heads once they are made, after the strip was first drawn.
    headTexts: { flush: 'post', handler: 'onTabNavScroll' },
  },
  async mounted() {
    if (!this.hasFbar) deprecate('hasFbar', 'fbar', this)
    const { strip } = this.$refs
    if (strip instanceof Element)
      this.stopWatchingSize = addResizeListener(strip, this.onTabNavScroll)
    this.onTabNavScroll()
    await this.selectKey(this.modelValue, this.orderedTabs)
    // A head that the owner gave may have no pane, and be the active one all the same.
    if (this.navTabsList) this.activatedTabKey = this.modelValue
  },
  beforeUnmount() {
    this.stopWatchingSize()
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
    /** The active pane tells that its content is scrolled to an end, or away from it. */
    takeReach(end: Reach, reached: boolean): void {
      this[end] = reached
      $emit(this, end, reached)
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
    async pressHead(head: TabHead): Promise<void> {
      if (head.disabled) return
      await this.selectTab(head, { autoScroll: this.isMobile })
      $emit(this, 'tab-click', this.activatedTabKey)
    },
    handleKeydown(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      if (!step) return
      event.preventDefault()
      this.focusTabBeside(step)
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
    /** Notes where the strip is scrolled to; also called when its width or its heads have changed. */
    onTabNavScroll(): void {
      const { strip } = this.$refs
      if (!(strip instanceof HTMLElement)) return
      const { scrollWidth, clientWidth } = strip
      const hidden = scrollWidth - clientWidth
      const left = strip.scrollLeft + hiddenAtLeft(strip, clientWidth)
      this.showNavbarFilter = hidden > 0
      if (left <= 0) this.navbarScrollingTo = 'left'
      else this.navbarScrollingTo = left >= hidden ? 'right' : 'middle'
    },

    renderHead(head: TabHead) {
      const { tabKey, tab = '', disabled = false, hidden = false, error } = head
      const active = tabKey === this.activatedTabKey
      const states = {
        'v-tabs-tab-active': active,
        'v-tabs-tab-disabled': disabled,
        'v-tabs-tab-hidden': hidden,
      }
      const attributes = {
        role: 'tab',
        tabindex: tabKey === this.reachableKey ? 0 : -1,
        'aria-disabled': disabled,
        'aria-selected': active,
        'aria-controls': `tab-pane-${tabKey}`,
        'orli-id': partId(this, `head-${tabKey}`),
        onClick: () => void this.pressHead(head),
      }
      return (
        <div key={tabKey} id={`tab-${tabKey}`} class={['v-tabs-tab', states]} {...attributes}>
          <span class="tab-text-wrapper">
            <span class="tab-text">{tab}</span>
            {error && <span class="error-dot" />}
          </span>
          {/* As wide as the bold text of the active tab, so that no head moves */}
          <span class="v-tabs-tab-text-guard" aria-hidden={true}>
            {tab}
          </span>
        </div>
      )
    },
    renderBar() {
      return (
        <div class={['v-tabs-nav-container', `scrolling-to-${this.navbarScrollingTo}`]}>
          <div ref="strip" class="v-tabs-nav-wrap" onScroll={this.onTabNavScroll}>
            {this.heads.map(this.renderHead)}
          </div>
          {this.showNavbarFilter && [
            <div class="prev-filter gradient-filter" />,
            <div class="next-filter gradient-filter" />,
          ]}
        </div>
      )
    },
    renderFooter() {
      const { confirmText, cancelText } = this
      return (
        this.$slots.fbar?.() ?? (
          <TabFooter
            confirmText={confirmText}
            cancelText={cancelText}
            orliId={partId(this, 'fbar')}
            onCancel={() => $emit(this, 'cancel')}
            onConfirm={() => $emit(this, 'confirm')}
          />
        )
      )
    },
  },
  render() {
    const reach = { 'reach-y-start': this.reachYStart, 'reach-y-end': this.reachYEnd }
    const bar = { role: 'tablist', onKeydown: this.handleKeydown }
    const content = () => [
      <Layout type="tab-tbar" class="v-tabs-bar" {...bar}>
        {{ default: this.renderBar }}
      </Layout>,
      <Layout type="tab-body" class={['v-tabs-tab-content', reach]}>
        {{ default: () => this.$slots.default?.() }}
      </Layout>,
      // No browser knows the role "tabfooter": it only marks the element.
      this.hasFooter && (
        <Layout type="tab-fbar" class={['v-tabs-footer', reach]} {...{ role: 'tabfooter' }}>
          {{ default: this.renderFooter }}
        </Layout>
      ),
    ]
    return withDirectives(
      <Layout
        type={`tabs.${this.layoutType}`}
        order={this.layoutOrder}
        class={[`v${this.getTabsConfigValue('styleVersion')}`, 'v-tabs', { mobile: this.isMobile }]}
      >
        {{ default: content }}
      </Layout>,
      [[orliId]],
    )
  },
})
