import {
  type CSSProperties,
  defineComponent,
  nextTick,
  type PropType,
  vShow,
  withDirectives,
} from 'vue'
import type { AlignResult } from '../align/align-manager.ts'
import type { AlignmentRecord } from '../align/use-align.ts'
import { type MenuTrigger, triggerActionKey } from '../button/trigger-action.ts'
import { useConfigConsumer } from '../config.ts'
import { orliId } from '../directives/orli-id.ts'
import { gridStep } from '../dom/arrow-step.ts'
import { focusWithoutScroll } from '../dom/elements.ts'
import { isEnd, isEnter, isEsc, isHome, isPageDown, isPageUp } from '../dom/keys.ts'
import { scrollTo } from '../dom/scrolling.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { emitter } from '../events/emitter.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit, $emitEvenUnmounted, $on } from '../events/registry.ts'
import { obtainFocusableElements } from '../focus/focusable.ts'
import { TrapFocus } from '../focus/trap-focus.tsx'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { definePropType } from '../props.ts'
import { inject, type Provided, provide } from '../provide.ts'
import { elementOf } from '../render/element-of.ts'
import { Scrollbar } from '../scrollbar/scrollbar.tsx'
import { removeItems } from '../values.ts'
import {
  isMenuWidth,
  type MenuEntry,
  type MenuInstance,
  menuZIndex,
  type ParentEntry,
} from './menu-protocol.ts'
import { followPointer } from './pointer-moves.ts'
import '../theme.css'
import './menu.css'

/**
 * A list of entries for pointer and keyboard. A root menu closes through the component that has
 * opened it; a child menu through its entry in the menu around it.
 */
export const Menu = defineComponent({
  name: 'Menu',
  mixins: [
    emitter,
    hasPopupContainer,
    useConfigConsumer('menu'),
    provide('menu'),
    inject<'menu', Provided<MenuInstance>>('menu'),
    inject<'sub-menu-item', Provided<ParentEntry>>('sub-menu-item'),
    inject<typeof triggerActionKey, MenuTrigger>(triggerActionKey),
  ],
  props: {
    /** px */
    width: {
      type: [Number, String] as PropType<number | 'auto'>,
      default: 170,
      validator: isMenuWidth,
    },
    height: Number,
    useScrollbar: Boolean,
    position: {
      type: definePropType<readonly [left: number, top: number]>(Array),
      default: () => [0, 0],
    },
    /** False only hides the menu. */
    isOpen: { type: Boolean, default: true },
    isRoot: { type: Boolean, default: true },
    /** For entries without a `closeOnSelect` of their own; by default only those of type "item" close it. */
    closeOnSelect: { type: Boolean, default: undefined },
    /** Reports what is chosen, and leaves the entries as they are. */
    emitEventOnly: Boolean,
    zIndex: { type: Number, default: menuZIndex },
    /** What is active on opening. True: the first entry that can be; a number: the entry at that index. */
    autoFocus: { type: [Boolean, Number], default: true },
    onClose: Function as PropType<() => void>,
    /** What has opened the menu; by default the nearest component around it that provides itself as such. */
    triggerAction: Object as PropType<MenuTrigger>,
    /** A function is called in place of focusing the trigger. */
    focusTriggerWhenClosed: {
      type: [Boolean, Function] as PropType<boolean | (() => void)>,
      default: true,
    },
    /** How the child menus of this menu's entries are placed, unless an entry says otherwise */
    defaultAlignment: {
      type: Object as PropType<AlignmentRecord>,
      default: () => ({ pos: 'tl->tr' }),
    },
    /** Accepted from callers; the component that opens the menu places it. */
    alignment: { type: String, default: 'tl->tr' },
  },
  emits: eventNames(
    'item-created',
    'item-removed',
    'item-hover',
    'item-hover-out',
    'select',
    'change',
    'group-created',
    'item-select',
    'item-change',
    'menu-opened',
    'menu-closed',
    'close-menu',
    'mouseenter',
    'mouseleave',
  ),
  data: () => ({
    /** Of the active entry; -1 for none. */
    activeIndex: 0,
    /** In the order in which they were created, which is that of the keyboard. */
    items: [] as MenuEntry[],
    /** For apps; the menu itself goes by its entries. */
    groups: [] as ComponentInstance[],
    /** The open menus of this menu's entries. */
    subMenus: [] as MenuInstance[],
    parentMenuItem: undefined as ParentEntry | undefined,
    /** Some entry has an icon, so the others leave room for one. */
    showIcon: false,
    /** The pointer is over the menu. */
    isOver: false,
    forceScroll: false,
    forceHeight: undefined as number | undefined,
    forceWidth: undefined as number | undefined,
  }),
  computed: {
    trigger(): MenuTrigger | undefined {
      return this.triggerAction ?? this[triggerActionKey]
    },
    menuStyle(): CSSProperties {
      const [left, top] = this.position
      const width: number | 'auto' = this.forceWidth ?? this.getMenuConfigValue('width')
      const height = this.forceHeight ?? this.height
      return {
        width: width === 'auto' ? width : `${width}px`,
        height: height === undefined ? 'auto' : `${height}px`,
        left: `${left}px`,
        top: `${top}px`,
        zIndex: this.zIndex,
      }
    },
    isActiveItemDisabled(): boolean {
      return this.items[this.activeIndex]?.activatable === false
    },
  },
  watch: {
    isActiveItemDisabled: {
      // Drawn as disabled, the entry loses the focus, and with it the menu its keys.
      flush: 'sync',
      handler(isDisabled: boolean) {
        const item = this.items[this.activeIndex]
        if (isDisabled && item && hasFocus(item)) void this.passFocusFrom(this.activeIndex)
      },
    },
    isOpen: {
      immediate: true,
      handler(isOpen: boolean) {
        if (isOpen) void this.activateOnOpening()
      },
    },
    isOver(isOver: boolean) {
      if (!isOver && !this.isRoot) this.tryCloseMenu()
    },
  },
  created() {
    $on(this, 'item-created', this.onItemCreated)
    $on(this, 'item-removed', this.onItemRemoved)
    $on(this, 'item-hover', (item: MenuEntry) => this.activeItemByIndex(this.items.indexOf(item)))
    $on(this, 'item-hover-out', this.onItemHoverOut)
    $on(this, 'select', this.onSelect)
    $on(this, 'change', this.onChange)
    $on(this, 'group-created', (group: ComponentInstance) => this.groups.push(group))
  },
  mounted() {
    followPointer()
    if (this.isRoot) {
      this.trigger?.register?.(this)
    } else {
      this.menu?.register(this)
      this['sub-menu-item']?.register(this)
    }
    $emit(this, 'menu-opened')
  },
  beforeUnmount() {
    if (this.isRoot) {
      this.trigger?.unregister?.(this)
    } else {
      this.menu?.unregister(this)
      this['sub-menu-item']?.unregister(this)
    }
    $emit(this, 'menu-closed')
  },
  methods: {
    register(menu: MenuInstance): void {
      if (!menu.isRoot) this.subMenus.push(menu)
    },
    unregister(menu: MenuInstance): void {
      removeItems(this.subMenus, menu)
    },
    getDefaultAlignment(): AlignmentRecord {
      return this.defaultAlignment
    },

    onItemCreated(item: MenuEntry): void {
      this.items.push(item)
      if (item.icon || item.type === 'checkbox' || item.type === 'select') this.showIcon = true
    },
    onItemRemoved(item: MenuEntry): void {
      const index = this.items.indexOf(item)
      const hadFocus = hasFocus(item)
      if (index >= 0 && index < this.activeIndex) this.activeIndex -= 1
      removeItems(this.items, item)
      if (hadFocus) void this.passFocusFrom(index)
    },
    /**
     * Focuses the first entry at or after this position that can be active, or else the last one before
     * it. The entry that had the focus was removed or disabled.
     */
    async passFocusFrom(index: number): Promise<void> {
      await nextTick()
      // The whole menu may have gone.
      if (!this.$el.isConnected || this.activateNextFrom(index, 1)) return
      this.activateNextFrom(index - 1, -1)
    },
    onItemHoverOut(item: MenuEntry): void {
      item.deactivate()
      this.activeIndex = -1
    },

    /** Activates the entry. Apps call this method and the next ones by these names. */
    activeItemByIndex(index = -1): void {
      const item = this.items[index]
      if (!item) return
      const last = this.items[this.activeIndex]
      // Set before the entry takes the focus: `onFocusin` compares with it.
      this.activeIndex = index
      last?.deactivate()
      item.activate()
    },
    tryActiveFirstItem(): void {
      this.activateNextFrom(0, 1)
    },
    activeNextItem(): void {
      this.activateNextFrom(this.activeIndex + 1, 1)
    },
    activePrevItem(): void {
      if (this.activeIndex === -1) this.tryActiveFirstItem()
      else this.activateNextFrom(this.activeIndex - 1, -1)
    },
    activeLastItem(): void {
      this.activateNextFrom(this.items.length - 1, -1)
    },
    /** Moves by one entry less than show at a time, so that one stays in view, or else to the end. */
    activePage(step: 1 | -1): void {
      const entry = entryElement(this.items[0])
      if (!entry) return
      const shown = Math.max(1, Math.floor(this.$el.clientHeight / entry.offsetHeight) - 1)
      if (this.activateNextFrom(this.activeIndex + step * shown, step)) return
      if (step > 0) this.activeLastItem()
      else this.tryActiveFirstItem()
    },
    /** The first entry from here on that can be active, if any. It doesn't go on at the other end. */
    activateNextFrom(start: number, step: 1 | -1): boolean {
      for (let index = start; this.items[index]; index += step) {
        if (!this.items[index]?.activatable) continue
        this.activeItemByIndex(index)
        this.revealActiveItem()
        return true
      }
      return false
    },
    /** The pointer must not move the entries under itself, so only the keyboard scrolls them. */
    revealActiveItem(): void {
      const element = entryElement(this.items[this.activeIndex])
      if (element) scrollTo(element, { scrollMode: 'if-needed', boundary: this.$el })
    },
    async activateOnOpening(): Promise<void> {
      await nextTick()
      if (typeof this.autoFocus === 'number') {
        this.activeItemByIndex(this.autoFocus)
        this.revealActiveItem()
      } else if (this.autoFocus && this.items.length > 0) {
        this.tryActiveFirstItem()
      } else if (this.autoFocus) {
        // A menu of other content is worked by keyboard, too.
        const [first] = obtainFocusableElements(this.$el.querySelector('.v-trap-focus-body'))
        if (first instanceof HTMLElement) focusWithoutScroll(first)
      }
    },
    /** Tab moves the focus by itself. */
    onFocusin({ target }: FocusEvent): void {
      const index = this.items.findIndex(item => entryElement(item) === target)
      if (index !== this.activeIndex) this.activeItemByIndex(index)
    },

    onKeydown(event: KeyboardEvent): void {
      const { rows, columns } = gridStep(event, this.$el)
      if (rows < 0) {
        this.activePrevItem()
      } else if (rows > 0) {
        this.activeNextItem()
      } else if (isHome(event)) {
        this.tryActiveFirstItem()
      } else if (isEnd(event)) {
        this.activeLastItem()
      } else if (isPageUp(event) || isPageDown(event)) {
        this.activePage(isPageUp(event) ? -1 : 1)
      } else if (columns > 0 || isEnter(event)) {
        const item = this.items[this.activeIndex]
        if (item?.hasChildMenu) void item.openChildMenuWithFocus?.()
      } else if (columns < 0) {
        this.parentMenuItem?.$.proxy?.$el.focus()
        void this.closeMenu()
      } else if (isEsc(event)) {
        event.stopPropagation()
        void this.closeMenu()
      } else {
        return
      }
      event.preventDefault()
    },
    /** A press on what can't be chosen leaves the focus where it is. */
    onMousedown(event: MouseEvent): void {
      const { target } = event
      const idle = '.disabled, .v-menu-group-title, .v-menu-item-divider'
      if (target instanceof Element && target.closest(idle)) event.preventDefault()
    },
    onPointer({ type }: MouseEvent): void {
      this.isOver = type === 'mouseenter'
      $emit(this, type)
    },

    onSelect(item: MenuEntry, selected: boolean): void {
      if (!this.isRoot) {
        this.dispatch('Menu', 'select', [item, selected])
        return
      }
      if (!this.emitEventOnly) item.setSelected?.(selected)
      $emit(this, 'item-select', item, selected)
      if (this.closesOnSelect(item)) void this.closeMenu(item)
    },
    onChange(item: MenuEntry, selected: boolean, old: boolean): void {
      if (this.isRoot) $emit(this, 'item-change', item, selected, old)
      else this.dispatch('Menu', 'change', [item, selected, old])
    },
    closesOnSelect({ closeOnSelect, type }: MenuEntry): boolean {
      const answer = typeof closeOnSelect === 'function' ? closeOnSelect() : closeOnSelect
      return answer ?? this.closeOnSelect ?? type === 'item'
    },

    canClose(): boolean {
      return !this.isOver && this.subMenus.every(menu => menu.canClose())
    },
    tryCloseMenu(): void {
      this.parentMenuItem?.tryCloseMenu()
    },
    async closeMenu(item?: MenuEntry): Promise<void> {
      for (const menu of [...this.subMenus]) await menu.closeMenu()
      this.onClose?.()
      if (this.isRoot && this.trigger) {
        this.trigger.closeDropdown?.()
        await nextTick()
        const focus = item?.focusTriggerWhenClosed ?? this.focusTriggerWhenClosed
        if (typeof focus === 'function') focus()
        else if (focus) this.trigger.focusTrigger?.()
      }
      // The trigger has taken the menu away by now.
      $emitEvenUnmounted(this, 'close-menu')
    },
    /** Fits the menu into the room that there is. */
    async tryConstrain(result: AlignResult | undefined): Promise<void> {
      if (result?.constrainWidth !== undefined) this.forceWidth = result.constrainWidth
      if (result?.constrainHeight === undefined) return
      this.forceHeight = result.constrainHeight
      this.forceScroll = true
      // The entries are mounted anew inside the scroll area.
      await this.activateOnOpening()
    },
  },
  render() {
    const { $slots, forceScroll, useScrollbar } = this
    const entries = () => $slots.default?.()
    const content = () => [
      $slots['top-actions']?.(),
      forceScroll || useScrollbar ? (
        <Scrollbar activeAdaptiveScrollbar={false}>{{ default: entries }}</Scrollbar>
      ) : (
        entries()
      ),
      $slots['bottom-actions']?.(),
    ]
    const root = {
      class: ['v-menu', { 'v-menu-icon-menu': this.showIcon }],
      style: this.menuStyle,
      role: 'listbox',
      onMouseenter: this.onPointer,
      onMouseleave: this.onPointer,
      onMousedown: this.onMousedown,
      onKeydown: this.onKeydown,
      onFocusin: this.onFocusin,
    }
    return withDirectives(<TrapFocus {...root}>{{ default: content }}</TrapFocus>, [
      [vShow, this.isOpen],
      [orliId],
    ])
  },
})

function entryElement(item: MenuEntry | undefined): HTMLElement | undefined {
  return elementOf(item?.$.proxy)
}

function hasFocus(item: MenuEntry): boolean {
  return entryElement(item) === document.activeElement
}
