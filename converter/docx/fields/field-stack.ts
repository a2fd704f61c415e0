import { memoize } from 'es-toolkit'
import { readFlag } from '../../drawing/read-values.ts'
import { symbolText } from '../../fonts/symbol-fonts.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { mostPages } from '../numbering/engine-format.ts'
import { hasOn, propertyValue, wholeNumber } from '../property-values.ts'
import { findCircledSign } from './circled-sign.ts'
import { type ClauseLevel, ClauseNumbers } from './clause-numbers.ts'
import { computedPageField } from './computed-field.ts'
import { type CodeRun, readEquationCode } from './equation-code.ts'
import type { LinkTarget } from './links.ts'
import type { PageField } from './page-field.ts'
import { readReadingCode } from './reading-code.ts'
import { writeNow } from './write-date.ts'

/** A heading of the text, which headers repeat. */
export interface ChapterField {
  /** from 0 */
  readonly level: number
  readonly shows: 'text' | 'number' | 'plain number'
  /** as in `PageField` */
  isWritten?: boolean
}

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
      field.isContents && (updates || field.isDirty) && paragraph !== undefined && isNote(paragraph)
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
    if (!field.inResult) field.page = pageFieldOf(field.code)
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
    const kind = field && codeWords(field.code)[0]?.toUpperCase()
    if (kind && pageFields.has(kind)) this.#addInner(`{${kind}}`)
    if (kind === 'SEQ') return this.#count(field!)
    if (!field) return ''
    const words = codeWords(field.code)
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
    for (let i = this.#open.length - 1; i >= 0; i--) {
      const link = this.#open[i]?.link
      if (link) return link
    }
    return undefined
  }
}

/** Whether a mark that begins a field says that its result is out of date. */
export const isDirty = ({ attributes }: XmlElement): boolean => readFlag(attributes['w:dirty'])

/** "Update this field": the paragraph holds all of a list of contents, but no entry with a page. */
export function isNote(paragraph: XmlElement): boolean {
  const marks = elements(paragraph)
    .flatMap(elements)
    .map(({ name, attributes }) => attributes['w:fldCharType'] ?? name)
  const fields = marks.filter(mark => mark === 'begin').length
  return fields === 1 && marks.includes('end') && !marks.includes('w:tab')
}

/** What a person chooses in a form. */
const choiceFields = new Set<string | undefined>(['FORMCHECKBOX', 'FORMDROPDOWN'])

/** Words and quoted texts of a field's code; the first one is its kind. */
function codeWords(code: string): string[] {
  return Array.from(code.matchAll(/"([^"]*)"|(\S+)/g), match => match[1] ?? match[2] ?? '')
}

function linkOf(words: readonly string[]): LinkTarget | undefined {
  const kind = words[0]?.toUpperCase()
  if (kind === 'REF' || kind === 'PAGEREF' || kind === 'NOTEREF') {
    return words.includes('\\h') ? { bookmark: words[1] } : undefined
  }
  if (kind !== 'HYPERLINK') return undefined
  const place = words.indexOf('\\l')
  const bookmark = place > 0 ? words[place + 1] : undefined
  const address = words[1]?.startsWith('\\') ? undefined : words[1]
  return { address, bookmark }
}

function pageFieldOf(code: string): PageField | undefined {
  const [kind = '', ...words] = codeWords(code)
  const value = pageFields.get(kind.toUpperCase())
  if (!value) return computedPageField(code)
  const format = formatIn(words)
  const digits = /\\#\s*"?(0{2,9})(?!\d)/.exec(code)?.[1]?.length
  return digits ? { value, signs: numbersWith(digits) } : { value, format }
}

const formatIn = (words: readonly string[]): string | undefined =>
  words.map(word => fieldFormats.get(word)).find(name => name !== undefined)

/** "01", "02" and so on, as the mark `page_field` has them */
const numbersWith = memoize((digits: number): string =>
  Array.from({ length: mostPages }, (_, at) => String(at + 1).padStart(digits, '0')).join('\n'),
)

/** Headings are named in the author's language, but always by the number of their level. */
function chapterOf([kind, style, ...switches]: readonly string[]): ChapterField | undefined {
  const found = kind?.toUpperCase() === 'STYLEREF' && /(?:^|\s)([1-9])$/.exec(style ?? '')
  if (!found) return undefined
  const has = (...names: readonly string[]) => names.some(name => switches.includes(name))
  const isPlain = has('\\s', '\\t')
  const shows = isPlain ? 'plain number' : has('\\n', '\\r', '\\w') ? 'number' : 'text'
  return { level: Number(found[1]) - 1, shows }
}

const pageFields = new Map<string, PageField['value']>([
  ['PAGE', 'page'],
  ['NUMPAGES', 'pages'],
  ['SECTIONPAGES', 'sectionPages'],
])

const fieldFormats = new Map([
  ['Arabic', 'decimal'],
  ['roman', 'lowerRoman'],
  ['Roman', 'upperRoman'],
  ['ROMAN', 'upperRoman'],
  ['alphabetic', 'lowerLetter'],
  ['ALPHABETIC', 'upperLetter'],
  ['CHINESENUM1', 'chineseCounting'],
  ['CHINESENUM2', 'chineseLegalSimplified'],
  ['CHINESENUM3', 'chineseCountingThousand'],
  ['KANJINUM1', 'ideographDigital'],
  ['KANJINUM2', 'japaneseCounting'],
  ['KANJINUM3', 'japaneseLegal'],
  ['DBCHAR', 'decimalFullWidth'],
  ['GB1', 'decimalEnclosedFullstop'],
  ['GB2', 'decimalEnclosedParen'],
  ['GB3', 'decimalEnclosedCircle'],
  ['CircleNum', 'decimalEnclosedCircle'],
  ['GANADA', 'ganada'],
  ['CHOSUNG', 'chosung'],
  ['CardText', 'cardinalText'],
  ['OrdText', 'ordinalText'],
  ['Ordinal', 'ordinal'],
  ['ArabicDash', 'numberInDash'],
  ['ARABICABJAD', 'arabicAbjad'],
  ['ARABICALPHA', 'arabicAlpha'],
  ['HEBREW1', 'hebrew1'],
  ['HEBREW2', 'hebrew2'],
  ['THAIARABIC', 'thaiNumbers'],
  ['THAILETTER', 'thaiLetters'],
])

function textWithoutResult({ code, form }: Field): string {
  const words = codeWords(code)
  switch (words[0]?.toUpperCase()) {
    case 'MACROBUTTON':
    case 'GOTOBUTTON':
      return words.slice(2).join(' ')
    case 'EQ':
      return findCircledSign(code) ?? ''
    case 'SYMBOL': {
      const sign = String.fromCharCode(Math.min(Number(words[1]) || 32, 0xffff))
      return symbolText(words[words.indexOf('\\f') + 1] ?? '', sign)
    }
    case 'FORMCHECKBOX': {
      const box = childElement(form, 'w:checkBox')
      const state = childElement(box, 'w:checked') ? 'w:checked' : 'w:default'
      return hasOn(box, state) ? '☒' : '☐'
    }
    case 'FORMDROPDOWN': {
      const list = descendant(form, 'w:ddList')
      const chosen =
        wholeNumber(propertyValue(list, 'w:result') ?? propertyValue(list, 'w:default')) ?? 0
      return childrenNamed(list, 'w:listEntry')[chosen]?.attributes['w:val'] ?? ''
    }
    default:
      return ''
  }
}
