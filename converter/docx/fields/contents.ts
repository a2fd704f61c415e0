import { memoize } from 'es-toolkit'
import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { EmptyContents } from './field.ts'
import { type ContentsSource, mostTitles, type Title, TitleReader } from './title-reader.ts'

/** How many tables are made for one text. Each of them goes through all titles. */
const mostTables = 100

/** Twentieths of a point by which each level begins further in, where the file has no style for it */
const levelIndent = 220
/** Twentieths of a point from the start of a number to its title: there is room for "2.1.3" */
const numberRoom = 480
/** Twentieths of a point below an entry, where the file has no style for it */
const entrySpace = 100

/** Tables of contents that programs leave to Word: it makes them when it opens the file. */
export class Contents {
  readonly #body: XmlElement
  readonly #source: ContentsSource
  /** the bookmarks of paragraphs that entries lead to */
  readonly #names = new Map<XmlElement, string>()
  readonly #styleNamed = memoize((name: string): string | undefined => {
    for (const style of this.#source.styles.all) if (style.name === name) return style.id
    return undefined
  })
  #titles: readonly Title[] | undefined
  /** how many entries all tables of the document may still have */
  #left = 2 * mostTitles
  #tables = 0

  constructor(body: XmlElement, source: ContentsSource) {
    this.#body = body
    this.#source = source
  }

  /** The bookmark by which entries lead to a paragraph, if any does. */
  nameOf(paragraph: XmlElement): string | undefined {
    return this.#names.get(paragraph)
  }

  /** The entries, as paragraphs, for a field with such a code (`TOC \o "1-3"`). */
  write({ code, isAsked }: EmptyContents): XmlElement {
    this.#titles ??= new TitleReader(this.#source).read(this.#body)
    const isWanted =
      isAsked || this.#source.settings.updatesFields || !hasOwnList(code, this.#titles)
    const entries = isWanted ? this.#entriesFor(code, this.#titles) : []
    return makeElement('w:sdtContent', {}, entries)
  }

  #entriesFor(code: string, titles: readonly Title[]): XmlElement[] {
    if (this.#left === 0 || this.#tables >= mostTables) return []
    this.#tables++
    const levelOf = chooser(code)
    const found = titles.flatMap(title => {
      const level = levelOf(title)
      return level === undefined ? [] : [this.#entry(title, level)]
    })
    const entries = found.slice(0, this.#left)
    this.#left -= entries.length
    return entries
  }

  #entry({ element, text, number, sequences }: Title, level: number): XmlElement {
    const own = childrenNamed(element, 'w:bookmarkStart')[0]?.attributes['w:name']
    const name = own ?? this.#names.get(element) ?? `contents ${this.#names.size + 1}`
    this.#names.set(element, name)
    const run = makeElement('w:r', {}, [
      ...(number ? [letters(number), makeElement('w:tab')] : []),
      letters(text),
      makeElement('w:tab'),
    ])
    const page = makeElement('w:fldSimple', { 'w:instr': `PAGEREF "${name}"` })
    const link = makeElement('w:hyperlink', { 'w:anchor': name }, [run, page])
    const isHeading = sequences.length === 0
    const style = this.#styleNamed(isHeading ? `toc ${level}` : 'table of figures')
    const indent = (level - 1) * levelIndent
    const stop = makeElement('w:tab', { 'w:val': 'left', 'w:pos': indent + numberRoom })
    const end = makeElement('w:tab', {
      'w:val': 'right',
      'w:leader': 'dot',
      'w:pos': Math.round(twipsFromPx(this.#source.page.contentWidth)),
    })
    const look = style
      ? [makeElement('w:pStyle', { 'w:val': style })]
      : [
          makeElement('w:spacing', { 'w:before': 0, 'w:after': entrySpace }),
          makeElement('w:ind', { 'w:left': indent, 'w:firstLine': 0 }),
        ]
    const properties = makeElement('w:pPr', {}, [
      ...look,
      makeElement('w:tabs', {}, [number ? stop : undefined, end]),
    ])
    return makeElement('w:p', {}, [properties, link])
  }
}

/** Beside a list that is written out, there may be another one without any text, which nobody sees. */
function hasOwnList(code: string, titles: readonly Title[]): boolean {
  const style = /\\c\b/.test(code) ? /^table of figures$/ : /^toc \d$/
  return titles.some(title => style.test(title.style))
}

const letters = (text: string) => makeElement('w:t', { 'xml:space': 'preserve' }, [text])

/** Gives the level at which a field with this code has a title, if at all. */
function chooser(code: string): (title: Title) => number | undefined {
  const switchText = (name: string) => new RegExp(`\\\\${name}\\s+"([^"]*)"`).exec(code)?.[1]
  const sequence = switchText('c')?.toLowerCase()
  const styles = new Map<string, number>()
  const named = switchText('t')?.split(/[,;]/) ?? []
  for (let at = 0; at < named.length; at += 2) {
    styles.set(named[at]!.trim().toLowerCase(), Number(named[at + 1]) || 1)
  }
  const isPlain = sequence === undefined && styles.size === 0
  const [, first = '1', last = '9'] = /(\d)\s*-\s*(\d)/.exec(switchText('o') ?? '') ?? []
  const hasHeadings = isPlain || /\\[ou]\b/.test(code)
  return ({ level, style, sequences }) => {
    if (sequence !== undefined) return sequences.includes(sequence) ? 1 : undefined
    const isChosen = hasHeadings && level >= Number(first) && level <= Number(last)
    return styles.get(style) ?? (isChosen ? level : undefined)
  }
}
