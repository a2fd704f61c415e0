import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { Frame } from '../docx-source.ts'
import { countFromParagraph, isOverPage } from './moved-drawings.ts'

/** The blocks of a cell. Drawings that count from its top are placed by the paragraphs that hold them. */
export function placeInCell(
  blocks: readonly NodeJson[],
  { width, margins }: Frame,
  usual: UsualLook,
): NodeJson[] {
  const { left = 0, top = 0, right = 0 } = margins ?? {}
  let down = -top
  let measured = 0
  const placed = [...blocks]
  for (const [index, block] of blocks.entries()) {
    if (!block.content?.some(isOverPage)) continue
    down += blocksHeight(placed.slice(measured, index), left + width + right, usual)
    measured = index
    placed[index] = countFromParagraph(block, down)
  }
  return placed
}
