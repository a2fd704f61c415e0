import type { MarkJson } from '../../document-json.ts'
import { hasOtherLetters } from '../../fonts/capital-fonts.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { hasStandIn } from '../../fonts/has-stand-in.ts'
import { showIcons } from '../../fonts/icons.ts'
import { missingWidth } from '../../fonts/solid-signs.ts'
import { writtenSigns } from '../../fonts/symbol-fonts.ts'
import { inCapitals } from '../../in-capitals.ts'
import { withOrder } from '../../text-order.ts'
import { type DocxSource, type Frame, isDecoration, type Story } from '../docx-source.ts'
import type { ChapterField } from '../fields/field-code.ts'
import type { PageField } from '../fields/page-field.ts'
import { pageNumberLook } from '../fields/page-number-look.ts'
import type { ChapterTitle } from '../sections/find-chapters.ts'
import { closePoints } from './close-points.ts'
import type { OpenParagraph } from './open-paragraph.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { RunFormat, TextStyle } from './run-format.ts'
import { piecesOf } from './text-pieces.ts'

/** A blank as wide as a digit, which keeps the room of a page's number until that is known. */
const roomForPage = '\u2007'

/** So many letters take as much memory as an element of the file. */
const lettersOfElement = 100

/** Writes text into the lines of a paragraph, as runs and fields say it. */
export class TextWriter {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #frame: Frame
  readonly #style: TextStyle
  readonly #content: ParagraphContent
  /** of the element that is being read; where there is none, that of a field counts (`openLink`) */
  #link: MarkJson | undefined

  constructor(paragraph: OpenParagraph) {
    this.#source = paragraph.source
    this.#story = paragraph.story
    this.#frame = paragraph.frame
    this.#style = paragraph.style
    this.#content = paragraph.content
  }

  /** What `read` adds leads to `link`, or to where the text around it does. */
  linkTo(link: MarkJson | undefined, read: () => void): void {
    const outer = this.#link
    this.#link = link ?? outer
    read()
    this.#link = outer
  }

  /**
   * Adds a text of the file. In headers and footers, fields for page numbers and headings hold what their author saw last:
   * what belongs there now takes the place of the first text in the field, and the others are left out.
   */
  add(written: string, format: RunFormat): void {
    if (written === '' || !this.isShown(format)) return
    const { fields, titleOf } = this.#story
    if (fields.innermost?.isPlaceholder(written)) return
    const field = isDecoration(this.#story) ? fields.page : undefined
    if (field) {
      if (!field.isWritten) this.addPageField(field, format, written)
      return
    }
    const chapter = titleOf && fields.chapter
    const title = chapter && titleOf(chapter.level)
    const shown = title ? shownTitle(title, chapter) : written
    if (shown !== '' && !(title && chapter.isWritten)) this.#addWritten(shown, format)
    if (chapter) chapter.isWritten = true
  }

  /** Adds a text that has `marks` instead of the marks of `format`. */
  addMarked(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    const order = this.#source.orders?.of(text, format)
    const all = order ? withOrder(marks, order, this.#content.runsLeft) : marks
    this.#content.addText(text, format, all)
  }

  marksOf({ marks: own }: RunFormat): readonly MarkJson[] {
    const link = this.openLink
    const tracking = this.#source.comments.openMark
    if (!link && !tracking) return own
    const added = [link, tracking].filter(mark => mark !== undefined)
    return this.#source.runs.marks.with(own, added)
  }

  get openLink(): MarkJson | undefined {
    return this.#link ?? this.#source.links.to(this.#story.fields.link)
  }

  isShown(format: RunFormat): boolean {
    return !format.hidden && this.#story.fields.showsText
  }

  /** Each page writes its own number in place of the text. */
  addPageField(field: PageField, format: RunFormat, text = roomForPage): void {
    field.isWritten = true
    const marks = this.marksOf(format)
    const { value } = field
    const isNumber = value === 'page' && isDecoration(this.#story)
    const section = isNumber ? this.#source.page.numberFormat : undefined
    const name = field.format ?? section
    const inDashes = name === 'numberInDash'
    const look = name && !inDashes ? pageNumberLook(name) : undefined
    const { signs, lastSign, onlySign } = field
    // `signs` list what the field shows on each page, and may be long.
    const hasSigns =
      signs && this.#source.package.budget.affordElements(signs.length / lettersOfElement)
    const shown = hasSigns ? { signs, lastSign, onlySign } : look
    const mark: MarkJson = { _: 'page_field', value, ...shown }
    const chapter = isNumber ? this.#chapterBeforeNumber : ''
    if (chapter) this.addMarked(chapter, format, marks)
    if (inDashes) this.addMarked('- ', format, marks)
    this.addMarked(text, format, this.#source.runs.marks.with(marks, [mark]))
    if (inDashes) this.addMarked(' -', format, marks)
  }

  addPageOf(bookmark: string, format: RunFormat): void {
    const page = this.#source.links.toPageOf(bookmark)
    const marks = this.#source.runs.marks.with(this.marksOf(format), [page])
    this.addMarked(roomForPage, format, marks)
  }

  /** "2-", where pages are numbered by chapters */
  get #chapterBeforeNumber(): string {
    const { chapterNumber } = this.#source.page
    const title = chapterNumber && this.#story.titleOf?.(chapterNumber.level)
    const number = title && shownTitle(title, { shows: 'plain number' })
    return number ? `${number}${chapterNumber!.separator}` : ''
  }

  /** `named` is the format that the run has for all of its letters. */
  #addWritten(written: string, named: RunFormat): void {
    const format = (eastAsianLetters.test(written) && named.ofWide) || named
    this.#story.fields.noteText()
    const { boxes } = this.#source
    if (boxes.depth > 0 && hasStandIn(written, format.font)) boxes.standIns++
    const text = writtenSigns(format.symbolFont, showIcons(format.font, written))
    const marks = this.#marksFor(text, format)
    if (format.capitals === 'none') {
      const { runs, settings } = this.#source
      const pieces = piecesOf({ text, format, marks }, this.#style, runs)
      const closer = settings.closesPoints
        ? pieces.flatMap(piece => closePoints(piece, runs.marks))
        : pieces
      for (const piece of closer) this.addMarked(piece.text, piece.format, piece.marks)
    } else if (format.capitals === 'small') this.#addSmallCapitals(text, format, marks)
    else this.addMarked(inCapitals(text, format.language), format, marks)
  }

  /** The marks of `format`, with what these letters need beside them: a width, size or distance of their own. */
  #marksFor(text: string, format: RunFormat): readonly MarkJson[] {
    const { marks: shared } = this.#source.runs
    const missing = missingWidth(format.symbolFont, text) * format.latin.size
    const own = shared.widened(this.marksOf(format), missing)
    const { otherSize } = format
    const sized = otherSize && hasOtherLetters(text) ? shared.sized(own, otherSize) : own
    const { letters = 0 } = this.#frame.grid ?? {}
    const isOnGrid = format.isOnGrid && eastAsianLetters.test(text)
    return shared.spaced(sized, isOnGrid ? letters : 0)
  }

  #addSmallCapitals(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    const { large, small } = this.#source.runs.marks.inCapitals(marks, format.latin.size)
    for (const [piece] of text.matchAll(/\p{Ll}+|\P{Ll}+/gu)) {
      const capitals = inCapitals(piece, format.language)
      this.addMarked(capitals, format, capitals === piece ? large : small)
    }
  }
}

function shownTitle(
  { text, number }: ChapterTitle,
  { shows }: Pick<ChapterField, 'shows'>,
): string {
  if (shows === 'text') return text
  if (shows === 'number') return number
  // Of "Chapter 2", the plain number is "2".
  return number.split(' ').at(-1) ?? ''
}
