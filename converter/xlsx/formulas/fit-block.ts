import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'

export const oneCell: BlockSize = { height: 1, width: 1 }

/** For what stands in no cell, such as the definition of a name. */
export const anyBlock: BlockSize = {
  height: Number.POSITIVE_INFINITY,
  width: Number.POSITIVE_INFINITY,
}

/**
 * Text to put around a formula, so that it fills no more than the cells it was entered for: the engine
 * would go on through the cells beside them. Undefined where the result fits, and where it can't be cut because its
 * size isn't sure: only `isSure` says that the formula gives exactly as many values as `result` tells.
 */
export function fitBlock(
  result: BlockSize & { readonly isSure: boolean },
  block: BlockSize,
): readonly [before: string, after: string] | undefined {
  const isTooHigh = result.height > block.height
  const isTooWide = result.width > block.width
  if (!isTooHigh && !isTooWide) return undefined
  // Whatever the size of the result is: a single value, too, is the first of its list.
  if (block.height === 1 && block.width === 1) return ['INDEX(FLATTEN(', '),1)']
  if (!result.isSure) return undefined
  const rows = isTooHigh ? `,SEQUENCE(${result.height})<=${block.height})` : ''
  const cols = isTooWide ? `,SEQUENCE(1,${result.width})<=${block.width})` : ''
  return [(rows && 'FILTER(') + (cols && 'FILTER('), rows + cols]
}
