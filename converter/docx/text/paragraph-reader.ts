import { pxFromPt } from '#common/css-units.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story, SurroundingsIn } from '../docx-source.ts'
import { leaveRoom } from '../lines/indent-room.ts'
import { headingOf } from '../styles/paragraph-formats.ts'
import { type ParagraphProperties, withLengths } from '../styles/paragraph-properties.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import { leastWidthOf } from './longest-word.ts'
import { visible } from './paragraph-attrs.ts'
import { ParagraphBuilder, type ReadParagraph } from './paragraph-builder.ts'
import { ParagraphContent } from './paragraph-content.ts'
import { type BaseFont, sameFamily } from './run-font.ts'
import type { TextStyle } from './run-format.ts'
import { RunReader } from './run-reader.ts'

/** The number of a paragraph whose text goes on in the next one. */
interface CarriedItem {
  /** which list the number is of, and where it and the text begin */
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
  /** of those of its letters whose marks don't say it */
  #carriedFont: BaseFont | undefined
  /** the part of it, and the node in that, up to which all marks say it */
  #kept: readonly [part: number, node: number] = [0, 0]
  /** the number before that text */
  #item: CarriedItem | undefined
  /** bookmarks between the last paragraph and the next one */
  #bookmarks: string[] = []
  readonly #builder: ParagraphBuilder

  constructor(source: DocxSource, story: Story, surroundingsIn: SurroundingsIn) {
    this.#source = source
    this.#story = story
    this.#surroundingsIn = surroundingsIn
    this.#builder = new ParagraphBuilder(source, story)
  }

  /** Whether the next paragraph goes on with the text of the last one. */
  get hasTextToGoOn(): boolean {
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
    const content = this.#beginContent()
    const isTarget = this.#isTarget(element, content.bookmarks)
    const look = this.#lookOf(element, own, frame, item, isTarget)
    const { properties, style } = look
    this.#keepFont(content, style.base)
    this.#readContent(content, element, look, frame)
    const isInitial = isInitialFrame(own)
    if (isInitial) this.#shrinkInitial(content, style)
    const markFormat = this.#source.runs.of(style, mark)
    const markerLook = item?.look ?? { style, mark }
    const isEndGone = isMovedOrDeleted(mark) || markFormat.hidden
    if (hasNext && (isEndGone || isInitial)) {
      if (markFormat.hidden) this.#carryItem(properties, content, markerLook)
      this.#carried = content
      this.#carriedFont = style.base
      return undefined
    }
    return this.#builder.build({
      ...look,
      content,
      align: content.equationAlign ?? textAlign(properties),
      mark,
      markFormat,
      markerLook,
      isEndGone,
      lineFont: content.letters.lineFontIn(content.lineWidth) ?? markFormat.empty,
      frame,
    })
  }

  /**
   * What styles, lists and the paragraph itself make of it, and of the text in it. `item` is the number that it has taken
   * over.
   */
  #lookOf(
    element: XmlElement,
    own: XmlElement | undefined,
    frame: Frame,
    item: CarriedItem | undefined,
    isTarget: boolean,
  ): ParagraphLook {
    const { paragraphs, runs } = this.#source
    const given = { ...paragraphs.propertiesOf(own, frame.cell), ...item?.properties }
    const heading = headingOf(given, isTarget)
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

  /** Whether links, or entries of a table of contents, may lead to the paragraph. `before` are bookmarks that it takes over. */
  #isTarget(element: XmlElement, before: readonly string[]): boolean {
    return (
      this.#story.contents?.nameOf(element) !== undefined ||
      before.some(isTargetName) ||
      hasBookmark(element)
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
    const { numbering } = this.#source
    const { counter } = this.#story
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

  /** What the last paragraph leaves to the next one. */
  #beginContent(): ParagraphContent {
    if (!this.#carried) this.#kept = [0, 0]
    const content = this.#carried ?? new ParagraphContent()
    this.#carried = undefined
    content.bookmarks.push(...this.#bookmarks)
    this.#bookmarks = []
    return content
  }

  /** Text that goes on in a paragraph of another kind keeps the font and size that it had from its own. */
  #keepFont({ parts, last }: ParagraphContent, next: BaseFont): void {
    const font = this.#carriedFont
    this.#carriedFont = undefined
    if (!font || (font.size === next.size && sameFamily(font.family, next.family))) return
    // Both, as the paragraph after the next one may have yet another font.
    const own = [sizeMark(font.size), font.family]
    const { marks: shared } = this.#source.runs
    const [first, begin] = this.#kept
    for (let part = first; part < parts.length; part++) {
      for (const node of parts[part]!.slice(part === first ? begin : 0)) {
        if (node.type !== 'text') continue
        const marks = node.marks ?? []
        const missing = own.filter(({ _ }) => marks.every(mark => mark._ !== _))
        if (missing.length > 0) node.marks = shared.with(marks, missing)
      }
    }
    this.#kept = [parts.length - 1, last.length]
  }

  /** Adds the paragraph's own content. */
  #readContent(
    content: ParagraphContent,
    element: XmlElement,
    { properties, style }: ParagraphLook,
    frame: Frame,
  ): void {
    const { start = 0, end = 0, firstLine = 0, rightToLeft = false } = properties
    const level = this.#source.numbering.levelOf(properties.numbering, properties.styleId)?.index
    this.#story.fields.beginParagraph({ heading: properties.outlineLevel, item: level })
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
    content.addBookmark(this.#story.contents?.nameOf(element))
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
}

/** A drop cap stands in a paragraph of its own, before the one that it belongs to. */
function isInitialFrame(properties: XmlElement | undefined): boolean {
  const kind = childElement(properties, 'w:framePr')?.attributes['w:dropCap']
  return kind === 'drop' || kind === 'margin'
}

/** The end of a paragraph is a character like any other. */
const isMovedOrDeleted = (mark: XmlElement | undefined): boolean =>
  (childElement(mark, 'w:del') ?? childElement(mark, 'w:moveFrom')) !== undefined

/** Office programs mark the place of the last change with a bookmark of their own. */
const isTargetName = (name: string | undefined): boolean => Boolean(name) && name !== '_GoBack'

function hasBookmark(paragraph: XmlElement): boolean {
  return elements(paragraph).some(
    ({ name, attributes }) => name === 'w:bookmarkStart' && isTargetName(attributes['w:name']),
  )
}

function textAlign({
  align = 'start',
  rightToLeft,
}: ParagraphProperties): GatheredParagraph['align'] {
  if (align === 'center' || align === 'justify') return align
  return (align === 'end') === (rightToLeft ?? false) ? 'left' : 'right'
}
