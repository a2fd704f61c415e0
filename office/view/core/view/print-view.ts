import { logger } from '../logger.ts'
import type { EditorView } from './editor-view.ts'

export async function printView<Options, Result>(
  pm: EditorView,
  options: Options,
  callback: (options: Options) => Result | Promise<Result>,
): Promise<Result> {
  try {
    await pm.dispatchEvent('beforePrint', undefined, options)
  } catch (error) {
    logger.error('Failed to handle preprocessing before print.', error)
  }
  try {
    await pm.nextTick()
    return await callback(options)
  } finally {
    try {
      await pm.dispatchEvent('afterPrint', undefined, options)
    } catch (error) {
      logger.error('Failed to handle postprocessing after print.', error)
    }
  }
}
