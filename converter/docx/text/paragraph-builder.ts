import type { LineBox } from '#common/text/lines/line-box.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { freeEndSpaces } from '../../free-end-spaces.ts'
import { type DrawnText, layOutText } from '../../measuring/lay-out-text.ts'
import { endedByBreak } from '../../own-attributes.ts'
import { directionAttrs } from '../../text-order.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type DocxSource, isDecoration, type Story } from '../docx-source.ts'
import { placeAside } from '../drawings/drawing-places.ts'
import { type LowerLine, splitRows } from '../drawings/drawing-rows.ts'
import { HeaderRoom } from '../drawings/header-room.ts'
import type { EmptyContents } from '../fields/field.ts'
import { halveSpaces } from '../lines/half-width-spaces.ts'
import { gridOf, lineBoxOf } from '../lines/line-heights.ts'
import { spreadLetters } from '../lines/spread-letters.ts'
import { type BaseParagraph, headingOf } from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import { fitTabs } from './fit-tabs.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import { joinFrames } from './join-frames.ts'
import { readListItem } from './list-item.ts'
import { indentAttrs, lookAttrs, pageEndAttrs } from './paragraph-attrs.ts'
import { emptyLine, type ParagraphParts, partParagraph } from './paragraph-parts.ts'
import { makeRoomForReadings } from './reading-above.ts'
import { settleTabs } from './settle-tabs.ts'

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
  /** px from the left margin to both ends of its words in such lines */
  wordsIn(width: number): WordsAcross
  readonly styleId: string | undefined
  readonly isListed: boolean
  readonly properties: ParagraphProperties
  readonly base: BaseParagraph
}

/** px from the left margin */
export interface WordsAcross {
  readonly left: number
  readonly right: number
}

/** Makes nodes of the paragraphs of one story, in their order. */
export class ParagraphBuilder {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #headerRoom: HeaderRoom | undefined

  constructor(source: DocxSource, story: Story) {
    this.#source = source
    this.#story = story
    if (isDecoration(story)) this.#headerRoom = new HeaderRoom(source.page, story.kind)
  }

  build(paragraph: GatheredParagraph): ReadParagraph {
    const { content, properties, heading, markFormat, frame } = paragraph
    const [line] = content.parts
    const aside = placeAside(content.aside, this.#source, this.#story, frame, line!)
    content.addBefore(0, aside.inLine)
    settleText(paragraph, this.#source)
    const base = this.#source.paragraphs.baseFor(heading)
    const lineBox = lineBoxOf(paragraph, this.#source)
    makeRoomForReadings(content.readings, lineBox, properties.line, gridOf(paragraph, this.#source))
    const attrs = this.#attrsOf(paragraph, lineBox, base)
    // The number of a list item may have added one.
    if (content.hasTabs) fitTabs(content.parts.flat(), this.#source.runs.marks)
    const heightIn = (width: number) => this.#heightOf(paragraph, attrs, width)
    if (frame.depth === 0 && this.#headerRoom) {
      this.#headerRoom.indent(attrs, content.aside, paragraph.align, heightIn(frame.width))
    }
    const hasEndBelow = !paragraph.isEndGone && !paragraph.mark?.attributes[endedByBreak]
    const endsOnNextPage =
      this.#source.settings.endsBelowBreaks && content.last.length === 0 && hasEndBelow
    return {
      ...partParagraph(paragraph, attrs, aside.over),
      endOnNextPage: endsOnNextPage ? emptyLine(lineBox, markFormat.marks) : undefined,
      ...(aside.rows.length > 0
        ? splitRows(aside.rows, heightIn(frame.width), properties.after ?? 0)
        : noRows),
      textsBelow: content.textsBelow,
      emptyContents: content.emptyContents,
      heightIn,
      wordsIn: width => this.#wordsOf(paragraph, attrs, width),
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
      ...pageEndAttrs(paragraph, this.#source.settings),
    }
    // For the engine it is a heading, but only so that links find it.
    const isHeadingByItself = heading === headingOf(properties, false)
    if (!isHeadingByItself) attrs.isLinkTarget = true
    // Before the tab stops: its number may add a tab that needs one.
    const item = readListItem(paragraph, this.#source, this.#story)
    return {
      ...attrs,
      ...item?.attrs,
      ...indentAttrs(paragraph, item),
      ...settleTabs(paragraph, this.#source),
    }
  }

  #headingAttrs({ heading, content }: GatheredParagraph): AttrsJson<'paragraph'> {
    if (heading === undefined) return {}
    return { headingId: this.#source.links.targetFor(content.bookmarks), headingLevel: heading }
  }

  /** px in lines of `width` px, with the space above and below it */
  #heightOf(paragraph: GatheredParagraph, attrs: AttrsJson<'paragraph'>, width: number): number {
    return this.#layOut(paragraph, attrs, width).height
  }

  #wordsOf(
    paragraph: GatheredParagraph,
    attrs: AttrsJson<'paragraph'>,
    width: number,
  ): WordsAcross {
    const { align, properties } = paragraph
    const { lines } = this.#layOut(paragraph, attrs, width)
    const { indentLeft = 0, indentFirst = 0, indentRight = 0 } = attrs
    const left = Math.min(Number(indentLeft), Number(indentFirst))
    const right = width - Number(indentRight)
    const [line, ...others] = lines
    const free = right - left - (line?.width ?? 0)
    if (others.length > 0 || free <= 0) return { left, right }
    if (align === 'center') return { left: left + free / 2, right: right - free / 2 }
    const isAtRight = align === 'right' || (align === 'justify' && properties.rightToLeft)
    return isAtRight ? { left: left + free, right } : { left, right: right - free }
  }

  #layOut(
    { content, properties, frame }: GatheredParagraph,
    attrs: AttrsJson<'paragraph'>,
    width: number,
  ): DrawnText {
    const { before = 0, after = 0 } = properties
    const { left = 0, right = 0 } = frame.margins ?? {}
    const node: NodeJson = {
      type: 'paragraph',
      attrs: { ...attrs, paddingTop: before, paddingBottom: after },
      content: content.parts.flat(),
    }
    return layOutText([node], left + width + right, this.#source.paragraphs.usual)
  }
}

const noRows = { above: [], below: [] } as const

/** Prepares what would look otherwise than in the file, such as spaces between two directions. */
function settleText(paragraph: GatheredParagraph, { settings, runs }: DocxSource): void {
  const { properties, style } = paragraph
  const { parts, letters } = paragraph.content
  // Where all of the text is raised, there are no letters beside it to show that, and its lines would have no room for it.
  if (letters.isRaised) {
    for (const node of parts.flat()) node.marks &&= runs.marks.onLine(node.marks, style.base.size)
  }
  if (settings.hasHalfWidthSpaces) {
    for (const [at, nodes] of parts.entries()) parts[at] = halveSpaces(nodes, style.base, runs)
  }
  if (properties.spreadsLetters) spreadLetters(paragraph)
  for (const nodes of parts) {
    freeEndSpaces(nodes)
    joinFrames(nodes, runs.marks, properties.rightToLeft ?? false)
  }
}
