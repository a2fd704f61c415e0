import type { PDFPageProxy } from 'pdfjs-dist'

type PageText = ReturnType<PDFPageProxy['streamTextContent']>

/** Pieces of text that a slow phone lays out within a frame. */
const piecesPerFrame = 300

/** Hands the text of a page on in portions, one a frame: some pages have thousands of pieces. */
export function inSlices(text: PageText): PageText {
  const reader = text.getReader()
  let pieces = 0
  return new ReadableStream(
    {
      async pull(controller) {
        if (pieces >= piecesPerFrame) {
          await new Promise(requestAnimationFrame)
          pieces = 0
        }
        const { value, done } = await reader.read()
        if (done) return controller.close()
        pieces += value.items.length
        controller.enqueue(value)
      },
      cancel: reason => reader.cancel(reason),
    },
    { highWaterMark: 0 },
  )
}
