import { readLineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { fitText } from '../../fitting/fit-text.ts'
import type { Tightness } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { setText } from '../../fitting/set-text.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { keepLinesWhole } from './cut-line.ts'
import { type BoxChange, hasText, lineWidthOf, type StoredBox } from './stored-box.ts'

export interface BoxTextLook {
  readonly usual: UsualLook
  /** whether some of the text is drawn in other letters than its author saw */
  readonly hasStandIn: boolean
  /** whether the page's lines stand on a grid */
  readonly hasGrid: boolean
}

/** px of the line below a table */
const tableLine = 1

/** Times the stored height of its box: a table that needs more isn't higher by other fonts alone. */
const mostGrown = 1.1

/** What has to change so that nothing of the text is cut off in its box. Undefined where nothing has. */
export function fitIntoBox(stored: StoredBox, look: BoxTextLook): BoxChange | undefined {
  if (!stored.blocks.some(hasText)) return keepLastRow(stored, look.usual)
  const inLines = look.hasGrid ? { ...stored, blocks: leaveGrid(stored, look.usual) } : stored
  const blocks = fitLetters(inLines, look)
  const box = { ...stored, blocks }
  const change = box.beginsAtTop ? keepLinesWhole(box, look.usual) : beginAtTop(box, look.usual)
  return blocks === stored.blocks ? change : { blocks, ...change }
}

/**
 * A table's last line may stand in the room below the text. Where other fonts make the table a little higher than its box,
 * that grows.
 */
function keepLastRow(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height, insets } = box
  const table = blocks.findLastIndex(({ type }) => type === 'table')
  if (table < 0) return undefined
  const rows = blocksHeight(blocks.slice(0, table + 1), lineWidthOf(box), usual)
  const needed = insets.top + rows + tableLine
  if (needed <= height - insets.bottom || needed > height * mostGrown) return undefined
  const higher = Math.max(height, needed)
  return { height: round(higher), insets: { bIns: round(higher - needed) } }
}

/** Lines of a page's grid are further apart than others. Text that has no room for them is seen whole without. */
function leaveGrid(box: StoredBox, usual: UsualLook): readonly NodeJson[] {
  const { blocks, height, insets } = box
  const room = height - insets.top
  if (blocksHeight(blocks, lineWidthOf(box), usual) <= room) return blocks
  return blocks.map(block => {
    const lineBox = readLineBox(block.attrs?.lineBox)
    return lineBox
      ? { ...block, attrs: { ...block.attrs, lineBox: { ...lineBox, isLeast: false } } }
      : block
  })
}

/** Text that is higher than its box begins at the top of it, wherever it is to stand. */
function beginAtTop(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height, insets } = box
  if (blocksHeight(blocks, lineWidthOf(box), usual) <= height - insets.top) return undefined
  const change = keepLinesWhole(box, usual)
  return { ...change, insets: { ...change?.insets, anchor: 't' } }
}

/**
 * In letters that keep to the box. Text that stands at its end, or in its middle, would lose its first line where it has one
 * more than its author saw.
 */
function fitLetters(box: StoredBox, { usual, hasStandIn }: BoxTextLook): readonly NodeJson[] {
  const { blocks, insets, beginsAtTop } = box
  if (blocks.some(({ type }) => type !== 'paragraph')) return blocks
  const width = lineWidthOf(box)
  const height = box.height - insets.top - insets.bottom
  const set = ({ letters }: Tightness) =>
    setText(scaleLetters(blocks, letters, usual), width, usual)
  return fitText({ fit: beginsAtTop ? 'unsaid' : 'fits', hasStandIn, set }, { height }).paragraphs
}
