/*
 * Checks which rows a scrolled table draws, mostly with a thousand rows in a view of 290 px, and
 * the sums in `RowOffsets` without any table. Expected numbers follow from rows of 29 px, ten
 * extra rows on either side and a redraw five rows before the drawn ones end.
 */
import { expect, it, vi } from 'vitest'
import { named, settle, showTable } from '../testing/show-table.tsx'
import { RowOffsets } from './row-offsets.ts'

const thousand = () => named(...Array.from({ length: 1000 }, (_, i) => `row ${i}`))

async function showLongTable(more: Record<string, unknown> = {}, options = {}) {
  const shown = await showTable(
    {
      columns: [{ field: 'name' }],
      currentData: thousand(),
      virtualScroll: true,
      ...more,
    },
    options,
  )
  const view = shown.table.scrollbar()!.getScrollEl()!
  const scrollTo = async (top: number) => {
    view.scrollTop = top
    // The scroll event arrives with a frame, and measuring rows takes another one after they are
    // drawn, so a single wait is too short.
    await settle()
    await settle()
  }
  const ends = () => {
    const cells = shown.cells()
    return [cells[0], cells.at(-1)]
  }
  return { ...shown, view, scrollTo, ends }
}

it('draws the rows in view and ten on either side, and others only near the end of those', async () => {
  const { table, view, scrollTo, ends } = await showLongTable()
  expect([view.clientHeight, view.scrollHeight]).toEqual([290, 29_000])
  expect(ends()).toEqual(['row 0', 'row 20'])
  await scrollTo(2900)
  // 2900 / 29 is row 100 and the view ends at row 110; ten more on either side give 90 to 120, and
  // 90 × 29 is 2610.
  expect([ends(), table.virtualTop]).toEqual([['row 90', 'row 120'], 2610])
  // Row 115, five before the last drawn, begins at 115 × 29 = 3335. Here the bottom of the view is
  // one pixel short of it.
  await scrollTo(3335 - 290 - 1)
  expect(ends()).toEqual(['row 90', 'row 120'])
  await scrollTo(3335 - 290)
  expect(ends()).toEqual(['row 95', 'row 125'])
  // The browser stops at 29,000 − 290 = 28,710, which is row 990; the end is cut off at the last
  // row.
  await scrollTo(29_000)
  expect(ends()).toEqual(['row 980', 'row 999'])
})

it('follows the rows that are left, down to none', async () => {
  const { table, props, scrollTo, ends, cells } = await showLongTable()
  await scrollTo(20_000)
  props.currentData = named('a', 'b')
  await settle()
  await settle()
  expect(cells()).toEqual(['a', 'b'])
  table.filter({ fields: [] })
  await vi.waitFor(() => expect(cells()).toEqual([]))
  await table.clearFilter()
  await settle()
  expect(ends()).toEqual(['a', 'b'])
})

it('puts rows of different heights under each other without gaps', async () => {
  // Heights cycle through 30, 70 and 110 px: "row 4" leaves remainder 1 and gets 70.
  const tall = ({ data }: { data: string }) => (
    <div style={{ height: `${30 + (Number(data.slice(4)) % 3) * 40}px` }}>{data}</div>
  )
  const { host, view, scrollTo } = await showTable(
    {
      columns: [{ field: 'name' }],
      currentData: thousand(),
      virtualScroll: true,
      autoRowHeight: true,
    },
    { slots: { name: tall } },
  ).then(shown => {
    const area = shown.table.scrollbar()!.getScrollEl()!
    const go = async (top: number) => {
      area.scrollTop = top
      await settle()
      await settle()
    }
    return { ...shown, view: area, scrollTo: go }
  })
  // The last step goes back up a little after a long jump, to where rows above may still have
  // guessed heights.
  for (const top of [0, 300, 900, 20_000, 19_700]) {
    await scrollTo(top)
    const rows = [...host.querySelectorAll('tbody tr')].map(row => row.getBoundingClientRect())
    const area = view.getBoundingClientRect()
    expect(rows[0]!.top).toBeLessThanOrEqual(area.top)
    expect(rows.at(-1)!.bottom).toBeGreaterThanOrEqual(area.bottom)
  }
})

it('takes the height of its rows where the owner gives none, but of a screenful at most', async () => {
  const height = (host: HTMLElement) => host.querySelector<HTMLElement>('.v-table')!.offsetHeight
  const short = await showTable(
    { columns: [{ field: 'name' }], currentData: named('a', 'b') },
    { style: 'height: auto' },
  )
  // 33 px are the header, as in 323 − 290.
  expect(height(short.host)).toBe(33 + 2 * 29)
  const { host } = await showLongTable({}, { style: 'height: auto' })
  await settle()
  expect(height(host)).toBeLessThan(window.innerHeight + 25 * 29)
})

it('finds rows by their tops, also after some have grown', () => {
  const offsets = new RowOffsets(5, () => 10)
  // Row 1 grows by 20 px and moves all tops below it; undefined leaves row 2 at 10.
  offsets.measure(1, [30, undefined])
  expect([0, 1, 2, 3, 4, 5].map(position => offsets.topOf(position))).toEqual([
    0, 10, 40, 50, 60, 70,
  ])
  // No row begins at 71 or below, so the count, 5, comes back.
  expect([0, 11, 40, 41, 71].map(top => offsets.firstFrom(top))).toEqual([0, 2, 2, 3, 5])
})
