/*
 * Mounts whole tables with `mobileBreakpoint` set and checks their cards: what a press on the
 * header or a field emits, whether folding outlasts virtual scrolling, and how the arrow works and
 * is named.
 */
import { expect, it, vi } from 'vitest'
import { click, named, settle, showTable } from '../testing/show-table.tsx'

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
  // Two values for two columns: the pivot column heads the card and is also repeated among its
  // fields.
  await vi.waitFor(() => expect(card!.querySelectorAll('.mobile-value').length).toBe(2))
  expect(emitted).toEqual([])
  click(card!.querySelector('.mobile-value')!)
  expect(emitted).toEqual([['on-rowclick', { index: 0, row: expect.objectContaining({ id: 1 }) }]])
})

it('keeps a card unfolded that is scrolled away and back', async () => {
  const { host, table } = await showTable({
    columns: [{ field: 'name', pivot: true }, { field: 'id' }],
    currentData: named(...Array.from({ length: 200 }, (_, i) => `row ${i}`)),
    mobileBreakpoint: true,
    virtualScroll: true,
  })
  // Looks for a value in any card, so `false` after scrolling also shows that no other card took
  // over the unfolded state.
  const isUnfolded = () => host.querySelector('.mobile-value') !== null
  click(host.querySelector('.header-wrapper')!)
  await settle()
  const seen = [isUnfolded()]
  // At 4000 px the first of the 200 cards is no longer drawn; back at 0 it has to be unfolded
  // without another click.
  for (const top of [4000, 0]) {
    table.scrollbar()!.setScroll(undefined, top)
    await settle()
    await settle()
    seen.push(isUnfolded())
  }
  expect(seen).toEqual([true, false, true])
})

it('unfolds a card whose heading is empty, and names its arrow by what the heading shows', async () => {
  const { host } = await showTable({
    columns: [{ field: 'name', pivot: true, fn: () => undefined }, { field: 'id' }],
    currentData: named('a'),
    mobileBreakpoint: true,
  })
  // `fn` returns undefined, so the heading has no text, yet the arrow must be there to press.
  click(host.querySelector('.header-expand-arrow')!)
  await settle()
  expect(host.querySelectorAll('.mobile-value').length).toBe(2)
  const other = await showTable(
    { columns: [{ field: 'id' }], currentData: named('a'), mobileBreakpoint: true },
    { slots: { 'mobile-header': ({ row }: { row: { name: string } }) => `File ${row.name}` } },
  )
  expect(other.host.querySelector('.header-expand-arrow')).toHaveAccessibleName('File a')
})
