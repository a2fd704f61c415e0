/** Where a row stands after its range was sorted. `order` has the new place of each row, both counted from `top`. */
export function rowAfterSort(row: number, top: number, order: readonly number[]): number {
  return top + (order[row - top] ?? row - top)
}
