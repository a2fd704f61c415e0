/*
 * Checks that "select all" still makes a native selection when the deck has no slides, even with
 * growing switched on for the whole selection.
 */
import { expect, it } from 'vitest'
import { defaultPresentationJson } from '../schema/default-presentation.ts'
import { openSlides } from './testing/open-slides.ts'

it('leaves it to the browser to select all of a deck without slides', async () => {
  const json = defaultPresentationJson()
  // Only the slides go; the other parts stay.
  const content = json.content!.map(part =>
    part.type === 'slide_container' ? { ...part, content: [] } : part,
  )
  const doc = { ...json, content }
  await openSlides({ doc, pluginConfigs: { whole_selection: { isGrowing: () => true } } })
  document.execCommand('selectAll')
  expect(getSelection()!.type).toBe('Range')
})
