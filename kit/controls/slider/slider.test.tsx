/*
 * Drives a mounted `Slider` with mouse events, typing and keys, and checks which numbers it tells
 * its owner. `showSlider` plays an owner that agrees: each emitted number is recorded and goes
 * back in as `modelValue`, where the next key or typed text starts. The last test mounts the
 * slider with a fixed value instead, as an owner that refuses.
 */
import { expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { nextTick, reactive, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { Slider } from './slider.tsx'

function showSlider(start: number, props: { min: number; max: number; [name: string]: unknown }) {
  const value = ref(start)
  const emitted: number[] = []
  const listeners = {
    'onUpdate:modelValue': (next: number) => {
      emitted.push(next)
      value.value = next
    },
  }
  const host = mount(() => <Slider {...props} {...listeners} modelValue={value.value} />)
  const track = host.querySelector<HTMLElement>('.v-slider-line')!
  // Counts from the left edge; a share above 1 lies beyond the track's end.
  const at = (share: number) => {
    const { left, width, top } = track.getBoundingClientRect()
    return { clientX: left + share * width, clientY: top + 8, bubbles: true }
  }
  return { host, track, at, emitted }
}

// A press counts from `min`, so the start of 12 plays no part. 0.44 of 0 to 100 is 4.4 steps of 10
// and rounds to 40, while 4.6 steps round to 50. Plain 3 * 0.1 would give 0.30000000000000004.
it.each([
  { min: 0, max: 100, step: 10, press: 0.44, value: 40 },
  { min: 0, max: 100, step: 10, press: 0.46, value: 50 },
  { min: 10, max: 20, step: 1, press: 0.5, value: 15 },
  { min: 10, max: 20, step: 1, press: 0, value: 10 },
  { min: 0, max: 1, step: 0.1, press: 0.3, value: 0.3 },
  { min: 0, max: 100, step: 0, press: 0.3, value: 30 },
  { min: 0, max: 1, step: 0, press: 0.3, value: 0.3 },
])('sets $value for a press at $press from $min to $max', ({ press, value, ...limits }) => {
  const { track, at, emitted } = showSlider(12, limits)
  track.dispatchEvent(new MouseEvent('mousedown', at(press)))
  document.documentElement.dispatchEvent(new MouseEvent('mouseup'))
  expect(emitted).toEqual([value])
})

it('tells screen readers what it is for, also at its field', () => {
  const { host } = showSlider(12, { min: 0, max: 100, withInput: true, 'aria-label': 'Volume' })
  const named = host.querySelectorAll('[role=slider][aria-label=Volume], input[aria-label=Volume]')
  expect(named).toHaveLength(2)
})

it('follows the thumb and stops at the end', async () => {
  const { host, at, emitted } = showSlider(40, { min: 0, max: 100, step: 10 })
  const move = async (share: number) => {
    document.documentElement.dispatchEvent(new MouseEvent('mousemove', at(share)))
    // Work that a move has put off until the next frame is done before another event follows.
    await new Promise(requestAnimationFrame)
  }
  host.querySelector('.v-slider-thumb')!.dispatchEvent(new MouseEvent('mousedown', at(0.4)))
  await move(0.66)
  await move(9)
  document.documentElement.dispatchEvent(new MouseEvent('mouseup'))
  await move(0)
  // From 0.4 to 0.66 the thumb goes 26, which rounds to 30 and is added to 40. The move to 9 is
  // clamped to 100, and the one after the release tells nothing.
  expect(emitted).toEqual([70, 100])
})

it('stands still once it is disabled, under a finger that goes on, too', async () => {
  // Reactive, so that setting `disabled` reaches the mounted slider during the drag.
  const props = reactive({ min: 0, max: 100, disabled: false })
  const { host, at, emitted } = showSlider(40, props)
  host.querySelector('.v-slider-thumb')!.dispatchEvent(new MouseEvent('mousedown', at(0.4)))
  props.disabled = true
  await nextTick()
  document.documentElement.dispatchEvent(new MouseEvent('mousemove', at(0.9)))
  document.documentElement.dispatchEvent(new MouseEvent('mouseup'))
  expect(emitted).toEqual([])
})

it('moves the thumb with what is typed, and leaves only what is allowed in the field', async () => {
  const { host, emitted } = showSlider(100, { min: 0, max: 100, step: 5, withInput: true })
  const field = host.querySelector('input')!
  await userEvent.fill(field, '37')
  expect(host.querySelector('[role=slider]')!.ariaValueNow).toBe('37')
  expect(emitted).toEqual([])
  // Typing has changed only what is shown. Enter rounds 37, which is 7.4 steps of 5, to 35.
  await userEvent.keyboard('{Enter}')
  expect([emitted, field.value]).toEqual([[35], '35'])
  await userEvent.fill(field, '250')
  await userEvent.keyboard('{Enter}')
  expect([emitted.at(-1), field.value]).toEqual([100, '100'])
})

it('takes any number in its field where it has no steps, and moves by key', async () => {
  const { host, emitted } = showSlider(0, { min: 0, max: 1, step: 0, withInput: true })
  await userEvent.fill(host.querySelector('input')!, '0.1234')
  await userEvent.keyboard('{Enter}')
  host.querySelector<HTMLElement>('.v-slider-thumb')!.focus()
  await userEvent.keyboard('{ArrowRight}')
  // The key adds 0.01, the power of ten nearest to 1 divided by the track's width, as long as that
  // is about 32 to 316 px. Leaving the field commits 0.1234 again, hence only the first and last
  // numbers count.
  expect([emitted[0], emitted.at(-1)]).toEqual([0.1234, 0.1334])
})

it('keeps a value between two steps when its field is only passed through', async () => {
  const { host, emitted } = showSlider(37, { min: 0, max: 100, step: 5, withInput: true })
  const field = host.querySelector('input')!
  field.focus()
  field.blur()
  await nextTick()
  // Leaving the field emits the unchanged 37, not the 35 it would round to.
  expect([emitted, field.value]).toEqual([[37], '37'])
})

it.each([
  ['what is no number', 'abc', 40],
  ['what its owner refuses', '70', 70],
])('does not keep %s in its field', async (_, text, told) => {
  const emitted: number[] = []
  const listeners = { 'onUpdate:modelValue': (next: number) => emitted.push(next) }
  // Takes the place of the default type `number`, in which the browser would not keep `abc`.
  const field = { type: 'text' }
  const host = mount(() => (
    <Slider min={0} max={100} withInput={field} modelValue={40} {...listeners} />
  ))
  const input = host.querySelector('input')!
  await userEvent.fill(input, text)
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => input.value).toBe('40')
  expect(emitted).toEqual([told])
})
