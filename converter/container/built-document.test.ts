/*
 * Checks that headers with equal content, added through `addPageTextOfBody`, are all traced to the
 * first of them, and quickly even when there are very many.
 */
import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { loadReadersOfEmbedded } from '../docx/embedded/read-embedded.ts'
import { DecorationParts } from '../docx/sections/decoration-parts.ts'
import { BuiltDocument } from './built-document.ts'
import { ReadingBudget } from './reading-budget.ts'

it('is read at once with thousands of headers, which share the links of the text', () => {
  const open = (count: number) => {
    const file = new BuiltDocument(new ReadingBudget())
    // Each call stores a part under a new name, but they all share the body's one map of
    // relationships.
    const ids = Array.from({ length: count }, () => file.addPageTextOfBody('header', []))
    // Nothing has to load for these, so it is done at the end of the call.
    void loadReadersOfEmbedded(file)
    const parts = new DecorationParts(file, file.mainPart)
    expect(new Set(ids.map(id => parts.firstLike(id)))).toEqual(new Set([ids[0]]))
  }
  expect(timeAtOnce(1000, open)).toBeLessThan(5)
})
