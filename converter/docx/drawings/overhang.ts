import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { configOf } from '../../node-attrs.ts'

/** So many of the last blocks are looked at: drawings of earlier ones hardly reach below the end of the text. */
const mostBlocks = 50

/** px by which drawings over the text reach below the last block. Lines are `width` px wide. */
export function findOverhang(blocks: readonly NodeJson[], width: number, usual: UsualLook): number {
  const last = blocks.slice(-mostBlocks)
  const onPage = last.slice(last.findLastIndex(({ type }) => type === 'page_break') + 1)
  const first = onPage.findIndex(block => drawingsOver(block).length > 0)
  if (first === -1) return 0
  let height = 0
  let overhang = 0
  for (const block of onPage.slice(first).reverse()) {
    height += blocksHeight([block], width, usual)
    for (const config of drawingsOver(block)) {
      overhang = Math.max(overhang, Number(config.top) + Number(config.height) - height)
    }
  }
  return overhang
}

/** The drawings of a block that cover text. Where text flows around a drawing, it makes room by itself. */
const drawingsOver = ({ content = [] }: NodeJson): readonly DrawingJson[] =>
  content
    .map(node => configOf(node) ?? {})
    .filter(({ alignment, obstacle }) => alignment === 'over' && !obstacle)
