import { renderInWorker, renderPlainInWorker } from './worker-requests.ts'

/**
 * ms after which the reader gets the text as it is written, to begin with. Another worker has to start for it, which
 * gives the first one more time on a slow device.
 */
const patience = 2000

/** ms. The largest files take a phone half of it; with some texts the parser would be busy for hours. */
const longestReading = 60_000

/** What there is of a text: the first of it, all as its author typed it, or all as it is meant to look. */
export type TextStage = 'top' | 'written' | 'rendered'

/**
 * Renders a text as fast as it can be read: `show` may get the top first, or the text as it is written, and then
 * all of it rendered. Where the parser fails, the text stays as it is written.
 */
export async function renderText(
  text: string,
  signal: AbortSignal,
  show: (html: readonly string[], stage: TextStage) => void,
): Promise<void> {
  const reading = new AbortController()
  const stop = () => reading.abort()
  signal.addEventListener('abort', stop)
  const timer = setTimeout(stop, longestReading)

  let isShown = false
  const showPlain = async (): Promise<void> => {
    if (isShown) return
    const html = await renderPlainInWorker(text, reading.signal)
    if (isShown) return
    isShown = true
    show(html, 'written')
  }
  // When it fails, the reader waits for the rendered text.
  const plainTimer = setTimeout(() => showPlain().catch(() => {}), patience)

  try {
    const html = await renderInWorker(text, reading.signal, top => {
      // Whoever reads the text as it is written may be below its top by now.
      if (isShown) return
      isShown = true
      show(top, 'top')
    })
    isShown = true
    show(html, 'rendered')
  } catch (error) {
    signal.throwIfAborted()
    console.warn('The text is shown as it is written.', error)
    show(await renderPlainInWorker(text, signal), 'written')
  } finally {
    clearTimeout(timer)
    clearTimeout(plainTimer)
    signal.removeEventListener('abort', stop)
  }
}
