/*
 * Runs the date select in a real browser, with a list of one plain option and one range option.
 * The tests follow a range from the calendar to the owner, and the two taps that a finger needs.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { DateSelect } from './date-select.tsx'

/**
 * The range already has its first date, so a single click in the calendar completes it.
 */
const options = [
  { label: 'Any time', value: 'any' },
  { label: 'Between', value: 'range', datePicker: { modelValue: [new Date(2024, 2, 5)] } },
]

async function openList() {
  const value = ref('any')
  const told: unknown[] = []
  const listeners = {
    'onUpdate:modelValue': (next: unknown) => Object.assign(value, { value: next }),
    // Keeps the arguments of each call as a list, so the test sees their order and the number of
    // calls.
    onDatePickerValueChange: (...about: unknown[]) => told.push(about),
  }
  mount(
    () => <DateSelect options={options} {...listeners} modelValue={value.value} />,
    app => {
      app.use(AlignManagerPlugin)
    },
  )
  await userEvent.click(page.getByRole('combobox'))
  return { value, told, row: page.getByRole('option', { name: 'Between' }) }
}

const calendar = page.getByRole('grid')

it('takes a range from the calendar beside an option, in the order of the days', async () => {
  const { value, told, row } = await openList()
  await userEvent.hover(row)
  // Six weeks around March 2024 also show 1 April; the first "1" is 1 March.
  const day = calendar.getByText('1', { exact: true }).first()
  await userEvent.hover(day)
  await expect.element(row).toHaveTextContent('2024-03-01 - 2024-03-05')
  await userEvent.click(day)
  await expect.element(row).not.toBeInTheDocument()
  expect(value.value).toBe('range')
  expect(told).toEqual([['range', [new Date(2024, 2, 1), new Date(2024, 2, 5)]]])
})

it('brings the calendar at the first tap of a finger, and chooses the option at the next', async () => {
  const { value, row } = await openList()
  const tap = async () => {
    const element = row.element() as HTMLElement
    // The press comes before the move, as with a finger: the row must still be inactive at
    // `pointerdown`.
    element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    element.dispatchEvent(new MouseEvent('mousemove', { bubbles: true }))
    await nextTick()
    element.click()
  }
  await tap()
  await expect.element(calendar).toBeVisible()
  expect(value.value).toBe('any')
  await tap()
  expect(value.value).toBe('range')
})
