import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { nodesInLine } from '../../drawing/nodes-in-line.ts'
import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import { configOf } from '../../node-attrs.ts'
import { round, toThousandths } from '../../round.ts'
import { type Frame, isDecoration, type Story } from '../docx-source.ts'
import type { PageSetup } from '../sections/page-setup.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import { leftOf, topOnPage } from './anchor-place.ts'

/** px; drawings that overlap by no more still stand beside each other */
const slightOverlap = 1

/** A drawing with a line, or a part of one, to itself. */
export interface DrawingInLine {
  readonly drawing: AnchoredDrawing
  /** px from the left edge of the text */
  readonly left: number
  /** px from there to the end of the line */
  readonly room: number
  /** px further to the right, or to the left, where it reaches into the margins of its page */
  readonly shift: number
  /** px below the start of the paragraph that it belongs to */
  readonly top: number
}

/** A line of drawings that stands lower than its paragraph's text. */
export interface LowerLine {
  readonly line: NodeJson
  /** px between that text, or the line above, and this one */
  readonly gap: number
}

/** Drawings that stand beside each other share a line, the others follow from top to bottom. */
export function stackRows(
  drawings: readonly AnchoredDrawing[],
  page: PageSetup,
  story: Story,
  frame: Frame,
): DrawingInLine[][] {
  const boxes = drawings.map((drawing): DrawingInLine => {
    const farthest = Math.max(0, frame.width - drawing.width)
    const wanted = leftOf(drawing, page, frame)
    const left = Math.min(Math.max(0, wanted), farthest)
    const shift = isDecoration(story) && frame.depth === 0 ? wanted - left : 0
    return { drawing, left, room: frame.width - left, shift, top: topInText(drawing, page, story) }
  })
  boxes.sort((a, b) => a.top - b.top)
  const rows: DrawingInLine[][] = []
  for (const box of boxes) {
    const row = rows.at(-1)
    if (row?.every(other => isBeside(box, other))) row.push(box)
    else rows.push([box])
  }
  for (const row of rows) row.sort((a, b) => a.left - b.left)
  return rows
}

/** px below the start of the drawing's paragraph */
function topInText(drawing: AnchoredDrawing, page: PageSetup, { kind }: Story): number {
  const { offset } = drawing.anchor.vertical
  const onPage = topOnPage(drawing, page)
  // Only in a header is it known where on the page the text begins.
  if (kind === 'header') return onPage === undefined ? offset : onPage - page.header
  return onPage === undefined ? Math.max(0, offset) : 0
}

/** Of two drawings, one that begins in the lower half of the other, or further down, stands below it. */
function isBeside(box: DrawingInLine, other: DrawingInLine): boolean {
  const beginsBelowMiddle = box.top >= other.top + other.drawing.height / 2
  const [first, second] = box.left < other.left ? [box, other] : [other, box]
  const end = first.left + first.drawing.width
  return !beginsBelowMiddle && second.left >= end - slightOverlap
}

/**
 * Lines for the drawings above a text, and for those that begin below its last line. Of the text's height, `space` px
 * are below that line.
 */
export function splitRows(
  rows: readonly (readonly DrawingInLine[])[],
  textHeight: number,
  space: number,
): { above: NodeJson[]; below: LowerLine[] } {
  const above: NodeJson[] = []
  const below: LowerLine[] = []
  let end = 0
  for (const row of rows) {
    const top = Math.min(...row.map(place => place.top))
    const height = Math.max(...row.map(({ drawing }) => drawing.height))
    if (top > 0 && top >= textHeight - space) {
      below.push({ line: drawingLine(row), gap: Math.max(0, top - Math.max(textHeight, end)) })
    } else above.push(drawingLine(row, end > 0 ? Math.max(0, top - end) : top))
    end = Math.max(top, end) + height
  }
  return { above, below }
}

/** A line that holds nothing but drawings, `space` px below what is above it. */
function drawingLine(row: readonly DrawingInLine[], space = 0): NodeJson {
  const indent = round(row[0]?.left ?? 0)
  const paddingTop = round(space)
  const attrs: AttrsJson<'paragraph'> = { lineHeight: 1, paddingTop, paddingBottom: 0 }
  if (indent > 0) Object.assign(attrs, { indentLeft: indent, indentFirst: indent })
  const others = row.slice(1)
  if (others.length > 0) attrs.tabStops = others.map(stopAt)
  const content = row.flatMap(({ drawing, room, shift }, index): NodeJson[] => {
    const nodes = nodesInLine(drawing, room).map(node => shifted(node, shift))
    return index === 0 ? nodes : [{ type: 'tab' }, ...nodes]
  })
  return { type: 'paragraph', attrs, content }
}

/** Drawn `shift` px beside the room that it takes in its line. */
function shifted(node: NodeJson, shift: number): NodeJson {
  const config = configOf(node)
  if (!config || shift === 0) return node
  const paddingLeft = toThousandths(Number(config.paddingLeft ?? 0) + shift)
  const paddingRight = toThousandths(Number(config.paddingRight ?? 0) - shift)
  return { ...node, attrs: { ...node.attrs, config: { ...config, paddingLeft, paddingRight } } }
}

/** The tab stop at which a drawing in the middle of a line begins. */
function stopAt({ left }: DrawingInLine): TabStop {
  return { pos: round(left), type: 'left', leader: 'none' }
}
