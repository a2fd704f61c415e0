import { lengthOf } from './lengths.ts'
import { noStyle, type SvgElement } from './svg-element.ts'

/** They begin a line of their own. */
const lineTags = new Set(['br', 'div', 'li', 'p', 'tr'])
/** Labels are short; a page within a drawing can't be shown as one. */
const mostLines = 50

/** em from one line to the next, and from the middle of letters down to the line that they stand on */
const lineHeight = 1.2
const middleOfLetters = 0.35

/** Collects the words of a web page's part within a drawing: programs for charts write their labels so. */
export class Label {
  readonly #lines = ['']
  readonly #attributes: ReadonlyMap<string, string>

  /** Of the element that holds the part. */
  constructor(attributes: ReadonlyMap<string, string>) {
    this.#attributes = attributes
  }

  openTag(name: string): void {
    if (lineTags.has(name) && this.#lines.at(-1)!.trim() !== '') this.#lines.push('')
  }

  addText(text: string): void {
    this.#lines.push(this.#lines.pop()! + text)
  }

  /** The words as a text in the middle of their place. */
  asText(): SvgElement | undefined {
    const lines = this.#lines.map(line => line.trim()).filter(line => line !== '')
    const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(key => {
      return lengthOf(this.#attributes.get(key) ?? '0')
    })
    const [centerX, centerY] = [x! + width! / 2, y! + height! / 2]
    const isPlaced = Number.isFinite(centerX + centerY)
    if (lines.length === 0 || lines.length > mostLines || !isPlaced) return undefined
    const above = ((lines.length - 1) * lineHeight) / 2
    const children = lines.map((line, index) =>
      element(
        'tspan',
        [line],
        [
          ['x', `${centerX}`],
          ['dy', `${index === 0 ? middleOfLetters - above : lineHeight}em`],
        ],
      ),
    )
    return element('text', children, [
      ...['class', 'style', 'transform'].flatMap(key => {
        const value = this.#attributes.get(key)
        return value === undefined ? [] : [[key, value] as const]
      }),
      ['y', `${centerY}`],
      ['text-anchor', 'middle'],
    ])
  }
}

function element(
  name: string,
  children: SvgElement['children'],
  attributes: readonly (readonly [string, string])[],
): SvgElement {
  return { name, attributes: new Map(attributes), style: noStyle, children, pictureCost: 0 }
}
