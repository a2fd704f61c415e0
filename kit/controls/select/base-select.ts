import { defineComponent, nextTick } from 'vue'
import { triggerActionKey } from '#kit/core/button/trigger-action.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { doHandler as tellClickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { on } from '#kit/core/dom/events.ts'
import { isTab } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { isNumberLike, toLength } from '#kit/core/lengths.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { handsItselfOut, inject, type Provided, provide } from '#kit/core/provide.ts'
import { getSlots } from '#kit/core/slots.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { baseSelectProps } from './base-select-props.ts'
import { type DisplayTextFormat, defaultDisplayTextFormat } from './display-text.ts'
import { openedList } from './opened-list.ts'
import { listIdOf } from './select-dropdown.tsx'
import type { SelectInput } from './select-input.tsx'
import {
  fieldText,
  isOption,
  isReachable,
  type OptionEntry,
  type QueryKind,
  type SelectOption,
} from './select-option.ts'

/** What a field reads from the form item around it */
interface FormItemState {
  readonly isInvalid?: boolean
  readonly label?: string
}

/**
 * What all selects share beside their options, icons and list: the field's settings, the keys and the
 * focus. It draws nothing; the single and the multiple select do. These replace `select`,
 * `openDropdown`, `onFocus` and the like, and call what they add to (`reportChoice`, `openList`,
 * `reportFocus`).
 */
export const BaseSelect = defineComponent({
  name: 'BaseSelect',
  mixins: [
    openedList,
    stringKey,
    formComponentMixin,
    iconify,
    orliIdMixin,
    inject<'form-item', Provided<FormItemState>>('form-item'),
    provide(triggerActionKey, [{ expose: 'closeDropdown', internal: 'closeAdvancedPanel' }]),
  ],
  props: baseSelectProps,
  emits: eventNames(
    'update:model-value',
    'select',
    'internal-select',
    'is-active',
    'focus',
    'clear',
  ),
  data() {
    return {
      id: freshElementId(),
      isFocused: false,
      activeDescendant: undefined as string | undefined,
    }
  },
  computed: {
    allowClear(): boolean {
      return this.clearable && this.display !== ''
    },
    isActive(): boolean {
      return this.show || this.isFocused
    },
    selectedOption(): SelectOption | undefined {
      return this.getOptionByValue(this.modelValue)
    },
    autoOpenDropdownCharCount(): number {
      return this.search ? Number(this.minSearchChar) : -1
    },
    innerEnterKeyHint(): string {
      return this.enterKey ?? (this.search ? 'search' : 'enter')
    },
    innerDisplayTextFormat(): DisplayTextFormat {
      const delimiter = this._i18n('common', 'comma')
      return deepMerge<DisplayTextFormat>(
        { ...defaultDisplayTextFormat, delimiter },
        this.displayTextFormat,
      )
    },
    sizeStyle(): Record<string, string> {
      return { '--width': toLength(this.width), '--height': toLength(this.height) }
    },
    innerMaxHeight(): number | string {
      return isNumberLike(this.maxHeight) ? Number(this.maxHeight) : this.maxHeight
    },
    inputAttrs(): Readonly<Record<string, unknown>> {
      const formItem = this['form-item']?.instance
      const isTextField = this.displayMode !== 'text' && this.displayMode !== 'html'
      return {
        id: this.id,
        disabled: this.disabled,
        readonly: !this.allowEdit,
        autocomplete: 'off',
        role: 'combobox',
        'aria-autocomplete': 'list',
        'aria-haspopup': 'listbox',
        'aria-controls': this.isListShown ? listIdOf(this.id) : undefined,
        'aria-activedescendant': this.isListShown ? this.activeDescendant : undefined,
        'aria-expanded': this.isListShown,
        'aria-disabled': this.disabled || undefined,
        'aria-invalid': formItem?.isInvalid || undefined,
        // A label element can only name a text field; the other modes have none.
        'aria-label': this.$attrs['aria-label'] ?? (isTextField ? undefined : formItem?.label),
      }
    },
    wrapCls(): ClassValue {
      return [
        'v-select2-wrapper',
        {
          'has-prefix': this.hasPrefix,
          disabled: this.disabled,
          focused: this.isFocused,
          pressed: this.isListShown || this.showAdvanced,
          readonly: !this.allowEdit,
          'allow-clear': this.allowClear,
          'hide-trigger': this.isTriggerHidden,
          'right-advanced-icon': this.advancedIcon === 'right',
        },
      ]
    },
    dropdownCls(): readonly ClassValue[] {
      return ['v-select2-dropdown', this.customDropdownCls]
    },
  },
  watch: {
    isActive(isActive: boolean) {
      $emit(this, 'is-active', isActive)
    },
  },
  methods: {
    field(): InstanceType<typeof SelectInput> | undefined {
      return this.$refs.input as InstanceType<typeof SelectInput> | undefined
    },
    /** Content of the slots gets hold of the select by these. */
    ...handsItselfOut,

    /** By default a row shows its whole text where it is cut off. */
    getOptionTooltip(option: OptionEntry): TooltipValue {
      if (!isOption(option)) return false
      const text = fieldText(option, this.displayField)
      const wanted = this.mapOptionToTooltip ? this.mapOptionToTooltip(option) : text
      if (wanted === false) return false
      return {
        delay: 300,
        bgOpacity: 1,
        offset: [25, 25],
        attachToElement: true,
        overflowOnly: true,
        content: text,
        ...(typeof wanted === 'string' ? { content: wanted } : wanted),
      }
    },

    toggleDropdown(kind?: QueryKind): void {
      if (this.disabled) return
      if (this.allowEdit) this.field()?.getInputEl()?.focus()
      if (this.show) this.closeDropdown()
      else this.openDropdown(kind)
    },
    onClick(): void {
      if (this.isTriggerHidden) {
        // A click on the frame or an icon goes to the text, unless something else in here has taken
        // the focus.
        if (!this.$el.contains(document.activeElement)) this.focusInput()
        return
      }
      this.focusInput()
      this.toggleDropdown(this.triggerQueryAction)
    },
    /** What both selects tell their field */
    fieldSettings() {
      return {
        ref: 'input',
        modelValue: this.display,
        'onUpdate:modelValue': this.setDisplay,
        placeholder: this.placeholder,
        inputTooltip: this.inputTooltip,
        inputAttrs: this.inputAttrs,
        disabled: this.disabled,
        advanced: Boolean(this.advanced),
        displayField: this.displayField,
        valueField: this.valueField,
        displayMode: this.displayMode,
        displayTextFormat: this.innerDisplayTextFormat,
        groupOptions: this.groupHeaders,
        clearIconCls: this.clearIconCls,
        allowClear: this.allowClear,
        hideTrigger: this.isTriggerHidden,
        iconType: this.iconType,
        enterKeyHint: this.innerEnterKeyHint,
        triggerQueryAction: this.triggerQueryAction,
        autoOpenDropdownCharCount: this.autoOpenDropdownCharCount,
        toggleDropdownOnClick: !this.search,
        dropdownShown: this.isListShown,
        openDropdown: this.openDropdown,
        toggleDropdown: this.toggleDropdown,
        closeDropdown: this.closeDropdown,
        onClear: this.clear,
        onArrowUp: () => this.onArrow('up'),
        onArrowDown: () => this.onArrow('down'),
        onKeydown: this.onKeydown,
      }
    },

    onArrow(direction: 'up' | 'down'): void {
      if (this.advanced) return
      // Undefined while the list is closed: the key then opens it, and the active row stays.
      const list = this.list()
      this.openDropdown()
      list?.moveActiveIndex(direction)
    },
    onEnter(): void {
      const list = this.list()
      if (list) this.select(list.getActiveIndex())
    },
    onKeydown(event: KeyboardEvent): void {
      this.answerFormKeys(event)
    },
    /** Enter and Tab lead through the form; with an open list, Tab goes to its next row. */
    answerFormKeys(event: KeyboardEvent): void {
      // The list is there until the next rendering, also when Enter has just chosen a row: that Enter
      // isn't for the form.
      if (!this.list()) {
        this.handleEnterKeyHint(event)
        return
      }
      if (!isTab(event)) return
      if (this.isLoading || !this.visibleOptions.some(isReachable)) {
        this.closeDropdown()
        return
      }
      event.preventDefault()
      this.onArrow('down')
    },
    select(index: number): void {
      this.reportChoice(index)
    },
    /** Reports the choice of a visible option, and closes the list if that ends it. */
    reportChoice(index: number): void {
      const option = this.visibleOptions[index]
      if (option === undefined) return
      $emit(this, 'internal-select', index)
      $emit(this, 'select', option)
      if (!this.canCloseOnSelect(option)) return
      this.closeDropdown()
      void nextTick(this.focusInput)
    },
    canCloseOnSelect(option: OptionEntry): boolean {
      return (isOption(option) ? option.closeOnSelect : undefined) ?? this.closeOnSelect
    },
    clear(): void {
      this.display = ''
      $emit(this, 'clear')
      // An option without a text may stand for no choice.
      $emit(this, 'update:model-value', this.findOptions('')?.[this.valueField])
    },

    onHoverIndexChanged(): void {
      this.activeDescendant = this.list()?.getActiveOptionAria() || undefined
    },
    onFocus(event: FocusEvent): void {
      this.reportFocus(event)
    },
    reportFocus(event: FocusEvent): void {
      this.isFocused = true
      $emit(this, 'focus', event)
    },
    onBlur(event: FocusEvent): void {
      this.reportBlur(event)
    },
    reportBlur(event: FocusEvent): void {
      this.isFocused = false
      $emit(this, 'blur', event)
    },
    focusInput(): void {
      this.field()?.focus()
    },
    getSlots() {
      return getSlots(this)
    },
    /**
     * Called once for a select in a data table, which must not act on keys and presses in the field. Other
     * popups close on such a press all the same.
     */
    inDataTableBehavior(): void {
      const holdPress = (press: Event) => {
        tellClickoutside(press)
        press.stopPropagation()
      }
      on(this.$el, ['mousedown', 'touchstart'], holdPress, { passive: true })
      on(this.$el, 'keydown', event => event.stopPropagation())
    },
  },
  render: () => undefined,
})
