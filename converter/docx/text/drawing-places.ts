import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { round } from '../../round.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { leftOf, topOnPage } from './anchor-place.ts'
import { type DrawingInLine, stackRows } from './drawing-rows.ts'

/** Drawings up to this height stand in a line without tearing it from its neighbours. */
const smallHeight = 32

/** px from the left margin at which a header's box stands beside the logo, not above or below it */
const besideLogo = 20

/** px between a drawing's place on the page and a paragraph that may as well hold it */
const nearby = 50

export interface DrawingsAside {
  /** They take no room in the text, and come first in their paragraph. */
  readonly over: NodeJson[]
  readonly inLine: NodeJson[]
  readonly rows: DrawingInLine[][]
}

/**
 * Text that keeps out of a floating drawing keeps out of its whole band. So only what has a place on the
 * page floats there, small signs go into the line, and all else that needs room gets lines of its own.
 * `line` is what the paragraph itself holds.
 */
export function placeAside(
  drawings: readonly PlacedDrawing[],
  source: DocxSource,
  story: Story,
  frame: Frame,
  line: readonly NodeJson[],
): DrawingsAside {
  const hasLogo = line.some(({ type }) => type === 'picture' || type === 'shape')
  const over: PlacedDrawing[] = []
  const inLine: NodeJson[] = []
  const own: PlacedDrawing[] = []
  for (const drawing of drawings) {
    if (takesNoRoom(drawing, source, story, frame, hasLogo)) {
      over.push(drawing)
      continue
    }
    const placed = placeOnPage(drawing, source, story, frame)
    if (placed) source.floating.push(...placed)
    else if (isSmallSign(drawing, frame)) {
      inLine.push(...nodesOf(drawing))
    } else own.push(drawing)
  }
  over.sort((a, b) => (a.anchor?.order ?? 0) - (b.anchor?.order ?? 0))
  return {
    over: over.flatMap(drawing => overText(drawing, source, frame)),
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

/** What the text runs over or under, and what stands where no text is. */
function takesNoRoom(
  drawing: PlacedDrawing,
  { page }: DocxSource,
  story: Story,
  frame: Frame,
  hasLogo: boolean,
): boolean {
  // Charts are nodes of another kind, which only stand in lines.
  if (!drawing.anchor || drawing.node.type === 'chart') return false
  if (drawing.anchor.overlapsText || drawing.anchor.behindText) return true
  const left = leftOf(drawing, page, frame)
  if (left >= frame.width || left + drawing.width <= 0) return true
  // The text of headers keeps clear by its indents.
  if (isDecoration(story) && drawing.anchor.flowsBeside) return true
  // A letterhead's words beside the logo in its line.
  if (isDecoration(story) && hasLogo && left > besideLogo) return true
  const top = frame.depth === 0 && story.kind === 'body' ? topOnPage(drawing, page) : undefined
  if (top === undefined) return false
  return top >= page.top + page.contentHeight || top + drawing.height <= page.top
}

/** Nodes that stand at their place from the start of their paragraph, or on its page. */
function overText(drawing: PlacedDrawing, { page }: DocxSource, frame: Frame): NodeJson[] {
  const { anchor } = drawing
  const left = leftOf(drawing, page, frame) + (frame.margins?.left ?? 0)
  const onPage = topOnPage(drawing, page)
  // In a cell or a box, the page stands for that.
  const isOnPage = onPage !== undefined && frame.depth === 0
  const top = isOnPage ? onPage : (anchor?.vertical.offset ?? 0)
  return nodesOf(drawing).map(node =>
    withConfig(node, config => ({
      alignment: isOnPage ? 'over-page' : 'over',
      left: round(left + Number(config.left ?? 0)),
      top: round(top + Number(config.top ?? 0)),
      order: anchor?.behindText ? -1 : 0,
    })),
  )
}

const noPadding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }

/** A drawing at a place of its own, without the paddings that members of a group have in a line. */
function withConfig(
  node: NodeJson,
  change: (config: Readonly<Record<string, unknown>>) => object,
): NodeJson {
  const config = node.attrs?.config as Record<string, unknown>
  return {
    ...node,
    attrs: { ...node.attrs, config: { ...config, ...noPadding, ...change(config) } },
  }
}

/** Undefined unless the file tells where on its page the drawing is, and that is within the text's area. */
function placeOnPage(
  drawing: PlacedDrawing,
  { page }: DocxSource,
  { pages }: Story,
  frame: Frame,
): NodeJson[] | undefined {
  const { anchor, height } = drawing
  if (!anchor || !frame.isBody || drawing.node.type === 'chart') return undefined
  const pageIndex = pages?.index
  if (!pages || pageIndex === undefined) return undefined
  if (height > page.contentHeight * 0.6) return undefined
  const onPage = topOnPage(drawing, page)
  if (onPage === undefined) return undefined
  const top = onPage - page.top
  if (top < 0 || top + height > page.contentHeight) return undefined
  if (anchor.flowsBeside && Math.abs(top - pages.filled) < nearby) return undefined
  const left = page.left + leftOf(drawing, page, frame)
  // What floats holds no marks.
  return nodesOf(drawing).map(({ marks: _marks, ...node }) =>
    withConfig(node, config => ({
      alignment: 'break',
      left: round(left + Number(config.left ?? 0)),
      top: round(pageIndex * page.contentHeight + top + Number(config.top ?? 0)),
      order: anchor.order,
    })),
  )
}
