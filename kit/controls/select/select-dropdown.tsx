import {
  defineComponent,
  markRaw,
  nextTick,
  type PropType,
  type VNodeChild,
  withDirectives,
} from 'vue'
import { isList } from '#common/is-list.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliId, orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import { followPointer } from '#kit/core/menu/pointer-moves.ts'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import type { ItemRange } from '#kit/core/scrollbar/window-range.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { activeRow } from './active-row.ts'
import { rowHeight, rowHeightForFingers } from './base-select-props.ts'
import { type LastingRowProps, optionRow } from './options/option-row.tsx'
import { SelectDividerOption, SelectNoMatchOption } from './options/quiet-options.tsx'
import { AllRows, RowsInView } from './row-scrollers.ts'
import {
  type DefaultRow,
  fieldText,
  isOption,
  type OptionEntry,
  type OptionValue,
  type SelectOption,
} from './select-option.ts'
import '#kit/core/theme.css'
import './select-dropdown.css'

/** px of `maxHeight` that the options leave free. The list's own padding takes half of them. */
const besideOptions = 16

/** The element id of the list that belongs to a field. */
export function listIdOf(fieldId: string): string {
  return `${fieldId}-list`
}

/** The list that a select opens. It reports what is clicked; the select decides what that does. */
export const SelectDropdown = defineComponent({
  name: 'SelectDropdown',
  mixins: [activeRow, stringKey, orliIdMixin],
  props: {
    displayField: { type: String, default: 'label' },
    defaultOption: {
      type: [Function, String] as PropType<DefaultRow>,
      default: 'base',
    },
    useOptionSlot: { type: [Boolean, String], default: undefined },
    getOptionTooltip: {
      type: Function as PropType<(option: OptionEntry) => TooltipValue>,
      required: true,
    },
    loading: Boolean,
    loadingText: String,
    notFoundText: String,
    showNotFound: { type: Boolean, default: true },
    /** px for the options and `besideOptions`, or any length for the options alone */
    maxHeight: { type: [Number, String], default: 184 },
    dropdownCls: { type: Array as PropType<readonly ClassValue[]>, default: () => [] },
    /** Draws only the rows in view. */
    virtualScrollbar: Boolean,
    /** px */
    virtualItemHeight: { type: Number, default: rowHeight },
    /** Accepted from callers; nothing depends on it. */
    virtualBufferSize: { type: Number, default: 200 },
    /** The element id of the field, which names the list */
    fieldId: String,
  },
  emits: eventNames(
    'select',
    'toggle',
    'blur',
    'scrollbar-visible',
    'close-dropdown',
    // From the select, once the list stands in its place
    'shown',
  ),
  data() {
    return {
      /** Only for a long list, which is hidden until it knows the rows in view */
      visible: false,
      /**
       * By index. Rows whose properties stay the same aren't drawn anew: a step through the list draws
       * the one that it leaves and the one that it reaches.
       */
      lastingRowProps: markRaw(new Map<number, LastingRowProps>()),
      stopListening: undefined as (() => void) | undefined,
    }
  },
  computed: {
    chosenValues(): { has(value: unknown): boolean } {
      const { value } = this
      return isList(value) ? new Set(value) : { has: other => other === value }
    },
    saysNotFound(): boolean {
      return this.showNotFound && this.options.length === 0
    },
    totalRows(): number {
      return this.loading || this.saysNotFound ? 1 : this.options.length
    },
    /** Rows of the usual height are higher for fingers. */
    itemHeight(): number {
      const isUsual = this.virtualItemHeight === rowHeight
      const isTouched = window.matchMedia('(pointer: coarse)').matches
      return isUsual && isTouched ? rowHeightForFingers : this.virtualItemHeight
    },
    heightLimit(): string {
      const { maxHeight } = this
      return typeof maxHeight === 'number' ? `${maxHeight - besideOptions}px` : maxHeight
    },
    /** Of a long list, before its rows are drawn: it opens at its size instead of growing to it. */
    expectedHeight(): string | undefined {
      if (!this.virtualScrollbar) return undefined
      const height = `${this.totalRows * this.itemHeight}px`
      return this.heightLimit === 'none' ? height : `min(${height}, ${this.heightLimit})`
    },
  },
  watch: {
    async options() {
      // This runs before the list is drawn again, which makes the properties for the new options.
      this.lastingRowProps.clear()
      await nextTick()
      this.list()?.onNewOptions()
      if (!this.moveActiveIndex('none')) this.moveActiveIndex('none', 0)
      // The field names the active row, which may be another one in the same place.
      void this.reportActiveIndex(this.activeIndex)
    },
    async loading() {
      await nextTick()
      this.list()?.onLoadingChange()
    },
  },
  mounted() {
    followPointer()
    this.stopListening = $on(this, 'shown', () => {
      // A long list has no height yet: `onListVisible` does this.
      if (this.virtualScrollbar) return
      this.list()?.ensureVisible(this.$el)
      this.moveActiveIndex('none')
    })
  },
  beforeUnmount() {
    this.stopListening?.()
  },
  methods: {
    focus(): void {
      this.$el.focus()
    },
    resetScroll(): void {
      this.list()?.scrollToTop()
    },
    closeDropdown(): void {
      $emit(this, 'close-dropdown')
    },
    async onListVisible(): Promise<void> {
      if (this.visible) return
      $emit(this, 'scrollbar-visible')
      await nextTick()
      this.visible = true
      this.moveActiveIndex('none')
    },
    /** The focus stays in the field, whose keys go on moving through the list. */
    keepFocusInField(press: MouseEvent): void {
      const target = press.target as Element
      const taker = target.closest(
        'input, textarea, select, button, a, [contenteditable], [tabindex]',
      )
      if (taker === this.$el) press.preventDefault()
    },

    lastingPropsOf(option: SelectOption, index: number): LastingRowProps {
      const known = this.lastingRowProps.get(index)
      if (known) return known
      if (option.child) deprecate('option.child', 'option.indent', this)
      const report = (event: 'select' | 'toggle') => () => {
        if (option.selectable !== false) $emit(this, event, index, option)
      }
      const props = {
        id: this.rowId(option),
        customClass: [option.class, { indent: option.indent || option.child }],
        tooltip: this.getOptionTooltip(option),
        active: report('select'),
        toggle: report('toggle'),
        hover: () => this.setActiveIndex(index, { ensureVisible: false }),
      }
      this.lastingRowProps.set(index, props)
      return props
    },

    renderEntry(entry: OptionEntry, index: number): VNodeChild {
      if (!isOption(entry)) return <SelectDividerOption key={`line-${index}`} />
      const value = entry[this.valueField] as OptionValue
      const row = {
        ...this.lastingPropsOf(entry, index),
        option: entry,
        display: fieldText(entry, this.displayField),
        value,
        disabled: Boolean(entry.disabled),
        activated: index === this.activeIndex,
        isSelected: this.chosenValues.has(value),
        selectable: entry.selectable ?? true,
      }
      return optionRow(row, index, this)
    },
    renderLoading(): VNodeChild {
      const row = { role: 'menuitem', 'aria-selected': false, 'aria-live': 'polite' } as const
      return (
        <li class="v-select2-dropdown-loading-text" {...row}>
          <SpinIcon /> {this.loadingText}
        </li>
      )
    },
    renderNotFound(): VNodeChild {
      const text = this.notFoundText ?? this._i18n('search', 'no_search_result')
      return this.$slots['notfound-item']?.() ?? <SelectNoMatchOption display={text} />
    },
    renderRows(rows?: ItemRange): VNodeChild {
      if (this.loading) return this.renderLoading()
      if (this.saysNotFound) return this.renderNotFound()
      const first = rows?.start ?? 0
      return this.options
        .slice(first, rows && rows.end + 1)
        .map((entry, i) => this.renderEntry(entry, first + i))
    },
    renderList(rows?: ItemRange): VNodeChild {
      const list = {
        id: this.fieldId && listIdOf(this.fieldId),
        class: 'v-select2-dropdown-menu',
        role: 'listbox',
        'aria-labelledby': this.fieldId,
        // Only counts for a list without a field, which would name it.
        'aria-label': String(this.value),
        'aria-multiselectable': isList(this.value) || undefined,
        style: { maxHeight: this.heightLimit, height: this.expectedHeight },
      }
      return (
        <ul {...list}>
          {this.$slots['before-options']?.()}
          {this.renderRows(rows)}
          {this.$slots['after-options']?.()}
        </ul>
      )
    },
    renderScroller(): VNodeChild {
      // Popups of the rows stand beside the list, where its edges don't cut them off.
      const scroller = { ref: 'list', activeAdaptiveScrollbar: false }
      if (!this.virtualScrollbar) {
        return <AllRows {...scroller}>{{ default: () => this.renderList() }}</AllRows>
      }
      return (
        <RowsInView
          {...scroller}
          style={{ '--option-height': `${this.itemHeight}px` }}
          itemSize={this.itemHeight}
          total={this.totalRows}
          onVisible={this.onListVisible}
        >
          {{ default: this.renderList }}
        </RowsInView>
      )
    },
    renderActions(name: 'top-actions' | 'bottom-actions'): VNodeChild {
      const actions = this.$slots[name]
      if (!actions) return undefined
      // biome-ignore lint/a11y/noStaticElementInteractions: what is inside acts
      return <div onMouseenter={this.clearSelection}>{actions()}</div>
    },
    renderMenu() {
      const menu = (
        <div class={this.dropdownCls}>
          {this.renderActions('top-actions')}
          {this.renderScroller()}
          {this.renderActions('bottom-actions')}
        </div>
      )
      return withDirectives(menu, [[orliId, `${this.orliId}-dropdown-menu`]])
    },
  },
  render() {
    const isHidden = this.virtualScrollbar && !this.visible
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the field works the list by keyboard
      <div
        class="v-select2-dropdown-menu-wrapper"
        tabindex={-1}
        style={{ visibility: isHidden ? 'hidden' : undefined }}
        onBlur={event => $emit(this, 'blur', event)}
        onMousedown={this.keepFocusInField}
      >
        {this.$slots.dropdown?.({ options: this.options }) ?? this.renderMenu()}
      </div>
    )
  },
})
