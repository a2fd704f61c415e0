/*
 * Checks `own` with a key the record has and one it only inherits.
 */
import { expect, it } from 'vitest'
import { own } from '#common/own.ts'

it('does not find inherited members', () => {
  expect(own({ docx: 1 }, 'docx')).toBe(1)
  expect(own<unknown>({ docx: 1 }, 'constructor')).toBeUndefined()
})
