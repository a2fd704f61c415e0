import {
  defineComponent,
  markRaw,
  nextTick,
  type PropType,
  type Raw,
  type VNodeChild,
  withDirectives,
} from 'vue'
import { isDefined } from '#common/is-defined.ts'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { iconAsButton } from '../icon-as-button.ts'
import { BaseSelect } from './base-select.ts'
import { choicesAndLines } from './option-list.ts'
import { SelectDropdown } from './select-dropdown.tsx'
import { SelectInput } from './select-input.tsx'
import {
  fieldText,
  isChosenByText,
  isOption,
  type OptionEntry,
  type QueryKind,
  type SelectOption,
} from './select-option.ts'
import { advancedPopup, listPopup, listSettings } from './select-popups.tsx'

/** A select of one value. Its field shows the chosen option's text, or what is typed. */
export const SingleSelect = defineComponent({
  name: 'SingleSelect',
  extends: BaseSelect,
  props: {
    /** A typed text that names no option gives way to the last choice when the focus leaves. */
    forceSelection: Boolean,
    /** Opening the whole list selects the text, so that typing replaces it. */
    selectOnFocus: { type: Boolean, default: true },
    displayMode: { type: String as PropType<'text' | 'none' | 'html'>, default: 'none' },
  },
  data: () => ({
    /** The option that showed as chosen last */
    lastSelectedOption: undefined as Raw<SelectOption> | undefined,
    /**
     * What the person has typed, until an option's text replaces it. Only while the field shows this,
     * its text can become the value, or stay when the value has no option.
     */
    typedText: undefined as string | undefined,
    /** An option made of the typed text, which the options of a search may lack */
    searchPlaceholderOption: undefined as Raw<SelectOption> | undefined,
  }),
  computed: {
    selectedOption(): SelectOption | undefined {
      const { modelValue } = this
      if (this.isEmptyStateValue(modelValue) || !isDefined(modelValue) || modelValue === '') {
        return undefined
      }
      return this.getOptionByValue(modelValue)
    },
    selectedText(): string | undefined {
      return this.selectedOption && this.textOf(this.selectedOption)
    },
  },
  watch: {
    modelValue: {
      immediate: true,
      handler(value: unknown) {
        if (this.isEmptyStateValue(value)) {
          // Whatever stands for no choice, the owner gets null for it.
          $emit(this, 'update:model-value', null)
          this.display = ''
          this.lastSelectedOption = undefined
          return
        }
        if (isDefined(value) && value !== '') this.list()?.setActiveIndexByValue(value)
        this.tryRememberLastSelectedOption(this.selectedOption)
        if (this.selectedText !== undefined) this.showText(this.selectedText)
        else if (this.display !== this.typedText) this.display = ''
      },
    },
    /** Options may come after the value, or in another language. */
    selectedText: {
      immediate: true,
      handler(text: string | undefined) {
        if (text === undefined) return
        this.tryRememberLastSelectedOption(this.selectedOption)
        if (!this.search) this.showText(text)
      },
    },
    display(text: string) {
      this.doSearch(text)
    },
  },
  methods: {
    textOf(option: SelectOption): string {
      return fieldText(option, this.displayField)
    },
    select(index: number): void {
      const option = this.visibleOptions[index]
      if (!isOption(option) || option.disabled) return
      this.showText(this.textOf(option))
      $emit(this, 'update:model-value', option[this.valueField])
      this.reportChoice(index)
      void this.takeBackRefusedText()
    },
    onClear(): void {
      this.clear()
      void this.takeBackRefusedText()
    },
    /** An owner that keeps its old value changes nothing that a watcher could notice. */
    async takeBackRefusedText(): Promise<void> {
      await nextTick()
      if (this.selectedText !== undefined && this.display !== this.typedText) {
        this.showText(this.selectedText)
      }
    },
    showText(text: string): void {
      this.display = text
      this.typedText = undefined
    },
    setDisplay(text: string): void {
      this.display = text
      this.typedText = text
    },
    openDropdown(kind?: QueryKind): boolean {
      // While the field shows the choice, its text is no search: the list offers all options.
      const wanted = kind ?? (this.display === this.selectedText ? 'all' : undefined)
      const hasOpened = this.openList(wanted)
      if (hasOpened && this.selectOnFocus && this.allowEdit && wanted === 'all') {
        this.field()?.selectInput()
      }
      return hasOpened
    },

    getValidOptions(): readonly OptionEntry[] {
      const placeholder = this.searchPlaceholderOption
      return choicesAndLines(
        placeholder ? [...this.currentOptions, placeholder] : this.currentOptions,
      )
    },
    findOptions(text: string): SelectOption | undefined {
      return this.getValidOptions().find(
        (entry): entry is SelectOption =>
          isChosenByText(entry) && this.isOptionMatchedDisplay(text, entry),
      )
    },
    /** An empty text names an option only with `search`: `clear` then chooses the option without a text. */
    isOptionMatchedDisplay(text: string, option: OptionEntry): boolean {
      if (!isOption(option) || (text === '' && !this.search)) return false
      return this.textOf(option) === text
    },
    createOption(text: string): SelectOption {
      return { type: 'normal', [this.displayField]: text, [this.valueField]: text }
    },
    commitSearchOption(text: string): SelectOption {
      const option = markRaw(this.createOption(text))
      this.searchPlaceholderOption = option
      return option
    },
    tryRememberLastSelectedOption(option?: SelectOption): void {
      this.lastSelectedOption = option && markRaw({ ...option })
    },
    /** True when the text of the last choice had to come back. */
    handleForceSelection(match?: SelectOption): boolean {
      if (match || (this.display === '' && this.clearable)) return false
      this.showText(this.lastSelectedOption ? this.textOf(this.lastSelectedOption) : '')
      return true
    },

    onFocus(event: FocusEvent): void {
      if (this.advanced) this.closeAdvancedPanel()
      this.reportFocus(event)
    },
    onBlur(event: FocusEvent): void {
      const next = getFocusElement(event)
      this.reportBlur(event)
      const isInside = this.$el.contains(next) || this.list()?.$el.contains(next)
      const isTyped = this.display === this.typedText && !this.showsLastChoice()
      if (!isInside && this.allowEdit && isTyped) this.commitText()
    },
    /** Goes by the remembered option: a later search may not offer it any more. */
    showsLastChoice(): boolean {
      const last = this.lastSelectedOption
      return last !== undefined && this.textOf(last) === this.display
    },
    /** Makes the typed text the value, as far as it names an option or may stand for itself. */
    commitText(): void {
      if (this.search && !this.forceSelection) this.commitSearchOption(this.display)
      const match = this.findOptions(this.display)
      if (this.forceSelection && this.handleForceSelection(match)) return
      $emit(this, 'update:model-value', match?.[this.valueField])
    },

    renderPrefixIcon(): VNodeChild {
      const { disabled, searchIconCls, searchIconBinding } = this
      const slot = this.$slots.icon?.({ disabled, searchIconCls })
      if (slot || !searchIconBinding) return slot
      const label = this._i18n('uicommon', 'advanced_search')
      const icon = {
        ...searchIconBinding,
        class: searchIconCls,
        type: this.iconType,
        disabled,
        // An icon that opens the panel is a button of its own. Any other is a part of the field.
        ...(this.advanced
          ? iconAsButton(label, withoutBubbling(this.onClickIcon), { disabled })
          : { onClick: this.onClickIcon }),
      }
      return <Icon {...icon} />
    },
    renderField(): VNodeChild {
      const field = {
        ...this.fieldSettings(),
        selectedOption: this.selectedOption,
        searchIconCls: this.searchIconCls,
        hasRightAdvIcon: this.advancedIcon === 'right',
        hasPrefix: this.hasPrefix,
        hasSuffix: Boolean(this.$slots['input-right']),
        onClickAdvancedIcon: this.onClickAdvancedIcon,
        onClear: this.onClear,
        onKeyEnter: this.onEnter,
        onFocus: this.onFocus,
        onBlur: this.onBlur,
      }
      return (
        <SelectInput {...field}>
          {{ prefix: this.renderPrefixIcon, suffix: () => this.$slots['input-right']?.() }}
        </SelectInput>
      )
    },
    renderList(): VNodeChild {
      const settings = {
        ...listSettings(this),
        value: this.modelValue ?? '',
        useOptionSlot: this.useOptionSlot,
        defaultOption: this.defaultOption,
      }
      const slot = this.$slots.dropdown
      if (slot) return slot({ ...settings, advanced: this.advanced })
      const list = {
        ...settings,
        ref: 'dropdown',
        onCloseDropdown: this.closeDropdown,
        onHoverIndex: this.onHoverIndexChanged,
        onSelect: this.select,
        onScrollbarVisible: this.onScrollbarVisible,
      }
      return <SelectDropdown {...list}>{{ ...this.$slots }}</SelectDropdown>
    },
  },
  render() {
    const { hasPrefix, searchIconCls } = this
    const hasIcon = this.prefixIcon !== 'none'
    return withDirectives(
      // biome-ignore lint/a11y/noStaticElementInteractions: the field inside has the keys
      // biome-ignore lint/a11y/useKeyWithClickEvents: see above
      <div
        class={this.wrapCls}
        style={this.sizeStyle}
        onClick={this.onClick}
        onKeydown={this.handlePanelKeydown}
      >
        {this.$slots.input?.({ hasIcon, hasPrefix, searchIconCls }) ?? this.renderField()}
        {advancedPopup(this)}
        {listPopup(this, this.renderList)}
      </div>,
      [[clickoutside, this.clickOutside, this.elementsInside, { children: true }], [orliId]],
    )
  },
})

/** Keeps the click from the field around, which would open its list. */
function withoutBubbling(press: () => void) {
  return (event: MouseEvent): void => {
    event.stopPropagation()
    press()
  }
}
