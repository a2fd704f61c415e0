import { drawnFont } from '#common/fonts/drawn-font.ts'
import type { Size } from '#common/size.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { fitText } from '../../fitting/fit-text.ts'
import type { BoxFit, Tightness } from '../../fitting/fittable-text.ts'
import { scaleLetters } from '../../fitting/scale-letters.ts'
import { setText } from '../../fitting/set-text.ts'
import { fontMark } from '../../fonts/font-mark.ts'
import { hasStandIn } from '../../fonts/has-stand-in.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import type { Sides } from '../figure.ts'
import type { Columns } from '../text-columns.ts'

interface TextInRoom {
  readonly paragraphs: readonly NodeJson[]
  /** px */
  readonly size: Size
  /** within that size */
  readonly padding: Sides
  readonly columns: Columns | undefined
  /** Lines end at the room's side. */
  readonly wraps: boolean
}

/** The same text, with smaller letters where it wouldn't fit its shape in the fonts that the device has. */
export function fitPlacedText<Text extends TextInRoom>(text: Text, fit: BoxFit): Text {
  const { paragraphs, size, padding, wraps, columns } = text
  // `setText` measures lines, not columns.
  if (columns) return text
  const room = {
    width: Math.max(1, size.width - padding.left - padding.right),
    height: size.height - padding.top - padding.bottom,
  }
  const width = wraps ? room.width : Number.POSITIVE_INFINITY
  const measured = paragraphs.map(inDrawnFonts)
  const set = ({ letters }: Tightness) => ({
    ...setText(scaleLetters(measured, letters, engineLook), width),
    letters,
  })
  const { letters } = fitText({ fit, hasStandIn: isInStandIn(paragraphs), set }, room)
  return { ...text, paragraphs: scaleLetters(paragraphs, letters, engineLook) }
}

const isInStandIn = (paragraphs: readonly NodeJson[]): boolean =>
  paragraphs.some(({ content = [] }) =>
    content.some(({ text = '', marks }) => hasStandIn(text, fontOf(marks))),
  )

const fontOf = (marks: readonly MarkJson[] = []): string =>
  String(marks.find(({ _ }) => _ === 'font_family')?.value ?? usualFont.family)

/** Text for drawings has the font names of its file, but is measured in the fonts that are drawn for them. */
function inDrawnFonts(paragraph: NodeJson): NodeJson {
  const content = paragraph.content?.map((node): NodeJson => {
    const value = drawnFont(fontOf(node.marks))
    const family = fontMark(value)
    const others = node.marks?.filter(({ _ }) => _ !== 'font_family') ?? []
    return { ...node, marks: [...others, family] }
  })
  return { ...paragraph, ...(content && { content }) }
}
