/** Cells that spans may cover in a piece: the browser makes room for each of them. */
const mostSpannedCells = 100_000

/** Choices of all lists: the browser styles each anew when the text is zoomed, though none is in view. */
const mostOptions = 1000

const builtField = /^(?:date|datetime-local|file|month|time|week)$/

/** Browsers build each of them of many parts, such as those of a date. */
const mostBuiltFields = 10

/**
 * What browsers take long for however short its markup is. A piece of a text may have so much of it, and further ones
 * are made plain.
 */
export class HeavyElements {
  #spannedCells = 0
  #optionCount = 0
  #builtFieldCount = 0

  bound(element: Element): void {
    if (element instanceof HTMLTableCellElement) this.#boundSpans(element)
    else if (element instanceof HTMLSelectElement) {
      element.length = Math.min(element.length, mostOptions - this.#optionCount)
      this.#optionCount += element.length
    } else if (element instanceof HTMLInputElement && builtField.test(element.type)) {
      this.#builtFieldCount += 1
      if (this.#builtFieldCount > mostBuiltFields) element.type = 'text'
    }
  }

  #boundSpans(cell: HTMLTableCellElement): void {
    const { colSpan, rowSpan } = cell
    // No rows: all that follow.
    const covered = colSpan * (rowSpan || mostSpannedCells)
    if (covered === 1) return
    if (this.#spannedCells + covered <= mostSpannedCells) {
      this.#spannedCells += covered
      return
    }
    cell.removeAttribute('colspan')
    cell.removeAttribute('rowspan')
  }
}
