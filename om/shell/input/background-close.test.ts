/*
 * Sends real pointer input to a padded element and counts the close events that reach the bus. The
 * element, the bus and the counter are shared by the tests, so the counter and the settings are
 * reset before each one.
 */
import { afterAll, beforeEach, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { useConfigStore } from '../stores/config.ts'
import { createEventBus } from '../viewer/event-bus.ts'
import { bindBackgroundClose } from './background-close.ts'

const background = document.createElement('div')
background.style.cssText = 'width: 300px; height: 200px; padding: 50px'
const content = document.createElement('p')
content.textContent = 'some text'
background.append(content)
document.body.append(background)

const bus = createEventBus()
let closes = 0
bus.on('close', () => {
  closes += 1
})
bindBackgroundClose(background, bus)

/**
 * 10 px from the top left lies within the 50 px padding, so the click's target is the background
 * and not the paragraph.
 */
const corner = { position: { x: 10, y: 10 } }

beforeEach(() => {
  closes = 0
  useConfigStore().init({ rootEl: document.body, preventClose: false })
})

afterAll(() => {
  background.remove()
  useConfigStore().init({ rootEl: document.body, preventClose: false })
})

it('closes on a click beside the content only', async () => {
  await userEvent.click(content)
  // The right button is turned down although it hits the background, as only button 0 counts.
  await userEvent.click(background, { ...corner, button: 'right' })
  expect(closes).toBe(0)
  await userEvent.click(background, corner)
  expect(closes).toBe(1)
})

it('does not close when a text selection ends on the background', async () => {
  // The press lands on the paragraph, so no press is remembered and the click that follows is
  // ignored.
  await userEvent.dragAndDrop(content, background, { targetPosition: corner.position })
  expect(closes).toBe(0)
})

it('heeds settings that came after it was bound', async () => {
  useConfigStore().init({ rootEl: document.body, preventClose: true })
  await userEvent.click(background, corner)
  expect(closes).toBe(0)
})
