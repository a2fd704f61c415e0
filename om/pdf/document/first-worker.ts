import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

export { workerUrl }

let firstWorker: Promise<Worker | null> | null = null

/**
 * Starts the library's worker for the first document. It takes longer than anything else on the way
 * to the first page, so it starts before the library itself has been loaded.
 */
export function startFirstWorker(): void {
  firstWorker ??= startWorker()
}

/** Gives the worker once it runs; null when it can't run, or serves another document. */
export async function takeFirstWorker(): Promise<Worker | null> {
  const worker = firstWorker
  firstWorker = Promise.resolve(null)
  return worker
}

function startWorker(): Promise<Worker | null> {
  return new Promise(resolve => {
    try {
      const worker = new Worker(workerUrl, { type: 'module' })
      const once = { once: true }
      worker.addEventListener('message', () => resolve(worker), once)
      worker.addEventListener('error', () => resolve(null), once)
    } catch {
      resolve(null)
    }
  })
}
