/*
 * Checks the text shown for a chosen option, with partial formats laid over the default one.
 */
import { expect, it } from 'vitest'
import { defaultDisplayTextFormat, displayTextOf } from './display-text.ts'

const berlin = { label: 'Berlin', short: 'B', inGroup: 'de' }
/**
 * As a plain replacement string, "$&" would bring back the matched placeholder; the third row
 * expects it unchanged.
 */
const headers = { de: { label: 'Germany', short: '$&' } }

it.each([
  [{}, berlin, 'Germany:Berlin'],
  [{ group: '{group} / {option}' }, berlin, 'Germany / Berlin'],
  [{ key: 'short' }, berlin, '$&:B'],
  [{}, { ...berlin, inGroup: 'constructor' }, ':Berlin'],
  [{ option: 'City: {option}' }, { label: 'Rome' }, 'City: Rome'],
  [{}, undefined, ''],
])('shows an option as %o says', (format, option, text) => {
  const whole = { ...defaultDisplayTextFormat, ...format }
  expect(displayTextOf(option, whole, 'label', headers)).toBe(text)
})
