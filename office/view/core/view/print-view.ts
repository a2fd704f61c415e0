/*
 * Runs a print callback between `beforePrint` and `afterPrint`; failures of these events are only
 * logged, while an error of the callback reaches the caller.
 */
import { logger } from '../logger.ts'
import type { EditorView } from './editor-view.ts'

export async function printView<Options, Result>(
  view: EditorView,
  options: Options,
  callback: (options: Options) => Result | Promise<Result>,
): Promise<Result> {
  try {
    await view.dispatchEvent('beforePrint', undefined, options)
  } catch (error) {
    logger.error('Failed to handle preprocessing before print.', error)
  }
  try {
    await view.nextTick()
    // Without `await`, `afterPrint` would go out before an asynchronous callback is done.
    return await callback(options)
  } finally {
    try {
      await view.dispatchEvent('afterPrint', undefined, options)
    } catch (error) {
      logger.error('Failed to handle postprocessing after print.', error)
    }
  }
}
