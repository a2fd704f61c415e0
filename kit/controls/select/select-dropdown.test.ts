import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SelectMultilineOption } from './options/multiline-option.tsx'
import { SingleSelect } from './single-select.tsx'
import { rows, showSelect } from './testing/show-select.tsx'

const active = () => document.querySelector('.activated')?.textContent

it('goes from row to row past everything that cannot be chosen, and stays at the ends', async () => {
  const options = [
    '-',
    { label: 'First', value: 1 },
    '-',
    '-',
    { label: 'Only shown', value: 2, selectable: false },
    { label: 'Never shown', value: 3, hide: true },
    { label: 'Last', value: 4 },
    '-',
  ]
  const { field, emitted } = showSelect(SingleSelect, { options })
  await userEvent.click(field())
  expect(rows()).toEqual(['First', 'Only shown', 'Last'])
  expect(document.querySelectorAll('.v-select2-dropdown-divider')).toHaveLength(1)
  await userEvent.click(page.getByText('Only shown'))
  expect([emitted, rows().length]).toEqual([[], 3])
  const reached = []
  for (const key of ['Up', 'Up', 'Down', 'Down']) {
    await userEvent.keyboard(`{Arrow${key}}`)
    reached.push(active())
  }
  expect(reached).toEqual(['First', 'First', 'Last', 'Last'])
})

it('draws the part of a long list in which the choice stands', async () => {
  const options = Array.from({ length: 10_000 }, (_, i) => ({ label: `Row ${i}`, value: i }))
  const { field } = showSelect(SingleSelect, { options, virtualScrollbar: true }, 7000)
  await userEvent.click(field())
  await expect.element(page.getByText('Row 7000', { exact: true })).toBeVisible()
  expect(rows().length).toBeLessThan(40)
  await userEvent.keyboard('{ArrowUp}')
  await vi.waitFor(() => expect(active()).toBe('Row 6999'))
  await expect.element(page.getByText('Row 6999', { exact: true })).toBeVisible()
})

it('says that nothing is found, and that it is searching', async () => {
  const { field } = showSelect(SingleSelect, { options: [], loadingText: 'Wait' })
  await userEvent.click(field())
  await expect.element(page.getByText('search:no_search_result')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  const searching = showSelect(SingleSelect, { options: [], loading: true, loadingText: 'Wait' })
  await userEvent.click(searching.field())
  await expect.element(page.getByText('Wait')).toBeVisible()
})

it('shows rows of the kind that an option asks for', async () => {
  const plan = { label: 'Team', desc: 'For twenty people', useComponent: SelectMultilineOption }
  const options = [
    { ...plan, value: 1, useTick: true },
    { ...plan, value: 2 },
  ]
  const { field } = showSelect(SingleSelect, { options }, 1)
  await userEvent.click(field())
  expect(rows()).toEqual(['TeamFor twenty people', 'TeamFor twenty people'])
  expect(document.querySelectorAll('.tick-icon svg')).toHaveLength(1)
})
