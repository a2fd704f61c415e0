import { defineComponent, nextTick, type PropType, type VNode, withDirectives } from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import type { AlignResult } from '../align/align-manager.ts'
import type { Alignment, AlignmentRecord } from '../align/use-align.ts'
import { orliId, partId } from '../directives/orli-id.ts'
import { focusWithoutScroll } from '../dom/elements.ts'
import { isRectOverLeft, isRectOverRight } from '../dom/geometry.ts'
import { emitter } from '../events/emitter.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit, $on } from '../events/registry.ts'
import { Icon } from '../icon/icon.tsx'
import { registerIcon } from '../icon/icon-manager.ts'
import { vIconSubmenuTriangleRight } from '../icon/icon-registry.ts'
import { iconify } from '../icon/iconify.ts'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { Portal } from '../popup/portal.tsx'
import { inject, type Provided, provide } from '../provide.ts'
import { hasSlot } from '../slots.ts'
import { tooltip } from '../tooltip/tooltip.ts'
import type { TooltipValue } from '../tooltip/tooltip-options.ts'
import { entryContent } from './entry-content.tsx'
import { entryTooltip } from './entry-tooltip.ts'
import { Menu } from './menu.tsx'
import { isMenuWidth, type MenuInstance, menuZIndex } from './menu-protocol.ts'
import { hasPointerMoved } from './pointer-moves.ts'

registerIcon('menu-submenu-triangle-right', vIconSubmenuTriangleRight)

/** px by which a child menu below its entry is set in */
const indentBelow = 16

type ChildMenu = InstanceType<typeof Menu>

/** An entry that opens a menu of its own beside it. */
export const MenuSubmenu = defineComponent({
  name: 'MenuSubmenu',
  mixins: [
    emitter,
    hasPopupContainer,
    iconify,
    provide('sub-menu-item'),
    inject<'menu', Provided<MenuInstance>>('menu'),
  ],
  props: {
    title: String,
    desc: String,
    /** A name, or all properties of the icon. */
    icon: [String, Object] as PropType<string | object>,
    disabled: Boolean,
    /** Of the child menu, like the next three. */
    width: {
      type: [Number, String] as PropType<number | 'auto'>,
      default: 188,
      validator: isMenuWidth,
    },
    height: Number,
    useScrollbar: Boolean,
    zIndex: { type: Number, default: menuZIndex },
    tooltip: [String, Object] as PropType<TooltipValue>,
    /** The child menu shrinks to the room that there is. */
    constrainHeight: Boolean,
    onClose: Function as PropType<() => void>,
    arrowIcon: { type: Boolean, default: true },
    alignment: { type: [Object, String] as PropType<Alignment>, default: () => ({}) },
    /** The title is markup that the app has built itself: it goes into the page unchecked. */
    useHtml: Boolean,
    /** Properties of the child menu that no configured value replaces */
    disableMenuConfigOverride: { type: Object, default: () => ({}) },
  },
  emits: eventNames('reposition-done', 'menu-opened', 'menu-closed'),
  data: () => ({
    isOpen: false,
    /** The pointer or the keyboard holds the entry open. */
    isOver: false,
    /** For the menu around it, which asks each of its entries (`MenuEntry`) */
    hasChildMenu: true,
    active: false,
    childMenu: undefined as ChildMenu | undefined,
    focusesChildMenu: false,
    /** There is no room for the child menu on either side of this one. */
    opensBelow: false,
  }),
  computed: {
    activatable(): boolean {
      return !this.disabled
    },
    parentMenu(): MenuInstance | undefined {
      return this.menu?.instance
    },
    innerAlignment(): AlignmentRecord {
      const { alignment, constrainHeight } = this
      return deepMerge<AlignmentRecord>(
        { pos: 'tl->tr', opts: { constrainHeight: false } },
        this.parentMenu?.getDefaultAlignment(),
        { opts: { constrainHeight } },
        typeof alignment === 'string' ? { pos: alignment } : alignment,
        this.opensBelow ? { pos: 'tl->bl', offset: [indentBelow, 0] } : undefined,
      )
    },
  },
  watch: {
    isOver(isOver: boolean) {
      if (!isOver) this.tryCloseMenu()
    },
  },
  created() {
    this.dispatch('Menu', 'item-created', [this])
  },
  beforeUnmount() {
    this.dispatch('Menu', 'item-removed', [this])
  },
  methods: {
    register(menu: ChildMenu): void {
      this.childMenu = menu
      menu.parentMenuItem = this
    },
    unregister(menu: ChildMenu): void {
      this.childMenu = undefined
      menu.parentMenuItem = undefined
    },
    activate(): void {
      this.active = true
      focusWithoutScroll(this.$el)
    },
    deactivate(): void {
      this.active = false
      this.isOver = false
    },
    async openChildMenu(): Promise<void> {
      this.isOver = true
      if (!this.disabled) this.isOpen = true
      await nextTick()
    },
    /** From then on, the child menu takes the focus each time that it is placed. */
    async openChildMenuWithFocus(): Promise<void> {
      if (!this.focusesChildMenu) {
        this.focusesChildMenu = true
        $on(this, 'reposition-done', () => focusWithoutScroll(this.childMenu?.$el))
      }
      await this.openChildMenu()
    },
    async closeMenu(): Promise<void> {
      await this.childMenu?.closeMenu()
    },
    canClose(): boolean {
      return !this.isOver && (this.childMenu?.canClose() ?? true)
    },
    /** Waits a moment: the pointer may be on its way into the child menu. */
    tryCloseMenu(): void {
      setTimeout(() => {
        if (!this.canClose()) return
        void this.closeMenu()
        this.parentMenu?.tryCloseMenu()
      }, 0)
    },
    onChildClose(): void {
      // The focus would go with the menu, and the keyboard would have no way back.
      const child: Node | undefined = this.childMenu?.$el
      if (child?.contains(document.activeElement)) focusWithoutScroll(this.$el)
      this.isOpen = false
      this.opensBelow = false
      this.onClose?.()
    },
    onChildPlaced(result: AlignResult): void {
      const place = this.childMenu?.$el.getBoundingClientRect()
      if (!this.opensBelow && place && (isRectOverLeft(place) || isRectOverRight(place))) {
        // Places it anew, before anything is painted.
        this.opensBelow = true
        return
      }
      void this.childMenu?.tryConstrain(result)
      $emit(this, 'reposition-done')
    },
    onPointerOver(event: MouseEvent): void {
      if ((this.active && this.isOver) || !hasPointerMoved(event)) return
      this.dispatch('Menu', 'item-hover', [this])
      void this.openChildMenu()
    },
    /** Not for a finger, which leaves with every tap: the child menu has to stay open. */
    onPointerLeave({ pointerType }: PointerEvent): void {
      if (this.active && pointerType !== 'touch') this.dispatch('Menu', 'item-hover-out', [this])
    },
    getTip(): TooltipValue {
      const hasTitle = !hasSlot(this, 'content') && !hasSlot(this, 'title')
      return entryTooltip(this.tooltip, this, () => this.$refs.title as HTMLElement, hasTitle)
    },
    renderContent(): ReturnType<typeof entryContent> {
      const { title, desc, useHtml } = this
      const icon = typeof this.icon === 'string' ? { name: this.icon } : this.icon
      const arrow = this.arrowIcon && (
        <Icon
          name="menu-submenu-triangle-right"
          class="v-menu-submenu-arrow"
          svgIconSet="set01"
          size="thin-rect"
        />
      )
      return entryContent(
        {
          icon: icon && { class: 'icon--left', ...icon },
          title,
          desc,
          useHtml,
          suffix: arrow,
        },
        this.$slots,
      )
    },
    renderChildMenu(): VNode {
      const menu = {
        width: this.width,
        height: this.height,
        useScrollbar: this.useScrollbar,
        zIndex: this.zIndex,
        isRoot: false,
        orliId: partId(this, 'child-menu'),
        onClose: this.onChildClose,
        defaultAlignment: this.innerAlignment,
        disableMenuConfigOverride: this.disableMenuConfigOverride,
        onMenuOpened: () => $emit(this, 'menu-opened'),
        onMenuClosed: () => $emit(this, 'menu-closed'),
      }
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.innerAlignment}
          acquireZIndex
          onAligned={this.onChildPlaced}
        >
          {{ default: () => <Menu {...menu}>{{ ...this.$slots }}</Menu> }}
        </Portal>
      )
    },
  },
  render() {
    const { disabled, isOpen } = this
    const root = {
      class: ['v-menu-submenu-item', { disabled, active: this.active || isOpen }],
      role: 'menuitem',
      'aria-haspopup': true,
      'aria-expanded': isOpen,
      'aria-disabled': disabled,
      // Empty, it is no valid index: the browser gives the entry no focus.
      tabindex: this.activatable ? '0' : '',
      onMouseenter: this.onPointerOver,
      onMousemove: this.onPointerOver,
      // After a tap, the browser also tells of a mouse that rests elsewhere, as if that had left.
      onPointerleave: this.onPointerLeave,
      onClick: this.openChildMenu,
    }
    return withDirectives(
      <div {...root}>
        {this.$slots.content?.() ?? this.renderContent()}
        {isOpen && this.renderChildMenu()}
      </div>,
      [[tooltip, this.getTip()], [orliId]],
    )
  },
})
