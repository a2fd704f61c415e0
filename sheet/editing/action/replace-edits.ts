import { createValueCommand } from '../commands/cell-commands.ts'
import type { ReplaceQuery } from '../search/search-query.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

export interface ReplaceAllQuery extends ReplaceQuery {
  /** On all sheets that show, not on the current one alone */
  readonly searchNextSheet?: boolean
}

/**
 * Somebody who may not change one of the cells is told so once, and none is changed. Searching and asking take a
 * while: if the workbook changes meanwhile, what was found may have moved, and the search begins anew.
 */
export async function buildReplaced(
  context: EditContext,
  query: ReplaceAllQuery,
): Promise<Records> {
  const { dataBridge, workbook } = context
  const current = workbook.getCurrentSheet()
  demand(current)
  const ids = query.searchNextSheet ? workbook.getVisibleOrder() : [current.sheetId]
  let hasChanged = false
  const noteChange = () => {
    hasChanged = true
  }
  dataBridge.events.on('afterCommand', noteChange)
  try {
    for (;;) {
      const records = await findReplaced(context, ids, query)
      if (!hasChanged) return records
      hasChanged = false
    }
  } finally {
    dataBridge.events.off('afterCommand', noteChange)
  }
}

async function findReplaced(
  context: EditContext,
  ids: readonly string[],
  query: ReplaceQuery,
): Promise<Records> {
  const { dataBridge, uiBridge } = context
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
