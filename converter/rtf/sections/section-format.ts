import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** A header or footer of the section. */
export interface PageText {
  readonly kind: 'header' | 'footer'
  /** The pages that have it: "default", "first" or "even". */
  readonly pages: string
  /** of its part */
  readonly id: string
}

/** The page and its margins. The first words hold for the whole document, the others for one section. */
const words: ReadonlyMap<string, string> = new Map([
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
  ['cols', 'columns'],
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

/** How footnotes, or with an "a" before it endnotes, are counted; with an "s" in one section alone */
const noteWord = /^(s?)(a?)ftn([a-z]+)$/
const noteProperties: ReadonlyMap<string, readonly [name: string, value: string]> = new Map([
  ['nar', ['w:numFmt', 'decimal']],
  ['nalc', ['w:numFmt', 'lowerLetter']],
  ['nauc', ['w:numFmt', 'upperLetter']],
  ['nrlc', ['w:numFmt', 'lowerRoman']],
  ['nruc', ['w:numFmt', 'upperRoman']],
  ['nchi', ['w:numFmt', 'chicago']],
  ['rstcont', ['w:numRestart', 'continuous']],
  ['restart', ['w:numRestart', 'eachSect']],
  ['rstpg', ['w:numRestart', 'eachPage']],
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

/** Follows what a file says of its sections, one after the other. */
export class SectionFormats {
  readonly #document = new Map<string, number>(Object.entries(usual))
  #section = new Map<string, number>()
  #start: string | undefined
  #numberFormat: string | undefined
  #chapterSeparator: string | undefined
  #hasTitlePage = false
  #hasColumnLines = false
  /** those that have widths of their own, by their numbers */
  #columns = new Map<number, { 'w:w'?: number; 'w:space'?: number }>()
  #columnNumber = 1
  readonly #notes = {
    'w:footnotePr': new Map<string, string>(),
    'w:endnotePr': new Map<string, string>(),
  }
  /** They hold on until others come. */
  #texts = new Map<string, PageText>()

  /** Whether the word says something of pages. */
  control(word: string, value: number | undefined): boolean {
    const name = words.get(word)
    if (name) {
      const target = documentWords.has(word) ? this.#document : this.#section
      if (value !== undefined) target.set(name, value)
    } else if (starts.has(word)) this.#start = starts.get(word)
    else if (numberFormats.has(word)) this.#numberFormat = numberFormats.get(word)
    else if (chapterSeparators.has(word)) this.#chapterSeparator = chapterSeparators.get(word)
    else if (word === 'pgnrestart')
      this.#section.set('firstNumber', this.#section.get('firstNumber') ?? 1)
    else if (word === 'titlepg') this.#hasTitlePage = true
    else if (word === 'linebetcol') this.#hasColumnLines = true
    else if (word === 'colno') this.#columnNumber = value ?? 1
    else if (word === 'colw' || word === 'colsr') {
      const length = word === 'colw' ? { 'w:w': value } : { 'w:space': value }
      const column = this.#columns.get(this.#columnNumber)
      this.#columns.set(this.#columnNumber, { ...column, ...length })
    } else if (word === 'sectd') {
      this.#section = new Map()
      this.#start = undefined
      this.#numberFormat = undefined
      this.#chapterSeparator = undefined
      this.#hasTitlePage = false
      this.#hasColumnLines = false
      this.#columns = new Map()
    } else return this.#countNotes(word)
    return true
  }

  #countNotes(word: string): boolean {
    const [, inSection, atEnd, rest = ''] = noteWord.exec(word) ?? []
    const [name, value] = noteProperties.get(rest) ?? []
    if (!name || !value) return false
    const properties = this.#notes[atEnd ? 'w:endnotePr' : 'w:footnotePr']
    // What one section says is mostly said by all.
    if (inSection || !properties.has(name)) properties.set(name, value)
    return true
  }

  addText(text: PageText): void {
    this.#texts.set(`${text.kind} ${text.pages}`, text)
  }

  makeProperties(): XmlElement {
    const get = (name: string) => this.#section.get(name) ?? this.#document.get(name)
    const texts = [...this.#texts.values()].map(({ kind, pages, id }) =>
      makeElement(`w:${kind}Reference`, { 'w:type': pages, 'r:id': id }),
    )
    return makeElement('w:sectPr', {}, [
      ...texts,
      makeElement('w:type', { 'w:val': this.#start ?? 'nextPage' }),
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
          'w:num': get('columns'),
          'w:space': get('columnGap'),
          'w:sep': this.#hasColumnLines ? 1 : undefined,
          'w:equalWidth': this.#columns.size > 0 ? 0 : undefined,
        },
        Array.from(this.#columns.values(), column => makeElement('w:col', column)),
      ),
      makeElement('w:pgNumType', {
        'w:start': get('firstNumber'),
        'w:fmt': this.#numberFormat,
        'w:chapStyle': get('chapterHeading'),
        'w:chapSep': this.#chapterSeparator,
      }),
      this.#hasTitlePage ? makeElement('w:titlePg') : undefined,
      ...Object.entries(this.#notes).map(([notes, properties]) =>
        makeElement(
          notes,
          {},
          Array.from(properties, ([name, value]) => makeElement(name, { 'w:val': value })),
        ),
      ),
    ])
  }
}
