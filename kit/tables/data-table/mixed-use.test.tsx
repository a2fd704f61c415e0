import { expect, it } from 'vitest'
import { click, settle, showTable } from './testing/show-table.tsx'

interface Row {
  readonly id: number
  readonly name: string
  readonly size: number
}

const makeRows = (): Row[] =>
  Array.from({ length: 120 }, (_, id) => ({
    id,
    name: `${'abcdef'[id % 6]}${(id * 37) % 120}`,
    size: (id * 7919) % 50,
  }))

/** Numbers that look random, and are the same in every run */
function numbersFrom(seed: number): (limit: number) => number {
  let state = seed
  return limit => {
    state = (state * 48271) % 2147483647
    return state % limit
  }
}

it.each([1, 2])('stays right under quick, mixed use: %d', async seed => {
  const next = numbersFrom(seed)
  const { host, props, table, header } = await showTable({
    columns: [
      { field: 'name', title: 'Name' },
      { field: 'size', title: 'Size' },
    ],
    currentData: makeRows(),
    selectionMode: 'checkbox',
    virtualScroll: true,
  })
  const selected = new Set<number>()
  let pattern = /./
  const idOf = (element: Element) =>
    (table.current[Number(element.getAttribute('index'))] as Row).id

  const steps: (() => void)[] = [
    () => {
      const rows = host.querySelectorAll('tbody tr')
      const row = rows[next(rows.length)]
      if (!row) return
      const id = idOf(row)
      if (!selected.delete(id)) selected.add(id)
      click(row)
    },
    () => click(header(next(2) === 0 ? 'Name' : 'Size')),
    () => {
      // As an owner does that loads its rows again
      props.currentData = makeRows()
    },
    () => {
      pattern = [/^a/, /^[bcd]/, /./][next(3)]!
      void table.takeFilterStep({ fields: [{ name: pattern }] })
    },
    () => table.scrollbar()?.setScroll(undefined, next(3000)),
  ]
  for (let step = 0; step < 20; step += 1) {
    steps[next(steps.length)]!()
    // Not every step waits for the one before to be drawn.
    if (next(3) > 0) await settle()
    else continue

    const rows = [...host.querySelectorAll('tbody tr')]
    const shown = table.current
      .filter(row => pattern.test((row as Row).name))
      .map(row => row as Row)
    const first = shown.findIndex(({ id }) => rows[0] && id === idOf(rows[0]))
    expect(rows.map(row => row.textContent)).toEqual(
      shown.slice(first, first + rows.length).map(({ name, size }) => `${name}${size}`),
    )
    expect(
      table
        .getRows([...table.selectIndexes])
        .map(row => (row as Row).id)
        .sort(),
    ).toEqual([...selected].sort())
    for (const row of rows) {
      const isOn = selected.has(idOf(row))
      expect(row.classList.contains('row-selected')).toBe(isOn)
      expect(row.querySelector('.v-checkbox-wrapper')!.classList.contains('checked')).toBe(isOn)
    }
    const { column, order } = { column: table.sortColumn?.field, order: table.sortColumn?.sort }
    if (column === 'size') {
      const sizes = shown.map(({ size }) => size)
      expect(sizes).toEqual([...sizes].sort((a, b) => (order === 'ASC' ? a - b : b - a)))
    }
  }
})
