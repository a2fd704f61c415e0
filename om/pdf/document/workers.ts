import workerUrl from '#common/pdf-library/pdf-worker.ts?worker&url'

/*
 * Every document has a worker of its own, so that a file that keeps its worker busy for ever holds
 * up no other. Starting one takes longer than all else on the way to the first page: the first starts
 * before the library has been loaded, and one that has done its work waits for the next document.
 */

let idleWorker: Promise<Worker | null> | null = null
let firstWorker: Promise<Worker | null> | null = null

export function startFirstWorker(): void {
  if (firstWorker) return
  firstWorker = startWorker()
  idleWorker = firstWorker
}

/** A worker that has had no document yet takes as much memory as the page. */
export function endUnusedWorker(): void {
  if (!firstWorker || idleWorker !== firstWorker) return
  void firstWorker.then(worker => worker?.terminate())
  firstWorker = null
  idleWorker = null
}

/** Gives a worker that runs; null where the browser lets none run. */
export function takeWorker(): Promise<Worker | null> {
  const worker = idleWorker ?? startWorker()
  idleWorker = null
  return worker
}

/** Takes back a worker whose document is being closed. One that can't close it is replaced. */
export function returnWorker(worker: Worker, closing: Promise<boolean>): void {
  // One in waiting is enough.
  if (idleWorker) {
    void closing.then(() => worker.terminate())
    return
  }
  idleWorker = closing.then(isClosed => {
    if (isClosed) return worker
    worker.terminate()
    return startWorker()
  })
}

function startWorker(): Promise<Worker | null> {
  return new Promise(resolve => {
    try {
      const worker = new Worker(workerUrl, { type: 'module' })
      const once = { once: true }
      // The library's worker sends a first message by itself, as soon as its code has run.
      worker.addEventListener('message', () => resolve(worker), once)
      worker.addEventListener('error', () => resolve(null), once)
    } catch {
      resolve(null)
    }
  })
}
