import { defineComponent, nextTick, TransitionGroup, type VNode, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import { isMobileUpTo } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { Spin } from '#kit/services/spin/spin.tsx'
import { OverflowToolbar } from '../overflow/overflow-toolbar.tsx'
import { Toolbar } from '../overflow/toolbar.tsx'
import { type PanelFooter, type PanelToolbar, panelProps } from './panel-settings.ts'
import { StatusBar } from './status-bar.tsx'
import './panel.css'

/** px that the content must be scrolled until the toolbar hides or comes back */
const toolbarScrollWay = 20

/** A page of an app: a toolbar, content that may scroll, and a footer with its buttons. */
export const Panel = defineComponent({
  name: 'Panel',
  mixins: [stringKey, provide('alert-bar-container'), useConfigConsumer('panel')],
  props: panelProps,
  emits: eventNames('update:show-status-bar', 'click-toolbar-item'),
  data: () => ({
    reachYStart: true,
    reachYEnd: true,
    toolbarShown: true,
    /** px; where the toolbar was last hidden or shown */
    lastScrollTop: 0,
    hideTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  }),
  computed: {
    toolbar(): PanelToolbar {
      if (typeof this.tbar === 'object') return this.tbar
      if (this.hasTbar && !this.tbar) deprecate('hasTbar', 'tbar', this)
      return { type: this.tbar || this.hasTbar ? 'basic' : 'none' }
    },
    hidesOnScroll(): boolean {
      return this.toolbar.transition?.action === 'scroll'
    },
    showsToolbar(): boolean {
      // Whatever its type says: an owner that sets how the toolbar hides also wants one.
      if (this.hidesOnScroll) return this.toolbarShown
      return this.toolbar.type === 'basic' || this.toolbar.type === 'overflow'
    },
    footer(): PanelFooter | undefined {
      if (!this.hasFbar) {
        deprecate('hasFbar', 'fbar', this)
        return undefined
      }
      if (typeof this.fbar === 'object') return this.fbar
      return this.fbar ? {} : undefined
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
    reachClasses(): Record<string, boolean> {
      const detects: boolean = this.getPanelConfigValue('detectScroll')
      return {
        'reach-y-start': detects && this.reachYStart,
        'reach-y-end': detects && this.reachYEnd,
      }
    },
  },
  watch: { statusBarState: 'delayHideStatusBar', showStatusBar: 'delayHideStatusBar' },
  async mounted() {
    await nextTick()
    this.detectReachStartEnd()
  },
  beforeUnmount() {
    clearTimeout(this.hideTimer)
  },
  methods: {
    scrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
    getScrollEl(): HTMLElement | undefined {
      return this.scrollbar()?.getScrollEl()
    },
    hasScrollBodySlot(): boolean {
      return Boolean(this.$slots['scroll-body'])
    },
    hasContentBodySlot(): boolean {
      return Boolean(this.$slots['content-body'])
    },
    onClickToolbarItem(item: unknown): void {
      $emit(this, 'click-toolbar-item', item)
    },
    /** Every new state begins the waiting time again. */
    delayHideStatusBar(): void {
      clearTimeout(this.hideTimer)
      if (!this.autoHideStatusBar || this.statusBarState === 'loading') return
      this.hideTimer = setTimeout(
        () => $emit(this, 'update:show-status-bar', false),
        this.autoHideTimer,
      )
    },
    detectReachStartEnd(): void {
      const view = this.getScrollEl()
      if (!view || !this.getPanelConfigValue('detectScroll')) return
      this.reachYStart = view.scrollTop <= 0
      // Positions are fractions of a pixel on dense screens, heights are not.
      this.reachYEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 1
    },
    determineToolbarShownWhenScroll(): void {
      const top = this.scrollbar()?.getScrollTop() ?? 0
      if (!this.hidesOnScroll || Math.abs(top - this.lastScrollTop) <= toolbarScrollWay) return
      const isBack = top < this.lastScrollTop
      this.lastScrollTop = top
      // At the end of the content, hiding the toolbar makes the view higher, and the browser itself
      // scrolls back. The toolbar must not return for that.
      if (!isBack || !this.scrollbar()?.isReachBottom()) this.toolbarShown = isBack
    },
    handleScroll(): void {
      this.detectReachStartEnd()
      this.determineToolbarShownWhenScroll()
    },

    renderToolbar(): VNode {
      const { toolbar, $slots } = this
      const hasDefaultStyle = this.useDefaultTBar && (toolbar.defaultStyle ?? true)
      if (!this.useDefaultTBar) deprecate('useDefaultTBar', 'tbar.defaultStyle', this)
      if (this.tbarBorder) deprecate('tbarBorder', 'tbar.border', this)
      const common = {
        class: [
          'tbar-wrapper',
          {
            'default-tbar': hasDefaultStyle,
            'tbar-has-border': toolbar.border || this.tbarBorder,
          },
        ],
        orliId: partId(this, 'toolbar'),
      }
      const right = () => $slots['tbar-right']?.()
      if (toolbar.type === 'basic') {
        return (
          <Toolbar key="toolbar" {...common}>
            {{ default: () => $slots.tbar?.(), right }}
          </Toolbar>
        )
      }
      const { items, minVisibleItemsNum, getMoreButtonText, moreMenu } = toolbar
      return (
        <OverflowToolbar
          key="toolbar"
          {...common}
          {...{ items, minVisibleItemsNum, getMoreButtonText, moreMenu }}
          onClickItem={this.onClickToolbarItem}
        >
          {{
            'overflow-start-anchor': $slots['overflow-start-anchor'],
            'overflow-end-anchor': $slots['overflow-end-anchor'],
            right,
          }}
        </OverflowToolbar>
      )
    },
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
    renderButton(role: 'cancel' | 'confirm'): VNode | undefined {
      const setting = this.footer?.[role] ?? true
      if (!setting) return undefined
      const isConfirm = role === 'confirm'
      const text = this[`${role}Text`] ?? this._i18n('common', isConfirm ? 'commit' : 'cancel')
      const button = {
        type: 'footbar' as const,
        suffix: isConfirm ? 'main' : 'cancel',
        activeFormItem: false,
        disabled: this[`${role}BtnDisabled`],
        orliId: partId(this, isConfirm ? 'fbar-commit' : 'fbar-cancel'),
        ...(typeof setting === 'object' && setting),
        onClick: () => this[role](),
      }
      return <Button {...button}>{{ default: () => text }}</Button>
    },
    renderFooter(): VNode {
      const { $slots, isMobile, footerDirection } = this
      const direction = footerDirection[isMobile ? 'mobile' : 'desktop'] ?? 'row'
      const { loadingText, successText, errorText } = this
      const status = () =>
        $slots['status-bar']?.() ?? (
          <StatusBar
            state={this.statusBarState}
            show={this.showStatusBar}
            {...{ loadingText, successText, errorText }}
          />
        )
      const buttons = () =>
        $slots.fbar?.() ?? (
          <div class={['default pull-right button-region', direction]}>
            {this.renderButton('cancel')}
            {this.renderButton('confirm')}
          </div>
        )
      return (
        <Layout
          type="panel-fbar"
          class={['fbar-wrapper', { 'fbar-wrapper--fluid': this.fluidFooter }, this.reachClasses]}
        >
          {{ default: () => [this.loadingType === 'statusbar' && status(), buttons()] }}
        </Layout>
      )
    },
  },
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
          default: () => [this.renderBodyLayout(), this.footer && this.renderFooter()],
          ...(spinInner && { 'spin-inner': spinInner }),
        }}
      </Spin>
    )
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
