/*
 * Checks the sliding transition and the fieldset in a real browser, since both depend on measured
 * heights, computed styles and focus. The two tests of the transition look at the inline styles it
 * sets while it runs and at what is left of them afterwards.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref, vShow, withDirectives } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { Fieldset } from './fieldset.tsx'
import { SlideUpDownTransition } from './slide-up-down-transition.tsx'

it('gives an element its own paddings back, though it was folded while it unfolded', async () => {
  const isOpen = ref(false)
  const done = vi.fn()
  const box = () =>
    withDirectives(<div class="slid" style="padding: 10px 0; overflow: auto; height: 40px" />, [
      [vShow, isOpen.value],
    ])
  const host = mount(() => (
    <SlideUpDownTransition onAfterEnter={done}>{{ default: box }}</SlideUpDownTransition>
  ))
  const element = host.querySelector<HTMLElement>('.slid')!
  // Each change comes 40 ms after the last, to catch the slide before it ends. The last one opens
  // the box, so it must finish with its own styles.
  for (const open of [true, false, true]) {
    isOpen.value = open
    await nextTick()
    await new Promise(resolve => setTimeout(resolve, 40))
  }
  await vi.waitFor(() => {
    expect(done).toHaveBeenCalled()
    const { paddingTop, overflow, maxHeight } = getComputedStyle(element)
    expect([paddingTop, overflow, maxHeight]).toEqual(['10px', 'auto', 'none'])
    // Nothing that was noted on the element during the slide may stay behind as a data attribute.
    expect({ ...element.dataset }).toEqual({})
  })
})

it('folds part of a form by key and by click, and shows a title without its scripts', async () => {
  const told: unknown[] = []
  const title = { format: 'html' as const, text: '<b>Size</b><img src=x onerror="alert(1)">' }
  const host = mount(() => (
    <Fieldset
      title={title}
      onHeaderClick={() => told.push('click')}
      onCollapsestatechange={state => told.push(state)}
    >
      {{ default: () => 'fields' }}
    </Fieldset>
  ))
  expect(host.querySelector('[onerror]')).toBeNull()
  await userEvent.click(page.getByText('Size'))
  await userEvent.keyboard('{Tab}')
  host.querySelector<HTMLElement>('.v-fieldset')!.focus()
  await userEvent.keyboard('{Enter}')
  // The click on the title tells of itself and then of the folded state, true. Enter only adds the
  // new state, false.
  expect(told).toEqual(['click', true, false])
})

it('opens to the whole height of what it shows, with its paddings', async () => {
  const isOpen = ref(false)
  const box = () =>
    isOpen.value ? [<div style="box-sizing: border-box; padding: 10px 0">{'Text'}</div>] : []
  let limit = 0
  // Reads the limit as the box enters, while the slide still has it in the inline style.
  const read = (element: HTMLElement) => {
    limit = Number.parseFloat(element.style.maxHeight)
  }
  const host = mount(() => (
    <SlideUpDownTransition onEnter={read}>{{ default: box }}</SlideUpDownTransition>
  ))
  isOpen.value = true
  await vi.waitFor(() => expect(limit).toBeGreaterThan(0))
  await vi.waitFor(() => expect(host.querySelector('div')!.style.maxHeight).toBe(''))
  // Compared only after the limit is gone, when the box has its natural height. With 0 digits, the
  // two may differ by less than half a pixel.
  expect(limit).toBeCloseTo(host.querySelector('div')!.offsetHeight, 0)
})
