import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it('counts paragraphs that are items by themselves, those of each list on their own', async () => {
  const item = (attributes: string) =>
    `<text:numbered-paragraph text:style-name="L" ${attributes}><text:p>x</text:p></text:numbered-paragraph>`
  const items = [
    'text:list-id="a"',
    'text:list-id="b"',
    'text:list-id="a" text:level="2"',
    'text:list-id="b" text:start-value="7"',
    'text:list-id="b"',
  ]
  const bytes = makeOdf('text', {
    content: items.map(item).join(''),
    styles:
      '<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"/></text:list-style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const part = JSON.stringify(file.readXml('word/document.xml'))
  const valuesOf = (name: string) =>
    [...part.matchAll(new RegExp(`"${name}","attributes":{"w:val":"?(\\d+)`, 'g'))].map(
      ([, value]) => value,
    )
  expect([valuesOf('w:numId'), valuesOf('w:ilvl')]).toEqual([
    ['1', '2', '1', '3', '3'],
    ['0', '0', '1', '0', '0'],
  ])
})
