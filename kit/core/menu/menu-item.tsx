/*
 * Renders one menu entry that reports what happens to it by dispatched events. A click, Enter or
 * Space ends in `onClick`, which dispatches `select` with the wanted state but leaves
 * `innerSelected` alone; that changes through `setSelected` or the props. Pointer events are
 * dispatched too, and `active` changes once `activate` or `deactivate` is called in answer.
 * Behaviour and ARIA attributes follow `type`, while icon and classes follow `look`.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { getComponentName } from '../component-name.ts'
import { orliId } from '../directives/orli-id.ts'
import { focusWithoutScroll } from '../dom/elements.ts'
import { isEnter, isSpace } from '../dom/keys.ts'
import { emitter } from '../events/emitter.ts'
import { $emit } from '../events/registry.ts'
import { registerIcon } from '../icon/icon-manager.ts'
import { vIconTick } from '../icon/icon-registry.ts'
import { hasSlot } from '../slots.ts'
import { tooltip } from '../tooltip/tooltip.ts'
import type { TooltipValue } from '../tooltip/tooltip-options.ts'
import { voidElement } from '../void-element.ts'
import { entryContent } from './entry-content.tsx'
import { entryTooltip } from './entry-tooltip.ts'
import type { Decision } from './menu-protocol.ts'
import { hasPointerMoved } from './pointer-moves.ts'
import '../field/choice-icon.css'
import '../theme.css'
import './menu.css'

// Both names are registered on import, before an entry renders, because `iconBinding` picks
// between them for selects without an icon of their own.
registerIcon('menu-item-tick', vIconTick)
registerIcon('menu-item-untick', voidElement)

export type MenuItemType = 'item' | 'checkbox' | 'select'

const roles = { item: 'menuitem', checkbox: 'checkbox', select: 'option' } as const

/** A command, a checkbox or one choice of several. The menu decides what choosing it does. */
export const MenuItem = defineComponent({
  name: 'MenuItem',
  mixins: [emitter],
  props: {
    /** For the app, which is handed the chosen entry; the menu doesn't use it. */
    id: String,
    title: String,
    desc: String,
    /** A name, or all properties of the icon. */
    icon: [String, Object] as PropType<string | object>,
    /** The type that the entry looks like, where that isn't `type`, by which it behaves. */
    iconType: String as PropType<MenuItemType>,
    type: { type: String as PropType<MenuItemType>, default: 'item' },
    /** By default as the group around the entry says. */
    disabled: { type: Boolean, default: undefined },
    selected: Boolean,
    /** A checkbox that is neither on nor off. */
    indeterminate: Boolean,
    /** By default as the menu has it, like `focusTriggerWhenClosed` */
    closeOnSelect: { type: [Boolean, Function] as PropType<Decision>, default: undefined },
    tooltip: {
      type: [String, Object, Boolean] as PropType<TooltipValue | boolean>,
      // Without a default, Vue would turn a missing prop that allows Boolean into false, which
      // `entryTooltip` takes as "no tooltip". An empty object keeps the one for cut-off text.
      default: () => ({}),
    },
    /** The title is markup that the app has built itself: it goes into the page unchecked. */
    useHtml: Boolean,
    focusTriggerWhenClosed: {
      type: [Boolean, Function] as PropType<boolean | (() => void)>,
      default: undefined,
    },
  },
  emits: ['click', 'update:selected', 'changed', 'selected'],
  data() {
    // `isGroupItem` is read once and from the direct parent: with another component in between,
    // `onClick` dispatches `select` straight to the menu, past the group's `singleSelect`.
    return {
      isGroupItem: getComponentName(this.$parent) === 'MenuGroup',
      innerSelected: this.selected && !this.indeterminate,
      isGroupDisabled: false,
      active: false,
    }
  },
  computed: {
    innerDisabled(): boolean {
      // Works only because `disabled` defaults to undefined, not to Vue's false: an explicit false
      // keeps the entry enabled in a disabled group, and a missing one follows the group.
      return this.disabled ?? this.isGroupDisabled
    },
    activatable(): boolean {
      return !this.innerDisabled
    },
    look(): MenuItemType {
      return this.iconType ?? this.type
    },
    iconBinding(): object | undefined {
      const { icon, look } = this
      // Spread last, the app's properties win: a `class` among them replaces 'icon--left'.
      if (typeof icon === 'object') return { class: 'icon--left', ...icon }
      if (look === 'checkbox') {
        // Without an icon of the app's, choice-icon.css paints the box.
        const classes = 'icon--left v-icon--checkbox v-checkbox-icon'
        return { name: icon ?? 'menu-item-checkbox', class: classes, sprite: !icon }
      }
      if (look === 'select') {
        const name = icon ?? (this.innerSelected ? 'menu-item-tick' : 'menu-item-untick')
        return { name, class: 'icon--left v-icon--select', svgIconSet: 'set03' }
      }
      return icon ? { name: icon, class: 'icon--left' } : undefined
    },
    classes(): unknown[] {
      const { look, innerDisabled, innerSelected, indeterminate } = this
      const isChecked = look === 'checkbox' && innerSelected
      const isSelected = look === 'select' && innerSelected
      return [
        'v-menu-item',
        innerDisabled && 'v-menu-item-disabled disabled',
        look === 'checkbox' && 'v-checkbox-wrapper v-menu-item-checkbox',
        isChecked && 'v-menu-item-checkbox-checked checked',
        indeterminate && 'v-menu-item-checkbox-indeterminate indeterminate',
        look === 'select' && 'v-menu-item-select',
        isSelected && 'v-menu-item-select-selected selected',
        this.active && 'active',
      ]
    },
  },
  watch: {
    // Sets the state without `setSelected`, so a value that comes back through v-model emits
    // nothing again.
    selected(selected: boolean) {
      this.innerSelected = selected && !this.indeterminate
    },
    indeterminate(indeterminate: boolean) {
      // With `selected` true, turning `indeterminate` on gives false, and turning it off brings
      // back true.
      this.innerSelected = this.selected && !indeterminate
    },
  },
  created() {
    // The group comes first, so that its `setDisabled` can settle `activatable` before the menu
    // hears of the entry.
    this.dispatch('MenuGroup', 'item-created', [this])
    this.dispatch('Menu', 'item-created', [this])
  },
  beforeUnmount() {
    // Sent while the element is still in the page: the handler in active-entry.ts checks whether
    // it has the focus, to pass that on.
    this.dispatch('MenuGroup', 'item-removed', [this])
    this.dispatch('Menu', 'item-removed', [this])
  },
  methods: {
    setSelected(selected: boolean): void {
      const old = this.innerSelected
      // Setting the same state again emits nothing. An indeterminate entry keeps its state until
      // that prop is cleared.
      if (selected === old || this.indeterminate) return
      this.innerSelected = selected
      if (this.type !== 'item') this.dispatch('Menu', 'change', [this, selected, old])
      $emit(this, 'update:selected', selected, old)
      $emit(this, 'changed', selected, old)
      if (selected) $emit(this, 'selected', selected, old)
    },
    /** For the group around the entry. The entry's own property `disabled` wins. */
    setDisabled(disabled: boolean): void {
      this.isGroupDisabled = disabled
    },
    activate(): void {
      this.active = true
      focusWithoutScroll(this.$el)
    },
    deactivate(): void {
      this.active = false
    },
    onClick(event: Event): void {
      if (this.innerDisabled) return
      $emit(this, 'click', event)
      // A plain item always asks for true; a checkbox or select asks for the opposite, so one that
      // is on sends false.
      const selected = this.type === 'item' || !this.innerSelected
      this.dispatch(this.isGroupItem ? 'MenuGroup' : 'Menu', 'select', [this, selected])
    },
    onKeydown(event: KeyboardEvent): void {
      if (!isEnter(event) && !isSpace(event)) return
      event.preventDefault()
      this.onClick(event)
    },
    onPointerOver(event: MouseEvent): void {
      // Runs on mousemove as well as mouseenter, so an entry whose enter `hasPointerMoved` turned
      // down can still become active on the next move.
      if (this.innerDisabled || this.active || !hasPointerMoved(event)) return
      this.dispatch('Menu', 'item-hover', [this])
    },
    onPointerLeave(): void {
      // If the keyboard has made another entry active meanwhile, leaving this one must not clear
      // that.
      if (this.active) this.dispatch('Menu', 'item-hover-out', [this])
    },
    getTip(): TooltipValue {
      const hasTitle = !hasSlot(this, 'default') && !hasSlot(this, 'title')
      // The title element is handed over as a function because this runs during render, when a
      // first `$refs.title` isn't set yet.
      return entryTooltip(this.tooltip, this, () => this.$refs.title as HTMLElement, hasTitle)
    },
  },
  render() {
    const { title, desc, useHtml, iconBinding: icon, $slots } = this
    const root = {
      class: this.classes,
      role: roles[this.type],
      'aria-checked': this.type === 'checkbox' && this.innerSelected,
      'aria-selected': this.type === 'select' && this.innerSelected,
      'aria-disabled': this.innerDisabled,
      // Empty, it is no valid index: the browser gives the entry no focus.
      tabindex: this.activatable ? '0' : '',
      onClick: this.onClick,
      onKeydown: this.onKeydown,
      onMouseenter: this.onPointerOver,
      onMousemove: this.onPointerOver,
      onMouseleave: this.onPointerLeave,
    }
    return withDirectives(
      <div {...root}>
        {$slots.default?.() ?? entryContent({ icon, title, desc, useHtml }, $slots)}
      </div>,
      [[tooltip, this.getTip()], [orliId]],
    )
  },
})
