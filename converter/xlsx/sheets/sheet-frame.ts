import type { ReadingBudget } from '../../container/reading-budget.ts'
import { decodeXml, parseXml } from '../../xml/parse-xml.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The part of a sheet in two pieces: its rows as text, and all the rest as elements. */
export interface SheetFrame {
  readonly rows: string
  readonly root: XmlElement
}

const start = /<(?:[\w.-]+:)?sheetData\b[^>]*>/

export function readSheetFrame(bytes: Uint8Array, budget: ReadingBudget): SheetFrame {
  const xml = decodeXml(bytes)
  budget.readText(xml.length)
  const open = start.exec(xml)
  if (!open || open[0].endsWith('/>')) return { rows: '', root: parseXml(xml, budget) }
  const from = open.index + open[0].length
  const name = /^<([^\s>]+)/.exec(open[0])![1]!
  const end = xml.indexOf(`</${name}`, from)
  const to = end === -1 ? xml.length : end
  return { rows: xml.slice(from, to), root: parseXml(xml.slice(0, from) + xml.slice(to), budget) }
}
