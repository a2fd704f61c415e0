/*
 * Runs checkboxes, radios and groups in a real browser, so that focus, keys and change events are
 * the browser's own. Handlers push what they hear into the shared `emitted` list, which is emptied
 * before each test. Several tests leave the bound value alone on purpose, to show that the
 * controls only ask for a change and the owner makes it.
 */
import { beforeEach, expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { Checkbox } from './checkbox.tsx'
import { Radio, type RadioValue } from './radio.tsx'
import { RadioGroup } from './radio-group.tsx'

const emitted: unknown[] = []
beforeEach(() => {
  emitted.length = 0
})
const record = (value: unknown) => emitted.push(value)

it('toggles a checkbox once for a click and for a key, and leaves its state to its owner', async () => {
  mount(() => (
    <Checkbox modelValue={false} indeterminate onUpdate:modelValue={record}>
      {{ default: () => 'All' }}
    </Checkbox>
  ))
  await userEvent.click(page.getByText('All'))
  // The click has moved the focus from the wrapper to the input, so the blank reaches it as a key.
  // The owner has changed nothing, and the checkbox is still indeterminate: it asks for true
  // again, not for false.
  await userEvent.keyboard(' ')
  expect(emitted).toEqual([true, true])
  await expect.element(page.getByRole('checkbox', { name: 'All' })).not.toBeChecked()
})

it('keeps the clicks of a checkbox from the row around it', async () => {
  const host = mount(() => (
    // biome-ignore lint/a11y/noStaticElementInteractions: a row that counts its clicks
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div onClick={() => record('row')}>
      <Checkbox disabled stopPropagation />
    </div>
  ))
  // The event is held back before `disabled` is looked at, so even a disabled checkbox keeps the
  // click from the row.
  host.querySelector<HTMLElement>('.v-checkbox-wrapper')!.click()
  expect(emitted).toEqual([])
})

it('moves the choice of a group by key, and enters a group without a choice by Tab', async () => {
  const value = ref<RadioValue>('')
  const choose = (next: RadioValue) => {
    value.value = next
  }
  const data = [
    { value: 1, text: 'One' },
    { value: 2, text: 'Two', disabled: true },
    { value: 3, text: 'Three' },
  ]
  mount(() => <RadioGroup data={data} modelValue={value.value} onUpdate:modelValue={choose} />)
  await userEvent.keyboard('{Tab} ')
  expect(value.value).toBe(1)
  // The browser skips the disabled 2, so one step leads from 1 to 3.
  await userEvent.keyboard('{ArrowDown}')
  expect(value.value).toBe(3)
  // Values are compared strictly: the text '1' isn't the number 1, and no radio is checked.
  value.value = '1'
  await nextTick()
  expect(document.querySelector('.checked')).toBeNull()
})

it('leaves a choice by key to the owner', async () => {
  const data = [{ value: 1 }, { value: 2 }]
  mount(() => <RadioGroup data={data} modelValue={1} onChange={record} />)
  await userEvent.keyboard('{Tab}{ArrowDown}')
  expect(emitted).toEqual([2])
  const radios = [...document.querySelectorAll('input')]
  expect(radios.map(({ checked }) => checked)).toEqual([true, false])
})

it('asks the group about every radio in it', async () => {
  mount(() => (
    <RadioGroup modelValue="a" disabled onChange={record}>
      {{ default: () => [<Radio value="a">{{ default: () => 'A' }}</Radio>, <Radio value="b" />] }}
    </RadioGroup>
  ))
  // Neither radio has `disabled` or `modelValue` of its own; both answers come from the group.
  const [first, second] = document.querySelectorAll<HTMLElement>('.v-radio-wrapper')
  second!.click()
  expect(first!.className).toContain('checked')
  expect(emitted).toEqual([])
})

it('names radios, and a group without a label by what is chosen', async () => {
  const data = [
    { value: 1, text: 'Oslo' },
    { value: 'New York', text: 'New York' },
  ]
  mount(() => <RadioGroup name="city" data={data} modelValue={1} />)
  const group = page.getByRole('radiogroup', { name: 'Oslo' })
  await expect.element(group).toHaveAttribute('aria-labelledby', 'city-1')
  await expect.element(page.getByRole('radio', { name: 'New York' })).toBeInTheDocument()
})
