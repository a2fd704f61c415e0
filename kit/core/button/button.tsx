import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/breakpoint-manager.ts'
import type { AlignResult, Point } from '../align/align-manager.ts'
import type { Alignment, AlignmentRecord } from '../align/use-align.ts'
import { useConfigConsumer } from '../config.ts'
import { remind } from '../console.ts'
import { clickoutside } from '../directives/clickoutside.ts'
import { orliId } from '../directives/orli-id.ts'
import { closeByEscape } from '../dom/close-by-escape.ts'
import { isDownArrow } from '../dom/keys.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { formComponentMixin } from '../field/form-component-mixin.ts'
import { isMadeFrom } from '../field/is-made-from.ts'
import { uuid } from '../fresh-id.ts'
import { Icon } from '../icon/icon.tsx'
import { registerIcon } from '../icon/icon-manager.ts'
import { vIconButtonArrowDown } from '../icon/icon-registry.ts'
import { iconify } from '../icon/iconify.ts'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { Portal } from '../popup/portal.tsx'
import { definePropType, oneOf } from '../props.ts'
import { inject, provide } from '../provide.ts'
import { hasSlot } from '../slots.ts'
import { tooltip } from '../tooltip/tooltip.ts'
import type { TooltipValue } from '../tooltip/tooltip-options.ts'
import {
  type ButtonDisplay,
  type ButtonSize,
  type ButtonTraits,
  type ButtonType,
  buttonDisplays,
  buttonSizes,
  buttonTypes,
  traitsOf,
} from './button-types.ts'
import { triggerActionKey } from './trigger-action.ts'
import '../theme.css'
import './button.css'

registerIcon('btn-arrow', vIconButtonArrowDown)

export type ButtonAlignment = Alignment

/** A menu in the dropdown. It is told where the dropdown was placed, and fits itself into the room. */
type DropdownItem = ComponentInstance & { tryConstrain?(result: AlignResult): unknown }

type InsideElements = Element | readonly Element[] | null | undefined

export const Button = defineComponent({
  name: 'Button',
  mixins: [
    formComponentMixin,
    hasPopupContainer,
    iconify,
    useConfigConsumer('button'),
    // Not under the name "Popup": by that, `hasPopupContainer` reads a group of its own.
    useConfigConsumer('popup', 'Tip'),
    provide(triggerActionKey, ['closeDropdown', { expose: 'focusTrigger', internal: 'focus' }]),
    inject('breakpoint-buttons-group'),
  ],
  props: {
    type: {
      type: String as PropType<ButtonType>,
      default: '',
      validator: oneOf(buttonTypes),
    },
    size: {
      type: String as PropType<ButtonSize>,
      default: 'normal',
      validator: oneOf(buttonSizes),
    },
    display: {
      type: String as PropType<ButtonDisplay>,
      default: 'text',
      validator: oneOf(buttonDisplays),
    },
    /** the colours */
    suffix: { type: String, default: 'grey' },
    htmlType: { type: String as PropType<'button' | 'submit' | 'reset'>, default: 'button' },
    disabled: Boolean,
    /** A class for the button, which makes it count as an icon without a text. */
    icon: String,
    alignment: {
      type: [Object, String] as PropType<Alignment>,
      default: () => ({ pos: 'tl->bl', offset: [0, 1], opts: { constrainHeight: false } }),
    },
    /** Deprecated, like the next two: `alignment` says all three. */
    menuAlign: String,
    menuConstrainHeight: { type: Boolean, default: undefined },
    dropdownOffset: definePropType<Point>(Array),
    tooltip: {
      type: [Object, String, Boolean] as PropType<Exclude<TooltipValue, false> | boolean>,
      default: false,
    },
    /** Stands in the menu of the buttons group around it when the screen is narrow. */
    useBreakpoint: { type: Boolean, default: true },
    name: { type: String, default: '' },
    mobileBreakpoint: mobileBreakpointProp,
    active: Boolean,
    /** Elements that count as inside the dropdown box. */
    getExtraElements: Function as PropType<() => InsideElements>,
    /** More properties for the arrows. */
    dropdownIcon: { type: Object, default: () => ({}) },
  },
  emits: eventNames('click', 'click-dropdown', 'dropdown-show', 'dropdown-open', 'dropdown-close'),
  data: () => ({
    prefixCls: 'v-btn',
    textId: `v-btn-text-${uuid()}`,
    hasDropdownSlot: false,
    dropdownShown: false,
    dropdownItem: undefined as DropdownItem | undefined,
  }),
  computed: {
    traits(): ButtonTraits {
      return traitsOf(this.type)
    },
    /** Whether it looks so, by its type; `hasDropdownSlot` tells whether there is anything to open. */
    hasDropdown(): boolean {
      return this.traits.hasArrow || this.traits.isSplit
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
    btnClassObj(): Record<string, boolean> {
      const { prefixCls, type, suffix, dropdownShown } = this
      return {
        [prefixCls]: true,
        [`${prefixCls}-${type}`]: type !== '',
        [`${prefixCls}-styleless`]: this.traits.isStyleless,
        [`${prefixCls}-${suffix}`]: suffix !== '',
        [`${prefixCls}-${this.size}`]: true,
        // For the style sheets of apps; the kit's own goes by the next two.
        [`${prefixCls}-menu-shown`]: dropdownShown,
        [`${prefixCls}-pressed`]: dropdownShown,
        [`${prefixCls}-dropdown-shown`]: dropdownShown,
        [`${prefixCls}-active`]: this.active,
        // The type "dropdown" has the same class, and has a dropdown, too.
        [`${prefixCls}-dropdown`]: this.hasDropdown,
        [`${prefixCls}-split`]: this.traits.isSplit,
        [`${prefixCls}-disabled`]: this.disabled,
        mobile: this.isMobile,
        [`${prefixCls}-display-${this.display}`]: true,
        ...(this.icon && { [this.icon]: true }),
      }
    },
    ariaLabel(): string | undefined {
      if (!this.icon) return undefined
      const tip = this.getTip()
      return (typeof tip === 'object' && tip.content) || this.name
    },
    dropdownSvgIconSet(): string {
      if (this.traits.hasBorder) return 'set13'
      const isQuiet = this.traits.isStyleless || ['grey', 'cancel'].includes(this.suffix)
      return isQuiet ? 'set01' : 'set02'
    },
    innerDropdownIconBinding(): object {
      return this.getButtonConfigValue('dropdownIcon')
    },
    innerAlignment(): AlignmentRecord {
      const { menuAlign, dropdownOffset, menuConstrainHeight } = this
      const isDeprecated = [menuAlign, dropdownOffset, menuConstrainHeight].some(
        value => value !== undefined,
      )
      if (isDeprecated) {
        remind(
          "The prop 'menuAlign', 'dropdownOffset', 'menuConstrainHeight' is deprecated, please use 'alignment' instead.",
          this,
        )
      }
      // The configuration group "popup" goes before "hasPopupContainer".
      const fallback: Alignment = this.getPopupConfigValue('alignment')
      const configured: Alignment = this.getTipConfigValue('alignment', fallback)
      const base = typeof configured === 'string' ? { pos: configured } : configured
      return deepMerge<AlignmentRecord>(base, {
        pos: menuAlign,
        offset: dropdownOffset,
        opts:
          menuConstrainHeight === undefined ? undefined : { constrainHeight: menuConstrainHeight },
      })
    },
  },
  watch: {
    disabled: 'closeDropdown',
    dropdownShown: {
      immediate: true,
      handler(shown: boolean) {
        $emit(this, 'dropdown-show', shown)
        $emit(this, shown ? 'dropdown-open' : 'dropdown-close', shown)
      },
    },
  },
  mounted() {
    this.findDropdownSlot()
    if (this.useBreakpoint) this['breakpoint-buttons-group']?.register(this)
  },
  updated() {
    this.findDropdownSlot()
  },
  beforeUnmount() {
    this['breakpoint-buttons-group']?.unregister(this)
    this.clearDropdownItem()
  },
  methods: {
    focus(): void {
      this.$el.focus()
    },
    closeDropdown(): void {
      this.dropdownShown = false
    },
    /** An owner may give a dropdown to a button that it shows, and take it back. */
    findDropdownSlot(): void {
      this.hasDropdownSlot = hasSlot(this, 'dropdown')
      if (!this.hasDropdownSlot) this.closeDropdown()
    },
    hasDefaultSlot(): boolean {
      return hasSlot(this, 'default')
    },
    hasIconSlot(): boolean {
      return hasSlot(this, 'icon')
    },
    getTip(): TooltipValue {
      // True says nothing that could be shown.
      if (typeof this.tooltip === 'boolean') return false
      return typeof this.tooltip === 'object' ? this.tooltip : { content: this.tooltip }
    },
    innerGetExtraElements(): Element[] {
      const extra = this.getExtraElements?.() ?? []
      return [this.$el, ...(extra instanceof Element ? [extra] : extra)]
    },
    /** For menus, and components of apps that say by `isMenu` that they are one; others aren't kept. */
    register(component: DropdownItem, callBack?: (button: ComponentInstance) => void): void {
      const isMenu = Reflect.get(component, 'isMenu')
      const { type } = component.$
      if (
        isMadeFrom(type, 'Menu') ||
        isMadeFrom(type, 'ButtonDropdown') ||
        (typeof isMenu === 'function' && isMenu.call(component) === true)
      ) {
        this.setDropdownItem(component)
        callBack?.(this)
      }
    },
    unregister(component: DropdownItem): void {
      if (this.dropdownItem?.$ === component.$) this.clearDropdownItem()
    },
    setDropdownItem(component: DropdownItem): void {
      this.dropdownItem = component
    },
    clearDropdownItem(): void {
      this.dropdownItem = undefined
    },
    onClickoutside(): void {
      this.closeDropdown()
    },
    onDropdownAligned(result: AlignResult): void {
      this.dropdownItem?.tryConstrain?.(result)
    },
    handleClick(event: Event): void {
      if (this.disabled) {
        // For the browser the button isn't disabled: it would submit or reset the form around.
        event.preventDefault()
        return
      }
      event.stopPropagation()
      if (this.hasDropdownSlot) this.dropdownShown = !this.traits.isSplit && !this.dropdownShown
      this.dispatch('ButtonGroup', 'button.click', [this])
      $emit(this, 'click', event)
    },
    /** Only the arrow of a split button acts by itself; any other is a part of the button. */
    handleDropdownBtnClick(event: Event): void {
      if (!this.traits.isSplit || this.disabled) return
      event.stopPropagation()
      if (this.hasDropdownSlot) this.dropdownShown = !this.dropdownShown
      $emit(this, 'click-dropdown', event)
    },
    handleKeydown(event: KeyboardEvent): void {
      if (this.dropdownShown && closeByEscape(event, this.closeDropdown)) return
      if (!isDownArrow(event) || !this.hasDropdownSlot || this.disabled) return
      event.preventDefault()
      event.stopPropagation()
      this.dropdownShown = true
    },
    renderArrow(more?: string): VNode {
      const arrow = {
        name: 'btn-arrow',
        class: [`${this.prefixCls}-dropdown-btn`, more],
        svgIconSet: this.dropdownSvgIconSet,
        ...this.innerDropdownIconBinding,
        onClick: this.handleDropdownBtnClick,
      }
      return <Icon {...arrow} />
    },
    renderText(): VNode | undefined {
      if (!this.hasDefaultSlot() && !this.hasIconSlot()) return undefined
      const text = (
        <span class="v-btn-text">
          {this.$slots.icon?.()}
          {this.$slots.default && (
            <span id={this.textId} class="v-btn-content">
              {this.$slots.default()}
            </span>
          )}
          {this.traits.hasArrow && this.renderArrow()}
        </span>
      )
      // A tooltip would cover what the button has just opened.
      return withDirectives(text, [[tooltip, this.dropdownShown ? false : this.getTip()]])
    },
    renderDropdown(): VNode {
      const box = () => {
        const slotProps = { closeDropdown: this.closeDropdown, focusTrigger: this.focus }
        return withDirectives(
          // biome-ignore lint/a11y/noStaticElementInteractions: only passes on a key of what is in it
          <div
            class="v-btn-dropdown"
            onKeydown={(event: KeyboardEvent) => {
              if (closeByEscape(event, this.closeDropdown)) this.focus()
            }}
          >
            {this.$slots.dropdown?.(slotProps)}
          </div>,
          [[clickoutside, this.onClickoutside, this.innerGetExtraElements, { children: true }]],
        )
      }
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.innerAlignment}
          acquireZIndex
          onAligned={this.onDropdownAligned}
        >
          {{ default: box }}
        </Portal>
      )
    },
  },
  render() {
    const button = (
      <button
        type={this.htmlType}
        class={this.btnClassObj}
        role={this.hasDropdown ? 'combobox' : 'button'}
        aria-haspopup={this.hasDropdown}
        aria-expanded={this.dropdownShown}
        aria-disabled={this.disabled}
        aria-label={this.ariaLabel}
        // The text inside doesn't name an element with the role "combobox".
        aria-labelledby={this.hasDropdown && this.hasDefaultSlot() ? this.textId : undefined}
        onClick={this.handleClick}
        onKeydown={this.handleKeydown}
      >
        {this.renderText()}
        {this.traits.isSplit && [<i class="split-div" />, this.renderArrow('split-btn')]}
        {this.dropdownShown && this.renderDropdown()}
      </button>
    )
    return withDirectives(button, [[orliId]])
  },
})
