import type { NodeJson } from '../../document-json.ts'
import { drawnLineHeight, engineSize } from '../../fonts/line-height.ts'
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
 * it would run over what lies below: its letters are drawn a little smaller instead.
 */
export function readFittingText(
  body: XmlElement,
  room: Room,
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const text = readTextBody(body, source, surroundings)
  if (!text.hasStandIn || !fitsBox(body)) return text
  // Nobody misses the empty lines below a text.
  const end = text.paragraphs.findLastIndex(({ content }) => content?.length) + 1
  const paragraphs = text.paragraphs.slice(0, end)
  const line = paragraphs.reduce((most, next) => Math.max(most, lineHeightOf(next)), 0)
  if (heightOf(paragraphs, room.width, 1) <= room.height + mostOver * line) return text
  for (let scale = 1 - step; scale >= smallest; scale -= step) {
    if (heightOf(paragraphs, room.width, scale) <= room.height * tolerance) {
      return readTextBody(body, source, { ...surroundings, scale })
    }
  }
  return text
}

function fitsBox(body: XmlElement): boolean {
  const settings = childElement(body, 'a:bodyPr')
  const fit = childElement(settings, 'a:normAutofit') ?? childElement(settings, 'a:spAutoFit')
  return fit !== undefined && settings?.attributes.wrap !== 'none'
}

/** px that the paragraphs are high where their letters are this much smaller */
function heightOf(paragraphs: readonly NodeJson[], width: number, scale: number): number {
  let height = 0
  for (const paragraph of paragraphs) {
    const { attrs = {}, content = [] } = paragraph
    const length = (name: string) => Number(attrs[name]) || 0
    const marker = attrs.listId === undefined ? 0 : markerRoom * (length('listLevel') + 1)
    const room = width - length('indentLeft') - length('indentRight') - marker
    const lines = 1 + lineStarts(content, Math.max(room, 10) / scale, usualFont).length
    const spaces = length('paddingTop') + length('paddingBottom')
    height += lines * lineHeightOf(paragraph) * scale + spaces
  }
  return height
}

function lineHeightOf({ attrs, content = [] }: NodeJson): number {
  let size = engineSize
  for (const { marks = [] } of content) {
    for (const { _, value } of marks) if (_ === 'font_size') size = Math.max(size, Number(value))
  }
  return drawnLineHeight(Number(attrs?.lineHeight) || 1, size)
}
