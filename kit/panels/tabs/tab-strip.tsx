import { noop } from 'es-toolkit'
import { defineComponent } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { hiddenAtLeft } from '#kit/core/dom/scrolling.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { TabHead } from './tab-props.ts'
import { tabSelection } from './tab-selection.ts'

/** The row of heads, by which people choose a tab */
export const tabStrip = defineComponent({
  mixins: [tabSelection],
  emits: eventNames('tab-click'),
  data: () => ({
    /** Where the strip of heads is scrolled to: one of its ends, or between them */
    navbarScrollingTo: 'middle' as 'left' | 'middle' | 'right',
    /** The strip is wider than its room: heads fade out at each end behind which there are more. */
    showNavbarFilter: false,
    stopWatchingSize: noop,
  }),
  computed: {
    /** Differs whenever the strip may have got another width. */
    headTexts(): string {
      return JSON.stringify(this.heads.map(({ tab, hidden }) => [tab, hidden]))
    },
    /** The one head that Tab reaches: the active one, or where there is none, the first */
    reachableKey(): string | undefined {
      const active = this.heads.find(({ tabKey }) => tabKey === this.activatedTabKey)
      return (active ?? this.heads.find(({ disabled, hidden }) => !disabled && !hidden))?.tabKey
    },
  },
  watch: {
    // Panes report their heads once they are made, after the strip was first drawn.
    headTexts: { flush: 'post', handler: 'onTabNavScroll' },
  },
  mounted() {
    const { strip } = this.$refs
    if (strip instanceof Element) {
      this.stopWatchingSize = addResizeListener(strip, this.onTabNavScroll)
    }
    this.onTabNavScroll()
  },
  beforeUnmount() {
    this.stopWatchingSize()
  },
  methods: {
    async pressHead(head: TabHead): Promise<void> {
      if (head.disabled) return
      await this.selectTab(head, { autoScroll: this.isMobile })
      $emit(this, 'tab-click', this.activatedTabKey)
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
  },
})
