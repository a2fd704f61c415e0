import type { SlideAttrsJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { type ListMap, spreadOverColumns } from '../text/text-columns.ts'
import { alignOf, roundSides, type TextBlock } from './text-block.ts'
import type { ColumnRoom } from './text-frame.ts'

/**
 * The engine has no newspaper columns: each becomes a text in the same box, whose padding keeps it clear of the others.
 * `padding` and `listMap` are those of the whole text.
 */
export function inColumns(
  block: TextBlock,
  { padding, listMap }: { readonly padding: Sides; readonly listMap: ListMap | undefined },
  { width, height, count, gap, fromRight }: ColumnRoom,
): TextBlock {
  const text = { paragraphs: block.paragraphs, listMap }
  const columns = spreadOverColumns(text, { width, height }, count)
  const [first, ...beside] = columns.map(({ paragraphs, listMap }, at): TextBlock => {
    const toTheLeft = fromRight ? count - 1 - at : at
    const left = padding.left + toTheLeft * (width + gap)
    const right = padding.right + (count - 1 - toTheLeft) * (width + gap)
    const attrs: SlideAttrsJson<'text_block'> = {
      ...block.attrs,
      padding: roundSides({ ...padding, left, right }),
    }
    if (listMap) attrs.listMap = listMap
    // All columns begin at the same height.
    const anchor = columns.length > 1 ? 't' : block.anchor
    attrs.vertical_align = alignOf[anchor]
    return { ...block, attrs, paragraphs, anchor }
  })
  return { ...first!, beside }
}
