import { type Slots, type VNode, type VNodeChild, withDirectives } from 'vue'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { Radio } from '#kit/controls/choice/radio.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { DraggableOptions } from '../table-props.ts'
import type { TableColumn, TableRow } from '../table-types.ts'
import { Expansion } from './expansion.ts'
import './table-icons.ts'

export type HandleShown = NonNullable<DraggableOptions['showIcon']>

/** When rows show the handle by which they are dragged, by the options that the table was given. */
export function handleShown(isDraggable: boolean | DraggableOptions): HandleShown {
  if (typeof isDraggable === 'object') return isDraggable.showIcon ?? 'always'
  return isDraggable ? 'always' : 'never'
}

/** One cell of a row, as the table has worked it out. */
export interface TableCellContent {
  readonly column: TableColumn
  readonly row: TableRow
  readonly value: unknown
  /** What the row had here when it came */
  readonly initialValue: unknown
  /** Of the column among those that show: the first one has the handle for dragging. */
  readonly position: number
  /** Cells unfold to other content. */
  readonly isExpandable: boolean
  readonly isExpanded: boolean
  readonly hasExpandIcon: boolean
  readonly isActionDisabled: boolean
  readonly isHidden: boolean
  /** Undefined: the cell never has one. */
  readonly tooltip: TooltipValue | undefined
  readonly slotName: string | undefined
  readonly handle: HandleShown
  /** What tells the row from others, for the names of its controls */
  readonly rowName: string
  /** The automation id of the cell */
  readonly id: string | undefined
  readonly update: (value: unknown) => void
  /** Radio buttons hand themselves over, too: `TableCell` passes that on to apps. */
  readonly onActionChange: (value: unknown, event: unknown, radio?: unknown) => void
  readonly onToggleExpand: () => void
}

/** What stands in a cell. No component: with one for each cell, long tables would draw slowly. */
export function tableCellContent(cell: TableCellContent, slots: Slots): VNodeChild {
  if (cell.isHidden) return undefined
  const inner = () => (
    <div class="inner-cell">
      {cell.hasExpandIcon && expandIcon(cell)}
      {withTooltip(cell, slots)}
    </div>
  )
  return [
    cell.isExpandable ? (
      <Expansion active expand={cell.isExpanded}>
        {{ default: inner }}
      </Expansion>
    ) : (
      inner()
    ),
    cell.position === 0 && cell.handle !== 'never' && (
      <Icon
        name="data-table-draggable-s"
        svgIconSet="set26"
        class={{ 'show-icon-only-hover': cell.handle === 'hover' }}
      />
    ),
  ]
}

function expandIcon({ column, rowName, isExpanded, onToggleExpand }: TableCellContent): VNode {
  const toggle = (event: MouseEvent) => {
    event.stopPropagation()
    onToggleExpand()
  }
  const icon = {
    name: isExpanded ? 'data-table-expand-up' : 'data-table-expand-down',
    svgIconSet: 'set32',
    class: 'expand-icon',
    'aria-expanded': isExpanded,
    ...iconAsButton(rowName || column.title || '', toggle),
  }
  return <Icon {...icon} />
}

function withTooltip(cell: TableCellContent, slots: Slots): VNode {
  const { column } = cell
  const hasTooltip = cell.tooltip !== undefined
  // The key, because an element can't get or lose its directives later.
  const block = (
    <div key={String(hasTooltip)} class={['cell', column.action ? 'action-cell' : 'content-cell']}>
      {column.action ? control(cell) : content(cell, slots)}
    </div>
  )
  return hasTooltip ? withDirectives(block, [[tooltip, cell.tooltip]]) : block
}

function control(cell: TableCellContent): VNode | undefined {
  const { column, value, isActionDisabled, id, onActionChange, rowName } = cell
  const common = {
    disabled: isActionDisabled,
    stopPropagation: true,
    // The table itself reports to a form around it.
    activeFormItem: false,
    ariaLabel: [column.title, rowName].filter(Boolean).join(', ') || undefined,
  }
  if (column.action === 'radio') {
    return (
      <Radio
        {...common}
        modelValue={value === true}
        value={true}
        orliId={id && `${id}-radio`}
        onClick={(event: unknown, radio: unknown) => onActionChange(true, event, radio)}
      />
    )
  }
  return (
    <Checkbox
      {...common}
      modelValue={value === true}
      orliId={id && `${id}-checkbox`}
      onChange={onActionChange}
    />
  )
}

function content(cell: TableCellContent, slots: Slots): VNodeChild {
  const { column, row, value, slotName } = cell
  if (cell.isExpandable && cell.isExpanded) {
    const slot = slots[`basic-expand-${slotName}`] ?? slots['basic-expand-default']
    return slot?.({ row, data: value })
  }
  const slot = slotName === undefined ? undefined : slots[slotName]
  if (slot) {
    return slot({ data: value, row, update: cell.update, initialData: cell.initialValue })
  }
  return plainContent(column, row, value)
}

/** What the column's definition makes of the row, where no slot draws it */
export function plainContent(column: TableColumn, row: TableRow, value: unknown): VNodeChild {
  if (column.getHtml) {
    return <div class="html-content" innerHTML={sanitizeMarkup(column.getHtml(row))} />
  }
  if (column.fn) return column.fn(row)
  return value === undefined || value === null ? '' : String(value)
}
