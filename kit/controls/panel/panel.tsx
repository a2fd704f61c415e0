/*
 * Draws a page as nested layout nodes: an outer one, a spin mask in it, and under the mask the
 * body layout and the footer. Toolbar and footer come from mixins, and showsToolbar also decides
 * the layout type of the content and the padding of the body. Each scroll event runs through
 * handleScroll, which notes whether the content is at an end and then lets the toolbar mixin
 * decide about the toolbar. The noted ends return as classes on the body layout and are handed to
 * the footer.
 */
import { defineComponent, nextTick, TransitionGroup, type VNode, withDirectives } from 'vue'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { Layout } from '#kit/services/layout/layout.tsx'
import { Spin } from '#kit/services/spin/spin.tsx'
import { panelFooter } from './panel-footer.tsx'
import { panelToolbar } from './panel-toolbar.tsx'
import './panel.css'

/** A page of an app: a toolbar, content that may scroll, and a footer with its buttons. */
export const Panel = defineComponent({
  name: 'Panel',
  mixins: [panelToolbar, panelFooter, provide('alert-bar-container'), useConfigConsumer('panel')],
  props: {
    loading: Boolean,
    /** The layout manager knows the panel by this, with "panel." before it. */
    layoutType: { type: String, default: 'content' },
    /** Place among the layout nodes beside the panel */
    layoutOrder: { type: Number, default: 0 },
    /** Marks the panel while its content is scrolled to an end. */
    detectScroll: Boolean,
    scrollbarOption: { type: Object, default: () => ({}) },
  },
  // Both start as true, which is right for content too short to scroll; the first measurement
  // corrects them for longer content.
  data: () => ({
    reachYStart: true,
    reachYEnd: true,
  }),
  computed: {
    // Without detectScroll both classes stay off whatever the flags say, because the flags aren't
    // updated then and may be stale.
    reachClasses(): Record<string, boolean> {
      const detects: boolean = this.getPanelConfigValue('detectScroll')
      return {
        'reach-y-start': detects && this.reachYStart,
        'reach-y-end': detects && this.reachYEnd,
      }
    },
  },
  // Content that nobody has scrolled sends no scroll event, so the ends are measured once after
  // the first rendering has settled.
  async mounted() {
    await nextTick()
    this.detectReachStartEnd()
  },
  methods: {
    getScrollEl(): HTMLElement | undefined {
      return this.scrollbar()?.getScrollEl()
    },
    hasScrollBodySlot(): boolean {
      return Boolean(this.$slots['scroll-body'])
    },
    hasContentBodySlot(): boolean {
      return Boolean(this.$slots['content-body'])
    },
    // A view of 300 px over 2000 px of content is at its end from scrollTop 1699 on, as 1699 + 300
    // reaches 1999. Content that fits the view is at both ends. Without a scroll element the flags
    // keep their values.
    detectReachStartEnd(): void {
      const view = this.getScrollEl()
      if (!view || !this.getPanelConfigValue('detectScroll')) return
      // Positions below zero occur where a browser lets content be pulled past its start.
      this.reachYStart = view.scrollTop <= 0
      // Positions are fractions of a pixel on dense screens, heights are not.
      this.reachYEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 1
    },
    handleScroll(): void {
      this.detectReachStartEnd()
      this.determineToolbarShownWhenScroll()
    },

    // The slot is called inside the innermost function, so what it reads reactively is tracked by
    // the Layout that draws it and not by the panel.
    renderScrollBody(layoutType: string): VNode {
      const content = () => (
        <Layout type={layoutType}>{{ default: () => this.$slots['scroll-body']?.() }}</Layout>
      )
      return (
        <Scrollbar
          ref="scrollbar"
          {...this.scrollbarOption}
          onScroll={this.handleScroll}
          onIsActive={this.detectReachStartEnd}
        >
          {{ default: content }}
        </Scrollbar>
      )
    },
    // TransitionGroup needs keyed children: by its key the body remains the same element when the
    // toolbar comes or goes, and can slide to its new place. The three slots don't exclude each
    // other; those given are drawn in this order.
    renderBody(): VNode {
      const { $slots } = this
      const layoutType = this.showsToolbar ? 'toolbar-content' : 'content'
      return (
        <div key="body" class="body-wrapper">
          {$slots.body?.()}
          {this.hasScrollBodySlot() && this.renderScrollBody(layoutType)}
          {this.hasContentBodySlot() && (
            <Layout type={layoutType}>{{ default: () => $slots['content-body']?.() }}</Layout>
          )}
        </div>
      )
    },
    // A tbar-wrapper slot replaces the toolbar even when showsToolbar is false, and also when it
    // returns an empty list, since only null or undefined falls through to the panel's own
    // toolbar.
    renderBodyLayout(): VNode {
      const toolbar = () =>
        this.$slots['tbar-wrapper']?.() ?? (this.showsToolbar ? [this.renderToolbar()] : [])
      const parts = () => [...toolbar(), this.renderBody()]
      const { transition } = this.toolbar
      const group = {
        tag: 'div',
        class: 'layout-body-wrapper-transition',
        name: transition?.name ?? 'slide-toolbar',
      }
      // The group adds a div around the parts; without a transition they are direct children of
      // the layout.
      const content = () =>
        transition ? <TransitionGroup {...group}>{{ default: parts }}</TransitionGroup> : parts()
      return (
        <Layout
          type="panel-body"
          class={['layout-body-wrapper', this.reachClasses]}
          // layout-graphs.ts pads the bodies of panels in tabs by this.
          style={{ '--panel-in-tabs-padding-top': this.showsToolbar ? '8px' : '0' }}
          // For apps: the layout's own property of that name is set anew by every layout node inside.
          customLayoutStyles={{ 'layout-padding-top': '--ovc-panel-layout-padding-top' }}
        >
          {{ default: content }}
        </Layout>
      )
    },
  },
  // The footer is inside Spin with the body, so loading covers both. The spin-inner key is left
  // out, not set to undefined, when the panel has no such slot.
  render() {
    const spinInner = this.$slots['spin-inner']
    const content = () => (
      <Spin
        class="v-panel-wrapper"
        spinning={this.loading}
        tip={this.loadingText ?? this._i18n('common', 'loading')}
        onlyMask={this.loadingType !== 'spin'}
      >
        {{
          default: () => [
            this.renderBodyLayout(),
            this.footer && this.renderFooter(this.reachClasses),
          ],
          ...(spinInner && { 'spin-inner': spinInner }),
        }}
      </Spin>
    )
    // A directive on a component acts on its root element, here the one drawn by Layout.
    return withDirectives(
      <Layout
        type={`panel.${this.layoutType}`}
        order={this.layoutOrder}
        class={['v-panel', { mobile: this.isMobile }]}
      >
        {{ default: content }}
      </Layout>,
      [[orliId]],
    )
  },
})
