/*
 * Checks that a million "<" hold no tag and are searched quickly.
 */
import { expect, it } from 'vitest'
import { findTag } from './find-tag.ts'

it('is soon through with a damaged text in which every letter could begin a tag', () => {
  expect(findTag(new Uint8Array(1_000_000).fill('<'.charCodeAt(0)), 'row')).toBe(-1)
})
