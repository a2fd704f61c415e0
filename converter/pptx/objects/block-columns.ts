import { spreadOverColumns } from '../text/text-columns.ts'
import { alignOf, roundSides, type TextBlock } from './text-block.ts'
import type { ColumnRoom } from './text-frame.ts'

/** The engine has no newspaper columns: each becomes a text in the same box, whose padding keeps it clear of the others. */
export function inColumns(
  block: TextBlock,
  { width, height, count, gap, fromRight }: ColumnRoom,
): TextBlock {
  const { padding, listMap } = block.attrs
  const text = { paragraphs: block.paragraphs, listMap }
  const columns = spreadOverColumns(text, { width, height }, count)
  const [first, ...beside] = columns.map(({ paragraphs, listMap }, at): TextBlock => {
    const toTheLeft = fromRight ? count - 1 - at : at
    const left = padding.left + toTheLeft * (width + gap)
    const right = padding.right + (count - 1 - toTheLeft) * (width + gap)
    // All columns begin at the same height.
    const anchor = columns.length > 1 ? 't' : block.anchor
    const attrs = {
      ...block.attrs,
      padding: roundSides({ ...padding, left, right }),
      vertical_align: alignOf[anchor],
      ...(listMap && { listMap }),
    }
    return { ...block, attrs, paragraphs, anchor }
  })
  return { ...first!, beside }
}
