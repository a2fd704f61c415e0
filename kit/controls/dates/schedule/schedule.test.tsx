/*
 * Drives a mounted schedule table with clicks and native mouse events, and reads the result from
 * the text it emits, where a slot painted with the second option is a 1. `showTable` plays the
 * owner: it keeps the text in a ref and hands it back as the value. One test calls `paint`
 * directly, for slots of half an hour.
 */
import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { ScheduleTable } from './schedule-table.tsx'
import { columnsOf, paint } from './schedule-text.ts'

const options = [{ color: 'green' }, { color: 'red' }]

/** Where the text has a 1 */
const painted = (text: string) =>
  [...text].flatMap((digit, index) => (digit === '1' ? [index] : []))

function showTable() {
  const text = ref('')
  const onUpdate = { 'onUpdate:modelValue': (next: string) => Object.assign(text, { value: next }) }
  // An empty text is shown as 168 zeros, 7 days of 24 slots, so a slot's index is day * 24 + hour.
  const host = mount(() => (
    <ScheduleTable options={options} {...onUpdate} modelValue={text.value || '0'.repeat(168)} />
  ))
  // Chooses option 1, so that painting writes the digit that `painted` looks for.
  host.querySelectorAll<HTMLElement>('.v-schedule-btn-icon')[1]!.click()
  const find = (selector: string) => host.querySelector<HTMLElement>(selector)!
  const press = (type: string, element: EventTarget) =>
    element.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }))
  return { text, find, press }
}

it('paints a day, an hour of every day, or everything by their headers', () => {
  const { text, find } = showTable()
  find('th[day="1"]').click()
  expect(painted(text.value)).toEqual(Array.from({ length: 24 }, (_, hour) => 24 + hour))
  text.value = ''
  find('th[hour="9"]').click()
  expect(painted(text.value).filter(index => index % 24 === 9)).toHaveLength(7)
  find('.select-all-cell').click()
  expect(text.value).toBe('1'.repeat(168))
})

it('paints the rectangle of a drag in any direction, even if it ends elsewhere', () => {
  const { text, find, press } = showTable()
  press('mousedown', find('td[day="2"][hour="10"]'))
  press('mousemove', find('td[day="1"][hour="8"]'))
  press('mouseup', document)
  // Days 1 and 2, hours 8 to 10: 24 + 8 = 32 to 34, and 48 + 8 = 56 to 58.
  expect(painted(text.value)).toEqual([32, 33, 34, 56, 57, 58])
  // The drag has ended, so a move without a new press must leave these six slots alone.
  press('mousemove', find('td[day="6"][hour="8"]'))
  press('mouseup', document)
  expect(painted(text.value)).toHaveLength(6)
})

it('counts days, hours and their parts in the text, and completes a short one', () => {
  // With 48 slots a day, 9:30 is column 19, and its index is 48 + 19 = 67 of 7 * 48 = 336.
  const monday930 = { day: 1, column: 19 }
  const text = paint('0', columnsOf(30), { from: monday930, to: monday930 }, 1)
  expect([text.length, painted(text)]).toEqual([336, [67]])
})

it('draws only the days again that a drag reaches', async () => {
  let drawn = 0
  const counted = {
    get color() {
      drawn += 1
      return 'green'
    },
  }
  const host = mount(() => <ScheduleTable options={[counted]} modelValue={'0'.repeat(168)} />)
  await nextTick()
  // The first drawing reads the color, too. Only reads after the press shall count.
  drawn = 0
  const slot = host.querySelector('td[day="3"][hour="4"]')!
  slot.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await nextTick()
  // Far fewer than the 168 slots of the week, each of which looks several times
  expect(drawn).toBeLessThan(150)
  document.dispatchEvent(new MouseEvent('mouseup'))
})

it('has options edited by the keyboard, too', () => {
  const work = { label: 'Work', editable: { trigger: 'always' as const } }
  const edited: unknown[] = []
  const onEdit = { onEditOption: (option: unknown) => edited.push(option) }
  const host = mount(() => (
    <ScheduleTable options={[work]} {...onEdit} modelValue={'0'.repeat(168)} />
  ))
  // The selector finds the icon only if it is a labelled button that Tab can reach. Otherwise
  // nothing is pressed, and `edited` stays empty.
  const pen = host.querySelector('.v-icon[role="button"][aria-label="Work"][tabindex="0"]')
  pen?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  expect(edited).toEqual([work])
})
