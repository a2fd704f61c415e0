import { pxFromPt } from '#common/css-units.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { closeCapitals } from '../../fonts/capital-spacing.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { directionAttrs, freeEndSpaces } from '../../text-order.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import {
  type DocxSource,
  type Frame,
  isDecoration,
  type Story,
  type SurroundingsIn,
} from '../docx-source.ts'
import { placeAside } from '../drawings/drawing-places.ts'
import { type LowerLine, splitRows } from '../drawings/drawing-rows.ts'
import { HeaderRoom } from '../drawings/header-room.ts'
import type { EmptyContents } from '../fields/field-stack.ts'
import { halveSpaces } from '../lines/half-width-spaces.ts'
import { leaveRoom } from '../lines/indent-room.ts'
import { gridOf, lineBoxOf } from '../lines/line-heights.ts'
import { spreadLetters } from '../lines/spread-letters.ts'
import {
  type BaseParagraph,
  type HeadingLevel,
  highestHeading,
} from '../styles/paragraph-formats.ts'
import { type ParagraphProperties, withLengths } from '../styles/paragraph-properties.ts'
import { fitTabs } from './fit-tabs.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import { readListItem } from './list-item.ts'
import { leastWidthOf } from './longest-word.ts'
import { indentAttrs, lookAttrs, pageEndAttrs, tabAttrs, visible } from './paragraph-attrs.ts'
import { ParagraphContent } from './paragraph-content.ts'
import { emptyLine, type ParagraphParts, partParagraph } from './paragraph-parts.ts'
import { makeRoomForReadings } from './reading-above.ts'
import type { TextStyle } from './run-format.ts'
import { RunReader } from './run-reader.ts'

/** A paragraph as nodes, with what only its neighbours can settle. */
export interface ReadParagraph extends ParagraphParts {
  /** what is left of a paragraph after the break at its end: an empty line */
  readonly endOnNextPage: NodeJson | undefined
  /** lines of drawings that belong above it */
  readonly above: readonly NodeJson[]
  /** those that belong some way below it */
  readonly below: readonly LowerLine[]
  /** what `ParagraphContent` says */
  readonly textsBelow: readonly XmlElement[]
  readonly emptyContents: EmptyContents | undefined
  /** px that it is high in lines of `width` px, with the space above and below it */
  heightIn(width: number): number
  readonly styleId: string | undefined
  readonly isListed: boolean
  readonly properties: ParagraphProperties
  readonly base: BaseParagraph
}

/** The number of a paragraph whose text goes on in the next one. */
interface CarriedItem {
  /** those that say and place it */
  readonly properties: ParagraphProperties
  readonly look: GatheredParagraph['markerLook']
}

type ParagraphLook = Pick<GatheredParagraph, 'properties' | 'heading' | 'style'>

/** Reads the paragraphs of one story, each after the one above it. */
export class ParagraphReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #surroundingsIn: SurroundingsIn
  /** The text of paragraphs whose end was deleted: it goes on in the next one. */
  #carried: ParagraphContent | undefined
  /** the number before that text */
  #item: CarriedItem | undefined
  #bookmarks: string[] = []
  readonly #headerRoom: HeaderRoom | undefined

  constructor(source: DocxSource, story: Story, surroundingsIn: SurroundingsIn) {
    this.#source = source
    this.#story = story
    this.#surroundingsIn = surroundingsIn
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
    const item = this.#item
    this.#item = undefined
    const look = this.#lookOf(element, own, frame, item)
    const { properties, style } = look
    const content = this.#readContent(element, look, frame)
    const isInitial = isInitialFrame(own)
    if (isInitial) this.#shrinkInitial(content, style)
    const markFormat = this.#source.runs.of(style, mark)
    const markerLook = item?.look ?? { style, mark }
    const isEndGone = isMovedOrDeleted(mark) || markFormat.hidden
    if (hasNext && (isEndGone || isInitial)) {
      if (markFormat.hidden) this.#carryItem(properties, content, markerLook)
      this.#carried = content
      return undefined
    }
    return this.#build({
      ...look,
      content,
      align: content.equationAlign ?? textAlign(properties),
      mark,
      markFormat,
      markerLook,
      isEndGone,
      lineFont: content.lineFont ?? markFormat.empty,
      frame,
    })
  }

  /** What styles, lists and the paragraph itself make of it, and of the text in it. `item` is the number that it has taken over. */
  #lookOf(
    element: XmlElement,
    own: XmlElement | undefined,
    frame: Frame,
    item: CarriedItem | undefined,
  ): ParagraphLook {
    const { paragraphs, runs } = this.#source
    const given = { ...paragraphs.propertiesOf(own, frame.cell), ...item?.properties }
    const heading = headingOf(given, this.#isTarget(element))
    const ground = visible(given.background) ?? frame.ground
    const textLook = { ground, color: frame.textColor }
    const style = paragraphs.textStyleOf(given.styleId, frame.cell, heading, textLook)
    const letterHeight = () => {
      const first = runs.of(style, childElement(childElement(element, 'w:r'), 'w:rPr'))
      return pxFromPt(first.latin.size)
    }
    const inLengths = withLengths(given, letterHeight, frame.grid?.lines)
    const widestWord = () => leastWidthOf(element, letterHeight())
    return { heading, style, properties: leaveRoom(inLengths, frame.width, widestWord) }
  }

  /** Whether links, or entries of a table of contents, may lead to the paragraph. */
  #isTarget(element: XmlElement): boolean {
    return (
      this.#story.contents?.nameOf(element) !== undefined ||
      this.#bookmarks.length > 0 ||
      hasBookmark(element) ||
      this.#carried?.bookmarks.some(isTargetName) === true
    )
  }

  /**
   * Hidden paragraphs count in their lists. Where only the end is hidden, as between the title of a clause and its
   * text, both stand behind the number.
   */
  #carryItem(
    properties: ParagraphProperties,
    content: ParagraphContent,
    look: GatheredParagraph['markerLook'],
  ): void {
    const { numbering, counter } = this.#source
    const found = numbering.levelOf(properties.numbering, properties.styleId)
    if (!found) return
    if (content.isEmpty) {
      counter.next(found.definition, found.index)
      return
    }
    const { start, firstLine, tabs } = properties
    const reference = { ...properties.numbering, level: found.index }
    this.#item = { properties: { start, firstLine, tabs, numbering: reference }, look }
  }

  /** The paragraph's own, after what the last one leaves to it. */
  #readContent(
    element: XmlElement,
    { properties, style }: ParagraphLook,
    frame: Frame,
  ): ParagraphContent {
    const { start = 0, end = 0, firstLine = 0, rightToLeft = false } = properties
    const level = this.#source.numbering.levelOf(properties.numbering, properties.styleId)?.index
    this.#story.fields.beginParagraph({ heading: properties.outlineLevel, item: level })
    const content = this.#carried ?? new ParagraphContent()
    this.#carried = undefined
    content.runsLeft = rightToLeft
    content.lineWidth = frame.width - start - end - Math.max(0, firstLine)
    new RunReader({
      element,
      source: this.#source,
      story: this.#story,
      frame,
      surroundings: () => this.#surroundingsIn(frame),
      style,
      content,
    }).readParagraph()
    this.#story.fields.endParagraph()
    const entry = this.#story.contents?.nameOf(element)
    if (entry) content.bookmarks.push(entry)
    return content
  }

  /** A drop cap stands on its first line, which would tear the text if it were much higher than the others. */
  #shrinkInitial(content: ParagraphContent, { base }: TextStyle): void {
    const size = sizeMark(2 * base.size)
    for (const node of content.last) {
      if (node.type !== 'text') continue
      const others = (node.marks ?? []).filter(({ _ }) => _ !== 'font_size')
      node.marks = this.#source.runs.marks.with(others, [size])
    }
  }

  #build(paragraph: GatheredParagraph): ReadParagraph {
    const { content, properties, heading, markFormat, frame } = paragraph
    const [line] = content.parts
    const aside = placeAside(content.aside, this.#source, this.#story, frame, line!)
    line!.unshift(...aside.inLine)
    settleText(paragraph, this.#source)
    const base = this.#source.paragraphs.baseFor(heading)
    const lineBox = lineBoxOf(paragraph, this.#source)
    makeRoomForReadings(content.readings, lineBox, properties.line, gridOf(paragraph, this.#source))
    const attrs = this.#attrsOf(paragraph, lineBox, base)
    // Numbers may have added some.
    if (content.hasTabs) fitTabs(content.parts.flat(), this.#source.runs.marks)
    const heightIn = (width: number) => this.#heightOf(paragraph, attrs, width)
    if (frame.depth === 0 && this.#headerRoom) {
      this.#headerRoom.indent(attrs, content.aside, paragraph.align, heightIn(frame.width))
    }
    const endsOnNextPage =
      this.#source.settings.endsBelowBreaks && content.last.length === 0 && !paragraph.isEndGone
    return {
      ...partParagraph(paragraph, attrs, aside.over),
      endOnNextPage: endsOnNextPage ? emptyLine(lineBox, markFormat.marks) : undefined,
      ...(aside.rows.length > 0
        ? splitRows(aside.rows, heightIn(frame.width), properties.after ?? 0)
        : noRows),
      textsBelow: content.textsBelow,
      emptyContents: content.emptyContents,
      heightIn,
      styleId: properties.styleId,
      isListed: attrs.listId !== undefined,
      properties,
      base,
    }
  }

  #attrsOf(
    paragraph: GatheredParagraph,
    lineBox: LineBox,
    base: BaseParagraph,
  ): AttrsJson<'paragraph'> {
    const { properties, heading, content } = paragraph
    const attrs: AttrsJson<'paragraph'> = {
      ...lookAttrs(paragraph, lineBox, base, this.#source),
      ...directionAttrs(content.parts.flat(), properties.rightToLeft ?? false),
      ...this.#headingAttrs(paragraph),
      ...pageEndAttrs(properties),
    }
    if (heading !== headingOf(properties, false)) attrs.isLinkTarget = true
    const item = readListItem(paragraph, this.#source, this.#story)
    return {
      ...attrs,
      ...item?.attrs,
      ...indentAttrs(paragraph, item),
      ...tabAttrs(paragraph, this.#source),
    }
  }

  #headingAttrs({ heading, content }: GatheredParagraph): AttrsJson<'paragraph'> {
    if (heading === undefined) return {}
    const bookmarks = [...this.#bookmarks, ...content.bookmarks]
    this.#bookmarks = []
    return { headingId: this.#source.links.targetFor(bookmarks), headingLevel: heading }
  }

  /** px in lines of `width` px, with the space above and below it */
  #heightOf(
    { content, properties, frame }: GatheredParagraph,
    attrs: AttrsJson<'paragraph'>,
    width: number,
  ): number {
    const { before = 0, after = 0 } = properties
    const { left = 0, right = 0 } = frame.margins ?? {}
    const node: NodeJson = {
      type: 'paragraph',
      attrs: { ...attrs, paddingTop: before, paddingBottom: after },
      content: content.parts.flat(),
    }
    return layOutText([node], left + width + right, this.#source.paragraphs.usual).height
  }
}

const noRows = { above: [], below: [] } as const

/** Prepares what would look otherwise than in the file: words in capitals, and spaces between two directions. */
function settleText(paragraph: GatheredParagraph, { settings, runs }: DocxSource): void {
  const { properties, style } = paragraph
  const { parts, isRaised } = paragraph.content
  // Lines have no room for it, and nobody sees where their other letters would stand.
  if (isRaised) for (const node of parts.flat()) node.marks &&= runs.marks.onLine(node.marks)
  if (settings.hasHalfWidthSpaces) {
    for (const [at, nodes] of parts.entries()) parts[at] = halveSpaces(nodes, style.base, runs)
  }
  if (properties.spreadsLetters) spreadLetters(paragraph)
  const { size, family } = style.base
  for (const nodes of parts) {
    freeEndSpaces(nodes)
    closeCapitals(nodes, { size, family: String(family.value) })
  }
}

/** A drop cap stands in a paragraph of its own, before the one that it belongs to. */
function isInitialFrame(properties: XmlElement | undefined): boolean {
  const kind = childElement(properties, 'w:framePr')?.attributes['w:dropCap']
  return kind === 'drop' || kind === 'margin'
}

/** The end of a paragraph is a character like any other. */
const isMovedOrDeleted = (mark: XmlElement | undefined): boolean =>
  (childElement(mark, 'w:del') ?? childElement(mark, 'w:moveFrom')) !== undefined

/** Every paragraph that a link leads to is a heading for the engine, if only of the lowest level. */
function headingOf({ outlineLevel }: ParagraphProperties, isTarget: boolean): HeadingLevel {
  if (outlineLevel !== undefined && outlineLevel >= 0 && outlineLevel <= highestHeading) {
    return outlineLevel
  }
  return isTarget ? highestHeading : undefined
}

/** Office programs mark the place of the last change with a bookmark of their own. */
const isTargetName = (name: string | undefined): boolean => name !== '_GoBack'

function hasBookmark(paragraph: XmlElement): boolean {
  return elements(paragraph).some(
    ({ name, attributes }) => name === 'w:bookmarkStart' && isTargetName(attributes['w:name']),
  )
}

function textAlign({ align = 'start', rightToLeft }: ParagraphProperties): string {
  if (align === 'center' || align === 'justify') return align
  return (align === 'end') === (rightToLeft ?? false) ? 'left' : 'right'
}
