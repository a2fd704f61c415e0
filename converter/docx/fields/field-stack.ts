import type { XmlElement } from '../../xml/xml-element.ts'
import { writtenNumber } from '../numbering/written-number.ts'
import { wholeNumber } from '../property-values.ts'
import { type ClauseLevel, ClauseNumbers } from './clause-numbers.ts'
import { Field } from './field.ts'
import { type ChapterField, codeWords, formatIn, pageFields } from './field-code.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { textWithoutResult } from './text-without-result.ts'
import { writeNow } from './write-date.ts'

/** Codes hold fewer fields in each other. More are open where a damaged file never ends them: the first ones are forgotten. */
const mostOpen = 50

/** The fields that are open at one place of a text. Codes and results may hold further fields. */
export class FieldStack {
  readonly #open: Field[] = []
  /** by name, the last number of each */
  readonly #sequences = new Map<string, number>()
  readonly #clauses = new ClauseNumbers()
  #level: ClauseLevel = {}
  /** that is read, from 1; undefined outside of the body */
  section: number | undefined

  constructor(section?: number) {
    this.section = section
  }

  beginParagraph(level: ClauseLevel): void {
    this.#level = level
    this.#clauses.beginItem(level)
  }

  begin(mark: XmlElement): Field {
    if (this.#open.length >= mostOpen) this.#open.shift()
    const field = new Field(mark)
    this.#open.push(field)
    return field
  }

  get innermost(): Field | undefined {
    return this.#open.at(-1)
  }

  /** Ends the innermost field. A field without a stored result may still stand for some text, in the text's `language`. */
  end(language?: string): string {
    const field = this.#open.pop()
    if (!field) return ''
    const { kind } = field
    const words = codeWords(field.code)
    if (pageFields.has(kind)) this.innermost?.addPageNumber(kind)
    if (kind === 'SEQ') return this.#count(field)
    // These count on also where a result is stored, which is shown instead.
    const clause = this.#clauses.next(words, this.#level, formatIn(words))
    if (clause !== undefined) return field.hasText ? '' : clause
    if (!field.hasText && kind === 'SECTION') return String(this.section ?? '')
    if (!field.hasText && (kind === 'DATE' || kind === 'TIME')) {
      return writeNow(kind, field.code, language)
    }
    // Any other field shows its result, even an empty one.
    return field.inResult ? '' : textWithoutResult(field)
  }

  /** Numbers of figures and tables, which libraries leave to Word */
  #count({ code, hasText }: Field): string {
    const [, written = '', ...switches] = codeWords(code)
    const name = written.toLowerCase()
    const start = switches.indexOf('\\r')
    const last = this.#sequences.get(name) ?? 0
    const next = start < 0 ? last + 1 : (wholeNumber(switches[start + 1]) ?? 1)
    const number = switches.includes('\\c') ? last : next
    this.#sequences.set(name, number)
    if (hasText || switches.includes('\\h')) return ''
    return writtenNumber(formatIn(switches) ?? 'decimal', number)
  }

  /** A paragraph ends: codes end with it, or a field that was never closed would swallow the rest. */
  endParagraph(): void {
    for (const field of this.#open) field.endCode()
  }

  /** False inside the results of fields that only serve another field's code. */
  get showsText(): boolean {
    const { innermost } = this
    return this.#open.every(field => (field === innermost ? field.showsText : field.showsFields))
  }

  /** Of a field that shows a number of the page. */
  get page(): PageField | undefined {
    return this.#open.findLast(({ meaning }) => meaning.page)?.meaning.page
  }

  /** Of a field that repeats a heading. */
  get chapter(): ChapterField | undefined {
    return this.#open.findLast(({ meaning }) => meaning.chapter)?.meaning.chapter
  }

  /** Inside a table of contents, or one of figures. */
  get isContents(): boolean {
    return this.#open.some(({ meaning }) => meaning.isContents)
  }

  /** Text was written here. */
  noteText(): void {
    // Those around a field that has text have it, too.
    for (let at = this.#open.length - 1; at >= 0 && !this.#open[at]!.hasText; at--) {
      this.#open[at]!.noteText()
    }
  }

  get link(): LinkTarget | undefined {
    return this.#open.findLast(({ meaning }) => meaning.link)?.meaning.link
  }
}
