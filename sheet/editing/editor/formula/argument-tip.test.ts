import { expect, it } from 'vitest'
import { ArgumentTip } from './argument-tip.ts'

it('names the kinds of arguments, also of one that may be left out before its comma', () => {
  const tip = new ArgumentTip()
  tip.setState('sequence', 0)
  expect(document.querySelector('.formula-syntax-tip')?.textContent).toBe(
    'SEQUENCE(number, [number], [number], [number])',
  )
  tip.destroy()
})
