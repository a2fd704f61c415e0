import {
  cssListStyleToNumFmt,
  htmlOlTypeToNumFmt,
} from '#office/schema/lists/formats/html-list-styles.ts'
import { defaultListText, isBulletFormat } from '#office/schema/lists/formats/list-formats.ts'
import { writtenNumber } from '../../docx/numbering/written-number.ts'
import { wholeNumber } from '../../docx/property-values.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'

interface OpenList {
  /** the number of its last item, which those with bullets have, too */
  last: number
  /** as attributes and style sheets name it */
  readonly type: string
}

/** By their types. All others are decimal. */
const numberFormats: ReadonlyMap<string, string> = new Map(
  [...htmlOlTypeToNumFmt, ...cssListStyleToNumFmt].filter(([, format]) => !isBulletFormat(format)),
)

const signs: ReadonlyMap<string, string> = new Map([
  ['disc', '•'],
  ['circle', '◦'],
  ['square', '▪'],
  ['none', ''],
])
/** of a list by itself, of one in it, and of all others */
const usualSigns = ['disc', 'circle', 'square'] as const

/** The lists that are open at one place of a page, and what stands before their items. */
export class HtmlLists {
  readonly #open: OpenList[] = []

  get isInList(): boolean {
    return this.#open.length > 0
  }

  begin(name: 'ul' | 'ol', attributes: Attributes, css: Css): void {
    const depth = Math.min(this.#open.length, usualSigns.length - 1)
    const usual = name === 'ul' ? usualSigns[depth]! : 'decimal'
    const last = (wholeNumber(attributes.start) ?? 1) - 1
    this.#open.push({ last, type: typeIn(attributes, css) ?? usual })
  }

  end(): void {
    this.#open.pop()
  }

  /** "2." or "•"; empty for an item that has nothing before it. The item itself may have another number or sign. */
  nextMarker(attributes: Attributes, css: Css): string {
    const list = this.#open.at(-1) ?? { last: 0, type: 'disc' }
    list.last = wholeNumber(attributes.value) ?? list.last + 1
    const type = typeIn(attributes, css) ?? list.type
    const format = numberFormats.get(type) ?? 'decimal'
    return (
      signs.get(type) ?? defaultListText(format).replace('%1', writtenNumber(format, list.last))
    )
  }
}

/** `list-style` may name a picture and a place beside it. Of attributes, "a" and "A" are two types, and "disc" and "DISC" one. */
function typeIn(attributes: Attributes, css: Css): string | undefined {
  const { type } = attributes
  const words = css.get('list-style')?.split(/\s+/) ?? []
  return (
    css.get('list-style-type') ??
    words.find(word => signs.has(word) || numberFormats.has(word)) ??
    (numberFormats.has(type ?? '') ? type : wordIn(attributes, 'type'))
  )
}
