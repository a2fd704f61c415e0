/*
 * Shows files whose content doesn't match their name in one viewer and checks which item type ends
 * up with them, and in which state. Each test calls `show`, waits for the state with `stateIs`,
 * and only then reads the active item, since the type may change while the file is being read. The
 * tests share the viewer and the worker, so mocks are put back at the end of the test that sets
 * them.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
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
import '#sheet/grid/engine/sheet-engine.ts'
import '#sheet/grid/grid-plugins.ts'

const pdf = await makePdf({ pages: [{ lines: ['Hello'] }] })
const rtf = '{\\rtf1 Hello}'
const webTable = '<table><tr><td>Ann'
/**
 * The two letters that open a Windows program, then 300 control characters: 302 in all, with a NUL
 * in every group of three.
 */
const program = `MZ${'\0\x01\x02'.repeat(100)}`
const { SUCCESS, FAIL } = ItemState

beforeAll(async () => {
  // The worker loads its readers with the first file of each kind.
  for (const [extension, text] of [
    ['rtf', rtf],
    ['xls', webTable],
  ] as const) {
    await officeWorker.writeFile('first', new TextEncoder().encode(text))
    const { storage } = (await officeWorker.parse(extension, 'first', ''))!
    // Nothing shows this result, so the images it may have stored are cleaned up here.
    if (storage !== undefined) await officeWorker.cleanImages(storage)
  }
})
afterAll(() => viewer.clear())

// Columns are the kind, the file name, the content, the expected type and the final state; the
// title uses the first two. Rich text named `a.csv`, for instance, must end as DOCX in SUCCESS. A
// FAIL row still checks the type, so it also tells which handler reported the failure.
it.each([
  ['a PDF', 'a.md', pdf, ItemType.PDF, SUCCESS],
  ['a PDF', 'a.docx', pdf, ItemType.PDF, SUCCESS],
  ['a PDF', 'a.csv', pdf, ItemType.PDF, SUCCESS],
  ['a rich text', 'a.md', rtf, ItemType.DOCX, SUCCESS],
  ['a rich text', 'a.pdf', rtf, ItemType.DOCX, SUCCESS],
  ['a rich text', 'a.csv', rtf, ItemType.DOCX, SUCCESS],
  ['a table', 'a.xlsx', 'Name,Age\nAnn,7\n', ItemType.XLSX, SUCCESS],
  ['a table of a web page', 'a.xls', webTable, ItemType.XLSX, SUCCESS],
  ['a web page without a table', 'a.xls', '<html><p>Sign in', ItemType.DOCX, SUCCESS],
  ['a table in commands', 'a.xls', 'ID;PWXL;N;E\nC;Y1;X1;K12\nE\n', ItemType.XLSX, FAIL],
  ['other markup', 'a.xls', '<?xml version="1.0"?><Workbook/>', ItemType.XLSX, FAIL],
  ['a program', 'a.md', program, ItemType.MARKDOWN, FAIL],
  [
    'a text with colours and steps back for the terminal',
    'a.md',
    '\x1b[32mok\x1b[0m\b\b\n',
    ItemType.MARKDOWN,
    SUCCESS,
  ],
])('shows %s named %s as what it is', async (_kind, name, content, type, state) => {
  show(new File([content], name))
  await stateIs(state)
  const item = viewer.getActiveItem()!
  // The name stays as given even when the type has changed.
  expect([item.getType(), item.getFileName()]).toEqual([type, name])
})

it('asks for a large file once, whatever it turns out to be', async () => {
  // The text has 7 + 30,000 × 6 + 1 = 180,008 bytes.
  const bytes = new TextEncoder().encode(`{\\rtf1 ${'Hello '.repeat(30_000)}}`)
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async () => {
    const headers = { 'Accept-Ranges': 'bytes', 'Content-Length': String(bytes.length) }
    const body = new ReadableStream({
      start(controller) {
        // The first chunk ends after `{\rtf1 Hel`, so the type can show before the rest has
        // arrived.
        controller.enqueue(bytes.slice(0, 10))
        controller.enqueue(bytes.slice(10))
        controller.close()
      },
    })
    return new Response(body, { headers })
  })
  show(new File([], 'a.pdf'), { blob: null, requestUrl: 'https://example.com/a.pdf' })
  await stateIs(SUCCESS)
  const item = viewer.getActiveItem()!
  // The full size proves that the bytes read to find the type weren't lost when the item changed
  // its type.
  expect([item.getType(), (await item.fetchPreview())!.size]).toEqual([ItemType.DOCX, bytes.length])
  expect(fetch).toHaveBeenCalledOnce()
  fetch.mockRestore()
})

it('shows a misnamed file also when its item expires whenever it is read', async () => {
  // Bound before the spy replaces it; otherwise the mock would call itself without end.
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
