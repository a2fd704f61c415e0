import { memberOf, type TableRow } from '../table-types.ts'

/** Expressions by the member of the row that each must match */
export type FieldPattern = Readonly<Record<string, RegExp>>

/** Whether the row matches all of at least one pattern. */
export function passesPatterns(row: TableRow, patterns: readonly FieldPattern[]): boolean {
  return patterns.some(pattern =>
    Object.entries(pattern).every(([field, expression]) => {
      // A global expression would go on where it stopped at the row before.
      expression.lastIndex = 0
      return expression.test(String(memberOf(row, field) ?? ''))
    }),
  )
}
