import { expect, it } from 'vitest'
import { type Component, h, nextTick, ref } from 'vue'
import { ScheduleField } from './controls/dates/schedule/schedule-field.tsx'
import { OtpInput } from './controls/one-time-code/otp-input.tsx'
import { mount } from './core/testing/mount.ts'
import { SemanticSearch } from './forms/query-search/semantic-search.tsx'

it.each<[string, Component, unknown]>([
  ['code', OtpInput, '12'],
  ['schedule', ScheduleField, [1]],
  ['search', SemanticSearch, []],
])('a %s is emptied with null, too', async (_, field, value) => {
  const errors: unknown[] = []
  const shown = ref(value)
  const root = mount(
    () => h(field, { modelValue: shown.value }),
    app => {
      app.config.errorHandler = error => errors.push(error)
    },
  )
  const show = async (given: unknown) => {
    shown.value = given
    await nextTick()
    return [...root.querySelectorAll('input')].map(({ value }) => value).join() + root.textContent
  }
  const empty = await show(undefined)
  await show(value)
  expect([await show(null), errors]).toEqual([empty, []])
})
