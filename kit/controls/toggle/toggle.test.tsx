/*
 * Mounts switches in a browser page and checks when they emit a change and how they answer to the
 * mouse. The owner passes no new value back, so in the first test the switch stays off even in the
 * row where a change is emitted.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#kit/core/testing/mount.ts'
import { Toggle } from './toggle.tsx'

it.each([
  { what: 'allows it', props: { onBeforeChange: () => Promise.resolve() }, emitted: [true] },
  { what: 'refuses it', props: { onBeforeChange: () => Promise.resolve(false) }, emitted: [] },
  { what: 'fails', props: { onBeforeChange: () => Promise.reject(new Error('no')) }, emitted: [] },
  { what: 'is still loading', props: { loading: true }, emitted: [] },
])('changes by key as its owner says, who $what', async ({ props, emitted }) => {
  // In the row that fails, the switch reports an error, which is kept out of the test's output.
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const seen: boolean[] = []
  const change = { 'onUpdate:modelValue': (next: boolean) => seen.push(next) }
  mount(() => <Toggle {...props} {...change} />)
  await userEvent.keyboard('{Tab} ')
  await vi.waitFor(() => expect(seen).toEqual(emitted))
  await expect.element(page.getByRole('switch')).not.toBeChecked()
  error.mockRestore()
})

it('answers to the mouse only while it can be switched', async () => {
  mount(() => [
    <Toggle aria-label="on" modelValue />,
    <Toggle aria-label="off" modelValue disabled />,
  ])
  const changes: boolean[] = []
  for (const name of ['on', 'off']) {
    const toggle = page.getByRole('switch', { name })
    const track = toggle.element().querySelector('.v-toggle__track')!
    const { backgroundColor } = getComputedStyle(track)
    await userEvent.hover(toggle)
    // The colour may change gradually, so it is compared after the running transitions have ended.
    await Promise.all(track.getAnimations().map(({ finished }) => finished))
    changes.push(getComputedStyle(track).backgroundColor !== backgroundColor)
  }
  expect(changes).toEqual([true, false])
})
