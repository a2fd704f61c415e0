/*
 * Times the table in a mounted app: its first display, sorting by a text and scrolling, with few
 * rows and with 100,000. `show` mounts the app and resolves once rows are drawn, so the sorting
 * and scrolling benches start from a table that stands. Two benches measure a bare cost, an array
 * sort and an empty frame, against which the table's own times can be read.
 */
import { bench, describe } from 'vitest'
import { type App, createApp, h, nextTick } from 'vue'
import { DataTable } from './data-table.tsx'
import type { DataTableHost } from './table-host.ts'
import { prepareApp } from './testing/show-table.tsx'

/**
 * 7919 shares no factor with the counts used here, so the names are all different and come
 * unsorted: of 100 rows, ids 1 and 2 are "File 19" and "File 38".
 */
const makeRows = (count: number) =>
  Array.from({ length: count }, (_, id) => ({
    id,
    name: `File ${(id * 7919) % count}`,
    kind: ['Text', 'Picture', 'Table'][id % 3],
    owner: `Person ${id % 50}`,
    size: (id * 31) % 9973,
    day: id % 365,
    isShared: id % 2 === 0,
    note: '',
  }))

const columns = () =>
  ['name', 'kind', 'owner', 'size', 'day'].map(field => ({ field, title: field }))

interface Shown {
  readonly app: App
  readonly table: DataTableHost
}

async function show(currentData: readonly object[]): Promise<Shown> {
  const place = document.body.appendChild(document.createElement('div'))
  place.style.cssText = 'width: 800px; height: 400px'
  const props = { ref: 'table', columns: columns(), currentData, virtualScroll: true }
  const app = createApp({ render: () => h(DataTable, props) })
  prepareApp(app)
  const page = app.mount(place)
  // With fewer than 20 rows to draw, this would wait for ever.
  while (place.querySelectorAll('tbody tr').length < 20) await nextTick()
  return { app, table: page.$refs.table as DataTableHost }
}

const many = makeRows(100_000)
const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))

describe('first display', () => {
  const few = makeRows(100)
  const showAndRemove = async (rows: readonly object[]) => (await show(rows)).app.unmount()
  bench('100 rows', () => showAndRemove(few))
  bench('100,000 rows', () => showAndRemove(many), { iterations: 5 })
})

describe('sorting 100,000 rows by a text', async () => {
  const { table } = await show(many)
  const byName = (a: { name: string }, b: { name: string }) => (a.name < b.name ? -1 : 1)
  // Sorting happens in place: without the copy, later runs would get rows that are sorted already.
  bench('a list alone', () => void [...many].sort(byName), { iterations: 5 })
  bench(
    'the table',
    async () => {
      await table.sort(table.getColumnByField('name'))
      await nextTick()
    },
    { iterations: 5 },
  )
})

describe('scrolling to other rows', async () => {
  const few = await show(makeRows(1000))
  const all = await show(many)
  let round = 0
  const scroll = async ({ table }: Shown) => {
    round += 1
    // Odd rounds go to 20,000 and even ones back to 0, so that repeated calls on one table keep
    // moving it.
    table.scrollbar()?.setScroll(undefined, (round % 2) * 20_000)
    await nextFrame()
    await nextTick()
  }
  bench('one frame', async () => {
    await nextFrame()
  })
  bench('of 1000', () => scroll(few))
  bench('of 100,000', () => scroll(all))
})
