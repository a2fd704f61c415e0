import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'
import { findCircledSign } from './circled-sign.ts'
import { type ClauseLevel, ClauseNumbers } from './clause-numbers.ts'
import { isDirty, isUpdateNote } from './empty-contents.ts'
import { type CodeRun, readEquationCode } from './equation-code.ts'
import {
  type ChapterField,
  chapterOf,
  codeWords,
  formatIn,
  linkOf,
  pageFieldOf,
  pageFields,
} from './field-code.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { readReadingCode } from './reading-code.ts'
import { textWithoutResult } from './text-without-result.ts'
import { writeNow } from './write-date.ts'

/** A table of contents without any text. */
export interface EmptyContents {
  readonly code: string
  /** Word processors are to make it; they show nothing where a program has only put down its code. */
  readonly isAsked: boolean
}

interface Field {
  code: string
  /** `code`, cut where its letters look different */
  readonly runs: CodeRun[]
  inResult: boolean
  /** of a form: choices are drawn from it, whatever result is stored */
  readonly form?: XmlElement
  /** Its result is out of date. */
  readonly isDirty: boolean
  link?: LinkTarget
  page?: PageField
  chapter?: ChapterField
  isContents: boolean
  /** Its result isn't shown, as word processors make another one. */
  isReplaced: boolean
  /** Its result is only kept for other fields. */
  isUnseen: boolean
  hasText: boolean
}

/** Characters of a code; people's have some hundred. */
const longestCode = 10_000

/** Codes hold fewer fields in each other. More are open where a damaged file never ends them: the first ones are forgotten. */
const mostOpen = 50

/**
 * The fields that are open at one place of a text. A field is its code, which is never shown, and the
 * result that was stored with it; either may hold further fields.
 */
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

  begin(mark: XmlElement): void {
    if (this.#open.length >= mostOpen) this.#open.shift()
    this.#open.push({
      code: '',
      runs: [],
      inResult: false,
      form: childElement(mark, 'w:ffData'),
      isDirty: isDirty(mark),
      isContents: false,
      isReplaced: false,
      isUnseen: false,
      hasText: false,
    })
  }

  addCode(text: string, look?: XmlElement): void {
    const field = this.#open.at(-1)
    if (!field || field.code.length >= longestCode) return
    field.code += text
    field.runs.push({ text, look })
  }

  /** `updates`: word processors are asked to bring the fields of the whole text up to date. */
  beginResult(paragraph?: XmlElement, updates = false): void {
    const field = this.#open.at(-1)
    if (!field) return
    const words = codeWords(field.code)
    const kind = words[0]?.toUpperCase()
    if (field.form && choiceFields.has(kind)) return
    field.inResult = true
    field.page = pageFieldOf(field.code)
    field.chapter = chapterOf(words)
    field.isContents = kind === 'TOC'
    field.isUnseen = kind === 'SET' || kind === 'ASK'
    field.isReplaced =
      field.isContents &&
      (updates || field.isDirty) &&
      paragraph !== undefined &&
      isUpdateNote(paragraph)
    field.link = linkOf(words)
  }

  /** What the innermost field, which is about to end, has to hold for a page to write its own text instead. */
  get missingText(): string {
    const field = this.#open.at(-1)
    if (!field) return ''
    if (this.missingNumber) return '1'
    return !field.page && field.chapter && !field.chapter.isWritten ? ' ' : ''
  }

  /** What the innermost field, which is about to end, says of its page, if no text stands for that. */
  get missingNumber(): PageField | undefined {
    const field = this.#open.at(-1)
    if (!field || field.hasText) return undefined
    // Without a result, nobody has looked at the code yet. What is written for the field asks for `page`.
    if (!field.inResult) field.page ??= pageFieldOf(field.code)
    return field.page?.isWritten ? undefined : field.page
  }

  /** What the innermost field, which is about to end, draws from its code. */
  get equation(): XmlElement | undefined {
    const field = this.#open.at(-1)
    const isDrawn = field && !field.inResult && /^\s*eq\s/i.test(field.code)
    const isText = !isDrawn || this.reading || findCircledSign(field.code)
    return isText ? undefined : readEquationCode(field.runs)
  }

  /** The word with its reading (`w:ruby`) that the code of the innermost field, which is about to end, stands for. */
  get reading(): XmlElement | undefined {
    const field = this.#open.at(-1)
    const isShown = field && !field.hasText && /^\s*eq\s/i.test(field.code)
    return isShown ? readReadingCode(field.runs) : undefined
  }

  /** Ends the innermost field. A field without a stored result may still stand for some text, in the text's `language`. */
  end(language?: string): string {
    const field = this.#open.pop()
    if (!field) return ''
    const words = codeWords(field.code)
    const kind = words[0]?.toUpperCase() ?? ''
    if (pageFields.has(kind)) this.#addInner(`{${kind}}`)
    if (kind === 'SEQ') return this.#count(field)
    const clause = this.#clauses.next(words, this.#level, formatIn(words))
    if (clause !== undefined) return field.hasText ? '' : clause
    if (!field.hasText && kind === 'SECTION') return String(this.section ?? '')
    if (!field.hasText && (kind === 'DATE' || kind === 'TIME')) {
      return writeNow(kind, field.code, language)
    }
    return field.inResult ? '' : textWithoutResult(field)
  }

  /** Numbers of figures and tables, which libraries leave to Word */
  #count({ code, hasText }: Field): string {
    const [, name = '', ...switches] = codeWords(code)
    const start = switches.indexOf('\\r')
    const last = this.#sequences.get(name) ?? 0
    const next = start < 0 ? last + 1 : (wholeNumber(switches[start + 1]) ?? 1)
    const number = switches.includes('\\c') ? last : next
    this.#sequences.set(name, number)
    return hasText || switches.includes('\\h') ? '' : String(number)
  }

  /** Codes may reckon with the numbers of a page. */
  #addInner(text: string): void {
    const outer = this.#open.at(-1)
    if (outer && !outer.inResult) outer.code += text
  }

  /** A paragraph ends: codes end with it, or a field that was never closed would swallow the rest. */
  endParagraph(): void {
    for (const field of this.#open) {
      if (!field.inResult) field.inResult = true
    }
  }

  /** False inside the results of fields that only serve another field's code. */
  get showsText(): boolean {
    const last = this.#open.length - 1
    if (this.#open[last]?.form && !this.#open[last].inResult) return false
    if (this.#open[last]?.isUnseen) return false
    for (let i = 0; i < last; i++) {
      if (!this.#open[i]?.inResult || this.#open[i]!.isUnseen) return false
    }
    return true
  }

  /** Of a field that shows a number of the page. */
  get page(): PageField | undefined {
    return this.#open.findLast(field => field.page)?.page
  }

  /** Of a field that repeats a heading. */
  get chapter(): ChapterField | undefined {
    return this.#open.findLast(field => field.chapter)?.chapter
  }

  /** Inside a table of contents, or one of figures. */
  get isContents(): boolean {
    return this.#open.some(field => field.isContents)
  }

  /** Text was written here. */
  noteText(): void {
    // Those around a field that has text have it, too.
    for (let at = this.#open.length - 1; at >= 0 && !this.#open[at]!.hasText; at--) {
      this.#open[at]!.hasText = true
    }
  }

  /** The innermost field, which is about to end, if that is a table of contents without any text. */
  get emptyContents(): EmptyContents | undefined {
    const field = this.#open.at(-1)
    const isContents = field && codeWords(field.code)[0]?.toUpperCase() === 'TOC'
    if (!isContents || field.hasText) return undefined
    return { code: field.code, isAsked: field.inResult || field.isDirty }
  }

  /** The bookmark of which the innermost field, which is about to end, is to say the page. */
  get missingPage(): string | undefined {
    const field = this.#open.at(-1)
    if (!field || field.hasText) return undefined
    const [kind, name] = codeWords(field.code)
    return kind?.toUpperCase() === 'PAGEREF' ? name : undefined
  }

  /** Whether the text only keeps the place of what a word processor finds out: "?", say, for the number of a page. */
  isPlaceholder(text: string): boolean {
    const field = this.#open.at(-1)
    if (field?.isReplaced) return true
    if (!field || field.hasText || /[\p{L}\p{N}]/u.test(text)) return false
    return /^\s*PAGEREF\b/i.test(field.code)
  }

  get link(): LinkTarget | undefined {
    return this.#open.findLast(field => field.link)?.link
  }
}

/** What a person chooses in a form. */
const choiceFields = new Set<string | undefined>(['FORMCHECKBOX', 'FORMDROPDOWN'])
