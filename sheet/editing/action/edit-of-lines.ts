import type { Axis } from '../../range/coord.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'

/** An edit of rows or of columns, as the axis says */
export type EditOfLines<Args extends readonly unknown[]> = (
  context: EditContext,
  id: string,
  axis: Axis,
  ...args: Args
) => Promise<Records>

/** The edit for rows alone, or for columns alone */
export function along<Args extends readonly unknown[]>(axis: Axis, build: EditOfLines<Args>) {
  return (context: EditContext, id: string, ...args: Args) => build(context, id, axis, ...args)
}
