import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import { childElement } from '../xml/xml-element.ts'
import { openPlainText } from './open-plain-text.ts'

it('takes over all of a text, however many lines it has', () => {
  const bytes = new TextEncoder().encode('a\n'.repeat(310_000))
  const file = openPlainText(bytes, new ReadingBudget())
  const body = childElement(file.readXml(file.mainPart), 'w:body')
  expect(body?.children.length).toBe(310_000)
})
