import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../sections/blocks-height.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'

/** Further up, no drawing reaches over the end of the text. */
const mostBlocks = 50

/** px by which drawings over the text reach below the last block, roughly. Lines are `width` px wide. */
export function findOverhang(
  blocks: readonly NodeJson[],
  width: number,
  base: BaseParagraph,
): number {
  let height = 0
  let overhang = 0
  for (const block of blocks.slice(-mostBlocks).reverse()) {
    if (block.type === 'page_break') break
    height += blocksHeight([block], width, base)
    for (const { attrs } of block.content ?? []) {
      const config = attrs?.config as DrawingJson | undefined
      // The text itself keeps out of the others.
      if (config?.alignment !== 'over' || config.obstacle) continue
      overhang = Math.max(overhang, Number(config.top) + Number(config.height) - height)
    }
  }
  return overhang
}
