import { defineComponent, nextTick, vShow, withDirectives } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { Layout } from '#kit/services/layout/layout.tsx'
import { tabPaneProps } from './tab-props.ts'
import type { Tabs } from './tabs.tsx'

/**
 * The content of one tab. It reports itself to the tabs around it. What is in the slot "scroll-body"
 * scrolls, "content-body" has the same paddings without scrolling, and the default slot has neither.
 */
export const TabPane = defineComponent({
  name: 'TabPane',
  mixins: [
    provide('layout-container'),
    provide('alert-bar-container'),
    inject<'tabs', Provided<InstanceType<typeof Tabs>>>('tabs'),
  ],
  props: tabPaneProps,
  emits: eventNames('activate', 'deactivate'),
  data: () => ({ active: false, reachYStart: true, reachYEnd: true }),
  watch: {
    'tabs.instance.activatedTabKey': 'followTabs',
    reachYStart(reached: boolean) {
      if (this.active) this.tabs?.instance.takeReach('reachYStart', reached)
    },
    reachYEnd(reached: boolean) {
      if (this.active) this.tabs?.instance.takeReach('reachYEnd', reached)
    },
  },
  mounted() {
    this.tabs?.instance.addTab(this)
    void this.followTabs()
  },
  beforeUnmount() {
    this.tabs?.instance.removeTab(this)
  },
  methods: {
    /** Each change of tabs is reported, also by a pane that was hidden before and still is. */
    async followTabs(): Promise<void> {
      this.active = this.tabs?.instance.activatedTabKey === this.tabKey
      $emit(this, this.active ? 'activate' : 'deactivate', this)
      if (!this.active) return
      await nextTick()
      this.detectReachStartEnd()
    },
    getScrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
    getScrollEl(): HTMLElement | undefined {
      return this.getScrollbar()?.getScrollEl()
    },
    /** The scroll area measures at the next frame, and then reports the ends that it has reached. */
    detectReachStartEnd(): void {
      this.getScrollbar()?.updateScroll()
    },
    renderScrollBody() {
      const body = this.$slots['scroll-body']
      if (!body) return undefined
      const reach = (end: 'reachYStart' | 'reachYEnd', reached: boolean) => () => {
        if (this.detectScroll) this[end] = reached
      }
      const ends = {
        onReachTop: reach('reachYStart', true),
        onNotReachTop: reach('reachYStart', false),
        onReachBottom: reach('reachYEnd', true),
        onNotReachBottom: reach('reachYEnd', false),
      }
      return (
        <Scrollbar ref="scrollbar" {...ends}>
          {{ default: () => <Layout type="content">{{ default: () => body() }}</Layout> }}
        </Scrollbar>
      )
    },
  },
  render() {
    const { $slots, tabKey, active } = this
    const content = $slots['content-body']
    const pane = (
      <div
        id={`tab-pane-${tabKey}`}
        class="v-tabs-tabpane"
        role="tabpanel"
        aria-hidden={!active}
        aria-labelledby={`tab-${tabKey}`}
      >
        {$slots.default?.()}
        {this.renderScrollBody()}
        {content && <Layout type="content">{{ default: () => content() }}</Layout>}
      </div>
    )
    return withDirectives(pane, [[vShow, active || this.alwaysActive]])
  },
})
