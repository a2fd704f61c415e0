/*
 * Renders a button that can also carry an arrow and open a dropdown box. Its type decides the
 * looks and which part opens the box, while the slot "dropdown" decides whether there is anything
 * to open. Clicks on the main part, clicks on the arrow and key presses all end in the shared
 * state dropdownShown, from which the classes, the ARIA attributes, the tooltip and the box
 * follow. A click is reported first to a ButtonGroup and then to the button's own listeners.
 * Inside a breakpoint group the button also registers itself, so that the group's menu can stand
 * in for it.
 */
import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import { useConfigConsumer } from '../config/config-consumer.ts'
import { orliId } from '../directives/orli-id.ts'
import { closeByEscape } from '../dom/close-by-escape.ts'
import { isDownArrow } from '../dom/keys.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { formComponentMixin } from '../field/form-component-mixin.ts'
import { uuid } from '../fresh-id.ts'
import { Icon } from '../icon/icon.tsx'
import { registerIcon } from '../icon/icon-manager.ts'
import { vIconButtonArrowDown } from '../icon/icon-registry.ts'
import { iconify } from '../icon/iconify.ts'
import { oneOf } from '../props.ts'
import { inject } from '../provide.ts'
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
import { dropdownBox } from './dropdown-box.tsx'
import '../theme.css'
import './button.css'

registerIcon('btn-arrow', vIconButtonArrowDown)

/**
 * The members used below without being declared here, such as dropdownShown, hasDropdownSlot,
 * closeDropdown and renderDropdown, come from the mixins.
 */
export const Button = defineComponent({
  name: 'Button',
  mixins: [
    formComponentMixin,
    iconify,
    useConfigConsumer('button'),
    dropdownBox,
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
    tooltip: {
      type: [Object, String, Boolean] as PropType<Exclude<TooltipValue, false> | boolean>,
      default: false,
    },
    /** Stands in the menu of the buttons group around it when the screen is narrow. */
    useBreakpoint: { type: Boolean, default: true },
    name: { type: String, default: '' },
    mobileBreakpoint: mobileBreakpointProp,
    active: Boolean,
    /** More properties for the arrows. */
    dropdownIcon: { type: Object, default: () => ({}) },
  },
  emits: eventNames('click', 'click-dropdown'),
  // The id has to differ between buttons, because aria-labelledby refers to it across the whole
  // page.
  data: () => ({
    prefixCls: 'v-btn',
    textId: `v-btn-text-${uuid()}`,
  }),
  computed: {
    // The type "border-split", for instance, gives isSplit and hasBorder as true, hasArrow and
    // isStyleless as false.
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
      // A small button of type "border" gets v-btn, v-btn-border, v-btn-grey and v-btn-small,
      // among others. Some types produce the same key as a trait further down, and then the later
      // value counts, so the order matters.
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
    // Only a button with the prop icon needs this name. The tooltip's content comes first, also
    // when the tooltip was given as a plain string, and the prop name is used when there is no
    // content.
    ariaLabel(): string | undefined {
      if (!this.icon) return undefined
      const tip = this.getTip()
      return (typeof tip === 'object' && tip.content) || this.name
    },
    // The border is checked first: "border-dropdown" gives set13 whatever the suffix. A "dropdown"
    // gives set01 with the default suffix grey, and set02 with one that is neither grey nor
    // cancel.
    dropdownSvgIconSet(): string {
      if (this.traits.hasBorder) return 'set13'
      const isQuiet = this.traits.isStyleless || ['grey', 'cancel'].includes(this.suffix)
      return isQuiet ? 'set01' : 'set02'
    },
    innerDropdownIconBinding(): object {
      return this.getButtonConfigValue('dropdownIcon')
    },
  },
  mounted() {
    // Outside a group nothing is injected, and the call is skipped.
    if (this.useBreakpoint) this['breakpoint-buttons-group']?.register(this)
  },
  beforeUnmount() {
    // Not tied to useBreakpoint, which may have changed since mounting; the group ignores a button
    // that it doesn't hold.
    this['breakpoint-buttons-group']?.unregister(this)
  },
  methods: {
    hasDefaultSlot(): boolean {
      return hasSlot(this, 'default')
    },
    hasIconSlot(): boolean {
      return hasSlot(this, 'icon')
    },
    // The string "Save" becomes { content: 'Save' }, an object passes as it is, and both booleans
    // give false, which means no tooltip.
    getTip(): TooltipValue {
      // True says nothing that could be shown.
      if (typeof this.tooltip === 'boolean') return false
      return typeof this.tooltip === 'object' ? this.tooltip : { content: this.tooltip }
    },
    handleClick(event: Event): void {
      if (this.disabled) {
        // For the browser the button isn't disabled: it would submit or reset the form around.
        event.preventDefault()
        return
      }
      // From here on the native event goes no further up; what is around the button learns of the
      // click through the events sent below.
      event.stopPropagation()
      // Toggles an ordinary button, but on a split one it gives false each time, so that its main
      // part can only close the box. The state changes before the events go out, so listeners
      // already read the new value.
      if (this.hasDropdownSlot) this.dropdownShown = !this.traits.isSplit && !this.dropdownShown
      this.dispatch('ButtonGroup', 'button.click', [this])
      $emit(this, 'click', event)
    },
    /** Only the arrow of a split button acts by itself; any other is a part of the button. */
    handleDropdownBtnClick(event: Event): void {
      // On a button that isn't split the event is left to bubble, and handleClick does the
      // toggling.
      if (!this.traits.isSplit || this.disabled) return
      // If the event went on to the button, handleClick would set dropdownShown to false and undo
      // the opening at once.
      event.stopPropagation()
      if (this.hasDropdownSlot) this.dropdownShown = !this.dropdownShown
      $emit(this, 'click-dropdown', event)
    },
    handleKeydown(event: KeyboardEvent): void {
      // Escape matters only while the box is open; once it has closed the box, the key is done
      // with.
      if (this.dropdownShown && closeByEscape(event, this.closeDropdown)) return
      if (!isDownArrow(event) || !this.hasDropdownSlot || this.disabled) return
      // Otherwise the browser would also scroll the page on ArrowDown.
      event.preventDefault()
      event.stopPropagation()
      // Set and not toggled, so pressing ArrowDown again leaves the box open. This opens a split
      // button, too, without its arrow.
      this.dropdownShown = true
    },
    renderArrow(more?: string): VNode {
      // The configured properties come after the defaults and may replace the name, the class or
      // the icon set. The click handler comes last, so they can't take that away.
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
      // Without text and icon slot there is no span at all, and so no place for a tooltip.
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
  },
  render() {
    // Being disabled is expressed by aria-disabled alone, so the element keeps its focus and still
    // receives clicks and keys. Each handler therefore has to check disabled itself.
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
