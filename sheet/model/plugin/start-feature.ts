/** Whether a workbook can be changed, or only read. */
interface WorkbookAccess {
  canChange(): boolean
}

/**
 * Starts a feature of a workbook. If that fails, the workbook is shown without the feature. One that can be changed
 * fails as a whole instead: it would be saved without the feature.
 */
export function startFeature<Result>(
  workbook: WorkbookAccess,
  name: string,
  start: () => Result,
  onFailure: () => void = () => {},
): Result | undefined {
  // Asked before the start, which may change the answer: working out pivot tables calls `allowChanges`.
  if (workbook.canChange()) return start()
  try {
    return start()
  } catch (error) {
    reportMissing(name, error)
    onFailure()
    return undefined
  }
}

/** As `startFeature`, for a feature that starts in slices and has failed in one of them. */
export function missFeature(workbook: WorkbookAccess, name: string, error: unknown): void {
  if (workbook.canChange()) throw error
  reportMissing(name, error)
}

function reportMissing(name: string, error: unknown): void {
  console.error(`The workbook is shown without a feature that failed to start: ${name}.`, error)
}
