import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { isDirty, isUpdateNote } from './empty-contents.ts'
import { type ChapterField, chapterOf, linkOf, pageFieldOf } from './field-code.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { StoredCode } from './stored-code.ts'

/** A table of contents without any text. */
export interface EmptyContents {
  readonly code: string
  /** The file asks word processors to make it. */
  readonly isAsked: boolean
}

/** What a field's code makes of its result. */
export interface FieldMeaning {
  readonly link?: LinkTarget
  readonly page?: PageField
  readonly chapter?: ChapterField
  /** It is a table of contents, or one of figures. */
  readonly isContents?: boolean
}

/** What a person chooses in a form. */
const choices: ReadonlySet<string> = new Set(['FORMCHECKBOX', 'FORMDROPDOWN'])

/**
 * A field that is read: its code, which is never shown, and the result that was stored with it. At its end, it tells
 * what is to be written because no result was stored.
 */
export class Field {
  readonly #code = new StoredCode()
  /** of a form: choices are drawn from it, whatever result is stored */
  readonly form: XmlElement | undefined
  /** Its result is out of date. */
  readonly #isDirty: boolean
  #inResult = false
  #hasText = false
  #meaning: FieldMeaning = {}
  /** Its result isn't shown, as word processors make another one. */
  #isReplaced = false
  /** Its result is only kept for other fields. */
  #isUnseen = false

  constructor(mark: XmlElement) {
    this.form = childElement(mark, 'w:ffData')
    this.#isDirty = isDirty(mark)
  }

  get code(): string {
    return this.#code.text
  }

  /** Its code has ended. What is written from now on belongs to its result. */
  get inResult(): boolean {
    return this.#inResult
  }

  /** Some of its result was written. */
  get hasText(): boolean {
    return this.#hasText
  }

  /** Empty until its code is read, which is where its result begins. */
  get meaning(): FieldMeaning {
    return this.#meaning
  }

  /** Its name in capitals: "PAGE", say. */
  get kind(): string {
    return this.#code.kind
  }

  addCode(text: string, look?: XmlElement): void {
    this.#code.add(text, look)
  }

  /** Notes a field for the number of a page within the code, as "{PAGE}": the code may reckon with that. */
  addPageNumber(kind: string): void {
    if (!this.#inResult) this.#code.addPageNumber(kind)
  }

  /** Ends the code without reading it, for a field that is never closed. */
  endCode(): void {
    this.#inResult = true
  }

  noteText(): void {
    this.#hasText = true
  }

  /** `updates`: word processors are asked to bring the fields of the whole text up to date. */
  beginResult(paragraph?: XmlElement, updates = false): void {
    const { kind } = this
    if (this.form && choices.has(kind)) return
    const { words } = this.#code
    const isContents = kind === 'TOC'
    this.#inResult = true
    this.#meaning = {
      page: pageFieldOf(this.code),
      chapter: chapterOf(words),
      link: linkOf(words),
      isContents,
    }
    this.#isUnseen = kind === 'SET' || kind === 'ASK'
    const isOutdated = isContents && (updates || this.#isDirty)
    this.#isReplaced = isOutdated && paragraph !== undefined && isUpdateNote(paragraph)
  }

  /**
   * To be called at the field's end, before asking what is missing: without a result, its code wasn't read yet. Only a page's
   * number is looked for, so a chapter's title is missing nowhere then.
   */
  readCodeAtEnd(): void {
    if (!this.inResult && !this.hasText) this.#meaning = { page: pageFieldOf(this.code) }
  }

  /** Whether the text of fields inside this one is shown. */
  get showsFields(): boolean {
    return this.inResult && !this.#isUnseen
  }

  /**
   * Whether its own text is shown. Without a result, that is the text which `RunReader` writes in its place at the field's
   * end: the field is still open then.
   */
  get showsText(): boolean {
    return !this.#isUnseen && (this.inResult || !this.form)
  }

  /** Whether the text only keeps the place of what a word processor finds out: "?", say, for the number of a page. */
  isPlaceholder(text: string): boolean {
    if (this.#isReplaced) return true
    if (this.hasText || /[\p{L}\p{N}]/u.test(text)) return false
    return /^\s*PAGEREF\b/i.test(this.code)
  }

  /** What is to be written into a field without a result, so that each page has a text to put its own in place of. */
  get missingText(): string {
    if (this.missingNumber) return '1'
    const { page, chapter } = this.#meaning
    return !page && chapter && !chapter.isWritten ? ' ' : ''
  }

  /** The number that a field without a result is to show of its page. */
  get missingNumber(): PageField | undefined {
    const { page } = this.#meaning
    return this.hasText || page?.isWritten ? undefined : page
  }

  /** The bookmark of which it is to say the page. */
  get missingPage(): string | undefined {
    return !this.hasText && this.kind === 'PAGEREF' ? this.#code.words[1] : undefined
  }

  get emptyContents(): EmptyContents | undefined {
    if (this.hasText || this.kind !== 'TOC') return undefined
    return { code: this.code, isAsked: this.#isDirty }
  }

  /** The equation that is drawn from its code. */
  get equation(): XmlElement | undefined {
    return this.inResult ? undefined : this.#code.equation
  }

  /** The word with its reading (`w:ruby`) that its code stands for. */
  get reading(): XmlElement | undefined {
    return this.hasText ? undefined : this.#code.reading
  }
}
