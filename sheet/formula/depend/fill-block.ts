import type { BlockSize } from '../../model/workbook/snapshot.ts'
import * as errors from '../../syntax/error-values.ts'
import { measureList } from '../evaluate/matrix.ts'

/**
 * One value for each cell of the block. A result of a single row, column or value is repeated until the block is
 * full; where any other is too small, cells get #N/A.
 */
export function fillBlock(result: unknown, { height, width }: BlockSize): unknown[][] {
  const size = measureList(result)
  const readValue = (row: number, col: number): unknown => {
    if (!Array.isArray(result)) return result
    const [y, x] = [size.height === 1 ? 0 : row, size.width === 1 ? 0 : col]
    if (y >= size.height || x >= size.width) return errors.na
    const line: unknown = result[y]
    return Array.isArray(line) ? line[x] : line
  }
  return Array.from({ length: height }, (_, row) =>
    Array.from({ length: width }, (_, col) => readValue(row, col)),
  )
}
