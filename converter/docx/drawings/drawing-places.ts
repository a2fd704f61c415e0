import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { type DrawingAnchor, nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { round } from '../../round.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import type { DrawingAside } from '../text/paragraph-content.ts'
import { isBesideColumns, leftOf, topOnPage } from './anchor-place.ts'
import { type DrawingInLine, stackRows } from './drawing-rows.ts'
import { leavesRoomBeside } from './header-room.ts'
import { withConfig } from './moved-drawings.ts'

/** Drawings up to this height stand in a line without tearing it from its neighbours. */
const smallHeight = 32

/** px from the left margin at which a header's box stands beside the logo, not above or below it */
const besideLogo = 20

export interface DrawingsAside {
  /** They stand where the file has them, and come first in their part of the paragraph, by its index. */
  readonly over: readonly (readonly NodeJson[])[]
  readonly inLine: NodeJson[]
  readonly rows: DrawingInLine[][]
}

/**
 * In the body, each drawing stands at its own place and the text goes around it. Boxes, headers and notes have
 * lines for theirs instead. `line` is what the paragraph itself holds.
 */
export function placeAside(
  drawings: readonly DrawingAside[],
  source: DocxSource,
  story: Story,
  frame: Frame,
  line: readonly NodeJson[],
): DrawingsAside {
  const hasLogo = line.some(({ type }) => type === 'picture' || type === 'shape')
  const over: DrawingAside[] = []
  const inLine: NodeJson[] = []
  const own: PlacedDrawing[] = []
  for (const drawing of drawings) {
    const isOver =
      flowsAround(drawing, story, source) || takesNoRoom(drawing, source, story, frame, hasLogo)
    if (isOver) over.push(drawing)
    else if (isSmallSign(drawing, frame)) inLine.push(...nodesOf(drawing))
    else own.push(drawing)
  }
  over.sort((a, b) => (a.anchor?.order ?? 0) - (b.anchor?.order ?? 0))
  const parts: NodeJson[][] = []
  for (const drawing of over) {
    parts[drawing.part] ??= []
    parts[drawing.part]!.push(...overText(drawing, source, story, frame, hasLogo))
  }
  return {
    over: parts,
    inLine,
    rows: stackRows(own, source.page, story, frame),
  }
}

export function isDecoration({ kind }: Story): boolean {
  return kind === 'header' || kind === 'footer'
}

/** What text flows around in any case stands in its line as well; other drawings have theirs to themselves. */
function isSmallSign({ anchor, width, height }: PlacedDrawing, frame: Frame): boolean {
  return anchor?.flowsBeside !== false && height <= smallHeight && width < frame.width / 2
}

/** Charts are nodes of another kind, which only stand in lines. */
function flowsAround(
  { anchor, node }: PlacedDrawing,
  { kind }: Story,
  { boxes }: DocxSource,
): boolean {
  return anchor !== undefined && node.type !== 'chart' && kind === 'body' && boxes.depth === 0
}

/** What the text runs over or under, and what stands where no text is. */
function takesNoRoom(
  drawing: PlacedDrawing,
  { page }: DocxSource,
  story: Story,
  frame: Frame,
  hasLogo: boolean,
): boolean {
  if (!drawing.anchor || drawing.node.type === 'chart') return false
  if (drawing.anchor.overlapsText || drawing.anchor.behindText) return true
  const left = leftOf(drawing, page, frame)
  if (left >= frame.width || left + drawing.width <= 0) return true
  // The text of headers keeps clear by its indents.
  if (isDecoration(story) && drawing.anchor.flowsBeside) return true
  if (isDecoration(story) && isAwayFrom(story, topOnPage(drawing, page), drawing.height, page)) {
    return true
  }
  // A letterhead's words beside the logo in its line.
  return isDecoration(story) && hasLogo && left > besideLogo
}

/** Headers and footers also hold what is seen in the middle of the page. */
function isAwayFrom(
  { kind }: Story,
  top: number | undefined,
  height: number,
  page: DocxSource['page'],
): boolean {
  if (top === undefined) return false
  return kind === 'header' ? top >= page.top : top + height <= page.top + page.contentHeight
}

/** Nodes that stand at their place from the start of their paragraph, or on its page. */
function overText(
  drawing: PlacedDrawing,
  source: DocxSource,
  story: Story,
  frame: Frame,
  hasLogo: boolean,
): NodeJson[] {
  const { page } = source
  const { anchor } = drawing
  const left = leftOf(drawing, page, frame) + (frame.margins?.left ?? 0)
  const countsFromText = anchor?.vertical.from === 'margin' && !isDecoration(story)
  const onPage = topOnPage(drawing, countsFromText ? belowHeader(source) : page)
  // What counts from the page counts from the cell in one.
  const isInCell = frame.cell !== undefined && anchor?.vertical.align === undefined
  const isOnPage = onPage !== undefined && (frame.depth === 0 || isInCell)
  const top = isOnPage && frame.depth === 0 ? onPage : (anchor?.vertical.offset ?? 0)
  const isInText = isDecoration(story) && isAwayFrom(story, onPage, drawing.height, page)
  // The text of the page is read over what its header puts there, and that of the header over its banner.
  const isUnder =
    isInText ||
    (isDecoration(story) && anchor?.flowsBeside === true && !leavesRoomBeside(drawing, page))
  const isObstacle =
    // The frame of an empty paragraph is as wide as its text.
    drawing.width > 0 &&
    !anchor?.overlapsText &&
    !anchor?.behindText &&
    (isInText || flowsAround(drawing, story, source))
  const obstacle =
    anchor && isObstacle ? obstacleOf(drawing, anchor, left, top, frame.width) : undefined
  return nodesOf(drawing).map((node, index) =>
    withConfig(node, config => {
      const changes: DrawingJson = {
        alignment: isOnPage ? 'over-page' : 'over',
        left: round(left + Number(config.left ?? 0)),
        top: round(top + Number(config.top ?? 0)),
        order: isUnder ? -mostLayers : layerOf(anchor, story, hasLogo),
      }
      if (index === 0 && obstacle) changes.obstacle = obstacle
      if (anchor?.staysInText) changes.staysInText = true
      if (isBesideColumns(drawing, frame)) changes.staysBesideColumns = true
      return changes
    }),
  )
}

/** The page with the room that its header leaves to the text. */
function belowHeader({ page, textTop }: DocxSource): DocxSource['page'] {
  const top = textTop()
  return { ...page, top, contentHeight: page.top + page.contentHeight - top }
}

/** px; beyond both edges of any page */
const wayOut = 10_000

/** What stands above and below only has no text at its sides, wherever it is itself. */
function obstacleOf(
  { width, height }: PlacedDrawing,
  { distance, flowsBeside, textSide }: DrawingAnchor,
  left: number,
  top: number,
  textWidth: number,
) {
  const isAtLeft = left + width / 2 < textWidth / 2
  const side = textSide === 'largest' ? (isAtLeft ? 'right' : 'left') : textSide
  return {
    left: flowsBeside && side !== 'right' ? round(left - distance.left) : -wayOut,
    top: round(top - distance.top),
    right: flowsBeside && side !== 'left' ? round(left + width + distance.right) : wayOut,
    bottom: round(top + height + distance.bottom),
  }
}

/** the highest layer of browsers */
export const mostLayers = 2 ** 31 - 1

/**
 * In the order of the file, below 0 behind the text. What headers and footers hold is behind the body, but above the
 * pictures in its own lines.
 */
function layerOf(anchor: DrawingAnchor | undefined, story: Story, hasLogo: boolean): number {
  const least = hasLogo && !anchor?.behindText ? 1 : 0
  const own = isDecoration(story) ? 0 : Math.min(anchor?.order ?? 0, mostLayers - 1)
  const order = Math.max(least, own)
  return anchor?.behindText ? order - mostLayers : order
}
