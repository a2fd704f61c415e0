/*
 * Draws one table row as a card with an optional header, description and fields. Values and slot
 * names come from the table's methods, which the caller passes as props, and `renderContent` turns
 * them into content for the header and the fields alike. `expanded` is the card's own state: a
 * press on the header goes through `toggle`, which changes it and emits the new value. The caller
 * can keep that value and give it back as `wasExpanded` when the card is mounted again.
 */
import { defineComponent, type PropType, reactive, type VNode, type VNodeChild } from 'vue'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { Whitetip } from '#kit/controls/info/whitetip.tsx'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { getPivotColumn } from '#kit/core/pivot-column.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import type { DataTableHost } from '../table-host.ts'
import type { CardAlignment, CardAlignmentOptions, CardFolding } from '../table-props.ts'
import type { TableColumn, TableRow } from '../table-types.ts'
import { plainContent } from './cell-content.tsx'
import './row-card.css'
import './table-icons.ts'

type TableMethods = Pick<
  DataTableHost,
  'getCellValue' | 'getFieldSlotName' | 'getHeaderTipSlotName' | 'updateItem'
>

/** A property for the table's method of this name */
const method = <Name extends keyof TableMethods>(_name: Name) => ({
  type: Function as PropType<TableMethods[Name]>,
  required: true as const,
})

/** A row on a narrow screen: its fields under each other, which fold away below a header. */
export const MobileRowCard = defineComponent({
  name: 'MobileRowCard',
  mixins: [stringKey],
  props: {
    columns: { type: Array as PropType<readonly TableColumn[]>, default: () => [] },
    index: { type: Number, default: 0 },
    value: { type: Object as PropType<TableRow>, default: () => ({}) },
    getCellValue: method('getCellValue'),
    getFieldSlotName: method('getFieldSlotName'),
    getHeaderTipSlotName: method('getHeaderTipSlotName'),
    updateItem: method('updateItem'),
    fieldAlignment: {
      type: [String, Object] as PropType<CardAlignment | CardAlignmentOptions>,
      default: 'adaptive',
    },
    mobileRowCollapsible: {
      type: [Boolean, Object] as PropType<boolean | CardFolding>,
      default: true,
    },
    /** Whether the card was unfolded when it was last drawn */
    wasExpanded: { type: Boolean, default: undefined },
  },
  emits: ['rowclick', 'toggle'],
  // `wasExpanded` is read just once, so changing it later doesn't fold a mounted card. Undefined
  // falls back to `defaultExpanded`, while false keeps the card folded even if that is set.
  data() {
    return {
      expanded: this.wasExpanded ?? isUnfolded(this.mobileRowCollapsible),
      titleId: `row-card-${uuid()}`,
    }
  },
  computed: {
    /** Reactive, unlike `value`: the fields follow changes of its members. */
    row(): TableRow {
      return reactive(this.value)
    },
    // A plain boolean carries no options, so it counts as an empty set of them.
    folding(): CardFolding {
      return typeof this.mobileRowCollapsible === 'object' ? this.mobileRowCollapsible : {}
    },
    pivot(): TableColumn | undefined {
      return getPivotColumn(this.columns, -1).column
    },
    hasHeader(): boolean {
      return Boolean(this.$slots['mobile-header'] ?? this.pivot)
    },
    // Without a header there would be nothing to press, so the fields then stay in view whatever
    // `mobileRowCollapsible` says.
    isCollapsible(): boolean {
      return Boolean(this.mobileRowCollapsible) && this.hasHeader
    },
    // A strategy other than "adaptive" is taken as it is. "adaptive" gives "vertical" up to and
    // including the breakpoint, "xxs" unless another is set, and "horizontal" above it. Without a
    // breakpoint manager the result is undefined, and the fields get no alignment class.
    alignment(): CardAlignment | undefined {
      const { fieldAlignment } = this
      const { strategy, breakpoint = 'xxs' }: CardAlignmentOptions =
        typeof fieldAlignment === 'string' ? { strategy: fieldAlignment } : fieldAlignment
      if (strategy !== 'adaptive') return strategy
      const breakpoints = findBreakpointManager(getAppProperties(this), this)
      return breakpoints && (breakpoints.lessAndEqThan(breakpoint) ? 'vertical' : 'horizontal')
    },
  },
  methods: {
    // Stopping the event keeps it from the card's own click handler, which would emit `rowclick`.
    // It also keeps a press on the arrow from reaching the header around it, which would toggle a
    // second time and undo the first.
    toggle(event: Event): void {
      event.stopPropagation()
      this.expanded = !this.expanded
      $emit(this, 'toggle', this.expanded)
    },
    renderContent(column: TableColumn): VNodeChild {
      const { $slots, row, index } = this
      const data = this.getCellValue(column.field, row, index)
      const name = this.getFieldSlotName(column)
      // A slot made for cards wins over the column's general slot; with neither, the content is
      // drawn as plain.
      const slot = $slots[`mobile-${name}`] ?? (name === undefined ? undefined : $slots[name])
      // `updateItem` is called while drawing, with the row's index and the field; the slot gets
      // what it returns.
      if (slot) return slot({ data, row, update: this.updateItem(index, column.field) })
      return plainContent(column, row, data)
    },
    renderHeader(): VNode | undefined {
      const { $slots, pivot, row, expanded } = this
      if (!this.hasHeader) return undefined
      const content = $slots['mobile-header']?.({ row }) ?? (pivot && this.renderContent(pivot))
      // A press on the header never counts as one on the row, even where nothing folds.
      const header = { class: 'header-wrapper', role: 'gridcell', onClick: this.toggle }
      // The label refers to the heading's element, so the arrow is named by what a slot or the
      // pivot column shows there, not just by a column title.
      const arrow = {
        name: expanded ? 'data-table-mobile-chevron-up' : 'data-table-mobile-chevron-down',
        svgIconSet: 'set31',
        class: 'header-expand-arrow',
        'aria-expanded': expanded,
        'aria-labelledby': this.titleId,
        ...iconAsButton(pivot?.title ?? '', this.toggle),
      }
      const actions = $slots['mobile-header-actions']
      return (
        <div {...header}>
          {this.mobileRowCollapsible && <Icon {...arrow} />}
          <div id={this.titleId} class="header-title">
            {content}
          </div>
          {actions && <div class="action-wrapper">{actions({ row })}</div>}
        </div>
      )
    },
    renderDescription(): VNode | undefined {
      const slot = this.$slots['mobile-desc']
      const description = { class: 'desc-wrapper', role: 'gridcell' }
      return slot && <div {...description}>{slot({ row: this.row })}</div>
    },
    renderTip(column: TableColumn): VNode | undefined {
      if (!column.tip) return undefined
      const slot = this.$slots[this.getHeaderTipSlotName(column)]
      return (
        <Whitetip size="small" content={typeof column.tip === 'string' ? column.tip : false}>
          {slot && { default: slot }}
        </Whitetip>
      )
    },
    // For the title "Id", `patchColon: false` gives "Id", `patchColon: ' ='` gives "Id =", and
    // leaving it out adds the translated colon.
    renderField(column: TableColumn): VNode[] {
      const { title = '', patchColon } = column
      const colon = patchColon === false ? '' : this._i18n('common', 'pure_colon')
      return [
        <div class="mobile-label">
          {title}
          {typeof patchColon === 'string' ? patchColon : colon}
          {this.renderTip(column)}
        </div>,
        <div class="mobile-value">{this.renderContent(column)}</div>,
      ]
    },
    renderFields(): VNode {
      // Only an explicit false leaves a column out; undefined keeps it. The pivot column isn't
      // removed, though the header shows it too.
      const columns = this.columns.filter(column => column.mobile !== false)
      const fields = {
        class: ['field-wrapper', this.alignment && `field-align-${this.alignment}`],
        role: 'gridcell',
      }
      return (
        <div class="content-wrapper">
          <div {...fields}>{columns.map(this.renderField)}</div>
        </div>
      )
    },
    // Folded fields aren't merely hidden: the body is no longer rendered, and the transition
    // around it stays in place to see it come and go.
    renderFolded(): VNode {
      const body = () =>
        this.expanded && (
          <div>
            {this.folding.containDesc && this.renderDescription()}
            {this.renderFields()}
          </div>
        )
      return <SlideUpDownTransition>{{ default: () => [body()] }}</SlideUpDownTransition>
    },
  },
  render() {
    const { isCollapsible, index, row } = this
    // ARIA counts rows from 1, so the card with index 0 gets 1.
    const card = {
      class: ['mobile-row-card-wrapper', { collapsible: isCollapsible }],
      role: 'row',
      'aria-rowindex': index + 1,
      onClick: () => $emit(this, 'rowclick', { index, row }),
    }
    // The description is drawn either here or inside the folding part, never in both:
    // `containDesc` moves it there, but only if the card can fold at all.
    return (
      <div {...card}>
        {this.renderHeader()}
        {!(isCollapsible && this.folding.containDesc) && this.renderDescription()}
        {isCollapsible ? this.renderFolded() : this.renderFields()}
      </div>
    )
  },
})

/**
 * True merely allows folding and starts folded; it takes an object with `defaultExpanded` to start
 * unfolded.
 */
function isUnfolded(collapsible: boolean | CardFolding): boolean {
  return typeof collapsible === 'object' && Boolean(collapsible.defaultExpanded)
}
