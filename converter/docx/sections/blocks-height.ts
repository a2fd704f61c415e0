/*
 * Estimates heights from character counts and font sizes, without laying out any text. Blocks add
 * up; tables come back here for the blocks of each cell, in a narrower width, while other blocks
 * are counted in lines.
 */
import type { NodeJson } from '../../document-json.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'

/** px that blocks in lines of `width` px are high, roughly: enough to tell a letterhead from a page of text. */
export function blocksHeight(
  blocks: readonly NodeJson[],
  width: number,
  base: BaseParagraph,
): number {
  let height = 0
  for (const block of blocks) {
    height +=
      block.type === 'table' ? tableHeight(block, width, base) : paragraphHeight(block, width, base)
  }
  return height
}

function tableHeight({ content: rows = [] }: NodeJson, width: number, base: BaseParagraph): number {
  let height = 0
  for (const { attrs, content: cells = [] } of rows) {
    // Cells share the width equally, whatever widths they name themselves.
    const heights = cells.map(cell => blocksHeight(cell.content ?? [], width / cells.length, base))
    // A row's own height is a minimum: its highest cell can exceed it. Without either, the row
    // counts as 0.
    height += Math.max(Number(attrs?.height) || 0, ...heights)
  }
  return height
}

function paragraphHeight(
  { attrs, content = [] }: NodeJson,
  width: number,
  { font, lineHeight, before, after }: BaseParagraph,
): number {
  let length = 0
  let lines = 1
  // Font sizes are in points, at 0.75 to a pixel. Starting from the usual font gives an empty
  // paragraph a line, too.
  let largest = font.size / 0.75
  let drawn = 0
  for (const node of content) {
    const mark = node.marks?.find(({ _ }) => _ === 'font_size')
    const px = Number(mark?.value ?? font.size) / 0.75
    if (node.text) length += node.text.length * 0.47 * px
    if (node.text) largest = Math.max(largest, px)
    if (node.type === 'hard_break') lines++
    if (node.type === 'equation') length += Number(node.attrs?.width)
    drawn = Math.max(drawn, drawnHeight(node))
  }
  const line = largest * 1.2 * Number(attrs?.lineHeight ?? lineHeight)
  const spaces = Number(attrs?.paddingTop ?? before) + Number(attrs?.paddingBottom ?? after)
  // A drawing only raises one line. For example, 100 characters at 12 points take 100 × 0.47 × 16
  // = 752 px: in a width of 600 that is one line more, so two of 19.2 px at a line height of 1.
  return Math.max(drawn, line) + line * (lines - 1 + Math.floor(length / width)) + spaces
}

/** px that a drawing makes its line high */
function drawnHeight({ attrs }: NodeJson): number {
  const config = attrs?.config as { height?: unknown; alignment?: unknown } | undefined
  // Aligned drawings add nothing to the height of their line.
  if (config?.alignment) return 0
  const height = Number.parseFloat(String(config?.height ?? attrs?.height)) || 0
  // Only equations have a depth: they reach below the baseline.
  return height + (Number(attrs?.depth) || 0)
}
