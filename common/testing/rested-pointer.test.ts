/*
 * Runs one body twice: the first run leaves the pointer over a paragraph that fills the page, and
 * the second must still begin unhovered.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextFrames } from './next-frames.ts'

it.each(['first', 'next'])('hovers over nothing when the %s test begins', async () => {
  document.body.innerHTML = '<p style="position: fixed; inset: 0">Everywhere</p>'
  await nextFrames()
  expect(document.querySelector(':hover')).toBeNull()
  await userEvent.hover(page.getByText('Everywhere'))
  expect(document.querySelector('p:hover')).not.toBeNull()
})
