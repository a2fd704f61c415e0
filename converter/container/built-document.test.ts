import { expect, it } from 'vitest'
import { loadReadersOfEmbedded } from '../docx/embedded/read-embedded.ts'
import { DecorationParts } from '../docx/sections/decoration-parts.ts'
import { BuiltDocument } from './built-document.ts'
import { ReadingBudget } from './reading-budget.ts'

it('is read at once with thousands of headers, which share the links of the text', async () => {
  const file = new BuiltDocument(new ReadingBudget())
  const ids = Array.from({ length: 8000 }, () => file.addPageTextOfBody('header', []))
  const start = performance.now()
  await loadReadersOfEmbedded(file)
  const parts = new DecorationParts(file, file.mainPart)
  expect(new Set(ids.map(id => parts.firstLike(id)))).toEqual(new Set([ids[0]]))
  // Going through all links for each header takes half a minute.
  expect(performance.now() - start).toBeLessThan(5000)
})
