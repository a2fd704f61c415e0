import { startOfText } from '#common/text/code-points.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { decodeXml } from '../../xml/parse-xml.ts'
import { wholeStart } from '../../xml/whole-start.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { plainText, type RichText, readText, type TextLook } from './rich-text.ts'
import { readTextXml, type TextSource } from './text-xml.ts'

/** Characters. A shorter text is left as it is. */
const longText = 256
/** Characters of long texts that cells may repeat: each of them gets the text anew. */
const mostRepeated = 100_000_000
/** Longer texts count threefold: real tables repeat sentences in a hundred thousand rows, but no whole pages. */
const sentenceLength = 2000
/** What the font of a run takes, in characters. */
const runLength = 200

/** The texts that cells name by a number. There may be a million: each is read when it is first named. */
export class SharedStrings {
  readonly #items: readonly (string | XmlElement | undefined)[]
  readonly #source: TextSource
  readonly #texts: (string | RichText | undefined)[]
  #repeated = 0

  private constructor(items: readonly (string | XmlElement | undefined)[], source: TextSource) {
    this.#items = items
    this.#source = source
    this.#texts = new Array(items.length)
  }

  static read(file: OfficePackage, part: string | undefined, look: TextLook): SharedStrings {
    const { budget } = file
    const bytes = part === undefined ? undefined : file.readBytes(part)
    if (!bytes) {
      const list = part === undefined ? undefined : file.readXml(part)
      return new SharedStrings(childrenNamed(list, 's:si'), { ...look, budget })
    }
    budget.readText(bytes.length)
    const items = listItems(decodeXml(bytes), budget)
    budget.addElements(items.length)
    return new SharedStrings(items, { ...look, budget })
  }

  /** Each call counts: a long text that is asked for too often comes cut short from then on. */
  at(index: number): string | RichText | undefined {
    const known = this.#texts[index]
    if (known !== undefined) return this.#repeat(known, index)
    const item = this.#items[index]
    if (item === undefined) return undefined
    const text =
      typeof item === 'string' ? readTextXml(item, this.#source) : readText(item, this.#source)
    this.#texts[index] = text
    return text
  }

  /** A few kilobytes can name the same long text a million times: it is cut short in the end. */
  #repeat(text: string | RichText, index: number): string | RichText {
    const length = typeof text === 'string' ? text.length : lengthOf(text)
    if (length <= longText) return text
    this.#repeated += length > sentenceLength ? 3 * length : length
    if (this.#repeated > mostRepeated) this.#texts[index] = startOfText(plainText(text), longText)
    return this.#texts[index]!
  }
}

function lengthOf({ v }: RichText): number {
  return v.reduce((sum, { tx }) => sum + tx.length + runLength, 0)
}

/** In no sound XML, though careless programs write them into texts. */
const wrongSigns = /(?:(?![\t\n\r\x7f-\x9f])\p{Cc}|\ufffd)+/u

/**
 * Items that were overwritten may have run together, which would give all behind them the numbers of others. Those are
 * counted from the end, if the list says how many there are. Without that they are left out.
 */
function listItems(xml: string, budget: ReadingBudget): (string | undefined)[] {
  const [, prefix = '', attributes = ''] = /<([\w.-]+:)?sst([\s>][^>]*)/.exec(xml) ?? []
  const items = cutItems(xml, prefix)
  const count = Number(/\suniqueCount="(\d+)"/.exec(attributes)?.[1])
  if (items.length === count || !wrongSigns.test(xml)) return items
  const parts = xml.split(wrongSigns)
  const text = parts.join('')
  const before = cutItems(parts[0]!, prefix)
  const behind = cutItems(parts.at(-1)!, prefix)
  const shortest = `<${prefix}si/>`.length
  const missing = count - items.length
  // All tags between some may be overwritten. What is left looks whole then: one item, with wrong signs in place of the others.
  const areJoined =
    missing > 0 &&
    items.length <= before.length + 1 + behind.length &&
    xml.length - text.length >= missing * shortest
  // Such programs don't escape "&" either.
  const letters = new TextEncoder().encode(text.replaceAll('&', ''))
  if (!areJoined && wholeStart(letters, false) === letters) return items
  const lost = count - before.length - behind.length
  const isLikely = lost >= 0 && lost * shortest <= xml.length
  return isLikely && budget.affordElements(lost)
    ? [...before, ...new Array(lost), ...behind]
    : before
}

/** The elements `s:si` as they stand in the file. */
function cutItems(xml: string, prefix: string): string[] {
  const closing = `</${prefix}si>`
  const items: string[] = []
  let open = xml.indexOf(`<${prefix}si`)
  while (open !== -1) {
    const tagEnd = xml.indexOf('>', open)
    const last = xml[tagEnd - 1] === '/' ? tagEnd : xml.indexOf(closing, open)
    // Cut short. Looking on would go through the rest of the text for each item in it.
    if (tagEnd === -1 || last === -1) break
    const end = last === tagEnd ? tagEnd + 1 : last + closing.length
    items.push(xml.slice(open, end))
    open = xml.indexOf(`<${prefix}si`, end)
  }
  return items
}
