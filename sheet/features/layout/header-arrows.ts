import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'

/** Filtered rows that are passed over at most, as all headers in view ask in each frame */
const mostFiltered = 10

/**
 * Whether lines that somebody hid lie next to the line, after it (1) or before it (-1). Folded groups
 * are passed over, and so are rows that a filter hides: neither is shown by a click on an arrow.
 */
export function hasHiddenBeside(sheet: Sheet, axis: Axis, index: number, step: 1 | -1): boolean {
  const beside = passFoldedGroups(sheet, axis, index, step)
  if (axis === 'col') return isMarkedHidden(sheet, axis, beside)
  const last = sheet.countRows() - 1
  let row = beside
  for (let passed = 0; passed < mostFiltered && row >= 0 && row <= last; passed++) {
    if (!sheet.isFilteredRow(row)) return sheet.isHiddenRowExcludeFilter(row)
    row += step
  }
  return false
}

/** Unlike `Sheet.isHiddenLine` it leaves filter views out of account. */
export function isMarkedHidden(sheet: Sheet, axis: Axis, index: number): boolean {
  return sheet.getDataModel().getLineInfo(axis, index)?.hidden === true
}

/** The first line beside the given one that isn't in a group whose lines are all hidden. */
function passFoldedGroups(sheet: Sheet, axis: Axis, index: number, step: 1 | -1): number {
  const levelOf = (line: number) => sheet.getDataModel().getLineInfo(axis, line)?.outlineLevel ?? 0
  const count = sheet.countLines(axis)
  let beside = index + step
  let from = beside
  let to = beside
  for (let level = levelOf(beside); level > 0; level--) {
    // The line itself first: nearly always it settles the matter.
    if (!isMarkedHidden(sheet, axis, beside)) return beside
    while (from > 0 && levelOf(from - 1) >= level) {
      from--
      if (!isMarkedHidden(sheet, axis, from)) return beside
    }
    while (to < count - 1 && levelOf(to + 1) >= level) {
      to++
      if (!isMarkedHidden(sheet, axis, to)) return beside
    }
    beside = step === 1 ? to + 1 : from - 1
  }
  return beside
}
