/*
 * Runs belongsToControl inside a keydown listener for pairs of element and key, and compares its
 * answer with the table.
 */
import { expect, it } from 'vitest'
import { belongsToControl } from './control-keys.ts'

it.each([
  ['input', ' ', {}, true],
  ['input', 'ArrowLeft', {}, true],
  ['input', 'Escape', {}, false],
  ['input', 'g', { ctrlKey: true }, false],
  ['button', ' ', {}, true],
  ['button', 'ArrowLeft', {}, false],
  ['a', 'Enter', {}, true],
  ['a', ' ', {}, false],
  ['p', ' ', {}, false],
])('in a focused %s, "%s" %o is the control\'s: %s', (tag, key, modifiers, expected) => {
  const element = document.createElement(tag)
  // Stays undefined if the listener never runs, which fails the rows that expect false as well.
  let answer: boolean | undefined
  element.addEventListener('keydown', event => {
    answer = belongsToControl(event)
  })
  // Dispatching gives the event its target, which the function reads.
  element.dispatchEvent(new KeyboardEvent('keydown', { key, ...modifiers }))
  expect(answer).toBe(expected)
})
