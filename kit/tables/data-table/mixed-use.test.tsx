/*
 * Drives a table through 24 pseudo-random steps per case, such as presses, filters, reloads and
 * scrolling, and keeps its own simple record of what must be selected, unfolded and let through.
 * After each step, the drawn rows, the table's selection and the header are compared with that
 * record. The seed fixes the order of the steps, so a failing case fails again in the same way.
 */
import { expect, it } from 'vitest'
import { click, settle, showTable } from './testing/show-table.tsx'

interface Row {
  readonly id: number
  readonly name: string
  readonly size: number
  readonly kind: number
}

/** The names are all different. */
const makeRows = (): Row[] =>
  Array.from({ length: 120 }, (_, id) => ({
    id,
    name: `${'abcdef'[id % 6]}${(id * 37) % 120}`,
    size: (id * 7919) % 50,
    kind: id % 4,
  }))

/** Numbers that look random, and are the same in every run */
function numbersFrom(seed: number): (limit: number) => number {
  // A seed from 1 to 2147483646 keeps the state in that range, where the product is still an exact
  // number; 0 would stay 0 for ever. Seed 1 with a limit of 120 first gives 48271 % 120 = 31.
  let state = seed
  return limit => {
    state = (state * 48271) % 2147483647
    return state % limit
  }
}

interface Search {
  readonly pattern: RegExp
}

it.each<[string, number, Record<string, unknown>]>([
  ['a long table', 1, { virtualScroll: true }],
  ['a long table', 2, { virtualScroll: true }],
  ['pages', 3, { pagination: { data: 'pagination', switchPage: true }, showPagingBar: true }],
  ['categories', 4, { groupTable: true, groupInfo: { category: 'kind' } }],
  [
    'long categories',
    5,
    { groupTable: true, groupInfo: { category: 'kind' }, virtualScroll: true },
  ],
  [
    'an own filter',
    6,
    { onFilter: ({ pattern }: Search) => makeRows().filter(({ name }) => pattern.test(name)) },
  ],
])('stays right under quick, mixed use: %s, %d', async (_, seed, more) => {
  const next = numbersFrom(seed)
  const { host, props, table, header } = await showTable({
    columns: [
      { field: 'name', title: 'Name' },
      { field: 'size', title: 'Size' },
    ],
    currentData: makeRows(),
    selectionMode: 'checkbox',
    expandable: { type: 'advance' },
    ...more,
  })
  // A drawn row tells only its texts, so its name must lead back to the record.
  const byName = new Map(makeRows().map(row => [row.name, row]))
  // Ids rather than places: sorting moves the rows and a reload replaces their objects, and
  // neither may change what is selected or unfolded.
  const selected = new Set<number>()
  const unfolded = new Set<number>()
  let pattern = /./
  // What slides shut is on its way out, and changes no more.
  const drawn = () =>
    [...host.querySelectorAll('tbody tr:not(.expandable-row)')].filter(
      row => !row.closest('[class*=leave-active]'),
    )
  // All cells are searched, since one of the steps reverses the columns. A size can't be taken for
  // a name, as names begin with a letter.
  const rowOf = (element: Element) =>
    [...element.children].flatMap(cell => byName.get(cell.textContent) ?? [])[0]!
  // `delete` tells whether the id was there; only if it wasn't is it added.
  const flip = (ids: Set<number>, id: number) => ids.delete(id) || ids.add(id)
  const onAnyRow = (act: (element: Element, id: number) => void) => () => {
    // Where nothing is drawn, `next(0)` gives NaN, no element is found and the step does nothing.
    const rows = drawn()
    const element = rows[next(rows.length)]
    if (element) act(element, rowOf(element).id)
  }

  const steps: (() => unknown)[] = [
    onAnyRow((element, id) => {
      flip(selected, id)
      click(element)
    }),
    onAnyRow((element, id) => {
      // The checkbox lies within the row, yet one press on it must flip the selection once, not
      // twice.
      flip(selected, id)
      click(element.querySelector('.v-checkbox-wrapper')!)
    }),
    onAnyRow((element, id) => {
      flip(unfolded, id)
      click(element.querySelector('.expand-icon')!)
    }),
    () => click(header(next(2) === 0 ? 'Name' : 'Size')),
    () => {
      // As an owner does that loads its rows again
      props.currentData = makeRows()
    },
    () => {
      pattern = [/^a/, /^[bcd]/, /./][next(3)]!
      // An own filter gets the pattern as its argument; otherwise the table itself matches it
      // against the member `name`.
      void table.takeFilterStep(more.onFilter ? { pattern } : { fields: [{ name: pattern }] })
    },
    () => {
      pattern = /./
      void table.clearFilter()
    },
    () => {
      table.scrollbar()?.setScroll(undefined, next(3000))
      return settle()
    },
    () => host.querySelector<HTMLElement>(`.v-pagination-${next(2) ? 'next' : 'first'}`)?.click(),
    () => {
      const titles = host.querySelectorAll('.v-table-group-node-group-title')
      if (titles.length > 0) click(titles[next(titles.length)]!)
    },
    () => {
      props.columns = [...(props.columns as object[])].reverse()
    },
  ]
  for (let step = 0; step < 24; step += 1) {
    await steps[next(steps.length)]!()
    // A browser ends what it is at before it tells of the next press.
    await new Promise(resolve => setTimeout(resolve))
    if (more.onFilter) {
      // Rows that such a filter leaves out are no rows of the table.
      for (const id of selected) if (!pattern.test(makeRows()[id]!.name)) selected.delete(id)
    }

    const rows = drawn()
    const shown = rows.map(rowOf)
    expect(shown.every(({ name }) => pattern.test(name))).toBe(true)
    // Only here are all matching rows drawn at once. Otherwise some may be out of view, on another
    // page or in a shut category.
    if (!table.virtualScroll && !table.autoPagination && !table.groupTable) {
      expect(shown.length).toBe(makeRows().filter(({ name }) => pattern.test(name)).length)
    }
    const ids = table.getRows([...table.selectIndexes]).map(row => (row as Row).id)
    // Both sides are sorted as texts, 10 before 9, which is enough to compare them regardless of
    // order.
    expect(ids.sort()).toEqual([...selected].sort())
    for (const [i, row] of rows.entries()) {
      const { id } = shown[i]!
      expect(row.classList.contains('row-selected')).toBe(selected.has(id))
      expect(row.classList.contains('expanded')).toBe(unfolded.has(id))
      const isTicked = row.querySelector('.v-checkbox-wrapper')!.classList.contains('checked')
      expect(isTicked).toBe(selected.has(id))
    }
    const headerBox = host.querySelector('th .v-checkbox-wrapper')!.className
    const isAny = selected.size > 0
    // One selected row is enough to mark the header's checkbox, even if that row isn't drawn.
    expect(/\b(checked|indeterminate)\b/.test(headerBox)).toBe(isAny)
    const { field, sort } = table.sortColumn ?? {}
    if (field === 'size' && !table.groupTable) {
      // Just the sizes are compared: 120 rows share at most 50 of them, and the order among equals
      // is left open.
      const sizes = shown.map(({ size }) => size)
      expect(sizes).toEqual([...sizes].sort((a, b) => (sort === 'DESC' ? b - a : a - b)))
    }
    // Whatever has happened, exactly one cell of the grid can be reached with the Tab key.
    expect(host.querySelectorAll('[role=grid] :is(th, td)[tabindex="0"]').length).toBe(1)
  }
})
