import { createValueCommand } from '../commands/cell-commands.ts'
import type { ReplaceQuery } from '../search/search-query.ts'
import type { EditContext } from './edit-context.ts'
import { demand, type Records } from './refusal.ts'

export interface ReplaceAllQuery extends ReplaceQuery {
  /** On all sheets that show, not on the current one alone */
  readonly searchNextSheet?: boolean
}

/** Whoever may not change one of the cells is told so once, and none is changed. */
export async function buildReplaced(
  context: EditContext,
  query: ReplaceAllQuery,
): Promise<Records> {
  const { dataBridge, uiBridge, workbook } = context
  const current = workbook.getCurrentSheet()
  demand(current)
  const ids = query.searchNextSheet ? workbook.getVisibleOrder() : [current.sheetId]
  const replaced = await dataBridge.getReplaceAllChanges(ids, query)
  const changed = replaced.filter(([, changes]) => changes.length > 0)
  const user = await uiBridge.getUserInfo()
  const answers = changed.map(([id, changes]) => {
    const places = changes.map(([row, col]) => ({ row, col }))
    return dataBridge.checkProtectedCoords(id, places, user)
  })
  await context.demandAllowed(await Promise.all(answers))
  return changed.map(([id, changes]) => createValueCommand(id, changes, 'edit'))
}
