import { BoundedCache } from '#common/bounded-cache.ts'
import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { layOutText, lookOf } from '../../measuring/lay-out-text.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { usualRow } from './row-height.ts'

/** Of a row's height: other fonts make a text so much longer, and a line more. */
const mostLonger = 0.15

/**
 * From how many px on a cell in a row of `height` px is cropped. Undefined for one that stays whole: its author may have
 * seen all of its text, which is a little longer in other fonts.
 */
export function cropHeight(
  height: number,
  content: readonly NodeJson[],
  width: number,
  usual: UsualLook,
): number | undefined {
  const drawings = drawingsIn(content)
  // Drawings over the text reach out of their row.
  if (drawings.some(({ alignment }) => alignment !== undefined)) return undefined
  if (drawings.some(drawing => Number(drawing.height) > height) || !hasText(content)) return height
  // Empty paragraphs below the last text may be cut off: nobody sees them.
  const seen = content.slice(0, content.findLastIndex(block => hasText([block])) + 1)
  const needed = heightOf(seen, width, usual)
  if (needed <= height) return seen.length < content.length ? height : undefined
  const isLonger = needed - height <= height * mostLonger + highestLine(seen, width, usual)
  if (!isLonger) return height
  return seen.length < content.length ? needed : undefined
}

/** By the document's usual look, which gives paragraphs what they don't say themselves */
const knownHeights = new WeakMap<UsualLook, BoundedCache<string, { readonly height: number }>>()
const mostKnown = 2000
/** Longer texts are hardly the same again. */
const longestKnown = 30

/** Laying out takes long in tables of thousands of cells. Many of these differ in their digits, which are alike in width. */
function heightOf(blocks: readonly NodeJson[], width: number, usual: UsualLook): number {
  const [block, ...otherBlocks] = blocks
  const [run, ...otherRuns] = block?.content ?? []
  const isAlone = otherBlocks.length + otherRuns.length === 0
  if (!block || run?.text === undefined || !isAlone || run.text.length > longestKnown) {
    return blocksHeight(blocks, width, usual)
  }
  const known = knownHeights.get(usual) ?? new BoundedCache(mostKnown)
  knownHeights.set(usual, known)
  const text = run.text.replace(/\d/g, '0')
  const key = JSON.stringify([width, text, run.marks, block.type, block.attrs])
  const found = known.get(key) ?? { height: blocksHeight(blocks, width, usual) }
  known.set(key, found)
  return found.height
}

function highestLine(blocks: readonly NodeJson[], width: number, usual: UsualLook): number {
  const paragraphs = blocks.filter(({ type }) => type === 'paragraph')
  const { lines } = layOutText(paragraphs, width, usual)
  return lines.reduce((highest, { height }) => Math.max(highest, height), usualRow)
}

/** Takes off what the cell's last paragraph leaves below itself, as far as the row has no room for it. */
export function cropSpaceBelow(
  height: number,
  content: readonly NodeJson[],
  width: number,
  usual: UsualLook,
): void {
  const last = content.at(-1)
  if (last?.type !== 'paragraph') return
  const space = Number(last.attrs?.paddingBottom ?? lookOf(last, usual).after ?? 0)
  if (space === 0) return
  const over = heightOf(content, width, usual) - height
  if (over > 0) last.attrs = { ...last.attrs, paddingBottom: round(Math.max(space - over, 0)) }
}

/** Drawings in the lines, without what is in them. */
function drawingsIn(nodes: readonly NodeJson[]): DrawingJson[] {
  return nodes.flatMap(node => {
    const config = configOf(node)
    return config ? [config] : drawingsIn(node.content ?? [])
  })
}

function hasText(nodes: readonly NodeJson[]): boolean {
  return nodes.some(({ text, content }) => text?.trim() || (content && hasText(content)))
}
