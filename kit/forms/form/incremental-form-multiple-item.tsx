/*
 * Draws a row for each item of a list, with a button to remove it, and below the rows a button
 * that asks for another. The owner holds the list: changes go out as events, and the rows change
 * only when `items` does. `rowKeys` carries each row's key over from one list to the next, and has
 * to hear of a removal before the new list is emitted. A deep copy taken on mounting serves
 * `isDirty` and `resetField`, which the form calls because the component registers with it as a
 * field.
 */
import { cloneDeep, isEqual } from 'es-toolkit'
import { defineComponent, markRaw, nextTick, type PropType, toRaw, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { focusLastDescendant } from '#kit/core/focus/focusable.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconMinus, vIconPlus } from '#kit/core/icon/icon-registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { Col } from '../grid/col.tsx'
import type { Gap } from '../grid/gap.ts'
import { Row } from '../grid/row.tsx'
import './form-multiple-item.css'
import { RowKeys } from './row-keys.ts'
import { sharedLabel } from './shared-label.tsx'

// Registered when the module loads, under the names that `renderIcon` is given below.
registerIcon('incremental-form-multiple-item-plus', vIconPlus)
registerIcon('incremental-form-multiple-item-minus', vIconMinus)

/** Rows of form items under one label, one row an item of a list that the person can lengthen. */
export const IncrementalFormMultipleItem = defineComponent({
  name: 'IncrementalFormMultipleItem',
  mixins: [sharedLabel, stringKey],
  props: {
    /** The owner keeps the list. */
    items: { type: Array as PropType<readonly unknown[]>, default: () => [] },
    minItemsLength: { type: Number, default: 0 },
    maxItemsLength: Number,
    addText: String,
    /** When given, it decides alone. */
    disabledAddButton: { type: Boolean, default: undefined },
    disabledRemoveButton: Boolean,
    gap: { type: [Number, String, Array] as PropType<Gap>, default: () => ['6px', '6px'] },
    /** Taken for the sake of callers; the rows have no columns of their own. */
    columns: { type: Number, default: 24 },
  },
  emits: eventNames('update:items', 'add-item', 'remove-item'),
  // `rowKeys` is marked raw because its private fields can't be reached through a reactive proxy:
  // calling `follow` on one would throw.
  data() {
    return {
      initialItems: [] as readonly unknown[],
      leaveForm: undefined as (() => void) | undefined,
      rowKeys: markRaw(new RowKeys()),
    }
  },
  computed: {
    innerAddText(): string {
      return this.addText ?? this._i18n('common', 'add_field')
    },
    // The minimum itself can't be undercut: with `minItemsLength` 2, two items already disable
    // every remove button.
    isRemoveDisabled(): boolean {
      return this.disabledRemoveButton || this.items.length <= this.minItemsLength
    },
    // An explicit false keeps the add button enabled even when the list is full. That is why the
    // prop defaults to undefined: Vue would otherwise turn an absent Boolean into false.
    innerDisabledAddButton(): boolean {
      const isFull = this.maxItemsLength !== undefined && this.items.length >= this.maxItemsLength
      return this.disabledAddButton ?? isFull
    },
  },
  // The copy is taken first, so the form never meets a field that compares its items with the
  // empty initial list. Without a form, `leaveForm` stays undefined.
  mounted() {
    this.commit()
    this.leaveForm = this.form?.instance.addField(this)
  },
  beforeUnmount() {
    this.leaveForm?.()
  },
  methods: {
    // Makes the present list the one that `isDirty` compares with and `resetField` returns to.
    commit(): void {
      this.initialItems = this.copyOf(this.items)
    },
    // Dropping the keys makes every row anew, so whatever its controls held in themselves goes
    // too. The owner gets a fresh copy, or its later edits would change the list kept for the next
    // reset.
    resetField(): void {
      this.rowKeys.reset()
      $emit(this, 'update:items', this.copyOf(this.initialItems))
    },
    // Compares by value, so an equal list in a new array isn't dirty, while an item edited in
    // place is.
    isDirty(): boolean {
      return !isEqual(this.initialItems, this.items)
    },
    copyOf(items: readonly unknown[]): readonly unknown[] {
      return cloneDeep(toRaw(items))
    },
    /** Only asks the owner for an item; `removeItem` hands it the new list. */
    addItem(): void {
      $emit(this, 'add-item')
    },
    async removeItem(index: number): Promise<void> {
      // Read before the events, after which `items` may be another list. Removing index 1 of three
      // items emits the first and third as the new list, then the second as `remove-item`.
      const removed = this.items[index]
      // Must come before the list is emitted, since the next render matches the rows. If two rows
      // hold the same text, the new list alone can't tell which one went.
      this.rowKeys.expectRemoval(index)
      $emit(
        this,
        'update:items',
        this.items.filter((_, i) => i !== index),
      )
      $emit(this, 'remove-item', removed)
      await nextTick()
      // A focused element that leaves the document hands the focus to the body. If it is
      // elsewhere, the row was kept or the person has moved on, and the focus must not be pulled
      // away.
      if (document.activeElement !== document.body) return
      // The pressed button went with its row. The keyboard goes on from the next one.
      const rows: NodeListOf<Element> = this.$el.querySelectorAll('.v-form-incremental-row')
      // The row that followed now has the same index. After the last row has gone there is none,
      // and the search covers the whole component.
      focusLastDescendant(rows[index] ?? this.$el)
    },
    // The `remove-field` slot learns the item and whether removal is disabled, but isn't given a
    // function that removes the row.
    renderRow(item: unknown, index: number, key?: string) {
      const { $slots, isRemoveDisabled: disabled } = this
      const removeButton = () =>
        $slots['remove-field']?.({ disabled, item }) ?? (
          <Button
            orliId={partId(this, `remove-${index}`)}
            display="icon"
            disabled={disabled}
            activeFormItem={false}
            aria-label={this._i18n('common', 'delete')}
            onClick={() => this.removeItem(index)}
          >
            {{ icon: () => this.renderIcon('incremental-form-multiple-item-minus') }}
          </Button>
        )
      return (
        <Row key={key} class="v-form-incremental-row" gap={this.gap}>
          {{
            default: () => [
              $slots.default?.({ item }),
              <Col key="remove" flex="none">
                {{ default: removeButton }}
              </Col>,
            ],
          }}
        </Row>
      )
    },
    // An `actions` slot replaces the add button and is told only whether adding is disabled.
    renderActions() {
      const { innerDisabledAddButton: disabledAdd } = this
      return (
        this.$slots.actions?.({ disabledAdd }) ?? (
          <Button
            orliId={partId(this, 'add')}
            display="icon-text"
            disabled={disabledAdd}
            activeFormItem={false}
            onClick={this.addItem}
          >
            {{
              icon: () => this.renderIcon('incremental-form-multiple-item-plus'),
              default: () => ` ${this.innerAddText}`,
            }}
          </Button>
        )
      )
    },
    renderIcon(name: string) {
      return <Icon name={name} svgIconSet="set01" />
    },
  },
  render() {
    // Runs on each render, since it also remembers the list for the next comparison. If the items
    // are the same as before, every row keeps its key.
    const keys = this.rowKeys.follow(this.items)
    const root = this.renderLabelled('v-form-incremental-wrapper', [
      <div class="v-form-multi-item">
        {this.items.map((item, i) => this.renderRow(item, i, keys[i]))}
      </div>,
      <div class="actions-wrapper">{this.renderActions()}</div>,
    ])
    return withDirectives(root, [[orliId]])
  },
})
