/*
 * Builds small element trees by hand and checks the rules written for them: tests of a text's
 * length must give none, and colour scales must keep the value of an entry as it stands.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { noShift } from './condition.ts'
import { writeListedFormats, writeStyleFormats } from './conditional-formats.ts'

it.each([
  ['cell-content()>5', 1],
  ['cell-content-text-length()>5', 0],
  ['cell-content-text-length-is-between(1;5)', 0],
])('takes no length of a text for its value: %s gives %i rules', (condition, count) => {
  // The style name is needed: without one no condition gives a rule, and the counts of 0 would
  // prove nothing.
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

it.each([
  ['number', '5', '5'],
  ['formula', '[.B1]', '[.B1]'],
])('takes no formula of a colour scale for 0: a %s %s', (type, value, written) => {
  const entry = makeElement('calcext:color-scale-entry', {
    'calcext:type': type,
    'calcext:value': value,
  })
  // Without a target range the rules would be dropped, whatever the scale holds.
  const format = makeElement(
    'calcext:conditional-format',
    { 'calcext:target-range-address': 'Sheet1.A1' },
    [makeElement('calcext:color-scale', {}, [entry])],
  )
  const list = makeElement('calcext:conditional-formats', {}, [format])
  const rules = writeListedFormats(makeElement('table:table', {}, [list]), () => 0)
  expect(rules.join()).toContain(`val="${written}"`)
})
