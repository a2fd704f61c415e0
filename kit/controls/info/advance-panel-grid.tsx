import { isString } from 'es-toolkit'
import { defineComponent, type PropType, withDirectives } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTableSortDown, vIconTableSortUp } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { Whitetip } from './whitetip.tsx'
import '#kit/core/theme.css'
import './advance-panels.css'

registerIcon('adv-grid-sort-up', vIconTableSortUp)
registerIcon('adv-grid-sort-down', vIconTableSortDown)

type SortOrder = 'ASC' | 'DESC'
type Row = Readonly<Record<string, unknown>>
type Compare = (a: Row, b: Row) => number

export interface GridColumn {
  /** The member of the rows that the column shows */
  readonly field: string
  readonly title: string
  /** Only a column that says `disable: false` can be sorted. */
  readonly sort?: { readonly disable?: boolean; readonly defaultOrder?: SortOrder }
  readonly tooltip?: TooltipValue
  /** An explanation after the title: a text, or what the slot "FIELD.tip" holds */
  readonly tip?: string | boolean
}

/** A cell that is more than a text */
interface RichCell {
  readonly content?: string
  readonly html?: string
  readonly tooltip?: TooltipValue
  readonly slot?: string
}

function toRichCell(value: unknown): RichCell {
  return isRecord(value) ? value : {}
}

/** Values that have no order, such as cells with markup, count as equal. */
function compareValues(a: unknown, b: unknown): number {
  const [first, second] = [a as number | string, b as number | string]
  return Number(first > second) - Number(first < second)
}

/** A small table to read, whose rows can be sorted. */
export const AdvancePanelGrid = defineComponent({
  name: 'AdvancePanelGrid',
  mixins: [iconify],
  props: {
    columns: { type: Array as PropType<readonly GridColumn[]>, default: () => [] },
    data: { type: Array as PropType<readonly Row[]>, default: () => [] },
    /** Gives what compares two rows in ascending order, or nothing for the usual way. */
    localSortFunc: Function as PropType<(column: GridColumn) => Compare | undefined>,
  },
  data: () => ({
    sort: { index: -1, order: 'ASC' as SortOrder },
    /** Rows whose action stays while the pointer is elsewhere */
    activeRows: new Set<Row>(),
  }),
  computed: {
    sortedRows(): readonly Row[] {
      const column = this.columns[this.sort.index]
      if (!column) return this.data
      const compare: Compare =
        this.localSortFunc?.(column) ??
        ((a, b) => compareValues(own(a, column.field), own(b, column.field)))
      const sign = this.sort.order === 'ASC' ? 1 : -1
      return [...this.data].sort((a, b) => sign * compare(a, b))
    },
  },
  methods: {
    sortBy(index: number): void {
      const { disable, defaultOrder = 'ASC' } = this.columns[index]?.sort ?? {}
      if (disable !== false) return
      const flipped = this.sort.order === 'ASC' ? 'DESC' : 'ASC'
      this.sort = { index, order: this.sort.index === index ? flipped : defaultOrder }
    },
    renderTip({ field, tip }: GridColumn) {
      if (!tip) return undefined
      return (
        <Whitetip
          class="head-cell-tip"
          size="small"
          type="white"
          hasMargin={false}
          content={typeof tip === 'string' ? tip : false}
        >
          {{ default: () => this.$slots[`${field}.tip`]?.() }}
        </Whitetip>
      )
    },
    renderHead(column: GridColumn, index: number) {
      const isSortable = column.sort?.disable === false
      const isSorted = this.sort.index === index
      const order = isSorted ? this.sort.order : (column.sort?.defaultOrder ?? 'ASC')
      const head = {
        class: ['head-cell', { 'disable-sort': !isSortable }],
        ...(isSortable && {
          role: 'button',
          tabindex: 0,
          onClick: ({ target }: MouseEvent) => {
            const isForTip = target instanceof Element && target.closest('.head-cell-tip')
            if (!isForTip) this.sortBy(index)
          },
          onKeydown: clickByKey,
        }),
      }
      const ariaSort = order === 'ASC' ? 'ascending' : 'descending'
      const cell = (
        <div {...head}>
          <span class="head-cell-content">{column.title}</span>
          {isSortable && (
            <Icon
              name={order === 'ASC' ? 'adv-grid-sort-up' : 'adv-grid-sort-down'}
              class={['sort-icon', { activate: isSorted }]}
              svgIconSet="set02"
              type={this.iconType}
            />
          )}
          {this.renderTip(column)}
        </div>
      )
      return (
        <th key={column.field} class="table-head" aria-sort={isSorted ? ariaSort : undefined}>
          {withDirectives(cell, [[tooltip, column.tooltip ?? false]])}
        </th>
      )
    },
    /** Of texts and rich cells. Any other value, such as a number, only counts for the order of the rows. */
    renderCellContent(value: unknown) {
      const cell = toRichCell(value)
      const slot = this.$slots[cell.slot ?? 'default-cell']
      if (slot) return slot({ cell: value })
      const text = isString(value) ? value : (cell.content ?? '')
      return [cell.html && <span innerHTML={sanitizeMarkup(cell.html)} />, text]
    },
    renderRow(row: Row, index: number) {
      const { columns, activeRows, $slots } = this
      const last = columns.length - 1
      const action = (column: GridColumn) => (
        <div class="row-hover-action">
          {$slots['row-hover-action']?.({
            item: row,
            column,
            index,
            activate: () => activeRows.add(row),
            deactivate: () => activeRows.delete(row),
          })}
        </div>
      )
      return (
        <tr key={index} class={['table-row', { 'keep-activate': activeRows.has(row) }]}>
          {columns.map((column, position) => {
            const value = own(row, column.field)
            const content = <div class="cell-content">{this.renderCellContent(value)}</div>
            const tip = toRichCell(value).tooltip || false
            return (
              <td key={column.field} class="table-cell">
                {withDirectives(content, [[tooltip, tip]])}
                {position === last && $slots['row-hover-action'] && action(column)}
              </td>
            )
          })}
        </tr>
      )
    },
  },
  render() {
    const { columns, data, $slots } = this
    return (
      <table class="adv-grid">
        <thead>
          <tr class="table-head-row">{columns.map(this.renderHead)}</tr>
        </thead>
        <tbody class="adv-grid-body">
          {data.length === 0 && (
            <tr class="empty-body">
              <td colspan={columns.length}>{$slots['empty-body']?.()}</td>
            </tr>
          )}
          {this.sortedRows.map(this.renderRow)}
        </tbody>
      </table>
    )
  },
})
