import { memberOf, type RowInfo, type TableRow } from '../table-types.ts'

/*
 * What a row says of its controls. Its members `disabled` and `hidden` are records of flags by field;
 * `disabled` may also be true for all. These are no methods of the table, since sorting and selecting ask
 * them of every row, and reading members of a component is slow.
 */

/** What of a column matters to the controls in it */
export interface ControlColumn {
  readonly field: string | undefined
  /** Whether its controls select rows */
  readonly isSelection: boolean
  /** The member of the rows that holds their options */
  readonly rowInfo: string
}

export function rowInfoOf(row: TableRow | undefined, member: string): RowInfo | undefined {
  return row && (memberOf(row, member) as RowInfo | undefined)
}

export function isControlDisabled(row: TableRow, column: ControlColumn): boolean {
  const info = rowInfoOf(row, column.rowInfo)
  if (column.isSelection) return Boolean(info?.unselectable)
  const disabled = memberOf(row, 'disabled')
  return info?.disabled === true || disabled === true || flagOf(disabled, column.field) === true
}

/** Undefined where the row says nothing of single cells */
export function isCellHidden(row: TableRow, field: string | undefined): boolean | undefined {
  return flagOf(memberOf(row, 'hidden'), field)
}

function flagOf(flags: unknown, field: string | undefined): boolean | undefined {
  if (typeof flags !== 'object' || flags === null) return undefined
  return memberOf(flags, field) === true
}
