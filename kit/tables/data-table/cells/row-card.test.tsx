import { expect, it, vi } from 'vitest'
import { click, named, showTable } from '../testing/show-table.tsx'

it('shows rows as cards that unfold, without taking that for a click on the row', async () => {
  const { host, emitted } = await showTable(
    {
      columns: [
        { field: 'name', title: 'Name', pivot: true },
        { field: 'id', title: 'Id' },
      ],
      currentData: named('a', 'b'),
      selectionMode: 'checkbox',
      mobileBreakpoint: true,
    },
    { heard: ['on-rowclick'] },
  )
  expect(host.querySelector('th')).toBeNull()
  const [card] = host.querySelectorAll('.mobile-row-card-wrapper')
  expect(card!.textContent).toBe('a')
  click(card!.querySelector('.header-wrapper')!)
  await vi.waitFor(() => expect(card!.querySelectorAll('.mobile-value').length).toBe(2))
  expect(emitted).toEqual([])
  click(card!.querySelector('.mobile-value')!)
  expect(emitted).toEqual([['on-rowclick', { index: 0, row: expect.objectContaining({ id: 1 }) }]])
})
