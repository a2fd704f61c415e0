import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it('has rows grow with their text only where they name the least height', async () => {
  const style = (name: string, property: string) =>
    `<style:style style:name="${name}" style:family="table-row"><style:table-row-properties ${property}="1in"/></style:style>`
  const row = (name: string) =>
    `<table:table-row table:style-name="${name}"><table:table-cell><text:p/></table:table-cell></table:table-row>`
  const bytes = makeOdf('text', {
    content: `<table:table>${row('A')}${row('B')}</table:table>`,
    styles: style('A', 'style:row-height') + style('B', 'style:min-row-height'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const part = JSON.stringify(file.readXml('word/document.xml'))
  expect(part.match(/(?<="w:hRule":")\w+/g)).toEqual(['exact', 'atLeast'])
})
