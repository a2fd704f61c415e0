import { countScriptGaps } from '#common/text/characters/script-gaps.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import type { DrawingSurroundings } from '../../drawing/placed-drawing.ts'
import { closeCapitals } from '../../fonts/capital-spacing.ts'
import { fitTextLine, lineHeightFactor } from '../../fonts/line-height.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { round } from '../../round.ts'
import { markDirection } from '../../text-order.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { markerRoom } from '../numbering/list-map.ts'
import { hasMarker } from '../numbering/numbering-definitions.ts'
import { hasOn } from '../property-values.ts'
import {
  type BaseParagraph,
  type HeadingLevel,
  highestHeading,
} from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import { alignAtPoints, movePointStop } from './decimal-stop.ts'
import { isDecoration, placeAside } from './drawing-places.ts'
import { type LowerLine, splitRows } from './drawing-rows.ts'
import { HeaderRoom } from './header-room.ts'
import { leaveRoom } from './indent-room.ts'
import { lettersInFont } from './letters-of.ts'
import { alignAfterMarker } from './marker-place.ts'
import { ParagraphContent, textStart } from './paragraph-content.ts'
import { pictureLineHeight } from './picture-line.ts'
import type { RunFormat, TextStyle } from './run-formats.ts'
import { RunReader } from './run-reader.ts'
import { spacedLine } from './spaced-line.ts'
import { tabStopsFor } from './tab-stops.ts'
import { WholeLines } from './whole-lines.ts'

/** A paragraph as nodes, with what only its neighbours can settle. */
export interface ReadParagraph {
  /** One, or several with page breaks between them; none for a paragraph that only breaks the page. */
  readonly parts: readonly NodeJson[]
  readonly breaksPage: boolean
  /** What follows begins on a new page. */
  readonly endsInBreak: boolean
  /** what is left of a paragraph after the break at its end: an empty line */
  readonly endOnNextPage: NodeJson | undefined
  /** lines of drawings that belong above it */
  readonly above: readonly NodeJson[]
  /** those that belong some way below it */
  readonly below: readonly LowerLine[]
  /** what `ParagraphContent` says */
  readonly textsBelow: readonly XmlElement[]
  /** px that the space below it is higher than the file says, as its lines are lower */
  readonly madeUp: number
  /** px that it is high in lines of `width` px, with the space above and below it */
  heightIn(width: number): number
  readonly styleId: string | undefined
  readonly isListed: boolean
  readonly properties: ParagraphProperties
  readonly base: BaseParagraph
}

export class ParagraphReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #surroundings: DrawingSurroundings
  /** The text of paragraphs whose end was deleted: it goes on in the next one. */
  #carried: ParagraphContent | undefined
  #bookmarks: string[] = []
  readonly #lines = new WholeLines()
  readonly #headerRoom: HeaderRoom | undefined

  constructor(source: DocxSource, story: Story, surroundings: DrawingSurroundings) {
    this.#source = source
    this.#story = story
    this.#surroundings = surroundings
    if (isDecoration(story)) this.#headerRoom = new HeaderRoom(source.page, story.kind)
  }

  /** Whether the next paragraph goes on with the text of the last one. */
  get isWithin(): boolean {
    return this.#carried !== undefined
  }

  /** A bookmark between paragraphs belongs to the next one. */
  addBookmark(name: string | undefined): void {
    if (name) this.#bookmarks.push(name)
  }

  /** Undefined for a paragraph that goes on in the next one, if there is one. */
  read(element: XmlElement, frame: Frame, hasNext: boolean): ReadParagraph | undefined {
    const own = childElement(element, 'w:pPr')
    const mark = childElement(own, 'w:rPr')
    const properties = leaveRoom(this.#source.paragraphs.propertiesOf(own, frame.cell), frame.width)
    const isTarget = this.#bookmarks.length > 0 || hasBookmark(element)
    const heading = headingOf(properties, isTarget)
    const ground = visible(properties.background) ?? frame.ground
    const style = this.#source.paragraphs.textStyleOf(properties.styleId, frame.cell, heading, {
      ground,
      color: frame.textColor,
    })

    const content = this.#carried ?? new ParagraphContent()
    this.#carried = undefined
    content.runsLeft = properties.rightToLeft ?? false
    const { start = 0, end = 0, firstLine = 0 } = properties
    content.lineWidth = frame.width - start - end - Math.max(0, firstLine)
    new RunReader(this.#source, this.#story, frame, this.#surroundings, style, content).readAll(
      element,
    )
    this.#story.fields.endParagraph()
    const isInitial = isInitialFrame(own)
    if (isInitial) this.#shrinkInitial(content, style)
    if (hasNext && (hasNoEnd(mark) || isInitial)) {
      this.#carried = content
      return undefined
    }
    return this.#build(content, properties, heading, style, mark, frame)
  }

  /** An initial stands on its first line, which would tear the text if it were much higher than the others. */
  #shrinkInitial(content: ParagraphContent, { base }: TextStyle): void {
    const size = sizeMark(2 * base.size)
    for (const node of content.last) {
      if (node.type !== 'text') continue
      const others = (node.marks ?? []).filter(({ _ }) => _ !== 'font_size')
      node.marks = this.#source.runs.with(others, [size])
    }
  }

  #build(
    content: ParagraphContent,
    properties: ParagraphProperties,
    heading: HeadingLevel,
    style: TextStyle,
    mark: XmlElement | undefined,
    frame: Frame,
  ): ReadParagraph {
    const base = this.#source.paragraphs.baseFor(heading)
    const markFormat = this.#source.runs.of(style, mark)
    const attrs: AttrsJson<'paragraph'> = {}
    const { over, inLine, rows } = placeAside(
      content.aside,
      this.#source,
      this.#story,
      frame,
      content.parts[0] ?? [],
    )
    content.parts[0]?.unshift(...inLine)
    const align = content.equationAlign ?? textAlign(properties)
    const { size, family } = style.base
    for (const nodes of content.parts) {
      closeCapitals(nodes, { size, family: String(family.value) })
      markDirection(nodes, properties.rightToLeft ?? false, align)
    }
    if (align !== 'left') attrs.textAlign = align
    if (properties.partsScripts !== false && content.parts.some(hasScriptGap)) {
      attrs.hasScriptGaps = true
    }
    const { factor: lineHeight, madeUp } = this.#lineHeight(content, properties, markFormat, frame)
    const lineFont = content.lineFont ?? markFormat.latin
    const pictures = pictureLineHeight(content.parts, lineFont.lineHeight, properties.line)
    const drawnHeight =
      pictures === undefined ? lineHeight : lineHeightFactor(pictures, lineFont.size, lineFont.name)
    if (drawnHeight !== base.lineHeight) attrs.lineHeight = drawnHeight
    const background = visible(properties.background)
    if (background) attrs.backgroundColor = background
    if (heading !== undefined) this.#addHeading(attrs, heading, content)
    Object.assign(attrs, pageEndAttrs(properties))
    if (heading !== headingOf(properties, false)) attrs.isLinkTarget = true
    const isListed = this.#addIndents(attrs, properties, content, style, mark, frame)
    const letters = lettersInFont(lineFont)
    const aligned = content.hasTabs
      ? movePointStop(properties, content, letters, frame.width)
      : properties
    if (frame.cell && align === 'left') alignAtPoints(content, properties, letters, frame.width)
    if (content.hasTabs) {
      attrs.tabStops = tabStopsFor(aligned, content, this.#source.settings.tabStep, frame)
    }

    const isBare = content.parts.every(nodes => nodes.length === 0)
    const breaksPage = content.parts.length > 1
    const endsInBreak = breaksPage && content.last.length === 0 && !over[content.parts.length - 1]
    const dropsLine = isBare && (breaksPage || hasNoEnd(mark)) && !isListed && over.length === 0
    const { left = 0, right = 0 } = frame.margins ?? {}
    const heightIn = (width: number) => {
      const node: NodeJson = { type: 'paragraph', attrs, content: content.parts.flat() }
      return this.#heightOf(node, properties, left + width + right)
    }
    if (frame.depth === 0 && this.#headerRoom) {
      this.#headerRoom.indent(attrs, content.aside, align, heightIn(frame.width))
    }
    const after = properties.after ?? 0
    return {
      parts: dropsLine
        ? []
        : this.#parts(
            endsInBreak ? content.parts.slice(0, -1) : content.parts,
            over,
            attrs,
            markFormat,
          ),
      breaksPage,
      endsInBreak,
      endOnNextPage:
        this.#source.settings.endsBelowBreaks && content.last.length === 0 && !hasNoEnd(mark)
          ? emptyLine(lineHeight, markFormat)
          : undefined,
      ...(rows.length > 0 ? splitRows(rows, heightIn(frame.width), after) : noRows),
      textsBelow: content.textsBelow,
      madeUp,
      heightIn,
      styleId: properties.styleId,
      isListed,
      properties,
      base,
    }
  }

  #heightOf(
    paragraph: NodeJson,
    { before = 0, after = 0 }: ParagraphProperties,
    width: number,
  ): number {
    const attrs = { ...paragraph.attrs, paddingTop: before, paddingBottom: after }
    return layOutText([{ ...paragraph, attrs }], width, this.#source.paragraphs.usual).height
  }

  /** After a page break a paragraph goes on, without its number: that stands where the text begins. */
  #parts(
    parts: readonly (readonly NodeJson[])[],
    over: readonly (readonly NodeJson[])[],
    attrs: AttrsJson<'paragraph'>,
    mark: RunFormat,
  ): NodeJson[] {
    const start = textStart(parts)
    return parts.map((content, index) => {
      const own = { ...attrs }
      if (index !== start) {
        for (const key of ['listId', 'listLevel', 'listMarks'] as const) delete own[key]
        // The other parts look like the heading, which is read out once, and links lead to it alone.
        if (own.headingId) {
          own.headingId = `${own.headingId}-${index}`
          own.isLinkTarget = true
        }
      }
      const last = content.at(-1)
      const node: NodeJson = { type: 'paragraph', attrs: own }
      if ((!last || last.type === 'hard_break') && mark.marks.length > 0) own.textMarks = mark.marks
      const nodes = [...(over[index] ?? []), ...content]
      if (nodes.length > 0) node.content = nodes.map(withoutEmptyMarks)
      return node
    })
  }

  /** The next paragraph stands at the top of a page. */
  beginPage(): void {
    this.#lines.beginPage()
  }

  #lineHeight(
    content: ParagraphContent,
    { line, snapsToGrid, after = 0, contextualSpacing, pageBreakBefore }: ParagraphProperties,
    mark: RunFormat,
    frame: Frame,
  ): { factor: number; madeUp: number } {
    const font = content.lineFont ?? mark.latin
    // Boxes have lines of their own.
    const hasGrid = snapsToGrid !== false && this.#source.boxes.depth === 0
    const grid = hasGrid ? this.#source.page.lineGrid : undefined
    const single = grid ? onGrid(font.lineHeight, grid) : font.lineHeight
    const height = spacedLine(single, line)
    if (!frame.isBody) {
      return { factor: lineHeightFactor(height, font.size, font.name), madeUp: 0 }
    }
    if (pageBreakBefore) this.beginPage()
    const space = contextualSpacing ? 0 : after
    const lines = { height, count: content.linesIn(frame.width), space }
    const { line: drawn, madeUp } = this.#lines.take(lines, whole =>
      fitTextLine(whole, font.size, font.name),
    )
    if (content.parts.length > 1) this.beginPage()
    return { factor: drawn.factor, madeUp }
  }

  #addHeading(attrs: AttrsJson<'paragraph'>, heading: number, content: ParagraphContent): void {
    attrs.headingId = this.#source.links.targetFor([...this.#bookmarks, ...content.bookmarks])
    attrs.headingLevel = heading
    this.#bookmarks = []
  }

  #addIndents(
    attrs: AttrsJson<'paragraph'>,
    properties: ParagraphProperties,
    content: ParagraphContent,
    style: TextStyle,
    mark: XmlElement | undefined,
    { margins }: Frame,
  ): boolean {
    const { start = 0, end = 0, firstLine = 0, numbering, rightToLeft } = properties
    let [left, right, first] = rightToLeft ? [end, start, firstLine] : [start, end, firstLine]
    const found = this.#source.numbering.levelOf(numbering, properties.styleId)
    let isListed = false
    left += margins?.left ?? 0
    right += margins?.right ?? 0
    if (found) {
      const { definition, index, level } = found
      const numbers = this.#source.counter.next(definition, index)
      isListed = hasMarker(level)
      if (isListed) {
        const { latin } = this.#source.runs.of(style, mark)
        first = alignAfterMarker(content, level, properties, latin, this.#source.settings.tabStep)
        const distance = first - firstLine
        attrs.listId = this.#story.lists.listFor(definition, index, numbers, latin, distance)
        attrs.listLevel = index
        const marks = this.#source.runs.markerMarks(style, mark, level)
        if (marks.length > 0) attrs.listMarks = marks
        left -= markerRoom * (index + 1)
      }
    }
    if (left !== 0) attrs.indentLeft = round(left)
    if (right !== 0) attrs.indentRight = round(right)
    if (left + first !== 0) attrs.indentFirst = round(left + first)
    return isListed
  }
}

/**
 * A line takes up as many of the grid's lines as it reaches into. Office programs compare whole twentieths of a point,
 * so that letters made for the grid stay on one line of it.
 */
function onGrid(height: number, grid: number): number {
  return Math.ceil(Math.round(15 * height) / Math.round(15 * grid)) * grid
}

const noRows = { above: [], below: [] } as const

/** more than any page holds */
const allLines = 1000

function pageEndAttrs({
  keepNext,
  keepLines,
  widowControl,
}: ParagraphProperties): AttrsJson<'paragraph'> {
  const attrs: AttrsJson<'paragraph'> = {}
  if (keepNext) attrs.keepWithNext = true
  if (keepLines) attrs.linesTogether = allLines
  else if (widowControl === false) attrs.linesTogether = 1
  return attrs
}

/** A large first letter stands in a paragraph of its own, before the one that it belongs to. */
function isInitialFrame(properties: XmlElement | undefined): boolean {
  const kind = childElement(properties, 'w:framePr')?.attributes['w:dropCap']
  return kind === 'drop' || kind === 'margin'
}

/** The end of a paragraph may be deleted, moved away or hidden, like any other character. */
function hasNoEnd(mark: XmlElement | undefined): boolean {
  const isGone = childElement(mark, 'w:del') ?? childElement(mark, 'w:moveFrom')
  return isGone !== undefined || hasOn(mark, 'w:vanish')
}

/** Every paragraph that a link leads to is a heading for the engine, if only of the lowest level. */
function headingOf({ outlineLevel }: ParagraphProperties, isTarget: boolean): HeadingLevel {
  if (outlineLevel !== undefined && outlineLevel >= 0 && outlineLevel <= highestHeading) {
    return outlineLevel
  }
  return isTarget ? highestHeading : undefined
}

function emptyLine(lineHeight: number, { marks }: RunFormat): NodeJson {
  const attrs: AttrsJson<'paragraph'> = { lineHeight }
  if (marks.length > 0) attrs.textMarks = marks
  return { type: 'paragraph', attrs }
}

/** Office programs mark the place of the last change with a bookmark of their own. */
function hasBookmark(paragraph: XmlElement): boolean {
  return elements(paragraph).some(
    ({ name, attributes }) => name === 'w:bookmarkStart' && attributes['w:name'] !== '_GoBack',
  )
}

function textAlign({ align = 'start', rightToLeft }: ParagraphProperties): string {
  if (align === 'center' || align === 'justify') return align
  return (align === 'end') === (rightToLeft ?? false) ? 'left' : 'right'
}

function hasScriptGap(nodes: readonly NodeJson[]): boolean {
  return countScriptGaps(nodes.map(({ text = ' ' }) => text).join('')) > 0
}

function visible(color: string | undefined): string | undefined {
  return color === 'none' ? undefined : color
}

function withoutEmptyMarks(node: NodeJson): NodeJson {
  if (node.marks?.length !== 0) return node
  const { marks: _marks, ...rest } = node
  return rest
}
