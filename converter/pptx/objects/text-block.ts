import type { NodeJson } from '../../document-json.ts'
import { fullTurn } from '../../drawing/box.ts'
import type { Box, FigureText } from '../../drawing/figure.ts'
import { type Columns, eastAsianColumns } from '../../drawing/picture/draw-columns.ts'
import { readDegrees } from '../../drawing/read-values.ts'
import { textTurnOf, turnedInsets } from '../../drawing/text-turn.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import { readFittingText } from '../text/fit-text.ts'
import { readTextBody } from '../text/read-text-body.ts'
import type { RunProperties } from '../text/run-properties.ts'

/** The text of a shape, ready for the node that holds it. */
export interface TextBlock {
  readonly attrs: Record<string, unknown>
  readonly paragraphs: NodeJson[]
  /** degrees by which the text is turned within its shape */
  readonly turn: number
  /** Its room is the shape's whole box, whatever the outline leaves. */
  readonly isApart: boolean
  /** undefined for text in lines */
  readonly columns?: Columns
}

/** Undefined for a shape without any letters. */
export function readTextBlock(
  text: FigureText | undefined,
  box: Box,
  context: PageContext,
  /** the look of text that names none */
  run: RunProperties | undefined = text && lookOf(text),
): TextBlock | undefined {
  if (!text || 'words' in text.content) return undefined
  const { content, anchor, insets, relationships } = text
  const settings = childElement(content, 'a:bodyPr')?.attributes
  const columns = readColumns(settings, box)
  const ownTurn = columns ? 0 : turnOf(settings, text.isUpright ? box.deg : 0)
  const turn = fullTurn(ownTurn + (text.turn ?? 0))
  const room = text.room ?? { left: 0, top: 0, right: 0, bottom: 0 }
  const padding = turnedInsets(
    {
      left: insets.left + room.left,
      top: insets.top + room.top,
      right: insets.right + room.right,
      bottom: insets.bottom + room.bottom,
    },
    ownTurn,
  )
  const inner = {
    width: box.width - padding.left - padding.right,
    height: box.height - padding.top - padding.bottom,
  }
  const surroundings = { run, relationships }
  const { paragraphs, listMap, isEmpty, shift } =
    columns || turn
      ? readTextBody(content, context.text, surroundings)
      : readFittingText(content, inner, context.text, surroundings)
  if (isEmpty) return undefined
  return {
    attrs: {
      ...(listMap && { listMap }),
      ...(settings?.wrap === 'none' && { unwrapped: true }),
      vertical_align: anchor === 't' ? -1 : anchor === 'ctr' ? 0 : 1,
      padding: {
        left: round(padding.left),
        top: round(padding.top + shift),
        right: round(padding.right),
        bottom: round(padding.bottom - shift),
      },
    },
    paragraphs,
    turn,
    isApart: turn !== 0 || text.room !== undefined || columns !== undefined,
    columns,
  }
}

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
