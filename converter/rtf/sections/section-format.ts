import { mostTextColumns } from '../../docx/text-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { NoteSettings } from './note-settings.ts'

/** A header or footer of the section. */
export interface PageText {
  readonly kind: 'header' | 'footer'
  /** The pages that have it */
  readonly pages: 'default' | 'first' | 'even'
  /** of its part */
  readonly id: string
}

/** What a section says in numbers */
type SectionNumber = keyof typeof usual | 'columnCount' | 'firstNumber' | 'chapterHeading'

/** The page and its margins. The first words hold for the whole document, the others for one section. */
const words: ReadonlyMap<string, SectionNumber> = new Map([
  ['paperw', 'width'],
  ['paperh', 'height'],
  ['margl', 'left'],
  ['margr', 'right'],
  ['margt', 'top'],
  ['margb', 'bottom'],
  ['pgwsxn', 'width'],
  ['pghsxn', 'height'],
  ['marglsxn', 'left'],
  ['margrsxn', 'right'],
  ['margtsxn', 'top'],
  ['margbsxn', 'bottom'],
  ['headery', 'header'],
  ['footery', 'footer'],
  ['cols', 'columnCount'],
  ['colsx', 'columnGap'],
  ['pgnstarts', 'firstNumber'],
  ['pgnhn', 'chapterHeading'],
])
const documentWords = new Set(['paperw', 'paperh', 'margl', 'margr', 'margt', 'margb'])
const starts: ReadonlyMap<string, string> = new Map([
  ['sbknone', 'continuous'],
  ['sbkpage', 'nextPage'],
  ['sbkcol', 'nextColumn'],
  ['sbkeven', 'evenPage'],
  ['sbkodd', 'oddPage'],
])

const numberFormats: ReadonlyMap<string, string> = new Map([
  ['pgndec', 'decimal'],
  ['pgnucrm', 'upperRoman'],
  ['pgnlcrm', 'lowerRoman'],
  ['pgnucltr', 'upperLetter'],
  ['pgnlcltr', 'lowerLetter'],
])

/** What stands between the number of a chapter and that of a page in it */
const chapterSeparators: ReadonlyMap<string, string> = new Map([
  ['pgnhnsh', 'hyphen'],
  ['pgnhnsp', 'period'],
  ['pgnhnsc', 'colon'],
  ['pgnhnsm', 'emDash'],
  ['pgnhnsn', 'enDash'],
])

/** 1/20 pt, where the file says nothing */
const usual = {
  width: 12_240,
  height: 15_840,
  left: 1800,
  right: 1800,
  top: 1440,
  bottom: 1440,
  header: 720,
  footer: 720,
  columnGap: 720,
}

/** What is said of one section. */
interface Section {
  readonly numbers: Map<SectionNumber, number>
  start?: string | undefined
  numberFormat?: string | undefined
  chapterSeparator?: string | undefined
  hasTitlePage?: boolean
  hasColumnLines?: boolean
  /** the column that the next words describe, from 1 on */
  columnNumber: number
  /** of columns that have widths of their own, by the columns' numbers, which may come in any order */
  readonly columnWidths: Map<number, { 'w:w'?: number; 'w:space'?: number }>
}

const newSection = (): Section => ({
  numbers: new Map(),
  columnNumber: 1,
  columnWidths: new Map(),
})

/** Follows what a file says of its sections, one after the other. */
export class SectionFormats {
  readonly #document = new Map(Object.entries(usual) as [SectionNumber, number][])
  #section = newSection()
  readonly #notes = new NoteSettings()
  /** by kind and pages; each holds for all sections until another one takes its place */
  #texts = new Map<string, PageText>()

  /** Takes in a word. False for one that says nothing of sections or their notes. */
  control(word: string, value: number | undefined): boolean {
    const section = this.#section
    const name = words.get(word)
    if (name) {
      const target = documentWords.has(word) ? this.#document : section.numbers
      if (value !== undefined) target.set(name, value)
    } else if (starts.has(word)) section.start = starts.get(word)
    else if (numberFormats.has(word)) section.numberFormat = numberFormats.get(word)
    else if (chapterSeparators.has(word)) section.chapterSeparator = chapterSeparators.get(word)
    else if (word === 'pgnrestart')
      section.numbers.set('firstNumber', section.numbers.get('firstNumber') ?? 1)
    else if (word === 'titlepg') section.hasTitlePage = true
    else if (word === 'linebetcol') section.hasColumnLines = true
    else if (word === 'colno') section.columnNumber = value ?? 1
    else if (word === 'colw' || word === 'colsr') {
      const { columnNumber, columnWidths } = section
      if (columnNumber < 1 || columnNumber > mostTextColumns) return true
      const length = word === 'colw' ? { 'w:w': value } : { 'w:space': value }
      columnWidths.set(columnNumber, { ...columnWidths.get(columnNumber), ...length })
    } else if (word === 'sectd') this.#section = newSection()
    else return this.#notes.control(word)
    return true
  }

  /** 1/20 pt */
  get paperWidth(): number {
    return this.#get('width') ?? usual.width
  }

  #get(name: SectionNumber): number | undefined {
    return this.#section.numbers.get(name) ?? this.#document.get(name)
  }

  addText(text: PageText): void {
    this.#texts.set(`${text.kind} ${text.pages}`, text)
  }

  makeProperties(): XmlElement {
    const { columnWidths, ...section } = this.#section
    const get = (name: SectionNumber) => this.#get(name)
    const texts = [...this.#texts.values()].map(({ kind, pages, id }) =>
      makeElement(`w:${kind}Reference`, { 'w:type': pages, 'r:id': id }),
    )
    return makeElement('w:sectPr', {}, [
      ...texts,
      makeElement('w:type', { 'w:val': section.start ?? 'nextPage' }),
      makeElement('w:pgSz', { 'w:w': get('width'), 'w:h': get('height') }),
      makeElement('w:pgMar', {
        'w:left': get('left'),
        'w:right': get('right'),
        'w:top': get('top'),
        'w:bottom': get('bottom'),
        'w:header': get('header'),
        'w:footer': get('footer'),
      }),
      makeElement(
        'w:cols',
        {
          'w:num': get('columnCount'),
          'w:space': get('columnGap'),
          'w:sep': section.hasColumnLines ? 1 : undefined,
          'w:equalWidth': columnWidths.size > 0 ? 0 : undefined,
        },
        [...columnWidths]
          .sort(([a], [b]) => a - b)
          .map(([, column]) => makeElement('w:col', column)),
      ),
      makeElement('w:pgNumType', {
        'w:start': get('firstNumber'),
        'w:fmt': section.numberFormat,
        'w:chapStyle': get('chapterHeading'),
        'w:chapSep': section.chapterSeparator,
      }),
      section.hasTitlePage ? makeElement('w:titlePg') : undefined,
      ...this.#notes.makeProperties(),
    ])
  }
}
