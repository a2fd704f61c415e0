import type { PDFDocumentLoadingTask } from 'pdfjs-dist'
import type { LargeFileTransport } from './large-file-transport.ts'

/**
 * Gives the file's length in bytes when all of it has arrived. `fileLength` is that of a file that is there already, and
 * `range` brings one that arrives by itself; any other is loaded by the library.
 */
export function arrivalOf(
  loadingTask: PDFDocumentLoadingTask,
  fileLength: number | undefined,
  range: LargeFileTransport | undefined,
): Promise<number> {
  if (fileLength !== undefined) return Promise.resolve(fileLength)
  return new Promise(resolve => {
    if (range) void range.isWhole.then(isWhole => isWhole && resolve(range.length))
    loadingTask.onProgress = ({ loaded, total }: { loaded: number; total: number }) => {
      // The total is 0 while nobody knows it. The library's last report has it in any case.
      if (total > 0 && loaded >= total) resolve(loaded)
    }
  })
}
