import { isEqual } from 'es-toolkit'
import { defineComponent, type PropType, withDirectives } from 'vue'
import { isDefined } from '#common/is-defined.ts'
import { selectable } from '#kit/controls/selection/selectable.ts'
import { remind } from '#kit/core/console.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { focusFirstDescendant } from '#kit/core/focus/focusable.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import '#kit/core/theme.css'
import './data-view.css'

export type ViewItem = Record<string, unknown>
type ItemId = unknown

/**
 * Items that the owner draws, in a scroll area, to be selected by mouse and keyboard. Apps know it as
 * `DataView`, which is also the language's own name for something else.
 */
export const DataViewList = defineComponent({
  name: 'DataView',
  mixins: [selectable<'selectedItems', ViewItem, ItemId>({ selectRange: 'selectRange' })],
  props: {
    items: { type: Array as PropType<readonly ViewItem[]>, default: () => [] },
    idProperty: { type: String, default: 'id' },
    singleSelect: { type: Boolean, default: true },
    scrollbar: { type: Object, default: () => ({}) },
    /** Indexes of the items that are selected at first; none for true as for false */
    defaultSelected: {
      type: [Boolean, Array] as PropType<boolean | readonly number[]>,
      default: false,
    },
    /** The focus goes on to the first element of an item that takes it. */
    focusInner: { type: Boolean, default: true },
  },
  emits: eventNames('selectionchange', 'selected-change', 'contextmenu', 'rowclear'),
  computed: {
    /** Index by id. Where several items have the same id, the last one counts. */
    indexes(): ReadonlyMap<ItemId, number> {
      return new Map(this.items.map((item, index) => [this.getItemValue(item), index]))
    },
  },
  watch: {
    selectedItems: 'reportSelection',
    defaultSelected(indexes: unknown, old: unknown) {
      // An owner that writes the list out gives an equal one each time that it renders.
      if (isEqual(indexes, old)) return
      const items = this.itemsByDefault()
      if (this.singleSelect && items.length > 0) this.clearSelection()
      this.selectItems(items)
    },
  },
  created() {
    // Into the owner's own records, which then keep their ids when they are moved. Items that are
    // added later must have one.
    for (const [index, item] of this.items.entries()) item[this.idProperty] ??= index
    // One by one: nobody is told of the first selection.
    for (const item of this.itemsByDefault()) this.addSelectedItem(item)
  },
  methods: {
    getItemValue(item: ViewItem): ItemId {
      return item[this.idProperty]
    },
    isItemDisabled({ disabled }: ViewItem): boolean {
      return Boolean(disabled)
    },
    isMultipleSelected(): boolean {
      return !this.singleSelect
    },
    itemsByDefault(): readonly ViewItem[] {
      if (typeof this.defaultSelected === 'boolean') return []
      const indexes = this.singleSelect ? this.defaultSelected.slice(0, 1) : this.defaultSelected
      if (this.defaultSelected.length > indexes.length) {
        remind(
          "The 'defaultSelected' prop can't be an array with length greater than one when 'singleSelect' is true.",
          this,
        )
      }
      return indexes.map(index => this.items[index]).filter(isDefined)
    },
    reportSelection(): void {
      const ids = [...this.selectedItems]
      const indexes = ids.flatMap(id => this.indexes.get(id) ?? [])
      $emit(this, 'selectionchange', this.singleSelect ? indexes[0] : indexes)
      $emit(this, 'selected-change', ids)
    },
    clearSelectedRows(): void {
      this.clearSelection()
      $emit(this, 'rowclear')
    },
    selectRange(from: number, to: number, options?: { readonly keepSelection?: boolean }): void {
      this.selectItemsRange(from, to, this.items, options)
    },

    elementOf(item: ViewItem | undefined): HTMLElement | undefined {
      const index = item && this.indexes.get(this.getItemValue(item))
      const content = this.$refs.content as HTMLElement | undefined
      if (index === undefined) return undefined
      return content?.children[index] as HTMLElement | undefined
    },
    ensureItemVisible(item?: ViewItem): boolean {
      const element = this.elementOf(item)
      if (!element) return false
      const scrollbar = this.$refs.scrollbar as InstanceType<typeof Scrollbar>
      scrollbar.ensureVisible(element)
      return true
    },
    focusItem(item: ViewItem): void {
      this.elementOf(item)?.focus()
    },
    clickItem(event: MouseEvent | KeyboardEvent, index: number, item: ViewItem): void {
      this.onClickItem(event, index, item)
    },
    selectPrev(event: KeyboardEvent): void {
      this.moveTo(this.lastSelectRangeIndex - 1, event)
    },
    selectNext(event: KeyboardEvent): void {
      this.moveTo(this.lastSelectRangeIndex + 1, event)
    },
    /** As a click with the keys that are held: only with Shift do the arrows get past a disabled item. */
    moveTo(index: number, event: KeyboardEvent): void {
      const item = this.items[index]
      if (!item) return
      this.clickItem(event, index, item)
      this.focusItem(item)
    },
    handleKeydown(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      if (!step || isTyping(event.target)) return
      event.preventDefault()
      event.stopPropagation()
      if (step < 0) this.selectPrev(event)
      else this.selectNext(event)
    },
    getItemCls(item: ViewItem) {
      return [
        'v-data-view-item-wrap',
        { 'v-data-view-item-selected': this.isItemSelected(item), disabled: item.disabled },
      ]
    },
    renderItem(item: ViewItem, index: number) {
      const attributes = {
        tabindex: -1,
        role: 'option',
        'aria-selected': this.isItemSelected(item),
        'aria-disabled': this.isItemDisabled(item) || undefined,
        'orli-id': partId(this, String(index)),
        onClick: (event: MouseEvent) => this.clickItem(event, index, item),
        onContextmenu: (event: MouseEvent) => $emit(this, 'contextmenu', item, index, event),
        onFocus: (event: FocusEvent) => {
          if (this.focusInner) focusFirstDescendant(event.currentTarget as HTMLElement)
        },
      }
      const id = this.getItemValue(item) as PropertyKey
      return (
        <div key={id} class={this.getItemCls(item)} {...attributes}>
          {this.$slots.item?.({ item, index, disabled: item.disabled })}
        </div>
      )
    },
  },
  render() {
    const { $slots } = this
    const list = {
      tabindex: 0,
      role: 'listbox',
      'aria-label': this.$attrs['aria-label'] as string | undefined,
      'aria-multiselectable': !this.singleSelect,
      onKeydown: this.handleKeydown,
    }
    const content = () => [
      $slots['inner-spin']?.(),
      <div ref="content" class="v-data-view-content" {...list}>
        {this.items.map(this.renderItem)}
      </div>,
    ]
    return withDirectives(
      <div class="v-data-view">
        {$slots['outer-spin']?.()}
        {$slots.before?.()}
        <div class="v-data-view-body">
          <Scrollbar ref="scrollbar" {...this.scrollbar}>
            {{ default: content }}
          </Scrollbar>
        </div>
        {$slots.after?.()}
      </div>,
      [[orliId]],
    )
  },
})
