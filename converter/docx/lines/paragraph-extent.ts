import type { Size } from '#common/size.ts'
import type { AttrsJson, EquationJson, MarkJson, NodeJson } from '../../document-json.ts'
import { pxFromEmu } from '../../drawing/units.ts'
import { readVmlBox } from '../../drawing/vml/read-vml-figures.ts'
import { middleLine } from '../../fonts/line-box.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import { chosenContent } from '../text/chosen-content.ts'
import type { RunFormat } from '../text/run-format.ts'
import { withoutText } from '../text/without-text.ts'
import { spacedLine } from './spaced-line.ts'

export interface Extent {
  /** px of all of it in one line */
  readonly width: number
  /** px below the paragraph */
  readonly after: number
  heightIn(width: number): number
}

/**
 * The room that a paragraph needs, before it is read. `grid` is how far the page's lines are apart, for text that keeps to
 * them. `cell` is what its table says of it, if it stands in one.
 */
export function extentOf(
  paragraph: XmlElement,
  source: DocxSource,
  grid?: number,
  cell?: CellTextStyle,
): Extent {
  const properties = source.paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'), cell)
  const style = source.paragraphs.textStyleOf(properties.styleId, cell)
  const formatOf = (run: XmlElement) => source.runs.of(style, childElement(run, 'w:rPr'))
  const found = findContent(paragraph, formatOf)
  const { latin } = found.format ?? source.runs.of(style, undefined)
  const { start = 0, end = 0, firstLine = 0, before = 0, after = 0 } = properties
  const hasGrid = properties.snapsToGrid !== false
  const height = spacedLine(latin.lineHeight, properties.line, hasGrid ? grid : undefined)
  const attrs: AttrsJson<'paragraph'> = {
    lineBox: middleLine(height, latin),
    indentLeft: start,
    indentRight: end,
    indentFirst: start + firstLine,
    paddingTop: before,
    paddingBottom: after,
  }
  const node: NodeJson = { type: 'paragraph', attrs, content: found.content }
  const layOut = (width: number) => layOutText([node], width, source.paragraphs.usual)
  const { lines } = layOut(Number.POSITIVE_INFINITY)
  const widest = lines.reduce((most, { width }) => Math.max(most, width), 0)
  return {
    width: Math.ceil(widest + Math.max(0, start + firstLine) + Math.max(0, end)),
    after,
    heightIn: width => Math.ceil(layOut(width).height),
  }
}

type EquationSize = Pick<EquationJson, 'width' | 'height'>

/** Room for any page's number: the frame around it is equally wide on all pages, and the stored number may be a short one. */
const roomForNumber = (marks: readonly MarkJson[]): NodeJson => ({
  type: 'text',
  text: '000',
  marks,
})
const pageCode = /^\s*(?:PAGE|NUMPAGES)\b/i

const textNode = (text: string): NodeJson => ({ type: 'text', text })

/** How much room is kept for elements that are no text */
const signs: ReadonlyMap<string, NodeJson> = new Map<string, NodeJson>([
  ['w:tab', { type: 'tab' }],
  ['w:br', { type: 'hard_break' }],
  ['w:cr', { type: 'hard_break' }],
  ['w:noBreakHyphen', { type: 'text', text: '\u2011' }],
  ['w:sym', { type: 'text', text: '☐' }],
  ['w:checkBox', { type: 'text', text: '☐' }],
])

/** Looks of runs, and the texts of boxes */
const otherText: ReadonlySet<string> = new Set(['w:rPr', 'w:txbxContent'])

interface Found {
  readonly content: NodeJson[]
  /** of the first run */
  format?: RunFormat
}

/**
 * The text and pictures of a paragraph, also pictures that stand beside its text. The text of a box isn't among them: the box
 * itself counts as a picture.
 */
function findContent(
  parent: XmlElement,
  formatOf: (run: XmlElement) => RunFormat,
  found: Found = { content: [] },
  marks: readonly MarkJson[] = [],
): Found {
  // An equation is the simplest node that takes up so much of its line.
  const addPicture = ({ width, height }: Size) =>
    found.content.push({ type: 'equation', attrs: { width, height } satisfies EquationSize })
  for (const child of elements(parent)) {
    const sign = signs.get(child.name)
    if (withoutText.has(child.name) || otherText.has(child.name)) continue
    if (sign) found.content.push({ ...sign, marks })
    else if (child.name === 'w:t') {
      // Where a form was filled in, line breaks stand among the letters.
      for (const part of child.children) {
        const node = isElement(part) ? signs.get(part.name) : textNode(part)
        if (node) found.content.push({ ...node, marks })
      }
    } else if (child.name === 'w:instrText') {
      if (pageCode.test(ownText(child))) found.content.push(roomForNumber(marks))
    } else if (child.name === 'wp:extent') {
      const { cx, cy } = child.attributes
      addPicture({ width: pxFromEmu(Number(cx)) || 0, height: pxFromEmu(Number(cy)) || 0 })
    } else if (child.name === 'v:shape') addPicture(readVmlBox(child))
    else {
      const format = child.name === 'w:r' ? formatOf(child) : undefined
      if (format?.hidden) continue
      found.format ??= format
      const isPage = child.name === 'w:pgNum' || pageCode.test(child.attributes['w:instr'] ?? '')
      if (isPage) found.content.push(roomForNumber(marks))
      const content = child.name === 'mc:AlternateContent' ? chosenContent(child) : child
      findContent(content, formatOf, found, format?.marks ?? marks)
    }
  }
  return found
}
