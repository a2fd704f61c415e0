import type { BrowserImage } from '#converter/images/browser-image.ts'
import type { HighlightSpan } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import type { MarkupTop, WorkerAnswers, WorkerRequest } from './markdown.worker.ts'

/**
 * The text as markup, in pieces (see `splitIntoPieces`). Of a long one `showTop` gets the first pieces ahead.
 * Fails when the text can't be parsed.
 */
export function renderInWorker(
  text: string,
  signal: AbortSignal,
  showTop: (top: readonly string[]) => void,
): Promise<readonly string[]> {
  return ask({ kind: 'render', text }, signal, showTop)
}

/** Like `renderInWorker`, with the text as it is written. */
export function renderPlainInWorker(text: string, signal: AbortSignal): Promise<readonly string[]> {
  return ask({ kind: 'write', text }, signal)
}

/** Where the highlights are in the markup of the text; those that aren't in it are left out. */
export function locateInWorker(
  text: string,
  highlights: readonly MarkdownHighlight[],
  signal: AbortSignal,
): Promise<readonly HighlightSpan[]> {
  return ask({ kind: 'locate', text, highlights }, signal)
}

/** The picture with no more points than its place can show. */
export function fitInWorker(picture: BrowserImage, signal: AbortSignal): Promise<BrowserImage> {
  return ask({ kind: 'fit', picture }, signal)
}

let waitingWorker: Worker | null = null

/** Has a worker get ready while the file is still on its way. */
export function startWorkerAhead(): void {
  if (waitingWorker) return
  waitingWorker = startWorker()
  waitingWorker.onerror = () => {
    waitingWorker = null
  }
}

function startWorker(): Worker {
  return new Worker(new URL('./markdown.worker.ts', import.meta.url), { type: 'module' })
}

/**
 * A worker lives for one request. Parsing the largest file takes seconds and much memory: ending the
 * worker stops the one and frees the other, whether the file is shown by then or has been left.
 */
async function ask<Kind extends keyof WorkerAnswers>(
  request: WorkerRequest & { readonly kind: Kind },
  signal: AbortSignal,
  showTop?: (top: readonly string[]) => void,
): Promise<WorkerAnswers[Kind]> {
  signal.throwIfAborted()
  const worker = waitingWorker ?? startWorker()
  waitingWorker = null
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<MarkupTop | WorkerAnswers[Kind]>) => {
        if ('top' in data) showTop?.(data.top)
        else resolve(data)
      }
      worker.onerror = event => reject(new Error(event.message || 'The Markdown parser failed.'))
      signal.addEventListener('abort', () => reject(signal.reason), { once: true })
      worker.postMessage(request)
    })
  } finally {
    worker.terminate()
  }
}
