/*
 * Drives a mounted `InputSteppers` by pointer, keys, typing and its menu, and compares the emitted
 * numbers with the text left in the field. `showSteppers` plays an owner that takes each emitted
 * number and passes it back as `modelValue`. Where an owner must keep its value, the test mounts
 * the component itself.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { InputSteppers } from './input-steppers.tsx'

function showSteppers(start: number | null, props: object = {}) {
  const value = ref(start)
  const emitted: number[] = []
  const listeners = {
    'onUpdate:modelValue': (next: number) => {
      emitted.push(next)
      value.value = next
    },
  }
  const host = mount(
    () => <InputSteppers {...props} {...listeners} modelValue={value.value} />,
    app => {
      app.use(AlignManagerPlugin)
    },
  )
  // This order holds for the side buttons, the default. With `controlsType` set to `up-down`, plus
  // is rendered first and the two would be swapped.
  const [minus, plus] = host.querySelectorAll('.input-steppers-icon')
  return { emitted, minus: minus!, plus: plus!, field: host.querySelector('input')! }
}

const press = (type: string, target: EventTarget, button = 0) =>
  target.dispatchEvent(new PointerEvent(type, { bubbles: true, cancelable: true, button }))

it.each([
  { what: 'a short press', time: 100, steps: 1 },
  { what: 'a second', time: 1000, steps: 6 },
  { what: 'the other button', time: 1000, button: 2, steps: 0 },
])('steps for $what: $steps', async ({ time, button, steps }) => {
  vi.useFakeTimers()
  const { plus, emitted } = showSteppers(0)
  press('pointerdown', plus, button)
  // Time passes in slices, because a repeated step starts from `modelValue`, and the last emitted
  // number arrives there only with the next rendering.
  for (let passed = 0; passed < time; passed += 50) {
    vi.advanceTimersByTime(50)
    await nextTick()
  }
  press('pointerup', document)
  // Another second after the release would bring further steps to light if the repeating had not
  // ended.
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  expect(emitted).toEqual(Array.from({ length: steps }, (_, index) => index + 1))
})

// 500 is clamped to `max`, given as a string here. An empty text is no number, so 50 returns
// without being emitted. 12.5 stays, since typed numbers are not rounded to the step.
it.each([
  { text: '500', shown: '100', emitted: [100] },
  { text: '', shown: '50', emitted: [] },
  { text: '12.5', shown: '12.5', emitted: [12.5] },
])('takes "$text" as $shown when the field is left', async ({ text, shown, emitted }) => {
  const steppers = showSteppers(50, { min: 0, max: '100' })
  await userEvent.fill(steppers.field, text)
  steppers.field.blur()
  await nextTick()
  expect([steppers.field.value, steppers.emitted]).toEqual([shown, emitted])
})

it('keeps a number that comes from the clipboard while its menu closes', async () => {
  const { field, emitted } = showSteppers(1, { menu: [{ value: 5, title: 'Five' }] })
  field.focus()
  await nextTick()
  // Set without a key press, as a keydown would already close the menu. The rendering on closing
  // must keep this text and not put back 1.
  field.value = '50'
  field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  press('pointerdown', document.body)
  press('click', document.body)
  await nextTick()
  field.blur()
  expect([emitted, field.value]).toEqual([[50], '50'])
})

it.each([
  { typed: '50', step: 1, value: 51 },
  { typed: '0.1', step: 0.2, value: 0.3 },
  { typed: '10.1', step: -10, value: 0.1 },
  { typed: '10000000000.5', step: 0.01, value: 10000000000.51 },
  { typed: '0.1', step: 1e-7, value: 0.1000001 },
])('steps from $typed, typed and not taken yet, to $value', async ({ typed, step, value }) => {
  const { field, plus, emitted } = showSteppers(1, { step })
  await userEvent.fill(field, typed)
  await userEvent.click(plus)
  // One number only: the typed one is not emitted by itself before the step. Plain addition would
  // make 0.1 and 0.2 into 0.30000000000000004.
  expect([emitted, field.value]).toEqual([[value], String(value)])
})

it('stays empty when a field without a number is only passed through', () => {
  const { field, emitted } = showSteppers(null, { patchNum: (value: number) => value })
  field.focus()
  field.blur()
  expect([emitted, field.value]).toEqual([[], ''])
})

it('steps from nothing to the first number', async () => {
  const { plus, emitted } = showSteppers(null)
  await userEvent.click(plus)
  expect(emitted).toEqual([1])
})

it('asks its owner about a step, which false refuses', async () => {
  // The step from 2 asks for 3, which is odd and refused, so 2 is written back and not emitted.
  const patchNum = (value: number) => (value % 2 ? false : value)
  const { field, emitted } = showSteppers(2, { patchNum })
  field.focus()
  await userEvent.keyboard('{ArrowUp}')
  expect([emitted, field.value]).toEqual([[], '2'])
})

it('asks for the same step again where its owner keeps the value', async () => {
  const asked: number[] = []
  const listeners = { 'onUpdate:modelValue': (next: number) => asked.push(next) }
  const field = mount(() => <InputSteppers modelValue={5} {...listeners} />).querySelector('input')!
  field.focus()
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  field.blur()
  // The second step also asks for 6, not 7: the 6 in the field was not typed, so steps still start
  // from the owner's 5. Leaving the field puts 5 back.
  expect([asked, field.value]).toEqual([[6, 6], '5'])
})

it('offers numbers while it has the focus, and keeps it', async () => {
  const menu = [{ value: 7, title: 'Seven' }]
  const { field, emitted } = showSteppers(1, { menu })
  await userEvent.click(field)
  await expect.element(page.getByText('Seven')).toBeVisible()
  expect(document.activeElement).toBe(field)
  await userEvent.click(page.getByText('Seven'))
  expect(emitted).toEqual([7])
  // Choosing focuses the field again, which opens the menu, so the closing has to come after that.
  await expect.element(page.getByText('Seven')).not.toBeInTheDocument()
})
