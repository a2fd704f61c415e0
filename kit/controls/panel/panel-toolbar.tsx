import { defineComponent, type PropType, type VNode } from 'vue'
import { deprecate } from '#kit/core/console.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { OverflowToolbar, type ToolbarItem } from '../overflow/overflow-toolbar.tsx'
import { Toolbar } from '../overflow/toolbar.tsx'

/** px that the content must be scrolled until the toolbar hides or comes back */
const toolbarScrollWay = 20

/** What stands above a panel's content */
export interface PanelToolbar {
  /** "basic" for the slot "tbar", "overflow" for `items` in a row that folds; anything else is no bar. */
  readonly type?: string
  readonly items?: readonly ToolbarItem[]
  readonly minVisibleItemsNum?: number
  readonly getMoreButtonText?: InstanceType<typeof OverflowToolbar>['getMoreButtonText']
  readonly moreMenu?: Record<string, unknown>
  /** False takes away the distance below the bar. */
  readonly defaultStyle?: boolean
  /** A line below the bar */
  readonly border?: boolean
  /** Lets the bar slide; by "scroll" it hides while the content is scrolled down. */
  readonly transition?: { readonly name?: string; readonly action?: string }
}

/**
 * The toolbar above the content of a panel. It may hide while that is scrolled down: the component made from it has
 * the content in a `scrollbar`.
 */
export const panelToolbar = defineComponent({
  props: {
    tbar: { type: [Boolean, Object] as PropType<boolean | PanelToolbar>, default: false },
    /** Deprecated, like the next two: use `tbar`. */
    hasTbar: Boolean,
    useDefaultTBar: { type: Boolean, default: true },
    tbarBorder: Boolean,
  },
  emits: eventNames('click-toolbar-item'),
  data: () => ({
    toolbarShown: true,
    /** px; where the toolbar was last hidden or shown */
    lastScrollTop: 0,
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
  },
  methods: {
    scrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
    onClickToolbarItem(item: unknown): void {
      $emit(this, 'click-toolbar-item', item)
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
  },
})
