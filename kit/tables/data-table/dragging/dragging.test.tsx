/*
 * Drives column resizing, column moving and row dragging with mouse events sent to whatever
 * element lies at a point, so the tests need real layout. `drag` presses, moves and releases, then
 * adds the click that a browser sends after a release. `at` turns shares of an element into
 * points, which are measured before the drag begins. The tests that drag then read cells or
 * headers back, and check the events gathered in `emitted`; that list is emptied first where one
 * drag among several is checked.
 */
import { expect, it } from 'vitest'
import { watch } from 'vue'
import type { DataTableHost } from '../table-host.ts'
import type { TableColumn, TableRow } from '../table-types.ts'
import { named, settle, showTable } from '../testing/show-table.tsx'
import { insertTypeAt } from './row-landing.ts'

interface Place {
  readonly x: number
  readonly y: number
}

/** Presses the mouse at the first place and releases it at the last. */
async function drag(...places: readonly Place[]): Promise<void> {
  const send = (type: string, { x, y }: Place) =>
    document
      .elementFromPoint(x, y)!
      .dispatchEvent(
        new MouseEvent(type, { bubbles: true, cancelable: true, clientX: x, clientY: y }),
      )
  const [start, ...way] = places
  send('mousemove', start!)
  send('mousedown', start!)
  for (const place of way) {
    send('mousemove', place)
    // The table has to take in this move before the next place is looked up in the page.
    await settle()
  }
  const end = way.at(-1)!
  // Both ends are looked up before the release, since a drop may put other rows at these points.
  const released = document.elementFromPoint(end.x, end.y)
  let clicked = document.elementFromPoint(start!.x, start!.y)
  // As in a browser, the click goes to the nearest element that holds both the pressed and the
  // released one. For two headers that is their row, so neither header is clicked.
  while (clicked && !clicked.contains(released)) clicked = clicked.parentElement
  send('mouseup', end)
  clicked?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await settle()
}

/** A place in an element, by shares of its size */
function at(element: Element, across: number, down = 0.5): Place {
  const { left, top, width, height } = element.getBoundingClientRect()
  return { x: left + width * across, y: top + height * down }
}

/** Does something once, when rows begin to be dragged. */
const watchDrag = (table: DataTableHost, act: () => void) =>
  watch(() => table.rowDraggableStates.isDragging, act, { once: true })

const numbered = (count: number) => named(...Array.from({ length: count }, (_, i) => String(i)))
const columns = () => [{ field: 'name' }]

it('moves the edge between two columns as far as both can go, and sorts nothing', async () => {
  const { host, emitted, table } = await showTable(
    {
      columns: [
        { _id: 'a', field: 'name', title: 'Name', width: 150, minWidth: 60 },
        { _id: 'b', field: 'id', title: 'Id', width: 120, minWidth: 80 },
        { _id: 'c', field: 'rest', title: 'Rest' },
      ],
      currentData: named('a'),
    },
    { heard: ['column-resize', 'local-sorted'] },
  )
  const edge = () => {
    const { right, top } = host.querySelector('th')!.getBoundingClientRect()
    // The edge is taken hold of 3 px inside the first header, and is measured anew for each drag
    // because the last one moved it.
    return { x: right - 3, y: top + 10 }
  }
  const widths = () => [...host.querySelectorAll('td')].map(cell => cell.offsetWidth)
  const moveEdge = async (by: number) => {
    const { x, y } = edge()
    await drag({ x, y }, { x: x + by, y })
    return widths()
  }
  // b can give only 40 of the 60 px, from 120 down to its minimum of 80, so a stops at 190.
  expect(await moveEdge(60)).toEqual([190, 80, 330])
  // a gives 130 of the 150 px, from 190 down to 60, and b takes them: 80 + 130 = 210.
  expect(await moveEdge(-150)).toEqual([60, 210, 330])
  expect(await moveEdge(0)).toEqual([60, 210, 330])
  // One event for each of the three drags, even the one by 0, and no sorting from the clicks that
  // end them.
  expect(emitted.map(([name]) => name)).toEqual(Array(3).fill('column-resize'))
  expect(table.colsData).toMatchObject({ a: '60', b: '210' })
})

it('puts a column beside the one that it is dropped on', async () => {
  const { host, emitted, props } = await showTable(
    {
      columns: ['a', 'b', 'c'].map(field => ({ field, title: field, width: 200 })),
      currentData: named('x'),
      columnMoveable: true,
      selectionMode: 'checkbox',
    },
    { heard: ['update:columns', 'local-sorted'] },
  )
  const cell = (title: string) =>
    [...host.querySelectorAll('th')].find(header => header.textContent === title)!
  const dragOnto = async (title: string, target: string, across: number) => {
    emitted.length = 0
    await drag(at(cell(title), 0.3), at(cell(title), 0.5), at(cell(target), across))
    const moved = emitted[0]?.[1] as readonly TableColumn[]
    // The table only hands out the new columns. They take effect once the owner passes them back,
    // and the next drag starts from them.
    props.columns = moved
    await settle()
    return moved.map(({ field }) => field).join('')
  }
  expect(await dragOnto('a', 'c', 0.2)).toBe('bac')
  expect(await dragOnto('b', 'c', 0.7)).toBe('acb')
  // The empty title finds a header that belongs to none of the three columns; b comes first when
  // dropped there.
  expect(await dragOnto('b', '', 0.5)).toBe('bac')
  expect(document.querySelector('.col-moveable-indicator')).toBeNull()
})

it('puts rows above or below the one that they are dropped on, in their order', async () => {
  const { row, emitted, cells, table } = await showTable(
    {
      columns: columns(),
      currentData: numbered(12),
      isDraggable: true,
      multipleSelected: true,
    },
    { heard: ['drop', 'reorder'] },
  )
  await drag(at(row(4), 0.5), at(row(5), 0.5), at(row(7), 0.5, 0.8))
  expect(cells().join(' ')).toBe('0 1 2 3 5 6 7 4 8 9 10 11')

  const rows = numbered(12)
  table.setData(rows)
  await settle()
  // Selected out of order, yet the rows move as 2, 8, 9, while the event lists their indexes
  // backwards.
  table.selectRows([9, 2])
  // The last row may lie below the view.
  table.selectRows([8])
  emitted.length = 0
  await drag(at(row(2), 0.5), at(row(3), 0.5), at(row(0), 0.5, 0.2))
  expect(cells().join(' ')).toBe('2 8 9 0 1 3 4 5 6 7 10 11')
  const [[, dropped], [, reordered]] = emitted as [[string, unknown], [string, TableRow[]]]
  expect(dropped).toMatchObject({ draggableStates: { draggingIndexes: [9, 8, 2] } })
  expect(reordered.length).toBe(12)
  expect(table.selectIndexes.size).toBe(0)
})

it('keeps the rows that a filter hides when those that show are moved', async () => {
  const { row, cells, table } = await showTable({
    columns: columns(),
    currentData: numbered(6),
    isDraggable: true,
    // Reads `table` only when it is called, which must not be before `showTable` has resolved.
    onFilter: () => table.rowList.filter((_, i) => i % 2 === 0),
  })
  await table.takeFilterStep({})
  await settle()
  expect(cells()).toEqual(['0', '2', '4'])
  await drag(at(row(0), 0.5), at(row(1), 0.5), at(row(2), 0.5, 0.8))
  expect(cells()).toEqual(['2', '4', '0'])
  await table.clearFilter()
  await settle()
  // 0 follows 4 in the full list too, and the hidden 1, 3 and 5 keep their order.
  expect(cells()).toEqual(['1', '2', '3', '4', '0', '5'])
})

it('reorders nothing when the drop is elsewhere', async () => {
  const { row, cells, emitted } = await showTable(
    { columns: columns(), currentData: numbered(3), isDraggable: true },
    { heard: ['drop'] },
  )
  const outside = document.body.appendChild(document.createElement('div'))
  outside.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 40px; height: 40px'
  // Passes over row 2 first, so that a landing place is noted and has to be forgotten on the way
  // out.
  await drag(at(row(0), 0.5), at(row(2), 0.5, 0.8), at(outside, 0.5))
  outside.remove()
  expect([cells(), emitted]).toEqual([['0', '1', '2'], []])
})

it('lands in rows that take others, and beside them at their very edges', async () => {
  const { table } = await showTable({
    columns: columns(),
    currentData: [...numbered(2), { id: 9, name: 'fixed', _rowInfo: { draggable: false } }],
    isDraggable: { allowRowDrop: true },
  })
  const typeAt = (index: number, y: number) =>
    insertTypeAt({ y, height: 29 }, table.landingRules(index))
  // With a height of 29, 2 is less than 3 and 27 is more than 26, so both land beside the row; 15
  // lies between.
  const types = [2, 15, 27].map(y => typeAt(1, y))
  expect(types).toEqual(['INSERT_TOP', 'INSERT_INNER', 'INSERT_BOTTOM'])
  expect(typeAt(2, 15)).toBe('INSERT_UNKNOWN')
})

it('drags the row that was taken hold of, whatever is selected, and drops no rows that have gone', async () => {
  const rows = () => {
    const made = numbered(5)
    Object.assign(made[3]!, { _rowInfo: { unselectable: true } })
    return made
  }
  const { row, cells, table, props, emitted } = await showTable(
    { columns: columns(), currentData: rows(), isDraggable: true, multipleSelected: true },
    { heard: ['drop'] },
  )
  table.selectRows([1, 2])
  // Row 3 can't be selected, so it moves without 1 and 2, which are.
  await drag(at(row(3), 0.5), at(row(2), 0.5), at(row(0), 0.5, 0.2))
  expect(cells().join('')).toBe('30124')

  const start = at(row(4), 0.5)
  const end = at(row(0), 0.5, 0.2)
  emitted.length = 0
  // New rows come while the pointer is on its way.
  const stop = watchDrag(table, () => {
    // Row 4, which is being dragged, is missing from the new list, while row 0 at the end of the
    // way is still there.
    props.currentData = rows().slice(0, 2)
  })
  await drag(start, at(row(2), 0.5), end)
  stop()
  expect([cells().join(''), emitted]).toEqual(['01', []])
})
