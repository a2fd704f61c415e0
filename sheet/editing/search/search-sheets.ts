import type { Workbook } from '../../model/workbook/workbook.ts'
import type { CellEntry } from '../commands/command-record.ts'
import type { ReplaceQuery, SearchQuery } from './search-query.ts'
import type { SheetSearch } from './sheet-search.ts'

const findSearch = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliSearch') as SheetSearch | undefined

/** Starts or ends a search on all sheets. At its end nothing stays marked. */
export function setSearching(workbook: Workbook, isSearching: boolean): void {
  for (const { sheetId } of workbook.listSheets()) {
    findSearch(workbook, sheetId)?.setSearching(isSearching)
  }
}

/** Marks what the sheets have of it. All others lose the marks of an earlier search. */
export async function searchAll(
  workbook: Workbook,
  ids: readonly string[],
  query: SearchQuery,
): Promise<void> {
  for (const { sheetId } of workbook.listSheets()) {
    if (!ids.includes(sheetId)) findSearch(workbook, sheetId)?.setSearching(false)
  }
  await Promise.all(ids.map(id => findSearch(workbook, id)?.search(query)))
}

/** For the cell that the search was moved to last */
export function getReplaceChanges(
  workbook: Workbook,
  id: string,
  query: ReplaceQuery,
): readonly CellEntry[] {
  return findSearch(workbook, id)?.getReplaceChanges(query) ?? []
}

/** Each sheet with its changes */
export function getReplaceAllChanges(
  workbook: Workbook,
  ids: readonly string[],
  query: ReplaceQuery,
) {
  const list = async (id: string) => {
    const changes = await findSearch(workbook, id)?.getReplaceAllChanges(query)
    return [id, changes ?? []] as const
  }
  return Promise.all(ids.map(list))
}
