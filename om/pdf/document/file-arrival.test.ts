/*
 * Checks that a file which the library loads itself counts as arrived only once a report gives a
 * total and reaches it.
 */
import type { PDFDocumentLoadingTask } from 'pdfjs-dist'
import { expect, it } from 'vitest'
import { arrivalOf } from './file-arrival.ts'

it('waits for the end of a file whose server tells no length', async () => {
  const task = {} as PDFDocumentLoadingTask
  const arrival = arrivalOf(task, undefined, undefined)
  task.onProgress({ loaded: 100, total: 0 })
  task.onProgress({ loaded: 300, total: 300 })
  expect(await arrival).toBe(300)
})
