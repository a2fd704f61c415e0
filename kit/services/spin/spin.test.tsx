/*
 * Drives Spin with a fake clock through one short load and one that outlasts the 300 ms delay,
 * checking mask and spinner separately.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import { Spin } from './spin.tsx'

let host: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  host = document.body.appendChild(document.createElement('div'))
})

afterEach(() => {
  host.remove()
  vi.useRealTimers()
})

it('shows mask and spinner only when the loading outlasts the delay', async () => {
  const spinning = ref(false)
  const render = () => (
    <Spin spinning={spinning.value} delay={300} tip="Loading">
      {{ default: () => 'content' }}
    </Spin>
  )
  const app = createApp({ render })
  app.mount(host)
  const turn = async (on: boolean, time: number) => {
    spinning.value = on
    await nextTick()
    await vi.advanceTimersByTimeAsync(time)
  }
  const shown = () => {
    const mask = host.querySelector<HTMLElement>('.v-spin-wrapper-masking')!
    // The mask stays in the DOM and is only hidden, while the spinner isn't rendered at all, hence
    // `undefined`.
    return [mask.style.display !== 'none', host.querySelector('.v-spin')?.textContent]
  }

  await turn(true, 200)
  await turn(false, 50)
  // Turning on again restarts the delay: 549 ms after the first start, but 299 after this one,
  // nothing shows yet; one more millisecond does it.
  await turn(true, 299)
  expect(shown()).toEqual([false, undefined])
  await turn(true, 1)
  expect(shown()).toEqual([true, 'Loading'])
  await turn(false, 0)
  expect(shown()).toEqual([false, undefined])
  app.unmount()
})
