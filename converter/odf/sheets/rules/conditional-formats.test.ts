import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { noShift } from './condition.ts'
import { writeStyleFormats } from './conditional-formats.ts'

it.each([
  ['cell-content()>5', 1],
  ['cell-content-text-length()>5', 0],
  ['cell-content-text-length-is-between(1;5)', 0],
])('takes no length of a text for its value: %s gives %i rules', (condition, count) => {
  const map = { 'style:condition': condition, 'style:apply-style-name': 'Red' }
  const style = makeElement('style:style', {}, [makeElement('style:map', map)])
  expect(
    writeStyleFormats(
      style,
      'A1',
      () => 0,
      () => noShift,
    ),
  ).toHaveLength(count)
})
