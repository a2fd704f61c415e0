import { layoutCosts } from '#common/painting/costs.ts'
import type { Size } from '#common/size.ts'
import type { NodeJson } from '../../document-json.ts'
import type { Box, FigureText, Outline } from '../../drawing/figure.ts'
import { isRound } from '../../drawing/lettering/letter-forms.ts'
import { lettersOfText } from '../../drawing/lettering/letters-of-text.ts'
import { withoutLook } from '../../drawing/lettering/unseen-letters.ts'
import { drawLettering, type LetteringPicture } from '../../drawing/picture/draw-lettering.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { withLetterShadow } from '../text/letter-shadow.ts'
import { readLettering } from '../text/lettering.ts'
import { readFittingText } from '../text/read-fitting-text.ts'
import { readTextBody } from '../text/read-text-body.ts'
import type { RunProperties } from '../text/run-properties.ts'
import { inColumns } from './block-columns.ts'
import { fittingRoom } from './fitting-room.ts'
import { alignOf, roundSides, type TextBlock } from './text-block.ts'
import { readTextFrame } from './text-frame.ts'
import { paddingAround } from './text-padding.ts'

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
  return isParted ? inColumns(block, room) : block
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

const lookOf = ({ color, font }: FigureText): RunProperties => ({
  ...(color && { color }),
  ...(font && { latin: font }),
})
