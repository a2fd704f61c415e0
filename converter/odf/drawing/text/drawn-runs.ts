import type { ReadingBudget } from '../../../container/reading-budget.ts'
import { showOpenSigns } from '../../../fonts/open-signs.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { isElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Properties } from '../../properties.ts'
import { runsLeft } from '../../runs-left.ts'
import { ScriptLooks, withinBudget } from '../../text/script-looks.ts'
import { countedSpaces, WhiteSpace } from '../../white-space.ts'
import type { TextLooks } from './text-looks.ts'

/** What texts need of the file around them. */
export interface TextReferences {
  readonly budget: ReadingBudget
  addLink(address: string): string | undefined
  addPicture(path: string): string | undefined
  /** What a field shows, by the element's name; undefined for the text that the file has in it. */
  fieldText(field: XmlElement): string | undefined
}

/** What letters take from around them. */
interface LettersAround {
  readonly look: Properties
  /** the colour behind them */
  readonly ground: string | undefined
  /** `a:hlinkClick` of the link that they stand in */
  readonly link?: XmlElement
}

/** Elements of which nothing is shown, though they have text. */
const hidden = new Set([
  'office:annotation',
  'text:note',
  'text:ruby-text',
  'svg:title',
  'svg:desc',
])
/** What isn't written as words: white space after it counts. */
const ownSpaces = new Set(['text:s', 'text:tab', 'text:line-break', 'text:page-number'])

/** Writes the runs of one paragraph, from its first letter on: how each looks may depend on what is before it. */
export class DrawnRuns {
  readonly #looks: TextLooks
  readonly #references: TextReferences
  readonly #space = new WhiteSpace()
  readonly #scripts: ScriptLooks
  /** of the paragraph's words, unless they have their own */
  readonly #color: string | undefined
  #hasColumns = false

  /** `look` is that of the paragraph. */
  constructor(look: Properties, looks: TextLooks, references: TextReferences) {
    this.#looks = looks
    this.#references = references
    this.#scripts = new ScriptLooks(runsLeft(look))
    this.#color = look.get('fo:color')
  }

  /** Whether any field that was written keeps its parts apart as `columns` tells. */
  get hasColumns(): boolean {
    return this.#hasColumns
  }

  /** All that stands in the paragraph, or in a part of it. */
  write(parent: XmlElement, around: LettersAround): XmlElement[] {
    return parent.children.flatMap(child => {
      if (isElement(child)) return this.#writeInline(child, around)
      return this.#writeWords(showOpenSigns(this.#space.join(child)), around)
    })
  }

  #writeWords(text: string, around: LettersAround): XmlElement[] {
    if (text === '') return []
    const { look } = around
    const parts = this.#scripts.part(text, look)
    return withinBudget(parts, { text, look }, this.#references.budget).map(part =>
      this.#makeRun(part.text, { ...around, look: part.look }),
    )
  }

  #writeInline(element: XmlElement, around: LettersAround): XmlElement[] {
    const { name, attributes } = element
    const { look } = around
    if (hidden.has(name)) return []
    if (ownSpaces.has(name)) this.#space.passOther()
    /** for what is no letter */
    const here = { ...around, look: this.#scripts.here(look) }
    if (name === 'text:s') return [this.#makeRun(countedSpaces(element), here)]
    if (name === 'text:tab') return [this.#makeRun('\t', here)]
    if (name === 'text:line-break') return [makeElement('a:br', {}, [this.#runLook(here)])]
    if (name === 'text:span') {
      const own = this.#looks.over(look, 'text', attributes['text:style-name'])
      return this.write(element, { ...around, look: own })
    }
    if (name === 'text:a') {
      const id = this.#references.addLink(attributes['xlink:href'] ?? '')
      const link =
        id === undefined ? (around.link ?? deadLink) : makeElement('a:hlinkClick', { 'r:id': id })
      return this.write(element, { ...around, link })
    }
    if (name === 'text:page-number') {
      const number = makeElement('a:t', {}, ['‹#›'])
      return [makeElement('a:fld', { type: 'slidenum' }, [this.#runLook(here), number])]
    }
    const field = this.#references.fieldText(element)
    if (field) this.#space.passOther()
    if (field && columns.test(field)) this.#hasColumns = true
    return field === undefined ? this.write(element, around) : this.#writeWords(field, around)
  }

  #makeRun(text: string, around: LettersAround): XmlElement {
    return makeElement('a:r', {}, [this.#runLook(around), makeElement('a:t', {}, [text])])
  }

  #runLook({ look, ground, link }: LettersAround): XmlElement {
    if (!link) return this.#looks.elementFor('a:rPr', look, ground)
    const hasOwnColor = look.get('fo:color') !== this.#color
    const seen = hasOwnColor ? look : new Map([...look, ['fo:color', linkColor]])
    const plain = this.#looks.elementFor('a:rPr', seen, ground)
    return { ...plain, children: [...plain.children, { ...link, children: [keepLook] }] }
  }
}

/** Footers whose parts are kept apart by rows of spaces: each stands in its place only while all are in one line. */
const columns = /\S {5,}\S/

/** A link whose address can't be opened from here. It looks like all others. */
const deadLink = makeElement('a:hlinkClick', { action: 'ppaction://noaction' })

/** Of links whose text has the colour of its paragraph */
const linkColor = '#000080'

/** Links of such files are underlined only where their text is. */
const keepLook = makeElement('a:extLst', {}, [
  makeElement('a:ext', {}, [makeElement('ahyp:hlinkClr', { val: 'all' })]),
])
