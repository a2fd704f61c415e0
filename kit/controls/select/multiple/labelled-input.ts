import { defineComponent, nextTick, type PropType } from 'vue'
import { isList } from '#common/is-list.ts'
import { clampValue } from '#kit/core/clamp-value.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliIdMixin } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isLeftArrow, isRightArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { slugify } from '#kit/core/text/slugify.ts'
import { type ForceOption, type KeepOption, selectable } from '../../selection/selectable.ts'
import { SelectInput } from '../select-input.tsx'
import { fieldText, type SelectOption } from '../select-option.ts'

/** The element id of a label's text, by which the field refers to it. */
export function labelId(selectId: unknown, value: unknown): string {
  return slugify(`${selectId}-selected-${value}`)
}

/**
 * A field with labels that can be highlighted and removed by mouse and keys. It only reports what is to
 * be removed, as the select owns the value, and leaves drawing to the component that extends it. Which
 * labels are highlighted, and the indexes `lastSelectIndex` and `lastSelectRangeIndex`, is up to `selectable`.
 */
export const LabelledInput = defineComponent({
  extends: SelectInput,
  mixins: [
    orliIdMixin,
    selectable<'selectedLabels', SelectOption, unknown>({
      toggle: 'toggleLabel',
      selectRange: 'selectRange',
      select: 'selectLabel',
      getItemValue: 'getLabelValue',
      isItemDisabled: 'isDisabled',
      itemsKey: 'selectedLabels',
    }),
  ],
  props: {
    /** The labels, in their order */
    selectedOptions: { type: Array as PropType<readonly SelectOption[]>, default: () => [] },
  },
  emits: eventNames('item-removed', 'reposition-menu'),
  computed: {
    activeLabelId(): string | undefined {
      const label = this.selectedOptions[this.lastSelectRangeIndex]
      return label && this.idOf(label)
    },
  },
  methods: {
    labelList(): HTMLElement | undefined {
      return this.$refs.labels as HTMLElement | undefined
    },
    idOf(label: SelectOption): string {
      return labelId(this.inputAttrs?.id, this.getLabelValue(label))
    },
    textOf(label: SelectOption): string {
      return fieldText(label, this.displayField)
    },
    getLabelValue(label: SelectOption): unknown {
      return label[this.valueField]
    },
    indexOfValue(value: unknown): number {
      return this.selectedOptions.findIndex(label => this.getLabelValue(label) === value)
    },
    /** `selectable` asks this: several labels can be highlighted at once. */
    isMultipleSelected: () => true,
    isDisabled(label: SelectOption): boolean {
      if (this.disabled) return true
      if (label.irremovable === undefined) return Boolean(label.disabled)
      deprecate('irremovable', 'disabled', this)
      return Boolean(label.irremovable)
    },
    isInvalid: (label: SelectOption) => label.type === 'invalid',
    isSearch: (label: SelectOption) => label.type === 'search',
    isSelected(label: SelectOption): boolean {
      return this.isItemSelected(label)
    },
    toggleLabel(label: SelectOption, index: number, options?: ForceOption): boolean {
      return this.toggleItem(label, index, options)
    },
    selectLabel(label: SelectOption, index: number, options?: ForceOption & KeepOption): boolean {
      return this.selectItem(label, index, options)
    },
    selectRange(start: number, end: number, options?: KeepOption): boolean {
      return this.selectItemsRange(start, end, this.selectedOptions, options)
    },
    /** For the select, which has just added or changed the label: highlights it. */
    async onSelectLabel(label?: SelectOption): Promise<void> {
      if (!label) return
      const index = this.indexOfValue(this.getLabelValue(label))
      this.labelList()?.focus()
      this.selectLabel(label, index)
      await nextTick()
      this.ensureLabelVisible(index)
    },
    /** The nearest label before the anchor that isn't disabled, or the last one; -1 for none. */
    prevSelectable(): number {
      const end = this.lastSelectIndex === -1 ? Number.POSITIVE_INFINITY : this.lastSelectIndex
      return this.selectedOptions.findLastIndex((label, i) => i < end && !this.isDisabled(label))
    },
    nextSelectable(): number {
      const start = this.lastSelectIndex
      return this.selectedOptions.findIndex((label, i) => i > start && !this.isDisabled(label))
    },
    hasPrevSelectableLabel(): boolean {
      return this.prevSelectable() !== -1
    },
    hasNextSelectableLabel(): boolean {
      return this.nextSelectable() !== -1
    },
    async selectPrevLabel({ addSelect = false } = {}): Promise<void> {
      const index = this.prevSelectable()
      if (index === -1) return
      this.selectLabel(this.selectedOptions[index]!, index, { keepSelection: addSelect })
      await nextTick()
      this.ensureLabelVisible(index)
    },
    /** Past the last label comes the text. */
    async selectNextLabel({ addSelect = false } = {}): Promise<void> {
      const index = this.nextSelectable()
      if (index !== -1) {
        this.selectLabel(this.selectedOptions[index]!, index, { keepSelection: addSelect })
        this.ensureLabelVisible(index)
        return
      }
      // After an edit, the field is drawn again first.
      await nextTick()
      this.focus()
    },
    setAnchor(index: number): void {
      this.lastSelectIndex = index
      this.lastSelectRangeIndex = index
    },
    /** Whether the key goes towards the first label (-1) or the last one (1); 0 for other keys. */
    directionOf(event: KeyboardEvent): -1 | 0 | 1 {
      return isLeftArrow(event) || isRightArrow(event) ? arrowStep(event, this.$el) : 0
    },
    onSelectLabelByKeyboard(direction: 1 | -1, extendsRange: boolean): void {
      const last = this.selectedOptions.length - 1
      if (this.lastSelectIndex === -1 && last >= 0) {
        this.selectLabel(this.selectedOptions[last]!, last)
      } else if (extendsRange) {
        const end = clampValue(this.lastSelectRangeIndex + direction, 0, last)
        this.selectRange(this.lastSelectIndex, end)
        this.ensureLabelVisible(end)
      } else if (direction === -1) {
        void this.selectPrevLabel()
      } else {
        void this.selectNextLabel()
      }
    },
    onClickLabel(event: MouseEvent, label: SelectOption, index: number): void {
      event.stopPropagation()
      this.onClickItem(event, index, label)
    },
    onLabelsBlur(): void {
      this.clearSelection()
      this.resetSelectIndex()
    },
    removeOption(label: SelectOption): void {
      this.remove(this.getLabelValue(label))
    },
    remove(values: unknown): void {
      const wanted = new Set(isList(values) ? values : [values])
      const isRemoved = (label: SelectOption) =>
        wanted.has(this.getLabelValue(label)) && !this.isDisabled(label)
      const removed = this.selectedOptions.filter(isRemoved).map(this.getLabelValue)
      const rest = this.selectedOptions.filter(label => !isRemoved(label))
      $emit(this, 'item-removed', removed, rest)
      $emit(this, 'reposition-menu')
    },
    async removeHighlighted(): Promise<void> {
      const values = [...this.selectedLabels]
      const goneBefore = this.selectedOptions.slice(0, this.lastSelectIndex).filter(this.isSelected)
      this.setAnchor(this.lastSelectIndex - goneBefore.length)
      this.clearSelection({ force: true })
      this.remove(values)
      // The labels are gone when their owner has passed the new value.
      await nextTick()
      void this.selectPrevLabel()
    },
    ensureLabelVisible(index: number): void {
      const label = this.selectedOptions[index]
      const element = label && this.labelList()?.querySelector(`#${this.idOf(label)}`)
      if (element) this.scrollbar()?.ensureVisible(element)
    },
    scrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
  },
})
