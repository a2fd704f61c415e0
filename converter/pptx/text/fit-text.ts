import type { MarkJson, NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { drawnHeightIn, engineSize } from '../../fonts/line-height.ts'
import { lineStarts } from '../../fonts/line-starts.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import {
  markerRoom,
  readTextBody,
  type TextBodyJson,
  type TextSurroundings,
} from './read-text-body.ts'
import type { TextSource } from './text-source.ts'

const usualFont = { family: 'Arial', size: engineSize }

/** px */
interface Room {
  readonly width: number
  readonly height: number
}

const step = 0.05
/** Other fonts aren't much wider: a text that is higher still ran out of its box for its author, too. */
const smallest = 0.75
/** of a line, beyond which a text is plainly too high */
const mostOver = 0.6
/** A text that hardly fits isn't worth a guess. */
const tolerance = 1.06

/**
 * Some boxes are as high as their text was in its author's font. Where another stands in and makes a line more of it,
 * it would run over what lies below: its letters are drawn a little smaller instead. Lines that its author's program
 * set closer are so, as far as the text needs it.
 */
export function readFittingText(
  body: XmlElement,
  room: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readTextBody(body, source, surroundings)
  const settings = childElement(body, 'a:bodyPr')
  const { lnSpcReduction } = childElement(settings, 'a:normAutofit')?.attributes ?? {}
  const canCloseUp = Boolean(lnSpcReduction) && !surroundings.hasClosestLines
  const canShrink = text.hasStandIn && fitsBox(settings)
  if (!canCloseUp && !canShrink) return text
  // Nobody misses the empty lines below a text.
  const end = text.paragraphs.findLastIndex(({ content }) => content?.length) + 1
  const paragraphs = text.paragraphs.slice(0, end)
  const height = heightOf(paragraphs, room.width, 1)
  if (height <= room.height) return text
  if (canCloseUp) {
    return readFittingText(body, room, source, { ...surroundings, hasClosestLines: true })
  }
  const line = paragraphs.reduce((most, next) => Math.max(most, lineHeightOf(next)), 0)
  if (height <= room.height + mostOver * line) return text
  for (let scale = 1 - step; scale >= smallest; scale -= step) {
    if (heightOf(paragraphs, room.width, scale) <= room.height * tolerance) {
      return readTextBody(body, source, { ...surroundings, scale })
    }
  }
  return text
}

function fitsBox(settings: XmlElement | undefined): boolean {
  const fit = childElement(settings, 'a:normAutofit') ?? childElement(settings, 'a:spAutoFit')
  return fit !== undefined && settings?.attributes.wrap !== 'none'
}

/** px that the paragraphs are high where their letters are this much smaller */
function heightOf(paragraphs: readonly NodeJson[], width: number, scale: number): number {
  let height = 0
  for (const paragraph of paragraphs) {
    const { attrs = {}, content = [] } = paragraph
    const length = (name: keyof SlideAttrsJson<'paragraph'>) => Number(attrs[name]) || 0
    const marker = attrs.listId === undefined ? 0 : markerRoom * (length('listLevel') + 1)
    const room = width - length('indentLeft') - length('indentRight') - marker
    const lines = 1 + lineStarts(content, Math.max(room, 10) / scale, usualFont).length
    const spaces = length('paddingTop') + length('paddingBottom')
    height += lines * lineHeightOf(paragraph) * scale + spaces
  }
  return height
}

function lineHeightOf({ attrs, content = [] }: NodeJson): number {
  const factor = Number(attrs?.lineHeight) || 1
  const own = attrs?.textMarks as readonly MarkJson[] | undefined
  const looks = [own ?? [], ...content.map(({ marks = [] }) => marks)]
  let height = drawnHeightIn(usualFont.family, factor, usualFont.size)
  for (const marks of looks) {
    const mark = (name: string) => marks.find(({ _ }) => _ === name)?.value
    const family = String(mark('font_family') ?? usualFont.family)
    const size = Number(mark('font_size') ?? usualFont.size)
    height = Math.max(height, drawnHeightIn(family, factor, size))
  }
  return height
}
