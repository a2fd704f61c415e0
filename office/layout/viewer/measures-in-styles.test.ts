/*
 * Compares positions and sizes that the browser gives with the constants and padding getters
 * layout calculates with, so changing only one side fails here. The same paragraph, a letter and a
 * picture, stands in a table cell and in a table of contents.
 */
import { expect, it } from 'vitest'
import { cellBorder, cellPadding, objectBorder } from '#common/text/engine-measures.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { openText } from './testing/open-text.ts'

it('draws cells, pictures and tables of contents as far from the text as layout counts', async () => {
  const picture = { type: 'image', attrs: { file_type: 'image', width: '31px', height: '23px' } }
  const text = { type: 'paragraph', content: [{ type: 'text', text: 'a' }, picture] }
  const row = { type: 'table_row', content: [{ type: 'table_cell', content: [text] }] }
  const table = { type: 'table', attrs: { colgroup: [{ width: 200 }] }, content: [row] }
  const view = openText({
    doc: documentJson([text, table, { type: 'navigation', content: [text] }]),
  })
  await view.nextTick()
  const cell = view.content.querySelector('.orli-o-doc-pm-page td')!
  const letters = cell.querySelector('.orli-o-doc-pm-text')!
  const distance = letters.getBoundingClientRect().left - cell.getBoundingClientRect().left
  // Zero digits accept a difference of less than half a px.
  expect(distance).toBeCloseTo(cellPadding + cellBorder / 2, 0)
  const { width } = cell.querySelector('[orliimg]')!.getBoundingClientRect()
  // The border adds to the 31px on the left and on the right.
  expect(width).toBe(31 + 2 * objectBorder)
  const contents = view.content.querySelector('.orli-o-doc-pm-page nav')!
  // The getters belong to the element around the nav, while the padding is read from the nav
  // itself.
  const around = PmElement.fly(contents.parentElement!)!
  const { paddingTop, paddingLeft } = getComputedStyle(contents)
  expect([paddingTop, paddingLeft]).toEqual([
    `${around.getTopPaddingHeight()}px`,
    `${around.getLeftPaddingWidth()}px`,
  ])
})
