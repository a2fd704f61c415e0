/*
 * Draws a list of entries inside a focus trap and turns keys, pointer moves and choices into focus
 * changes, events and closing. A choice made in a child menu is passed up from menu to menu until
 * the root handles it: the root updates the entry, reports the choice and may then close. Menus
 * sign on with what is around them when mounted and sign off before they go, so `subMenus` holds
 * the child menus that are open. Closing runs the other way, from the innermost menu outwards.
 * `items`, `activeIndex` and the methods that move the choice are not defined in the component
 * itself but come in through its mixins.
 */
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
import { useConfigConsumer } from '../config/config-consumer.ts'
import { orliId } from '../directives/orli-id.ts'
import { gridStep } from '../dom/arrow-step.ts'
import { isEnd, isEnter, isEsc, isHome, isPageDown, isPageUp } from '../dom/keys.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { emitter } from '../events/emitter.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit, $emitEvenUnmounted, $on } from '../events/registry.ts'
import { TrapFocus } from '../focus/trap-focus.tsx'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { definePropType } from '../props.ts'
import { inject, type Provided, provide } from '../provide.ts'
import { removeItems } from '../remove-items.ts'
import { Scrollbar } from '../scrollbar/scrollbar.tsx'
import { activeEntry } from './active-entry.ts'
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
    activeEntry,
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
    isRoot: { type: Boolean, default: true },
    /** For entries without a `closeOnSelect` of their own; by default only those of type "item" close it. */
    closeOnSelect: { type: Boolean, default: undefined },
    /** Reports what is chosen, and leaves the entries as they are. */
    emitEventOnly: Boolean,
    zIndex: { type: Number, default: menuZIndex },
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
    /** For apps; the menu itself goes by its entries. */
    groups: [] as ComponentInstance[],
    /** The open menus of this menu's entries. */
    subMenus: [] as MenuInstance[],
    parentMenuItem: undefined as ParentEntry | undefined,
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
    // Sizes forced by `tryConstrain` win over the configured ones. A width of 170 becomes "170px"
    // while "auto" stays as it is, and a missing height becomes "auto".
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
  },
  watch: {
    // Leaving a child menu is just a reason to ask; the entry that has opened it decides. A root
    // menu does not close because the pointer leaves.
    isOver(isOver: boolean) {
      if (!isOver && !this.isRoot) this.tryCloseMenu()
    },
  },
  // Listens before the entries and groups inside are created, so that nothing they emit while
  // being set up is missed.
  created() {
    $on(this, 'select', this.onSelect)
    $on(this, 'change', this.onChange)
    $on(this, 'group-created', (group: ComponentInstance) => this.groups.push(group))
  },
  // A child menu signs on twice: with the menu around it, which asks and closes it along with
  // itself, and with the entry that it belongs to.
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
  // Mirrors `mounted`. A menu left in the list would still be asked by `canClose` and closed again
  // by `closeMenu`.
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
    // A root menu that sits inside another one is left out, as it closes through its own trigger.
    register(menu: MenuInstance): void {
      if (!menu.isRoot) this.subMenus.push(menu)
    },
    unregister(menu: MenuInstance): void {
      removeItems(this.subMenus, menu)
    },
    getDefaultAlignment(): AlignmentRecord {
      return this.defaultAlignment
    },

    // The first matching branch wins. A key that matches none returns early and keeps its default
    // action; for the others it is prevented, so that arrows and page keys do not scroll the page
    // as well.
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
        // With no active entry the index finds nothing, and the key does nothing here.
        const item = this.items[this.activeIndex]
        if (item?.hasChildMenu) void item.openChildMenuWithFocus?.()
      } else if (columns < 0) {
        // The focus goes to the parent entry first, so that the keyboard keeps a place once this
        // menu and its focused entry are gone.
        this.parentMenuItem?.$.proxy?.$el.focus()
        void this.closeMenu()
      } else if (isEsc(event)) {
        // Keeps one Escape to one menu; if it bubbled on, something around this menu could close
        // on it too.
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
      // Preventing "mousedown" keeps the browser from moving the focus. `closest` also catches
      // presses on an icon or text inside a disabled entry.
      if (target instanceof Element && target.closest(idle)) event.preventDefault()
    },
    // Serves both entering and leaving, and passes the event on under its own name.
    onPointer({ type }: MouseEvent): void {
      this.isOver = type === 'mouseenter'
      $emit(this, type)
    },

    // Just the root acts on a choice, so it is reported once however deep the entry lies. The
    // entry is updated before "item-select", so listeners find it in its new state, and closing
    // comes last.
    onSelect(item: MenuEntry, selected: boolean): void {
      if (!this.isRoot) {
        this.dispatch('Menu', 'select', [item, selected])
        return
      }
      if (!this.emitEventOnly) item.setSelected?.(selected)
      $emit(this, 'item-select', item, selected)
      if (this.closesOnSelect(item)) void this.closeMenu(item)
    },
    // Takes the same way up as a choice, but is reported even with `emitEventOnly`, as it tells
    // what has already changed.
    onChange(item: MenuEntry, selected: boolean, old: boolean): void {
      if (this.isRoot) $emit(this, 'item-change', item, selected, old)
      else this.dispatch('Menu', 'change', [item, selected, old])
    },
    // The entry's answer comes first, then the menu's, then the type. `??` passes over a missing
    // answer but not over `false`: an "item" with `closeOnSelect` false stays open, and a checkbox
    // with nothing set does too.
    closesOnSelect({ closeOnSelect, type }: MenuEntry): boolean {
      const answer = typeof closeOnSelect === 'function' ? closeOnSelect() : closeOnSelect
      return answer ?? this.closeOnSelect ?? type === 'item'
    },

    // Asks the whole chain of open menus below, so a pointer in a grandchild keeps all of them
    // open. Without child menus the pointer over this one decides alone.
    canClose(): boolean {
      return !this.isOver && this.subMenus.every(menu => menu.canClose())
    },
    tryCloseMenu(): void {
      this.parentMenuItem?.tryCloseMenu()
    },
    // Child menus close first, one after the other. `item` is the entry whose choice closes the
    // menu, and is missing when a key does.
    async closeMenu(item?: MenuEntry): Promise<void> {
      // Loops over a copy, because closing menus remove themselves from `subMenus` as they
      // unmount.
      for (const menu of [...this.subMenus]) await menu.closeMenu()
      this.onClose?.()
      if (this.isRoot && this.trigger) {
        this.trigger.closeDropdown?.()
        // Lets Vue render the closed state first, so that the focus is not set while the menu is
        // still there.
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
      // A limited width needs nothing more. A limited height, say 272, sets "272px" and also wraps
      // the entries in a scroll area, since they no longer fit.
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
    // The action slots stay outside the scroll area, so they remain in view while the entries
    // scroll.
    const content = () => [
      $slots['top-actions']?.(),
      forceScroll || useScrollbar ? (
        <Scrollbar activeAdaptiveScrollbar={false}>{{ default: entries }}</Scrollbar>
      ) : (
        entries()
      ),
      $slots['bottom-actions']?.(),
    ]
    // "focusin" bubbles, unlike "focus", so the root hears of it whichever entry takes the focus.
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
    // `vShow` hides a closed menu without unmounting it, so its entries keep their state.
    return withDirectives(<TrapFocus {...root}>{{ default: content }}</TrapFocus>, [
      [vShow, this.isOpen],
      [orliId],
    ])
  },
})
