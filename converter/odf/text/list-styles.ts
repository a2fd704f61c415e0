import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import { type OdfStyles, overlay } from '../odf-styles.ts'
import { makeIndents } from './paragraph-properties.ts'
import { makeRunProperties } from './run-properties.ts'

const formats: ReadonlyMap<string, string> = new Map([
  ['1', 'decimal'],
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
])

/** Gives lists their numbers, and writes what each looks like. */
export class ListNumbering {
  readonly #styles: OdfStyles
  /** the definition of each list style that is used */
  readonly #definitions = new Map<string, number>()
  /** per list: its definition */
  readonly #lists: number[] = []

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /** Undefined for a style that says nothing of lists. */
  start(style: string | undefined): number | undefined {
    if (!style || !this.#styles.find('text:list-style', style)) return undefined
    const definition = this.#definitions.get(style) ?? this.#definitions.size + 1
    this.#definitions.set(style, definition)
    this.#lists.push(definition)
    return this.#lists.length
  }

  makePart(): XmlElement {
    const definitions = [...this.#definitions].map(([style, id]) =>
      makeElement(
        'w:abstractNum',
        { 'w:abstractNumId': id },
        elements(this.#styles.find('text:list-style', style)!).map(level =>
          makeLevel(level, this.#styles),
        ),
      ),
    )
    const lists = this.#lists.map((definition, index) =>
      makeElement('w:num', { 'w:numId': index + 1 }, [
        makeElement('w:abstractNumId', { 'w:val': definition }),
        // Each list counts anew.
        makeElement('w:lvlOverride', { 'w:ilvl': 0 }, [
          makeElement('w:startOverride', { 'w:val': this.#startOf(definition) }),
        ]),
      ]),
    )
    return makeElement('w:numbering', {}, [...definitions, ...lists])
  }

  #startOf(definition: number): string {
    const [style] = [...this.#definitions].find(([, id]) => id === definition)!
    const [first] = elements(this.#styles.find('text:list-style', style)!)
    return first?.attributes['text:start-value'] ?? '1'
  }
}

function makeLevel(level: XmlElement, styles: OdfStyles): XmlElement {
  const { attributes } = level
  const number = Number(attributes['text:level']) || 1
  const isPicture = level.name === 'text:list-level-style-image'
  const bullet = attributes['text:bullet-char'] ?? (isPicture ? '•' : undefined)
  const prefix = attributes['style:num-prefix'] ?? ''
  const suffix = attributes['style:num-suffix'] ?? ''
  const format = formats.get(attributes['style:num-format'] ?? '')
  const shown = Math.min(Number(attributes['text:display-levels']) || 1, number)
  const numbers = Array.from({ length: shown }, (_, index) => `%${number - shown + index + 1}`)
  // Newer files write the whole text: "%1%.%2%)".
  const whole = attributes['loext:num-list-format']?.replace(/(%\d+)%/g, '$1')
  const text = format ? (whole ?? prefix + numbers.join('.') + suffix) : prefix + suffix
  const value = (name: string, content: string | number) => makeElement(name, { 'w:val': content })
  const own = childElement(level, 'style:text-properties')?.attributes ?? {}
  const look = overlay(
    styles.changesOf('text', attributes['text:style-name']),
    new Map(Object.entries(own)),
  )
  return makeElement('w:lvl', { 'w:ilvl': number - 1 }, [
    value('w:start', attributes['text:start-value'] ?? 1),
    value('w:numFmt', bullet ? 'bullet' : (format ?? 'none')),
    value('w:lvlText', bullet ?? text),
    value('w:lvlJc', 'left'),
    makeElement('w:pPr', {}, [readPlace(level)]),
    makeRunProperties(look, styles),
  ])
}

/** Files write it in one of two ways. */
function readPlace(level: XmlElement): XmlElement {
  const properties = childElement(level, 'style:list-level-properties')
  const label = childElement(properties, 'style:list-level-label-alignment')?.attributes
  if (label) {
    return makeIndents(readTwips(label['fo:margin-left']), 0, readTwips(label['fo:text-indent']))
  }
  const { attributes = {} } = properties ?? {}
  const width = readTwips(attributes['text:min-label-width']) ?? 0
  return makeIndents((readTwips(attributes['text:space-before']) ?? 0) + width, 0, -width)
}
