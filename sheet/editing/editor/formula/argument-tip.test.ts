/*
 * Checks the whole text of the panel that the tip appends to the body, for a name in lower case.
 */
import { expect, it } from 'vitest'
import { ArgumentTip } from './argument-tip.ts'

it('names the kinds of arguments, also of one that may be left out before its comma', () => {
  const tip = new ArgumentTip()
  const panel = document.body.lastElementChild
  tip.setState('sequence', 0)
  expect(panel?.textContent).toBe('SEQUENCE(number, [number], [number], [number])')
  tip.destroy()
})
