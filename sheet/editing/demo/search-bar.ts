/*
 * Connects a search form to the workbook. Typing in the field named text starts or ends the
 * search, while submitting moves between matches or replaces, depending on the value of the button
 * pressed.
 */
import type { GridInstance, WorkbookAction } from '../../index.ts'

/** Finds as one types, goes from cell to cell by Enter, and replaces. An empty field ends the search. */
export function setUpSearch(
  form: HTMLFormElement,
  grid: GridInstance,
  action: WorkbookAction,
): void {
  const { dataBridge } = action
  const workbook = dataBridge.getWorkbook()
  const read = () => {
    const fields = new FormData(form)
    return { text: String(fields.get('text')), replacement: String(fields.get('replacement')) }
  }
  const show = async (direction: 'prev' | 'next'): Promise<void> => {
    const found = workbook.moveSearchResult(workbook.getVisibleOrder(), direction)
    // The index counts from zero, so index 2 of 8 matches shows as 3/8.
    form.querySelector('output')!.value = found?.match ? `${found.index + 1}/${found.total}` : '0'
    if (!found?.match) return
    // The match may lie on another sheet, which has to be the active one before its cell is
    // selected.
    await grid.setActiveSheet(found.sheetId)
    grid.selectCell(found.match.row, found.match.col)
  }
  form.addEventListener('input', async ({ target }) => {
    // Input events of the replacement field bubble up to the form too, and must not start the
    // search again.
    if ((target as HTMLInputElement).name !== 'text') return
    const query = read()
    await dataBridge.setSearching(query.text !== '')
    if (query.text) await dataBridge.searchAll(workbook.getVisibleOrder(), query)
  })
  form.addEventListener('submit', async event => {
    event.preventDefault()
    const { value } = event.submitter as HTMLButtonElement
    const query = read()
    const { sheetId } = workbook.getCurrentSheet()!
    if (value === 'all') await action.replaceAll({ ...query, searchNextSheet: true })
    if (value === 'one') {
      const changes = await dataBridge.getReplaceChanges(sheetId, query)
      if (changes.length > 0) await action.setValues(sheetId, changes, 'edit')
    }
    // After a single replacement the search goes on to the next match; after replacing all it
    // stays where it is.
    if (value !== 'all') await show(value === 'prev' ? 'prev' : 'next')
  })
}
