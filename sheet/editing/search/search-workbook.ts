import type { Workbook } from '../../model/workbook/workbook.ts'
import type { CellEntry } from '../commands/command-record.ts'
import type { ReplaceQuery, SearchQuery } from './search-query.ts'
import type { SheetSearch } from './sheet-search.ts'

/** The type by which others know the plugin, `SearchCommands`, has only a part of what its class can do. */
const findSearch = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliSearch') as SheetSearch | undefined

/** Starts or ends a search on all sheets. At its end nothing stays marked. */
export function setSearching(workbook: Workbook, isSearching: boolean): void {
  for (const { sheetId } of workbook.listSheets()) {
    findSearch(workbook, sheetId)?.setSearching(isSearching)
  }
}

/** Marks what is found on the sheets with these ids. All other sheets lose the marks of an earlier search. */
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

/** The change that replaces what is found in the cell to which the search on this sheet moved last. */
export function getReplaceChanges(
  workbook: Workbook,
  id: string,
  query: ReplaceQuery,
): readonly CellEntry[] {
  return findSearch(workbook, id)?.getReplaceChanges(query) ?? []
}

/** The changes that replace all that is found on these sheets: the id of each with those of its cells. */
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
