/*
 * Runs the weekday field in a real browser, with a ref in the place of the parent's model. Each
 * test goes through showField, which mounts the field and hands back the days, the element and a
 * way to click an option by its exact name. The tests cover the text shown, the order in which
 * days come out, and what an empty choice becomes on closing.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { i18nPlugin } from '#kit/services/text/text-plugin.ts'
import { ScheduleField } from './schedule-field.tsx'

async function showField(start: readonly number[], props: object = {}) {
  const days = ref(start)
  // Assigning to the ref's value renders the field again with the new days, as a parent with
  // v-model would.
  const onUpdate = {
    'onUpdate:modelValue': (next: readonly number[]) => Object.assign(days, { value: next }),
  }
  // The field is held back until the language is loaded, so its first render already has the
  // English texts.
  const hasTexts = ref(false)
  const host = mount(
    () => hasTexts.value && <ScheduleField {...props} {...onUpdate} modelValue={days.value} />,
    async app => {
      app.use(AlignManagerPlugin).use(i18nPlugin)
      await app.config.globalProperties.$changeLang?.('enu')
      hasTexts.value = true
    },
  )
  const field = await vi.waitUntil(() => host.querySelector('.schedule-field'))
  const choose = (name: string) => userEvent.click(page.getByRole('option', { name, exact: true }))
  return { days, field, choose }
}

// The doubled 6 still counts as a full week, and days that form no group keep the order given.
it.each([
  { days: [6, 0], text: 'Weekend' },
  { days: [1, 2, 3, 4, 5], text: 'Weekdays' },
  { days: [0, 1, 2, 3, 4, 5, 6, 6], text: 'Daily' },
  { days: [3, 1], text: 'Wed, Mon' },
])('calls $days $text', async ({ days, text }) => {
  const { field } = await showField(days)
  expect(field.textContent).toBe(text)
})

it('takes days in the order of the week, or several at once in place of the others', async () => {
  const { days, field, choose } = await showField([6])
  await userEvent.click(field)
  await choose('Monday')
  expect(days.value).toEqual([1, 6])
  await choose('Weekdays')
  expect(days.value).toEqual([1, 2, 3, 4, 5])
})

it.each([
  { emptyValue: undefined, days: [0, 1, 2, 3, 4, 5, 6] },
  { emptyValue: [1, 2], days: [1, 2] },
  { emptyValue: false, days: [] },
])('makes $days of no choice when its list closes', async ({ emptyValue, days: expected }) => {
  const { days, field } = await showField([], { emptyValue })
  await userEvent.click(field)
  await expect.element(page.getByRole('listbox')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  expect(days.value).toEqual(expected)
})
