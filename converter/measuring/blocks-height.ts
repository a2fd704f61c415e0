import { cellBorder, cellPadding } from '#common/text/engine-measures.ts'
import type { NodeJson } from '../document-json.ts'
import { layOutText } from './lay-out-text.ts'
import type { UsualLook } from './usual-look.ts'

/** px that blocks take in a text of `width` px. Columns of tables are as wide as they say, or share that width. */
export function blocksHeight(blocks: readonly NodeJson[], width: number, usual: UsualLook): number {
  let height = 0
  let from = 0
  const endText = (to: number) => {
    if (to > from) height += layOutText(blocks.slice(from, to), width, usual).height
    from = to + 1
  }
  for (const [at, block] of blocks.entries()) {
    if (block.type === 'paragraph') continue
    endText(at)
    if (block.type === 'table') height += tableHeight(block, width, usual)
  }
  endText(blocks.length)
  return height
}

function tableHeight({ attrs, content: rows = [] }: NodeJson, width: number, usual: UsualLook) {
  const columns = (attrs?.colgroup ?? []) as readonly { readonly width?: unknown }[]
  /** by column, the row in which a cell further up or to the left ends: what stands there until then isn't seen */
  const ends: number[] = []
  let height = 0
  for (const [row, { attrs, content: cells = [] }] of rows.entries()) {
    let highest = Number(attrs?.height) || 0
    for (const [column, { attrs = {}, content = [] }] of cells.entries()) {
      if ((ends[column] ?? 0) > row) continue
      const rowspan = Number(attrs.rowspan ?? 1)
      const next = column + Number(attrs.colspan ?? 1)
      let room = -2 * cellPadding
      for (let at = column; at < next; at++) {
        room += Number(columns[at]?.width ?? width / cells.length)
        ends[at] = row + rowspan
      }
      // What reaches over rows belongs to none of them alone.
      if (rowspan > 1) continue
      // Cells share the lines between them: half of each is theirs.
      const line = (side: 'Left' | 'Top' | 'Right' | 'Bottom') =>
        Number(attrs[`border${side}Width`] ?? cellBorder) / 2
      const text = blocksHeight(content, Math.max(room - line('Left') - line('Right'), 1), usual)
      const shown = Math.min(text, Number(attrs.maxHeight ?? text))
      highest = Math.max(highest, shown + line('Top') + line('Bottom'))
    }
    height += highest
  }
  return height
}
