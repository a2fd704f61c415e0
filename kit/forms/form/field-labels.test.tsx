import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref, type VNode } from 'vue'
import { RadioGroup } from '#kit/controls/choice/radio-group.tsx'
import { DatePicker } from '#kit/controls/dates/date-picker.tsx'
import { InputSteppers } from '#kit/controls/steppers/input-steppers.tsx'
import { Toggle } from '#kit/controls/toggle/toggle.tsx'
import { mount } from '#kit/core/testing/mount.ts'
import { FormItem } from './form-item.tsx'

const isOn = ref(false)
const colours = [
  { value: 'red', text: 'Red' },
  { value: 'blue', text: 'Blue' },
]
const toggle = () => (
  <Toggle modelValue={isOn.value} onUpdate:modelValue={(next: boolean) => (isOn.value = next)} />
)

it.each([
  { role: 'textbox', field: () => <DatePicker editable />, focused: 'input' },
  { role: 'spinbutton', field: () => <InputSteppers />, focused: 'input' },
  { role: 'switch', field: toggle, focused: '[role=switch]' },
  {
    role: 'radiogroup',
    field: () => <RadioGroup modelValue="blue" data={colours} />,
    focused: ':checked',
  },
] satisfies { role: string; field: () => VNode; focused: string }[])(
  'a $role has the name of its label, which leads to it',
  async ({ role, field, focused }) => {
    const host = mount(() => <FormItem label="Delivery">{{ default: field }}</FormItem>)
    await expect.element(page.getByRole(role, { name: 'Delivery', exact: true })).toBeVisible()
    await userEvent.click(page.getByText('Delivery'))
    expect(document.activeElement).toBe(host.querySelector(focused))
  },
)

it('has the name of a label that comes later', async () => {
  const label = ref('')
  mount(() => <FormItem label={label.value}>{{ default: toggle }}</FormItem>)
  label.value = 'Delivery'
  await expect.element(page.getByRole('switch', { name: 'Delivery' })).toBeVisible()
})
