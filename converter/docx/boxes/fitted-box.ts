import { readLineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { fitText } from '../../fitting/fit-text.ts'
import type { Tightness } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { setText } from '../../fitting/set-text.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { keepLinesWhole } from './cut-line.ts'
import { findGrowth, growWithText } from './grown-box.ts'
import {
  type BoxChange,
  changeBox,
  hasText,
  lineWidthOf,
  type StoredBox,
  storedBoxOf,
} from './stored-box.ts'

export interface BoxTextLook {
  readonly usual: UsualLook
  /** whether some of the text is drawn in other letters than its author saw */
  readonly hasStandIn: boolean
  /** whether the page's lines stand on a grid */
  readonly hasGrid: boolean
}

/** Less than this share of a box in use means that its stored height was never that of its text. */
const leastUse = 0.6

/** px of the line below a table */
const tableLine = 1

/** Times the stored height of its box: a table that needs more isn't higher by other fonts alone. */
const mostGrown = 1.1

/**
 * A box that is as high as its text has a stored height, too, but of another program's fonts or of no text
 * at all. Where that is plainly wrong, text would be cut off or stand above nothing. Any other box keeps its
 * height, unless its end would cut through a line that can't come closer to the others.
 */
export function fitToText(
  drawing: PlacedDrawing,
  element: XmlElement,
  look: BoxTextLook,
): PlacedDrawing {
  const growth = findGrowth(element)
  if (growth) return growWithText(drawing, growth, look.usual)
  const box = storedBoxOf(drawing.node)
  if (drawing.overlays || box?.isTurned) return fitInPlace(drawing, look)
  const change = box && (fitsText(element) ? fitBox(box, look.usual) : fitIntoBox(box, look))
  if (!change) return drawing
  const { height = box.height } = change
  return {
    ...drawing,
    node: changeBox(drawing.node, change),
    height: round(drawing.height + height - box.height),
  }
}

/** In a group, and turned, boxes stay as high as they are: what they grew would move them, or run over the next one. */
function fitInPlace(drawing: PlacedDrawing, look: BoxTextLook): PlacedDrawing {
  const [node, ...overlays] = nodesOf(drawing).map(one => {
    const box = storedBoxOf(one)
    const change = box && fitIntoBox(box, look)
    return change ? changeBox(one, withoutGrowth(change, box)) : one
  })
  return { ...drawing, node: node!, ...(drawing.overlays && { overlays }) }
}

/** What the box would grow is taken from the room above its text. */
function withoutGrowth(change: BoxChange, { height, insets }: StoredBox): BoxChange {
  const growth = (change.height ?? height) - height
  if (growth <= 0) return { ...change, height }
  const tIns = round(Math.max(0, insets.top - growth))
  return { ...change, height, insets: { ...change.insets, tIns } }
}

function fitsText(element: XmlElement): boolean {
  const { name, attributes } = element
  if (name === 'a:spAutoFit') return true
  if (name === 'v:textbox') return /mso-fit-shape-to-text:\s*t/.test(attributes.style ?? '')
  // The text in the box may have boxes of its own.
  return name !== 'w:txbxContent' && elements(element).some(fitsText)
}

/** Makes it as high as its text, if its stored height can't be that. */
function fitBox(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height: stored, insets } = box
  // Some programs write the text into a second box, which lies on this one.
  if (blocks.every(({ type, content }) => type === 'paragraph' && !content?.length)) {
    return undefined
  }
  const text = blocksHeight(blocks, lineWidthOf(box), usual)
  const height = round(text + insets.top + insets.bottom)
  return height <= stored && height >= stored * leastUse ? undefined : { height }
}

function fitIntoBox(stored: StoredBox, look: BoxTextLook): BoxChange | undefined {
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
