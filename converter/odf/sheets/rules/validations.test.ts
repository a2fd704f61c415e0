/*
 * Checks that writeValidation writes `showDropDown="1"` for a list whose `table:display-list` is
 * "none", and not for "unsorted".
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { noShift } from './condition.ts'
import { writeValidation } from './validations.ts'

it.each([
  ['none', true],
  ['unsorted', false],
])('leaves out the arrow of a list where its author did: %s', (shown, isHidden) => {
  const list = makeElement('table:content-validation', {
    'table:condition': 'of:cell-content-is-in-list("a";"b")',
    'table:display-list': shown,
  })
  // If no rule were written, `written?.` would give undefined and fail both cases.
  const [written] = writeValidation(list, 'A1', () => noShift)
  expect(written?.includes('showDropDown="1"')).toBe(isHidden)
})
