import { layoutCosts } from '#common/painting/costs.ts'
import type { Size } from '#common/size.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { Box, FigureText, Outline, Sides } from '../../drawing/figure.ts'
import { isRound } from '../../drawing/lettering/letter-forms.ts'
import { lettersOfText } from '../../drawing/lettering/letters-of-text.ts'
import { withoutLook } from '../../drawing/lettering/unseen-letters.ts'
import { drawLettering, type LetteringPicture } from '../../drawing/picture/draw-lettering.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { Columns } from '../../drawing/text-columns.ts'
import type { TextRoom } from '../../fitting/fittable-text.ts'
import { round } from '../../round.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { withLetterShadow } from '../text/letter-shadow.ts'
import { readLettering } from '../text/lettering.ts'
import { readFittingText } from '../text/read-fitting-text.ts'
import { readTextBody, type TextBodyJson } from '../text/read-text-body.ts'
import type { RunProperties } from '../text/run-properties.ts'
import { sideRoom } from '../text/side-room.ts'
import { type ListMap, spreadOverColumns } from '../text/text-columns.ts'
import { type ColumnRoom, readTextFrame, type TextFrame, type TextSettings } from './text-frame.ts'

type Anchor = FigureText['anchor']

/** The text of a shape, ready for the node that holds it. */
export interface TextBlock {
  readonly attrs: SlideAttrsJson<'text_block'>
  readonly paragraphs: NodeJson[]
  /** degrees by which the text is turned within its shape */
  readonly turn: number
  /** Its room is the shape's whole box, not the part inside the outline that other texts keep to. */
  readonly isApart: boolean
  /** where its lines stand in their room */
  readonly anchor: Anchor
  /** which way the columns of vertical writing run, such as Japanese; undefined for text in horizontal lines */
  readonly columns?: Columns
  /** what shows its letters, where the text itself can't be seen; in the middle of its box */
  readonly lettering?: LetteringPicture
  /** the other newspaper columns of the same text, of which this block is the first */
  readonly beside?: readonly TextBlock[]
}

/** The shape or cell that holds a text */
interface TextHolder {
  /** the look of text that names none */
  readonly run?: RunProperties
  readonly outline?: Outline
}

/** Undefined for a shape without any letters. */
export function readTextBlock(
  text: FigureText | undefined,
  box: Box,
  context: PageContext,
  { run = text && lookOf(text), outline }: TextHolder = {},
): TextBlock | undefined {
  if (!text || 'words' in text.content) return undefined
  const content = box.width ? text.content : inOneLine(text.content)
  const settings = childElement(content, 'a:bodyPr')?.attributes ?? {}
  const frame = readTextFrame(text, settings, box, outline)
  const { turn, isApart, columns, lineWidth, room } = frame
  // Each newspaper column is a box of its own. Where the page has no room for so many, the text stays in one.
  const isParted = room.count > 1 && context.paint.layOut('columns', layoutCosts.box * room.count)
  const surroundings = {
    run,
    relationships: text.relationships,
    width: lineWidth,
    paint: context.paint,
    isDrawnApart: columns !== undefined,
  }
  const isLettering = text.warp !== undefined && !isRound(text.warp.form)
  const readInRoom = isLettering ? readLettering : readFittingText
  const set = columns
    ? readTextBody(content, context.text, surroundings)
    : readInRoom(content, fittingRoom(text, frame, box, context.size), context.text, surroundings)
  if (set.isEmpty) return undefined
  // Lettering fills its box, though its lines are higher.
  const anchor = isLettering ? 'ctr' : text.anchor
  const lettering = columns ? undefined : drawWarped(text, set.paragraphs, room, context)
  const padding = roundSides(paddingAround(set, frame, settings, alignOf[anchor]))
  const block: TextBlock = {
    attrs: {
      listMap: set.listMap,
      vertical_align: alignOf[anchor],
      padding,
      unwrapped: settings.wrap === 'none' || undefined,
    },
    paragraphs: lettering
      ? set.paragraphs.map(withoutLook)
      : withLetterShadow(set.paragraphs, text.shadow),
    turn,
    isApart: isApart || Boolean(lettering),
    anchor,
    columns,
    ...(lettering && { lettering }),
  }
  return isParted ? inColumns(block, { padding, listMap: set.listMap }, room) : block
}

/** A box without any width would break its text at every letter. */
function inOneLine(body: XmlElement): XmlElement {
  return replaceChildren(body, child =>
    child.name === 'a:bodyPr'
      ? { ...child, attributes: { ...child.attributes, wrap: 'none' } }
      : child,
  )
}

/** The engine's letters are never bent or stretched: a picture shows them. */
function drawWarped(
  { warp, shadow }: FigureText,
  paragraphs: readonly NodeJson[],
  room: Size,
  context: PageContext,
): LetteringPicture | undefined {
  const letters = warp && lettersOfText(paragraphs, warp, shadow)
  const hasRoom = room.width > 0 && room.height > 0
  return letters && hasRoom ? drawLettering(letters, room, context) : undefined
}

type VerticalAlign = -1 | 0 | 1

const alignOf: Readonly<Record<Anchor, VerticalAlign>> = { t: -1, ctr: 0, b: 1 }

/** What the lines of all columns together have room for. */
function fittingRoom(
  { anchor }: FigureText,
  { padding, turn, room: { width, height, count } }: TextFrame,
  box: Box,
  page: Size,
): TextRoom & Size {
  return {
    width,
    height: height * count,
    heightOnPage: count > 1 || turn ? undefined : heightOnPage(box, padding, anchor, page),
  }
}

/** px between the text and the sides of its room */
function paddingAround(
  text: TextBodyJson,
  { padding, height, turn, columns }: TextFrame,
  { anchorCtr, wrap }: TextSettings,
  align: VerticalAlign,
): Sides {
  const isMiddle = readFlag(anchorCtr) && wrap !== 'none' && !columns && !turn
  const side = isMiddle ? sideRoom(text) : 0
  const { top, bottom } = withinHeight(padding, height, align)
  return {
    left: padding.left + side,
    right: padding.right + side,
    top,
    bottom,
  }
}

/**
 * The engine has no text whose room is less than nothing high. Where the insets ask for that, the room is the line at
 * which the text ends or has its middle.
 */
function withinHeight(padding: Sides, height: number, align: VerticalAlign): Sides {
  const excess = padding.top + padding.bottom - height
  if (excess <= 0 || align < 0) return padding
  const ofTop = align === 0 ? excess / 2 : excess
  return { ...padding, top: padding.top - ofTop, bottom: padding.bottom - excess + ofTop }
}

/** px that a text may be high before its first or last line leaves the page, which its box doesn't */
function heightOnPage(
  { top, height, deg }: Box,
  padding: Sides,
  anchor: Anchor,
  page: Size,
): number | undefined {
  if (deg || top < 0 || top + height > page.height) return undefined
  const [start, end] = [top + padding.top, top + height - padding.bottom]
  if (anchor === 't') return page.height - start
  if (anchor === 'b') return end
  // A text in the middle grows up and down alike, until it reaches the nearer end of the page.
  return Math.min(start + end, 2 * page.height - start - end)
}

/**
 * The engine has no newspaper columns: each becomes a text in the same box, whose padding keeps it clear of the others.
 * `padding` and `listMap` are those of the whole text.
 */
function inColumns(
  block: TextBlock,
  { padding, listMap }: { readonly padding: Sides; readonly listMap: ListMap | undefined },
  { width, height, count, gap, fromRight }: ColumnRoom,
): TextBlock {
  const text = { paragraphs: block.paragraphs, listMap }
  const columns = spreadOverColumns(text, { width, height }, count)
  const [first, ...beside] = columns.map(({ paragraphs, listMap }, at): TextBlock => {
    const toTheLeft = fromRight ? count - 1 - at : at
    const left = padding.left + toTheLeft * (width + gap)
    const right = padding.right + (count - 1 - toTheLeft) * (width + gap)
    const attrs: SlideAttrsJson<'text_block'> = {
      ...block.attrs,
      padding: roundSides({ ...padding, left, right }),
    }
    if (listMap) attrs.listMap = listMap
    // All columns begin at the same height.
    const anchor = columns.length > 1 ? 't' : block.anchor
    attrs.vertical_align = alignOf[anchor]
    return { ...block, attrs, paragraphs, anchor }
  })
  return { ...first!, beside }
}

const roundSides = ({ left, top, right, bottom }: Sides): Sides => ({
  left: round(left),
  top: round(top),
  right: round(right),
  bottom: round(bottom),
})

const lookOf = ({ color, font }: FigureText): RunProperties => ({
  ...(color && { color }),
  ...(font && { latin: font }),
})
