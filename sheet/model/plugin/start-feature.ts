import type { Workbook } from '../workbook/workbook.ts'
import type { SheetPlugin } from './sheet-plugin.ts'

/**
 * Runs what starts a feature of a workbook. What fails is missing, and the cells stand. A workbook that can be
 * changed fails as a whole: it would be saved without the feature.
 */
export function startFeature<Result>(
  workbook: Workbook,
  name: string,
  start: () => Result,
): Result | undefined {
  // Some features bring changes along.
  if (workbook.canChange()) return start()
  try {
    return start()
  } catch (error) {
    report(name, error)
    return undefined
  }
}

/** For those that start in slices. */
export function missFeature(workbook: Workbook, name: string, error: unknown): void {
  if (workbook.canChange()) throw error
  report(name, error)
}

/** As `startFeature`, for that of one sheet. Nobody finds the plugin any more when it has failed. */
export function startPlugin<Plugin extends SheetPlugin, Result>(
  plugin: Plugin | undefined,
  start: (plugin: Plugin) => Result,
): Result | undefined {
  if (!plugin) return undefined
  const { sheet, pluginName } = plugin
  if (sheet.getWorkbook().canChange()) return start(plugin)
  try {
    return start(plugin)
  } catch (error) {
    report(pluginName, error)
    sheet.removePlugin(plugin)
    return undefined
  }
}

function report(name: string, error: unknown): void {
  console.error(`The workbook is shown without a feature that failed to start: ${name}.`, error)
}
