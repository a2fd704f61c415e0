import { defineComponent, type PropType, type VNodeChild, withDirectives } from 'vue'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { filterOptions } from '../option-list.ts'
import { SelectDropdown } from '../select-dropdown.tsx'
import {
  type DefaultRow,
  isGroupHeader,
  isOption,
  type OptionEntry,
  type QueryKind,
  type SelectOption,
} from '../select-option.ts'
import { listPopup, listSettings } from '../select-popups.tsx'
import { CommittedLabelsSelect } from './committed-labels.ts'
import { labelId } from './labelled-input.ts'
import { MultipleSelectInput } from './multiple-select-input.tsx'

/** A select of several options. */
export const MultipleSelect = defineComponent({
  name: 'MultipleSelect',
  extends: CommittedLabelsSelect,
  props: {
    /** Chosen options leave the list. */
    hideSelected: Boolean,
    clearable: { type: Boolean, default: true },
    editable: { type: Boolean, default: true },
    closeOnSelect: Boolean,
    editLabel: Boolean,
    displayMode: { type: String as PropType<'label' | 'text' | 'html'>, default: 'label' },
    displayText: { type: [String, Boolean], default: false },
    defaultOption: {
      type: [Function, String] as PropType<DefaultRow>,
      default: 'check',
    },
  },
  data: () => ({
    defaultChildOptionIndent: false,
  }),
  computed: {
    innerHideSelected(): boolean {
      return this.isEditing || this.hideSelected
    },
    innerDefaultOption(): DefaultRow {
      // Both leave the chosen options out of the list, and with them what a box would mark.
      return this.search || this.isEditing ? 'base' : this.defaultOption
    },
    allowClear(): boolean {
      if (!this.clearable || this.disabled) return false
      return this.display !== '' || !this.selectedOptions.every(isFixed)
    },
    _placeholder(): string {
      return this.entries.length > 0 ? '' : this.placeholder
    },
    wrapCls(): ClassValue {
      return [
        'v-select2-wrapper v-multiselect-wrapper',
        `v-multiselect-wrapper--display-${this.displayMode}`,
        {
          'v-multiselect-wrapper--full-width': this.entries.length === 0,
          'allow-clear': this.allowClear,
          'is-advanced': Boolean(this.advanced),
          disabled: this.disabled,
          focused: this.isFocused,
          pressed: this.isListShown,
          readonly: !this.allowEdit,
        },
      ]
    },
    textAttrs(): Readonly<Record<string, unknown>> {
      const labels = this.valueArray.map(value => labelId(this.id, value))
      return {
        ...this.inputAttrs,
        type: 'text',
        // The field itself comes first, or the chosen labels would take the place of its own name.
        'aria-labelledby': labels.length > 0 ? [this.id, ...labels].join(' ') : undefined,
      }
    },
  },
  watch: {
    modelValue() {
      if (!this.closeOnSelect) this.doQuery(this.currentQueryAction)
    },
  },
  methods: {
    getVisibleOptions(kind: QueryKind = 'all'): readonly OptionEntry[] {
      const { currentOptions, display, valueField, innerHideSelected } = this
      const text = this.textAtHand()
      const edited = this.editedLabel()?.[valueField]
      const isEdited = (option: SelectOption) =>
        edited !== undefined && option[valueField] === edited
      // What a search has found is kept whole, and chosen options are only left out here: they come back
      // when their label is removed.
      const offered = this.search
        ? filterOptions(
            currentOptions,
            valueField,
            option => isGroupHeader(option) || isEdited(option) || !this.isOptionSelected(option),
          )
        : currentOptions
      if (this.filter) return this.filter(text, offered, kind)
      if (this.search) return offered
      const wanted = this.foldCase(text)
      return filterOptions(currentOptions, valueField, (option, shownBefore, index) => {
        if (isEdited(option)) return true
        if (innerHideSelected && this.isOptionSelected(option)) return false
        if (option.filter) return option.filter(display, option, shownBefore, { query: kind })
        return isGroupHeader(option) || this.matchTexts[index]!.includes(wanted)
      })
    },
    clear(): void {
      this.setValue(this.entries.filter((_, i) => isFixed(this.selectedOptions[i]!)))
      $emit(this, 'clear')
      this.clearInput()
    },

    canCloseOnSelect(option: OptionEntry): boolean {
      if (this.isEditing) return true
      const own = isOption(option) ? option.closeOnSelect : undefined
      return own ?? (Boolean(this.search) || this.closeOnSelect)
    },

    renderField(): VNodeChild {
      const field = {
        ...this.fieldSettings(),
        orliId: this.orliId,
        placeholder: this._placeholder,
        inputAttrs: this.textAttrs,
        getOptionTooltip: this.getOptionTooltip,
        displayText: this.displayText,
        selectedOptions: this.selectedOptions,
        labelEditable: this.editLabel,
        onIsEditing: this.onEditingLabel,
        onItemRemoved: this.onItemRemoved,
        onCommit: this.onCommit,
        onEditingLabelInput: this.onEditingLabelInput,
        onRepositionMenu: this.repositionMenu,
        onFocusIn: this.onFocus,
        onFocusOut: this.onBlur,
      }
      return <MultipleSelectInput {...field}>{{ ...this.$slots }}</MultipleSelectInput>
    },
    renderList(): VNodeChild {
      const list = {
        ref: 'dropdown',
        ...listSettings(this),
        value: this.valueArray,
        defaultOption: this.innerDefaultOption,
        onCloseDropdown: this.closeDropdown,
        onHoverIndex: this.onHoverIndexChanged,
        onSelect: this.select,
        onToggle: this.toggle,
        onScrollbarVisible: this.onScrollbarVisible,
        onBlur: this.onBlur,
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
      <div class={this.wrapCls} style={this.sizeStyle} onClick={this.onClick}>
        {this.$slots.input?.({ hasIcon, hasPrefix, searchIconCls }) ?? this.renderField()}
        {listPopup(this, this.renderList)}
      </div>,
      [[clickoutside, this.clickOutside, this.elementsInside, { children: true }], [orliId]],
    )
  },
})

/**
 * Whether the label stays when the others are cleared. One that is disabled does, even where an outdated
 * `irremovable: false` lets people remove it by itself.
 */
function isFixed(label: SelectOption): boolean {
  return Boolean(label.disabled || label.irremovable)
}
