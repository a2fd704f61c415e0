/** Cells that spans may cover in a piece: the browser makes room for each of them. */
const mostSpannedCells = 100_000

/** Choices in all the select boxes of a piece: the browser styles each anew when the text is zoomed, though none shows. */
const mostOptions = 1000

/** Types of fields that browsers build of many parts, such as day, month and year. */
const builtField = /^(?:date|datetime-local|file|month|time|week)$/
/** Fields of these types in a piece; any more become plain ones. */
const mostBuiltFields = 10

/** Bounds what takes browsers long however short its markup is. What goes beyond in a piece of a text is made plain. */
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
    // `rowspan="0"` means all rows that follow.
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
