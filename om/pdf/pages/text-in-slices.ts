import type { PDFPageProxy } from 'pdfjs-dist'

type PageText = ReturnType<PDFPageProxy['streamTextContent']>

/** Pieces of text that a slow phone lays out within a frame. */
const piecesPerFrame = 300

/**
 * ms of layout after which fewer pieces are enough. A browser that meets a letter which the text's font lacks looks
 * through all others, and Chinese texts have thousands of letters.
 */
const timePerFrame = 30

/** Hands the text of a page on in portions, one a frame: some pages have thousands of pieces. */
export function inSlices(text: PageText): PageText {
  const reader = text.getReader()
  let pieces = 0
  let time = 0
  let handedOn: number | undefined
  return new ReadableStream(
    {
      async pull(controller) {
        // Whoever reads it asks for more when the last portion is laid out.
        if (handedOn !== undefined) time += performance.now() - handedOn
        if (pieces >= piecesPerFrame || time >= timePerFrame) {
          await new Promise(requestAnimationFrame)
          pieces = 0
          time = 0
        }
        const { value, done } = await reader.read()
        if (done) return controller.close()
        pieces += value.items.length
        controller.enqueue(value)
        handedOn = performance.now()
      },
      cancel: reason => reader.cancel(reason),
    },
    { highWaterMark: 0 },
  )
}
