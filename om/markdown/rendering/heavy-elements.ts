/*
 * What browsers take long for however short its markup is. A piece of a text may have so much of it, and further ones
 * are made plain.
 */

/** Cells that spans may cover: the browser makes room for each of them. */
const mostSpannedCells = 100_000
let spannedCells = 0

/** Choices of all lists: the browser styles each anew when the text is zoomed, though none is in view. */
const mostOptions = 1000
let optionCount = 0

const builtField = /^(?:date|datetime-local|file|month|time|week)$/
/** Browsers build each of them of many parts, such as those of a date. */
const mostBuiltFields = 10
let builtFieldCount = 0

/** To be called before the elements of a piece. */
export function forgetHeavyElements(): void {
  spannedCells = 0
  optionCount = 0
  builtFieldCount = 0
}

export function boundHeavyElement(element: Element): void {
  if (element instanceof HTMLTableCellElement) boundSpans(element)
  else if (element instanceof HTMLSelectElement) {
    element.length = Math.min(element.length, mostOptions - optionCount)
    optionCount += element.length
  } else if (element instanceof HTMLInputElement && builtField.test(element.type)) {
    builtFieldCount += 1
    if (builtFieldCount > mostBuiltFields) element.type = 'text'
  }
}

function boundSpans(cell: HTMLTableCellElement): void {
  const { colSpan, rowSpan } = cell
  // No rows: all that follow.
  const covered = colSpan * (rowSpan || mostSpannedCells)
  if (covered === 1) return
  spannedCells += covered
  if (spannedCells <= mostSpannedCells) return
  spannedCells -= covered
  cell.removeAttribute('colspan')
  cell.removeAttribute('rowspan')
}
