/*
 * Draws a focusable swatch that opens a dropdown of colours. The picker holds no colour of its
 * own: a choice is only emitted, and the swatch is repainted once the owner passes the new
 * `modelValue` back. The flag `show` decides whether the dropdown is rendered at all; clicks and
 * keys on the root set it, and the dropdown reports back through the listeners it is given. Calls
 * in the other direction go through the `dropdown` ref, which is filled only while the dropdown is
 * rendered.
 */
import { defineComponent, type VNode, withDirectives } from 'vue'
import type { AlignmentRecord } from '#kit/core/align/use-align.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { isDownArrow, isEnter } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconButtonArrowDown } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { olderAlignmentProps, withOlderAlignment } from '#kit/core/popup/older-alignment.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { definePropType } from '#kit/core/props.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { ColorPickerDropdown, colorListProps } from './color-picker-dropdown.tsx'
import { type ColorOption, toPaint } from './color-values.ts'
import './color-picker.css'

// Runs once on import, before a picker can render. The name has to match the one that `render`
// gives to its Icon.
registerIcon('color-picker-dropdown', vIconButtonArrowDown)

/** A swatch that opens a choice of colours. */
export const ColorPicker = defineComponent({
  name: 'ColorPicker',
  mixins: [stringKey, formComponentMixin, hasPopupContainer, iconify],
  props: {
    ...colorListProps,
    modelValue: { type: String, default: '' },
    /** Opacity of the colour, from 0 to 1 */
    alpha: { type: Number, default: 1 },
    disabled: Boolean,
    name: { type: String, default: '' },
    ...olderAlignmentProps,
    /** Deprecated, too: `alignment` says it. */
    alignOptions: definePropType<AlignmentRecord['opts']>(Object),
  },
  emits: eventNames('update:model-value', 'select', 'input', 'showcustom'),
  // `orgValue` is read once, at creation, and doesn't follow later values: a picker created with
  // "red" and since changed to "blue" still resets to "red". The uuid keeps the swatch ids of
  // several pickers on one page apart.
  data() {
    return {
      show: false,
      isFocused: false,
      /** What the reset row goes back to */
      orgValue: this.modelValue,
      swatchId: `color-${uuid()}`,
    }
  },
  computed: {
    currentColor(): ColorOption {
      return { color: this.modelValue, alpha: this.alpha }
    },
    // The older alignment props are worked into `innerAlignment` first; `alignOptions` is merged
    // into that result under the key `opts`.
    dropdownAlignment(): AlignmentRecord {
      const alignment = withOlderAlignment(this.innerAlignment, this)
      return deepMerge<AlignmentRecord>(alignment, { opts: this.alignOptions })
    },
  },
  watch: {
    // Sets the flag directly, since `closeDropdown` would also move the focus to the picker that
    // has just been disabled.
    disabled() {
      this.show = false
    },
  },
  methods: {
    dropdown(): InstanceType<typeof ColorPickerDropdown> | undefined {
      return this.$refs.dropdown as InstanceType<typeof ColorPickerDropdown> | undefined
    },
    showDropdown(): void {
      this.show = true
    },
    closeDropdown(): void {
      // The clickoutside directive gets this method too, so it may run with nothing open. Without
      // this check such a call would pull the focus to the picker.
      if (!this.show) return
      this.show = false
      this.$el.focus()
    },
    toggleDropdown(): void {
      // The root is a div, which the browser doesn't disable, so clicks and keys each have to
      // check the flag themselves.
      if (this.disabled) return
      if (this.show) this.closeDropdown()
      else this.showDropdown()
    },
    // The value carries the colour text alone, the opacity travels only with `select`: for "red"
    // at 0.5 the owner gets "red" and then the whole option. No option gives an empty text as the
    // value.
    select(_index: number, option?: ColorOption): void {
      $emit(this, 'update:model-value', option?.color ?? '')
      $emit(this, 'select', option)
    },
    /** Chooses no colour. Without an open dropdown, nothing happens. */
    clearSelection(): void {
      this.dropdown()?.clearSelection()
    },
    /** Moves the highlight of an open dropdown; the value stays. */
    updateActiveIndex(index: number): void {
      this.dropdown()?.updateActiveIndex(index)
    },
    /** Only tells of it: the colour changes when the owner passes another one. */
    reset(): void {
      $emit(this, 'input', this.orgValue)
    },
    // Closing comes first because it focuses the picker. An owner that moves the focus elsewhere
    // on `showcustom` then keeps it there.
    showCustom(): void {
      this.closeDropdown()
      $emit(this, 'showcustom')
    },
    handleKeydown(event: KeyboardEvent): void {
      // Unlike a click, these keys only open: with the dropdown already open, `show` simply stays
      // true.
      if (this.disabled || (!isEnter(event) && !isDownArrow(event))) return
      event.preventDefault()
      event.stopPropagation()
      this.showDropdown()
    },
    renderSwatch(): VNode {
      // The id is what `aria-labelledby` of the root points to, so the colour becomes part of the
      // combobox's name. An empty value leaves the label out, and `toPaint` shows it as white.
      const shown = {
        id: this.swatchId,
        name: this.name,
        role: 'img',
        'aria-label': this.modelValue || undefined,
      }
      const swatch = (
        <span class="v-select-color-icon" {...shown}>
          <i class="cover" style={{ background: toPaint(this.currentColor) }} />
        </span>
      )
      return withDirectives(swatch, [[orliId]])
    },
    renderDropdown(): VNode {
      const { options, commonOptions, customOptions, hasCustom, filterSameColor } = this
      const lists = { options, commonOptions, customOptions, hasCustom, filterSameColor }
      const listeners = {
        onSelect: this.select,
        onReset: this.reset,
        onShowCustom: this.showCustom,
        onCloseDropdown: this.closeDropdown,
      }
      const dropdown = () => (
        <ColorPickerDropdown
          ref="dropdown"
          {...lists}
          {...listeners}
          customDropdownCls={this.customDropdownCls}
          currentColor={this.currentColor}
          iconType={this.iconType}
          orliId={partId(this)}
        >
          {this.$slots}
        </ColorPickerDropdown>
      )
      // The root element serves as anchor and exists only after mounting. That holds because
      // `show` starts as false, so the first render never gets here.
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.dropdownAlignment}
          acquireZIndex
        >
          {{ default: dropdown }}
        </Portal>
      )
    },
  },
  render() {
    // `isFocused` drops when the focus moves on into the dropdown; `show` keeps the focused look
    // meanwhile.
    const { disabled, show, isFocused } = this
    const root = {
      class: [
        'v-select-wrapper',
        'v-color-picker-wrapper',
        { disabled, focused: isFocused || show },
      ],
      role: 'combobox',
      tabindex: disabled ? -1 : 0,
      'aria-haspopup': true,
      'aria-expanded': show,
      'aria-disabled': disabled,
      'aria-labelledby': `${this.labelledBy} ${this.swatchId}`.trim(),
      onClick: this.toggleDropdown,
      onKeydown: this.handleKeydown,
      onFocus: () => {
        this.isFocused = true
      },
      onBlur: (event: FocusEvent) => {
        this.isFocused = false
        this.onBlur(event)
      },
    }
    return withDirectives(
      <div {...root}>
        {this.renderSwatch()}
        <Icon
          name="color-picker-dropdown"
          class="v-select-dropdown-icon"
          svgIconSet="set01"
          type={this.iconType}
        />
        {show && this.renderDropdown()}
      </div>,
      [[clickoutside, this.closeDropdown, undefined, { children: true }]],
    )
  },
})
