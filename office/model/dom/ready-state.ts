/**
 * Turns the ready state of a document into promises. The order of this list is what counts: a
 * state is reached once the document's own stands at the same place or later, so waiting for
 * "interactive" also ends at "complete".
 */
const states: readonly string[] = ['loading', 'interactive', 'complete']

/** Old browsers say "loaded" where others say "complete". */
export function getReadyState(document: Document): string {
  const state: string = document.readyState
  return state === 'loaded' ? 'complete' : state
}

export function waitReadyStateInteractive(document: Document): Promise<void> {
  return waitReadyState(document, 'interactive')
}

export function waitReadyStateComplete(document: Document): Promise<void> {
  return waitReadyState(document, 'complete')
}

function waitReadyState(document: Document, wanted: string): Promise<void> {
  const isReached = () => states.indexOf(getReadyState(document)) >= states.indexOf(wanted)
  // A document that is already complete may send no further event, and the promise would stay
  // pending.
  if (isReached()) return Promise.resolve()
  return new Promise(resolve => {
    const check = () => {
      if (!isReached()) return
      document.removeEventListener('readystatechange', check)
      resolve()
    }
    document.addEventListener('readystatechange', check)
  })
}
