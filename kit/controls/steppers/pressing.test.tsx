/*
 * Checks that a `pressing` directive whose function changes between renderings calls the current
 * one when the button is pressed.
 */
import { expect, it } from 'vitest'
import { nextTick, ref, withDirectives } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { pressing } from './pressing.ts'

it('calls the function of the newest rendering', async () => {
  const heard: string[] = []
  const row = ref('first')
  const host = mount(() => {
    // Read once per rendering, so each function keeps its own text and an outdated one would
    // report `first`.
    const shown = row.value
    return withDirectives(<button type="button">{shown}</button>, [
      [pressing, () => heard.push(shown)],
    ])
  })
  row.value = 'second'
  await nextTick()
  const press = new PointerEvent('pointerdown', { bubbles: true, button: 0 })
  host.querySelector('button')!.dispatchEvent(press)
  document.dispatchEvent(new PointerEvent('pointerup'))
  expect(heard).toEqual(['second'])
})
