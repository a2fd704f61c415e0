/*
 * Mounts whole tables in a browser, acts on them as a user or an owner would, and reads back what
 * shows. `showTable` hands out the table instance for method calls, `props` for changes by the
 * owner, and helpers that find rows, cells and headers. Updates come asynchronously, so a test
 * lets the table settle or polls with `vi.waitFor` before it looks. Selected rows are compared as
 * positions in the table's whole list, not on the page that shows. Tests about forms mount their
 * own tree instead, as they need a `Form` around the table.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { reactive, shallowRef } from 'vue'
import { Input } from '#kit/controls/text-field/text-field.tsx'
import { mount } from '#kit/core/testing/mount.ts'
import { Form } from '#kit/forms/form/form.tsx'
import { FormItem } from '#kit/forms/form/form-item.tsx'
import { DataTable } from './data-table.tsx'
import { click, named, prepareApp, quietConsole, settle, showTable } from './testing/show-table.tsx'

/**
 * A new object for each call: the table writes keys, `hide` and the state of sorting into the
 * column objects that it is given, so a shared one would carry them from test to test.
 */
const nameColumn = () => ({ field: 'name', title: 'Name' })

it('sorts by a header, to and fro, and never back to unsorted', async () => {
  const { cells, header, row, table } = await showTable({
    columns: [nameColumn(), { field: 'id', title: 'Id' }],
    currentData: named('b', 'c', 'a'),
  })
  // Selects c, which has id 2. Its position then follows the order: 2 when ascending, 0 when
  // descending.
  click(row(1))
  const seen: unknown[] = []
  // The third press tells the two cycles apart: a return to unsorted would give b1,c2,a3 instead
  // of the ascending order again.
  for (let press = 0; press < 3; press += 1) {
    click(header('Name'))
    await settle()
    seen.push([cells().join(), [...table.selectIndexes]])
  }
  // The selected row goes along.
  expect(seen).toEqual([
    ['a3,b1,c2', [2]],
    ['c2,b1,a3', [0]],
    ['a3,b1,c2', [2]],
  ])
})

it('is sorted by one column alone, whichever of the others is hidden', async () => {
  const { table } = await showTable({
    columns: [nameColumn(), { field: 'id', title: 'Id' }],
    currentData: named('b', 'a'),
  })
  await table.sort(table.getColumnByField('name'))
  // Hidden after it was sorted by, the column is no longer among the visible ones, but its mark
  // has to go all the same when another column takes over.
  await table.toggleColumnDisplayState('name', false)
  await table.sort(table.getColumnByField('id'))
  // `currentColumns` still holds the hidden column; `currentVisibleColumns` would leave it out and
  // prove nothing about it.
  expect(table.currentColumns.map(({ sort }) => sort)).toEqual(['', 'ASC'])
})

it('keeps the selected rows when other ones come, also when sorting has to wait for an answer', async () => {
  // Resolves with undefined after 20 ms, which lets the sorting go on, only later.
  const beforeSort = () => new Promise(resolve => setTimeout(resolve, 20))
  const { props, row, table } = await showTable({
    columns: [{ ...nameColumn(), sort: 'ASC' }],
    currentData: named('a', 'b', 'c'),
    selectionMode: 'checkbox',
    beforeSort,
  })
  // The column comes with `sort` set, so the first rows have to wait for the answer too. A click
  // before that would find no row.
  await vi.waitFor(() => expect(table.current.length).toBe(3))
  click(row(2))
  await settle()
  // All records are new objects. The selected c comes back with id 3 in the middle of the list,
  // and sorting by name moves it to position 0, ahead of d and z.
  props.currentData = [
    { id: 9, name: 'z' },
    { id: 3, name: 'c' },
    { id: 8, name: 'd' },
  ]
  await vi.waitFor(() =>
    expect(table.getRows([...table.selectIndexes])).toEqual([table.rowList[0]]),
  )
  expect(table.rowList[0]).toMatchObject({ id: 3 })
})

it('asks for the rows of a remote table, once for all that changes at a time', async () => {
  const data = vi.fn(async () => ({ items: named('a', 'b'), total: 95 }))
  const { header, table, cells } = await showTable({
    columns: [nameColumn()],
    data,
    sortMethod: 'remote',
    pagination: true,
  })
  // Comparing the whole list of calls also proves that mounting asks once, not once for each prop
  // that has a say in the request.
  expect(data.mock.calls).toEqual([[{ start: 0, offset: 0, limit: 10 }]])
  expect([cells(), table.currentTotal]).toEqual([['a', 'b'], 95])
  // Rows that were loaded are the state to compare with, not an edit.
  expect(table.isDirty()).toBe(false)

  click(header('Name'))
  await settle()
  const sorted = { start: 0, limit: 10, sort_by: 'name', sort_direction: 'ASC' }
  expect(data.mock.lastCall).toEqual([{ ...sorted, offset: 0 }])
  // Page 3 of 10 rows each begins at offset 20, and the sorting of the request before is kept.
  table.setCurrentPageNum(3)
  await settle()
  expect(data.mock.lastCall).toEqual([{ ...sorted, offset: 20 }])

  // Both changes happen before the table settles, so they have to end in one request, with the new
  // size and the offset of page 1.
  table.setPageSize(50)
  table.setCurrentPageNum(1)
  await settle()
  table.setPageSize(20)
  await settle()
  // The first three calls were for mounting, sorting and page 3. Exactly two may follow, one for
  // each time that the table settled.
  expect(data.mock.calls.slice(3)).toEqual([
    [{ ...sorted, offset: 0, limit: 50 }],
    [{ ...sorted, offset: 0, limit: 20 }],
  ])
})

it('shows the answer to the last request, whichever comes last', async () => {
  // Collects the resolvers in the order of the requests, so that the test decides which answer
  // arrives first.
  const answers: ((rows: unknown) => void)[] = []
  const data = () => new Promise(resolve => answers.push(resolve))
  const { table, cells } = await showTable({ columns: [nameColumn()], data })
  table.setCurrentPageNum(2)
  await settle()
  // The newer request is answered first. The older answer, which comes after it, must neither
  // replace the rows nor leave the table loading.
  answers[1]!({ items: named('second') })
  answers[0]!({ items: named('first') })
  await settle()
  expect([cells(), table.currentLoading]).toEqual([['second'], false])
})

it('keeps its rows when loading fails', async () => {
  const error = quietConsole()
  let fails = false
  const data = async () => {
    if (fails) throw new Error('offline')
    return { items: named('a') }
  }
  const { table, cells } = await showTable({ columns: [nameColumn()], data })
  // Switched only after the first load went well, so that there are rows to keep. The failure is
  // reported on the console once, and loading ends.
  fails = true
  table.reload()
  await settle()
  expect([cells(), table.currentLoading, error.mock.calls.length]).toEqual([['a'], false, 1])
  error.mockRestore()
})

it('cuts local rows into pages, and selects all of the one that shows', async () => {
  const rows = named(...Array.from({ length: 25 }, (_, i) => `row ${i + 1}`))
  const { table, cells } = await showTable({
    columns: [nameColumn()],
    currentData: rows,
    selectionMode: 'checkbox',
    pagination: { data: 'pagination', switchPage: true },
    pageNum: 3,
  })
  // Page 3 of 25 rows, at the usual 10 a page, has the last five. Their positions in the whole
  // list are 20 to 24, which is what `selectAll` has to give.
  expect(cells()).toEqual(['row 21', 'row 22', 'row 23', 'row 24', 'row 25'])
  table.selectAll()
  expect([...table.selectIndexes]).toEqual([20, 21, 22, 23, 24])
})

it('filters once for several calls, and forgets one that was cleared', async () => {
  const onFilter = vi.fn(() => undefined)
  const { table, cells } = await showTable({
    columns: [nameColumn()],
    currentData: named('anna', 'ben', 'hanna'),
    onFilter,
  })
  // Two calls in a row lead to one run, with the later condition: /nn/ finds anna and hanna,
  // whereas /b/ would have left ben.
  table.filter({ fields: [{ name: /b/ }] })
  table.filter({ fields: [{ name: /nn/ }] })
  await vi.waitFor(() => expect(cells()).toEqual(['anna', 'hanna']))
  expect(onFilter).toHaveBeenCalledOnce()
  table.filter({ fields: [] })
  await table.clearFilter()
  // A filter that was dropped gives no sign to wait for, so a fixed pause gives it the time in
  // which it could still have run.
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(cells()).toEqual(['anna', 'ben', 'hanna'])
})

it('forgets a filter that is cleared while it waits for the one before', async () => {
  // Replaced by the resolver of the promise as soon as `onFilter` is called, so the first filter
  // stays open until the test answers it.
  let answer = (_rows: unknown) => {}
  const onFilter = vi.fn(() => new Promise(resolve => (answer = resolve)))
  const { table, cells } = await showTable({
    columns: [nameColumn()],
    currentData: named('anna', 'ben'),
    onFilter,
  })
  table.filter({ fields: [{ name: /b/ }] })
  await vi.waitFor(() => expect(onFilter).toHaveBeenCalledOnce())
  table.filter({ fields: [{ name: /x/ }] })
  // Time for the second filter to come up while the first still has no answer. It has to wait
  // behind it, so `onFilter` isn't called again.
  await new Promise(resolve => setTimeout(resolve, 300))
  await table.clearFilter()
  // The answer comes after the clearing and names no rows. If it still counted, the table would be
  // empty; if the second filter had survived, `onFilter` would now have a second call.
  answer([])
  await settle()
  expect([cells(), onFilter.mock.calls.length]).toEqual([['anna', 'ben'], 1])
})

// The owner's `total` of 0 outweighs the one row that is given. The header stays, as the columns
// are still known.
it('is empty when the owner counts no rows', async () => {
  const { host } = await showTable({
    columns: [nameColumn()],
    currentData: named('a'),
    total: 0,
    emptyText: 'Nothing here',
  })
  expect(host.querySelector('.v-table-empty-body')?.textContent).toBe('Nothing here')
  expect(host.querySelector('th')).not.toBeNull()
})

it('lines up the columns of header and rows', async () => {
  const { host, props } = await showTable({
    columns: [nameColumn(), { field: 'id', title: 'Id', width: '25%' }],
    currentData: named('a'),
  })
  const widths = (selector: string) =>
    [...host.querySelectorAll(selector)].map(cell => cell.getBoundingClientRect().width)
  // The host is 600 px wide: 25% of that are 150, and the column without a width takes the
  // remaining 450.
  expect([widths('th'), widths('td')]).toEqual([
    [450, 150],
    [450, 150],
  ])
  host.querySelector<HTMLElement>('div')!.style.width = '800px'
  // The share was turned into px when the columns were built. It stays at 150 rather than growing
  // to 200, and the flexible column takes all of the new space.
  await vi.waitFor(() => expect(widths('td')).toEqual([650, 150]))
  // Without rows there are no cells to line up with, yet the header has to keep its widths.
  props.currentData = []
  await settle()
  expect(widths('th')).toEqual([650, 150])
})

// An element that isn't displayed has no width to measure, and `fitWidths` leaves the widths alone
// for a container of 0. They have to be worked out once the table appears: 44 px for the
// checkboxes, and the other 556 of 600 for the name.
it('takes its widths when it is first to be seen', async () => {
  const { host } = await showTable(
    { columns: [nameColumn()], currentData: named('a'), selectionMode: 'checkbox' },
    { style: 'display: none' },
  )
  host.querySelector<HTMLElement>('div')!.style.display = 'block'
  const widths = () => [...host.querySelectorAll('td')].map(cell => cell.offsetWidth)
  await vi.waitFor(() => expect(widths()).toEqual([44, 556]))
})

it('shows the last column again when somebody hides it', async () => {
  const { table, emitted } = await showTable(
    { columns: [nameColumn(), { field: 'id', hide: true }], currentData: named('a') },
    { heard: ['column-display'] },
  )
  // The id column is hidden from the start, so this would leave none. `displayColumn` hides the
  // column, reports that, finds nothing visible and shows it again with a second event, hence
  // false and then true.
  await table.toggleColumnDisplayState('name', false)
  expect(emitted.map(([, event]) => (event as { state: boolean }).state)).toEqual([false, true])
  expect(table.currentVisibleColumns.length).toBe(1)
})

it('has a menu whose ticks are the columns that show, also of columns without a field', async () => {
  // These columns have neither a field nor a key. The menu can tell them apart only by the keys
  // that `giveKeys` makes from their positions, since `getColumnByField` finds nothing for an
  // undefined field.
  const computed = (title: string) => ({ title, fn: () => title })
  const { host, cells } = await showTable({
    columns: [computed('One'), computed('Two')],
    currentData: named('a'),
    enableHdMenu: true,
  })
  click(host.querySelector('.v-table-header-hd-menu')!)
  const entry = (title: string) => page.getByRole('checkbox', { name: title })
  await entry('Two').click()
  expect(cells()).toEqual(['One'])
  // One is the last column left. Its tick goes for a moment, while `lastShownColumn` is set, and
  // must come back; the matcher below polls until it has.
  await entry('One').click()
  await expect.element(entry('One')).toHaveAttribute('aria-checked', 'true')
  expect(cells()).toEqual(['One'])
  // The header that is left can still be reached with the Tab key.
  expect(host.querySelector('th')?.tabIndex).toBe(0)
})

it('sums up the boxes of a column in its header, and sets those that can be set', async () => {
  const column = { field: 'on', action: 'enable' }
  // The last box is disabled: the header's box must not set it, nor count it when it sums up the
  // column.
  const rows = [{ on: true }, { on: false }, { on: true }, { on: false, disabled: { on: true } }]
  const { table, host } = await showTable({ columns: [column], currentData: rows })
  const shown = () => table.currentColumns[0]
  expect(shown()).toMatchObject({ enableIndeterminate: true })
  click(host.querySelector('th .v-checkbox-wrapper')!)
  await settle()
  expect(rows.map(({ on }) => on)).toEqual([true, true, true, false])
  // The header counts as fully ticked although the fourth value is still false, because that row's
  // box can't be set.
  expect(shown()).toMatchObject({ enableIndeterminate: false, enableState: true })
  expect(host.querySelectorAll('td .checked').length).toBe(3)
})

// The sum is made when the columns and rows are taken, for hidden columns as well; showing one
// later doesn't have to start from an unticked header.
it('has summed up the boxes of a column that is shown only later', async () => {
  const columns = [nameColumn(), { field: 'on', action: 'enable', hide: true }]
  const { table, host } = await showTable({ columns, currentData: [{ on: true }, { on: true }] })
  await table.toggleColumnDisplayState('on', true)
  expect(host.querySelector('th .v-checkbox-wrapper.checked')).not.toBeNull()
})

it('moves from cell to cell by the arrow keys, and selects the rows on the way', async () => {
  const { host, table, row } = await showTable({
    columns: [nameColumn(), { field: 'id' }],
    currentData: named('a', 'b', 'c'),
    multipleSelected: true,
  })
  // The cells that the Tab key can reach. There has to be exactly one in the whole grid, and it
  // moves along with the focus.
  const tabStops = () => host.querySelectorAll('[role=grid] :is(th, td)[tabindex="0"]')
  expect([...tabStops()]).toEqual([host.querySelector('th')])
  host.querySelector<HTMLElement>('th')!.focus()
  // From the header down to row 0, right to its second cell, then down to row 1 with Shift, which
  // adds that row to the selection instead of replacing row 0.
  await userEvent.keyboard('{ArrowDown}{ArrowRight}{Shift>}{ArrowDown}{/Shift}')
  expect(document.activeElement).toBe(row(1).children[1])
  expect([...table.selectIndexes]).toEqual([0, 1])
  expect([...tabStops()]).toEqual([document.activeElement])
  // One press more than there are rows above: the first goes to row 0, the second to the header,
  // and the third has nowhere to go and leaves the focus there.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}')
  expect(document.activeElement).toBe(host.querySelectorAll('th')[1])
})

it('keeps the focus in view on its way through more rows than are drawn', async () => {
  const { host, table } = await showTable({
    columns: [nameColumn()],
    currentData: Array.from({ length: 1000 }, (_, id) => ({ id, name: `row ${id}` })),
    virtualScroll: true,
  })
  host.querySelector<HTMLElement>('td')!.focus()
  // Rows are drawn and removed while the focus travels, so the cell to focus next may not exist
  // yet when its key is pressed.
  await userEvent.keyboard('{ArrowDown}'.repeat(60))
  expect(document.activeElement?.textContent).toBe('row 60')
  const { bottom } = document.activeElement!.getBoundingClientRect()
  const view = table.scrollbar()!.getScrollEl()!.getBoundingClientRect()
  // One px of tolerance for fractions in the measured positions.
  expect(bottom).toBeLessThanOrEqual(view.bottom + 1)
})

it('passes over rows that are filtered away or on another page', async () => {
  const { table, row } = await showTable({
    columns: [nameColumn()],
    currentData: named('ada', 'bob', 'anna', 'carl', 'alan'),
    pagination: { data: 'pagination' },
    pageSize: 2,
  })
  table.filter({ fields: [{ name: /^a/ }] })
  // `row` takes the position in the whole list. Row 2 isn't on the first page until the filter has
  // removed bob, so its appearance shows that the filter has run.
  await vi.waitFor(() => expect(row(2)).not.toBeNull())
  row(0).querySelector('td')!.focus()
  // From ada at 0 straight to anna at 2, over bob, who is filtered away.
  await userEvent.keyboard('{ArrowDown}')
  expect([document.activeElement?.textContent, [...table.selectIndexes]]).toEqual(['anna', [2]])
  // The next match, alan, is on the second page, so both the focus and the selection stay.
  await userEvent.keyboard('{ArrowDown}')
  expect([document.activeElement?.textContent, [...table.selectIndexes]]).toEqual(['anna', [2]])
  table.selectPrevRow()
  expect([...table.selectIndexes]).toEqual([0])
  // Selects bob, who doesn't show. The step to the next row has to start from there and still
  // arrive at a row that does.
  table.selectRow(1)
  table.selectNextRow()
  expect([...table.selectIndexes]).toEqual([2])
})

it('goes up from a cell to the head of its column, below a heading too', async () => {
  const { host, row } = await showTable({
    columns: [
      { title: 'Name', field: 'name' },
      { title: 'Address', field: 'address', type: 'group' },
      { title: 'Street', field: 'street', groupKey: 'address' },
      { title: 'City', field: 'city', groupKey: 'address' },
      { title: 'Phone', field: 'phone' },
    ],
    currentData: [{ id: 1, name: 'n', street: 's', city: 'c', phone: 'p' }],
  })
  const above = []
  // Street and City have to lead to their own header cells in the second row, not to the heading
  // Address above them. Name and Phone span both rows. Going down again must return to the same
  // cell, not to the first one of the row.
  for (const cell of row(0).querySelectorAll('td')) {
    cell.focus()
    await userEvent.keyboard('{ArrowUp}')
    above.push(document.activeElement?.textContent)
    await userEvent.keyboard('{ArrowDown}')
    expect(document.activeElement).toBe(cell)
  }
  expect(above).toEqual(['Name', 'Street', 'City', 'Phone'])
  // The loop ends on the Phone cell, the last of its row, so the arrow to the right changes
  // nothing.
  await userEvent.keyboard('{ArrowRight}{ArrowUp}')
  expect(document.activeElement?.textContent).toBe('Phone')
  expect(host.querySelectorAll('[role=grid] :is(th, td)[tabindex="0"]').length).toBe(1)
})

it('hides a sticky pager while the rows scroll down', async () => {
  const { host, table } = await showTable({
    columns: [nameColumn()],
    currentData: named(...Array.from({ length: 40 }, (_, i) => `row ${i}`)),
    showPagingBar: 'sticky-scroll',
  })
  const isShown = () => host.querySelector<HTMLElement>('.v-pagination')?.style.display !== 'none'
  const seen = [isShown()]
  // 15 px down is too little to hide the pager, while going on to 40 does. It shows again as soon
  // as the rows scroll back, at 70, long before they reach the top.
  for (const top of [15, 40, 100, 70, 50, 0]) {
    table.scrollbar()!.setScroll(undefined, top)
    await settle()
    seen.push(table.animateShowPagingBar)
  }
  expect(seen).toEqual([true, true, false, false, true, true, true])
})

it('tells its owner, who is asked before each step, how to find out about changed rows', async () => {
  const answers: unknown[] = []
  // Calls `isDirty` at the moment of the question and records its result, as comparing the
  // function itself would say nothing about the rows.
  const ask = ({ isDirty, ...question }: { isDirty(): boolean }) => {
    answers.push({ ...question, isDirty: isDirty() })
    return false
  }
  const rows = reactive(named('a', 'b'))
  const { host, props, header, table } = await showTable({
    columns: [nameColumn()],
    currentData: rows,
    pagination: true,
    showPagingBar: true,
    total: 20,
  })
  // Changed before the guards are set, so that each of the three questions comes when the rows are
  // already dirty.
  rows[0]!.name = 'z'
  await settle()
  Object.assign(props, { beforeSort: ask, beforeRefresh: ask, beforeSwitchPage: ask })
  await settle()
  click(header('Name'))
  void table.refresh()
  // 20 rows at 10 a page make two pages, so the last one is number 2.
  click(host.querySelector('.v-pagination-last')!)
  await settle()
  // Only a part of the column is compared, because the table has added members of its own, such as
  // the key.
  expect(answers).toEqual([
    { column: expect.objectContaining(nameColumn()), isDirty: true },
    { isDirty: true },
    { pageNumber: 2, pageSize: 10, isDirty: true },
  ])
})

it('is a part of the form around it', async () => {
  const onRows = vi.fn()
  let form: InstanceType<typeof Form> | undefined
  const rows = reactive(named('a', 'b'))
  const listeners = { 'onUpdate:currentData': onRows }
  // Puts a form item with its own input into each cell of the column, so the form has fields
  // inside the table as well as the table itself.
  const field = ({ data }: { data: string }) => (
    <FormItem>{{ default: () => <Input modelValue={data} /> }}</FormItem>
  )
  mount(
    () => (
      <Form
        ref={element => {
          form = element as InstanceType<typeof Form>
        }}
      >
        {{
          default: () => (
            <DataTable columns={[nameColumn()]} currentData={rows} {...listeners}>
              {{ name: field }}
            </DataTable>
          ),
        }}
      </Form>
    ),
    prepareApp,
  )
  await settle()
  expect(form!.isDirty()).toBe(false)
  // The form has to notice this without waiting for an update.
  rows[0]!.name = 'z'
  expect(form!.isDirty()).toBe(true)
  // The table doesn't put the old rows into the owner's list itself: it hands them over by the
  // event, once. The listener here merely records them.
  form!.resetFields()
  expect(onRows.mock.calls).toEqual([[named('a', 'b')]])
  await settle()
  // Whatever the table holds now becomes the state that later changes are compared with.
  form!.commit()
  expect(form!.isDirty()).toBe(false)
})

it('shows markup of a column without its scripts, and edits of a cell at once', async () => {
  const getHtml = ({ name }: { name: string }) => `<b>${name}</b><img src=x onerror="alert(1)">`
  const { host, table } = await showTable(
    { columns: [{ title: 'Html', getHtml }, nameColumn()], currentData: named('a') },
    {
      slots: {
        // The slot has the name of the column's field. `update` writes to the record, and the Html
        // column reads that same record, so both cells have to change.
        name: ({ data, update }: { data: string; update: (value: string) => void }) => (
          <button type="button" onClick={() => update(`${data}!`)}>
            {data}
          </button>
        ),
      },
    },
  )
  expect(host.querySelector('td b')?.textContent).toBe('a')
  // The element's harmless markup stays, while the handler in its attribute has to be gone from
  // the document.
  expect(host.querySelector('[onerror]')).toBeNull()
  click(host.querySelector('td button')!)
  await settle()
  expect([host.querySelector('td b')?.textContent, table.isDirty()]).toEqual(['a!', true])
})

it('shows rows that the owner adds to those that it gave', async () => {
  const rows = reactive(named('a'))
  const { cells, table } = await showTable({ columns: [nameColumn()], currentData: rows })
  // The list stays the same object, so the table has to follow its contents. With no `total`
  // given, the count grows along with it.
  rows.push({ id: 2, name: 'b' })
  await settle()
  expect([cells(), table.currentTotal]).toEqual([['a', 'b'], 2])
})

it('switches the pages of a remote table in a form, which takes the edits of the page back', async () => {
  // The names carry the offset, which tells the pages apart: page 3 with 2 rows a page starts at
  // offset 4 and shows x4 and y4.
  const data = async ({ offset }: Readonly<Record<string, unknown>>) => ({
    items: named('x', 'y').map(row => ({ ...row, name: `${row.name}${offset}` })),
    total: 20,
  })
  const rows = shallowRef<object[]>([])
  const takeBack = {
    'onUpdate:currentData': (restored: object[]) => {
      // Passes the restored rows back as `currentData`, as an owner with a two-way binding does.
      // Other rows then arrive while the page is being switched, and that must not undo the
      // switch.
      rows.value = restored
    },
  }
  const table = () => (
    <DataTable
      columns={[nameColumn()]}
      currentData={rows.value}
      data={data}
      pageSize={2}
      pagination
      {...takeBack}
    />
  )
  const host = mount(() => <Form>{{ default: table }}</Form>, prepareApp)
  await settle()
  host.querySelector<HTMLElement>('.v-pagination-item-3')!.click()
  await vi.waitFor(() => expect(host.querySelector('tbody')?.textContent).toBe('x4y4'))
  // Lets whatever the restored rows set off come to its end before the number of the page is read.
  await settle()
  expect(host.querySelector('.v-pagination-item-active')?.textContent).toBe('3')
})

it('follows a list of rows or columns that its owner changes in place', async () => {
  const rows = reactive(named('a', 'b', 'c'))
  const columns = reactive([{ field: 'name', title: 'Name' }])
  const { cells, host } = await showTable({ columns, currentData: rows })
  // Replaces a record without changing the list's length or identity, which a watcher of either
  // alone would miss.
  rows[1] = { id: 9, name: 'new' }
  await settle()
  expect(cells()).toEqual(['a', 'new', 'c'])
  rows.reverse()
  // Rows and columns change in the same turn, and both have to show after it: the cells now
  // contain name and id.
  columns.push({ field: 'id', title: 'Id' })
  await settle()
  expect([cells(), host.querySelectorAll('th').length]).toEqual([['c3', 'new9', 'a1'], 2])
})

it('tells the value in the tooltip of a cell that shows an element', async () => {
  const fn = () => <b>bold</b>
  const { host, table } = await showTable({
    columns: [{ field: 'name', tooltip: true, fn }],
    currentData: named('a'),
  })
  expect(host.querySelector('td')!.textContent).toBe('bold')
  // The cell's content is an element, which has no text to give, so the tooltip takes the value of
  // the field.
  const tip = table.getCellTooltip(table.activeColumns[0]!, table.rowList[0]!)
  expect(tip).toEqual({ content: 'a' })
})

// Elements have no order of their own, so the comparison has to use the field's value rather than
// what `fn` returns.
it('sorts cells that show elements by the value behind them', async () => {
  const { cells, header } = await showTable({
    columns: [{ ...nameColumn(), fn: ({ name }: { name: string }) => <b>{name}</b> }],
    currentData: named('b', 'c', 'a'),
  })
  click(header('Name'))
  await settle()
  expect(cells()).toEqual(['a', 'b', 'c'])
})
