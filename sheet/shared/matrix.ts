import { isList } from '#common/is-list.ts'

/** One entry for each row, with one for each column */
export type Matrix<Element> = readonly (readonly Element[])[]

/** Row by row. For apps that embed the engine. */
export function forEach2D<Element>(
  matrix: Matrix<Element>,
  visit: (element: Element, row: number, col: number, matrix: Matrix<Element>) => void,
): void {
  for (const [row, line] of matrix.entries()) {
    for (const [col, element] of line.entries()) visit(element, row, col, matrix)
  }
}

export function createMatrix<Element>(
  rows: number,
  cols: number,
  create: (row: number, col: number) => Element,
): Element[][] {
  return Array.from({ length: rows }, (_, row) =>
    Array.from({ length: cols }, (_, col) => create(row, col)),
  )
}

/** As many rows as the first row has elements. Apps also pass what is no matrix, and get it back. */
export function transposeMatrix<Element>(matrix: Matrix<Element>): Element[][] {
  if (!isList(matrix)) return matrix
  return (matrix[0] ?? []).map((_, col) => matrix.map(line => line[col]!))
}

/** Lengthens the shorter rows in place. For apps that embed the engine. */
export function padRows<Element>(matrix: (Element | undefined)[][], length: number): void {
  for (const line of matrix) {
    while (line.length < length) line.push(undefined)
  }
}
