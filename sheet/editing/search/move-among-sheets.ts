import type { FoundInWorkbook } from '../../model/plugin/editing-plugins.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'

/** Moves the search to the next cell that was found, in the order of the sheets. It begins on the one with `startId`. */
export function moveAmongSheets(
  workbook: Workbook,
  ids: readonly string[],
  direction: 'prev' | 'next',
  startId: string,
): FoundInWorkbook {
  const searches = ids.map(id => workbook.getSheetById(id)?.getPlugin('orliSearch'))
  const start = Math.max(ids.indexOf(startId), 0)
  const step = direction === 'prev' ? -1 : 1
  let at = start
  let match = searches[at]?.moveSearchResult(direction)
  // After all other sheets the one that the search started from is tried once more, from its other end.
  for (let count = 0; !match && count < ids.length; count++) {
    at = (at + step + ids.length) % ids.length
    match = step < 0 ? searches[at]?.getLastResult() : searches[at]?.getFirstResult()
  }
  const sheetId = ids[at] ?? startId
  if (!match) return { sheetId, match, index: 0, total: 0 }
  const counts = searches.map(search => search?.getSearchCount() ?? { total: 0, index: 0 })
  const sum = (list: typeof counts) => list.reduce((total, count) => total + count.total, 0)
  return {
    sheetId,
    match,
    index: sum(counts.slice(0, at)) + counts[at]!.index,
    total: sum(counts),
  }
}
