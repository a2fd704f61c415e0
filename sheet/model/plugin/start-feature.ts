/** Whether a workbook can be changed, or only read. */
interface WorkbookAccess {
  canChange(): boolean
}

/**
 * Runs what starts a feature of a workbook. What fails is missing, and the cells stand. A workbook that can be
 * changed fails as a whole: it would be saved without the feature.
 */
export function startFeature<Result>(
  workbook: WorkbookAccess,
  name: string,
  start: () => Result,
): Result | undefined {
  // Asked before the start: what works out pivot tables makes a workbook one that can be changed.
  if (workbook.canChange()) return start()
  try {
    return start()
  } catch (error) {
    reportMissing(name, error)
    return undefined
  }
}

/** As `startFeature`, for a feature that starts in slices and has failed in one of them. */
export function missFeature(workbook: WorkbookAccess, name: string, error: unknown): void {
  if (workbook.canChange()) throw error
  reportMissing(name, error)
}

export function reportMissing(name: string, error: unknown): void {
  console.error(`The workbook is shown without a feature that failed to start: ${name}.`, error)
}
