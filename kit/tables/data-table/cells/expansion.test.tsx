/*
 * Checks that an unfolded cell goes back to automatic height, so that text which grows later still
 * fits.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { Expansion } from './expansion.ts'

it('leaves the height to the content after a change that needs no room', async () => {
  const [expand, text] = [ref(false), ref('short')]
  const host = mount(() => (
    <Expansion active expand={expand.value}>
      {{ default: () => <div style="white-space: pre">{text.value}</div> }}
    </Expansion>
  ))
  const cell = host.firstElementChild as HTMLElement
  // Both states show the same text, so the two measured heights are equal and no transition
  // starts.
  expand.value = true
  await expect.poll(() => cell.style.height).toBe('auto')
  const before = cell.offsetHeight
  text.value = 'two\nlines'
  await expect.poll(() => cell.offsetHeight).toBe(2 * before)
})
