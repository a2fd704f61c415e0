import { expect, it, vi } from 'vitest'
import { officeWorker } from '#om/office/worker-client.ts'
import { makePdf } from '#om/pdf/testing/make-pdf.ts'
import { showPdf as show, stateIs, viewer } from '#om/pdf/testing/open-pdf.ts'
import { clearItemCache } from '#om/shell/items/item-cache.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
// Loaded with the test, so that files open at once.
import '#office/layout/viewer/document-entry.ts'
import '#om/docx/module.ts'
import '#om/markdown/module.ts'
import '#om/xlsx/module.ts'

const pdf = await makePdf({ pages: [{ lines: ['Hello'] }] })
const rtf = '{\\rtf1 Hello}'
const program = `MZ${'\0\x01\x02'.repeat(100)}`
const { SUCCESS, FAIL } = ItemState

it.each([
  ['a PDF', 'a.md', pdf, ItemType.PDF, SUCCESS],
  ['a PDF', 'a.docx', pdf, ItemType.PDF, SUCCESS],
  ['a PDF', 'a.csv', pdf, ItemType.PDF, SUCCESS],
  ['a rich text', 'a.md', rtf, ItemType.DOCX, SUCCESS],
  ['a program', 'a.md', program, ItemType.MARKDOWN, FAIL],
  [
    'a text with colours for the terminal',
    'a.md',
    '\x1b[32mok\x1b[0m\n',
    ItemType.MARKDOWN,
    SUCCESS,
  ],
])('shows %s named %s as what it is', async (_kind, name, content, type, state) => {
  show(new File([content], name))
  await stateIs(state)
  const item = viewer.getActiveItem()!
  expect([item.getType(), item.getFileName()]).toEqual([type, name])
})

it('shows a misnamed file also when its item expires whenever it is read', async () => {
  const parse = officeWorker.parse.bind(officeWorker)
  vi.spyOn(officeWorker, 'parse').mockImplementation((...request) => {
    clearItemCache()
    return parse(...request)
  })
  show(new File([rtf], 'a.xlsx'))
  await stateIs(SUCCESS)
  expect(viewer.getActiveItem()!.getType()).toBe(ItemType.DOCX)
  vi.restoreAllMocks()
})
