import type { Size } from '#common/size.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { fullTurn, turnedBox } from '../../drawing/box.ts'
import type { Box, FigureText, Outline, Sides } from '../../drawing/figure.ts'
import { type Columns, eastAsianColumns } from '../../drawing/picture/draw-columns.ts'
import { readDegrees, readFlag, readInteger, readPx } from '../../drawing/read-values.ts'
import { textArea } from '../../drawing/text-area.ts'
import { textTurnOf, turnedInsets } from '../../drawing/text-turn.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { withLetterShadow } from '../text/letter-shadow.ts'
import { readLettering } from '../text/lettering.ts'
import { readFittingText } from '../text/read-fitting-text.ts'
import { readTextBody } from '../text/read-text-body.ts'
import type { RunProperties } from '../text/run-properties.ts'
import { affordableText } from '../text/shown-paragraphs.ts'
import { sideRoom } from '../text/side-room.ts'
import { type ListMap, spreadOverColumns } from '../text/text-columns.ts'

/** The text of a shape, ready for the node that holds it. */
export interface TextBlock {
  readonly attrs: SlideAttrsJson<'text_block'>
  readonly paragraphs: NodeJson[]
  /** degrees by which the text is turned within its shape */
  readonly turn: number
  /** Its room is the shape's whole box, whatever the outline leaves. */
  readonly isApart: boolean
  /** undefined for text in lines */
  readonly columns?: Columns
  /** what stands beside it in the same shape, where its lines are in columns */
  readonly beside?: readonly TextBlock[]
}

/** What holds a text. */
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
  const { anchor, insets, relationships } = text
  const settings = childElement(text.content, 'a:bodyPr')?.attributes
  const columns = readColumns(settings, box)
  const told = columns ? 0 : turnOf(settings, text.isUpright ? box.deg : 0)
  const isTurned = fullTurn(told + (text.turn ?? 0)) !== 0
  // A text within its shape stands on its head with it.
  const ownTurn = isTurned && box.flipV && !text.room ? fullTurn(told + 180) : told
  const turn = fullTurn(ownTurn + (text.turn ?? 0))
  const outer = text.room ?? { left: 0, top: 0, right: 0, bottom: 0 }
  const padding = turnedInsets(
    {
      left: insets.left + outer.left,
      top: insets.top + outer.top,
      right: insets.right + outer.right,
      bottom: insets.bottom + outer.bottom,
    },
    ownTurn,
  )
  const whole = turnedBox(box, turn)
  const inner = outline && !turn ? textArea(box, outline) : whole
  const area = readInteger(settings?.numCol) > 1 ? inner : whole
  const room = roomOf(area, padding, columns ? undefined : settings)
  const width = room.width - area.width + inner.width
  const content = affordableText(text.content, width, context.paint)
  const surroundings = { run, relationships, width, isDrawnApart: columns !== undefined }
  const fitting = {
    width: room.width,
    height: room.height * room.count,
    heightOnPage: room.count > 1 ? undefined : heightOnPage(box, padding, anchor, context.size),
  }
  const readInRoom = isStretched(content) ? readLettering : readFittingText
  const set =
    columns || turn
      ? readTextBody(content, context.text, surroundings)
      : readInRoom(content, fitting, context.text, surroundings)
  const { paragraphs, listMap, shift } = set
  if (set.isEmpty) return undefined
  const isMiddle = readFlag(settings?.anchorCtr) && settings?.wrap !== 'none'
  const side = isMiddle && !columns && !turn ? sideRoom(set) : 0
  // Lettering fills its box, though its lines are higher.
  const isMiddleHigh = anchor === 'ctr' || readInRoom === readLettering
  const align = isMiddleHigh ? 0 : anchor === 't' ? -1 : 1
  const isApart = isTurned || text.room !== undefined || columns !== undefined
  const { top, bottom } = withinHeight(padding, (isApart ? whole : inner).height, align)
  const attrs: SlideAttrsJson<'text_block'> = {
    listMap,
    vertical_align: align,
    padding: roundSides({
      left: padding.left + side,
      right: padding.right + side,
      top: top + shift,
      bottom: bottom - shift,
    }),
    unwrapped: settings?.wrap === 'none' || undefined,
  }
  const block: TextBlock = {
    attrs,
    paragraphs: withLetterShadow(paragraphs, text.shadow),
    turn,
    isApart,
    columns,
  }
  return room.count > 1 ? inColumns(block, room) : block
}

/**
 * The engine has no text whose room is less than nothing high. Where the insets ask for that, the room is the line at
 * which the text ends or has its middle.
 */
function withinHeight(padding: Sides, height: number, align: -1 | 0 | 1): Sides {
  const excess = padding.top + padding.bottom - height
  if (excess <= 0 || align < 0) return padding
  const ofTop = align === 0 ? excess / 2 : excess
  return { ...padding, top: padding.top - ofTop, bottom: padding.bottom - excess + ofTop }
}

/** px that a text may be high before its last line leaves the page, which its box doesn't */
function heightOnPage(
  { top, height, deg }: Box,
  padding: Sides,
  anchor: FigureText['anchor'],
  page: Size,
): number | undefined {
  if (deg || top + height > page.height || anchor === 'b') return undefined
  const start = top + padding.top
  if (anchor === 't') return page.height - start
  return 2 * page.height - start - (top + height - padding.bottom)
}

/** Some forms of lettering have their letters follow a line instead. */
const unstretched = /^text(?:NoShape|Arch|Circle|Button)/

function isStretched(text: XmlElement): boolean {
  const warp = childElement(childElement(text, 'a:bodyPr'), 'a:prstTxWarp')?.attributes.prst
  return warp !== undefined && !unstretched.test(warp)
}

/** px, of one of the columns that the lines stand in */
interface TextRoom {
  readonly width: number
  readonly height: number
  readonly count: number
  /** between two columns */
  readonly gap: number
  /** The first column is the one at the right. */
  readonly fromRight: boolean
}

/** No program writes more. */
const mostColumns = 16

function roomOf(
  area: Pick<Box, 'width' | 'height'>,
  padding: Sides,
  { numCol = '1', spcCol, rtlCol, wrap }: XmlElement['attributes'] = {},
): TextRoom {
  const width = area.width - padding.left - padding.right
  const height = area.height - padding.top - padding.bottom
  const count = Math.min(mostColumns, Math.max(1, readInteger(numCol)))
  const gap = readPx(spcCol)
  const ofColumn = (width - gap * (count - 1)) / count
  return count === 1 || ofColumn <= 0 || wrap === 'none'
    ? { width, height, count: 1, gap: 0, fromRight: false }
    : { width: ofColumn, height, count, gap, fromRight: readFlag(rtlCol) }
}

/** The engine has no columns: each is a text that keeps clear of the others. */
function inColumns(block: TextBlock, room: TextRoom): TextBlock {
  const { width, height, count, gap, fromRight } = room
  const padding = block.attrs.padding as Sides
  const text = { paragraphs: block.paragraphs, listMap: block.attrs.listMap as ListMap | undefined }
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
    // They begin at one height.
    if (columns.length > 1) attrs.vertical_align = -1
    return { ...block, attrs, paragraphs }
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

const columnsOf: ReadonlyMap<string, Columns> = new Map([
  ['eaVert', eastAsianColumns],
  ['wordArtVert', { letters: 'upright', from: 'left' }],
  ['wordArtVertRtl', { letters: 'upright', from: 'right' }],
])

function readColumns(
  settings: XmlElement['attributes'] | undefined,
  { width, height }: Box,
): Columns | undefined {
  const columns = columnsOf.get(settings?.vert ?? '')
  // A low shape has no room for all letters of a line below each other.
  const isLying = settings?.wrap === 'none' && width > height
  return columns?.letters === 'upright' && isLying ? undefined : columns
}

function turnOf(settings: XmlElement['attributes'] | undefined, shapeTurn: number): number {
  return fullTurn(textTurnOf(settings?.vert) + readDegrees(settings?.rot) - shapeTurn)
}
