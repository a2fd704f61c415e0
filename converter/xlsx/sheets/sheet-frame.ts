import type { ReadingBudget } from '../../container/reading-budget.ts'
import { findLastTag, findTag } from '../../xml/find-tag.ts'
import { localName } from '../../xml/local-name.ts'
import { decodeXml, inUtf8, parseXml } from '../../xml/parse-xml.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The part of a sheet in two pieces: its rows as text, and all the rest as elements. */
export interface SheetFrame {
  readonly root: XmlElement
  readonly rows: RowTexts
  /** Damage has taken the end of the sheet, and cells with it. */
  readonly isCut: boolean
}

const slash = 0x2f
const tagEnd = 0x3e

export function readSheetFrame(bytes: Uint8Array, budget: ReadingBudget): SheetFrame {
  const xml = inUtf8(bytes)
  budget.readText(xml.length)
  const open = findTag(xml, 'sheetData')
  const from = open === -1 ? 0 : xml.indexOf(tagEnd, open) + 1
  // No list of rows, or an empty one: `<sheetData/>`
  if (from === 0 || xml[from - 2] === slash) {
    return frameOf(parseXml(xml, budget), new Uint8Array(), xml)
  }
  const close = findLastTag(xml, '/sheetData')
  const to = close < from ? xml.length : close
  const root = parseXml(decodeXml(xml.subarray(0, from)) + decodeXml(xml.subarray(to)), budget)
  return frameOf(root, xml.subarray(from, to), xml)
}

function frameOf(root: XmlElement, rows: Uint8Array, xml: Uint8Array): SheetFrame {
  const isCut = root.children.length > 0 && findLastTag(xml, `/${localName(root)}`) === -1
  return { root, rows: new RowTexts(rows), isCut }
}

/** Bytes. Beyond some hundred kilobytes each text gets memory of its own, which takes longer than to read it. */
const textSize = 60_000

/** The rows of a sheet, many at a time: one text of all would take a hundred megabytes. */
class RowTexts implements Iterable<string> {
  readonly #xml: Uint8Array

  /** In UTF-8. */
  constructor(xml: Uint8Array) {
    this.#xml = xml
  }

  *[Symbol.iterator](): Generator<string> {
    const xml = this.#xml
    let from = 0
    while (from < xml.length) {
      const next = findTag(xml, 'row', from + textSize)
      const to = next === -1 ? xml.length : next
      yield decodeXml(xml.subarray(from, to))
      from = to
    }
  }

  get isEmpty(): boolean {
    return findTag(this.#xml, 'row') === -1
  }

  /** The number that the last row has; 0 where it has none. */
  readCount(): number {
    const last = findLastTag(this.#xml, 'row')
    if (last === -1) return 0
    const tag = decodeXml(this.#xml.subarray(last, this.#xml.indexOf(tagEnd, last)))
    return Number(/\sr\s*=\s*["'](\d{1,7})["']/.exec(tag)?.[1] ?? 0)
  }
}
