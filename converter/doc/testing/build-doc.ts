import { packStreams } from '../../testing/pack-streams.ts'
import { type TableName, tableNumbers } from '../document-head.ts'

/** A text with the modifiers of its characters. */
export type TestRun = readonly [text: string, ...modifiers: (readonly number[])[]]

export interface TestParagraph {
  /** The last one ends with the sign that ends the paragraph. */
  readonly runs: readonly TestRun[]
  readonly style?: number
  readonly modifiers?: readonly (readonly number[])[]
}

export interface TestStyle {
  readonly name: string
  readonly base?: number
  readonly paragraph?: readonly number[]
  readonly run?: readonly number[]
}

export interface TestFile {
  readonly paragraphs: readonly TestParagraph[]
  /** so many of the last paragraphs are those of headers */
  readonly headers?: number
  readonly styles?: readonly TestStyle[]
  readonly tables?: Partial<Record<TableName, readonly number[]>>
  readonly data?: readonly number[]
  readonly flags?: number
  /** the number of the East Asian language that the program is for */
  readonly eastAsia?: number
  /** Whether the text lies in its order, as in a file that was saved as a whole */
  readonly isOrdered?: boolean
  /** How many bytes stand before the tables. */
  readonly tablesFrom?: number | undefined
}

export function u16(value: number): number[] {
  return [value & 255, (value >> 8) & 255]
}

export function u32(value: number): number[] {
  return [...u16(value), ...u16(value >>> 16)]
}

/** A modifier with its value. */
export function modifier(code: number, ...value: number[]): number[] {
  return [...u16(code), ...value]
}

const headSize = 1024
const pageSize = 512

interface StoredRun {
  readonly from: number
  readonly to: number
  readonly format: readonly number[]
}

/**
 * A Word file of 1997. Each paragraph is a piece of its own, in bytes where that is enough, and the last
 * one comes first in the file, unless it `isOrdered`.
 */
export function buildDoc(file: TestFile) {
  const {
    paragraphs,
    headers = 0,
    styles = [],
    tables = {},
    data = [],
    flags = 0,
    eastAsia = 0,
    isOrdered = false,
    tablesFrom = 0,
  } = file
  const main: number[] = new Array(headSize).fill(0)
  const characterRuns: StoredRun[] = []
  const paragraphRuns: StoredRun[] = []
  const places = new Map<TestParagraph, { place: number; isNarrow: boolean }>()
  for (const paragraph of isOrdered ? paragraphs : paragraphs.toReversed()) {
    const isNarrow = paragraph.runs.every(([text]) => [...text].every(sign => sign < '\u0080'))
    // Blocks have characters of one width.
    while (isOrdered && main.length % pageSize) main.push(0)
    const place = main.length
    places.set(paragraph, { place, isNarrow })
    for (const [text, ...modifiers] of paragraph.runs) {
      const from = main.length
      for (let index = 0; index < text.length; index++) {
        const code = text.charCodeAt(index)
        main.push(...(isNarrow ? [code] : u16(code)))
      }
      characterRuns.push({ from, to: main.length, format: modifiers.flat() })
    }
    const format = [...u16(paragraph.style ?? 0), ...(paragraph.modifiers ?? []).flat()]
    paragraphRuns.push({ from: place, to: main.length, format })
  }
  const textEnd = main.length
  const characterPages = addPage(main, characterRuns, 1, format => [format.length, ...format])
  const paragraphPages = addPage(main, paragraphRuns, 13, format =>
    format.length & 1 ? [(format.length + 1) / 2, ...format] : [0, format.length / 2, ...format],
  )

  const lengths = paragraphs.map(({ runs }) => runs.reduce((sum, [text]) => sum + text.length, 0))
  const ends = lengths.map((_, index) => lengths.slice(0, index + 1).reduce((a, b) => a + b, 0))
  const pieces = paragraphs.flatMap(paragraph => {
    const { place, isNarrow } = places.get(paragraph)!
    return [0, 0, ...u32(isNarrow ? (place * 2) | 0x4000_0000 : place), 0, 0]
  })
  const pieceTable = [...[0, ...ends].flatMap(u32), ...pieces]
  const all: Partial<Record<TableName, readonly number[]>> = {
    styles: styleTable([{ name: 'Normal' }, ...styles]),
    // Sections and headers stand before the formats.
    ...tables,
    characterPages,
    paragraphPages,
    pieces: [2, ...u32(pieceTable.length), ...pieceTable],
    ...tables,
  }
  const tableBytes: number[] = new Array(tablesFrom).fill(0)
  const head = new DataView(new ArrayBuffer(headSize))
  head.setUint16(0, 0xa5ec, true)
  head.setUint16(0x0a, flags, true)
  head.setUint16(0x20, 14, true)
  head.setUint16(0x3c, eastAsia, true)
  head.setUint16(0x3e, 22, true)
  const end = ends.at(-1) ?? 0
  const bodyEnd = ends.at(-1 - headers) ?? 0
  head.setUint32(0x4c, bodyEnd, true)
  head.setUint32(0x54, end - bodyEnd, true)
  if (isOrdered) {
    head.setUint32(0x18, headSize, true)
    head.setUint32(0x1c, textEnd, true)
  }
  head.setUint16(0x98, 93, true)
  for (const [name, bytes] of Object.entries(all)) {
    const at = 0x9a + tableNumbers[name as TableName] * 8
    head.setUint32(at, tableBytes.length, true)
    head.setUint32(at + 4, bytes.length, true)
    tableBytes.push(...bytes)
  }
  const mainBytes = Uint8Array.from(main)
  mainBytes.set(new Uint8Array(head.buffer))
  return packStreams({
    WordDocument: mainBytes,
    '0Table': Uint8Array.from(tableBytes),
    Data: Uint8Array.from(data),
  })
}

/** Adds one page for all runs, and gives the table that names it. */
export function addPage(
  main: number[],
  runs: readonly StoredRun[],
  entrySize: number,
  write: (format: readonly number[]) => readonly number[],
): number[] {
  while (main.length % pageSize) main.push(0)
  const number = main.length / pageSize
  const page = new Uint8Array(pageSize)
  page.set([...runs.map(({ from }) => from), runs.at(-1)!.to].flatMap(u32))
  let end = pageSize - 1
  runs.forEach(({ format }, index) => {
    const bytes = write(format)
    end = (end - bytes.length) & ~1
    page.set(bytes, end)
    page[(runs.length + 1) * 4 + index * entrySize] = end / 2
  })
  page[pageSize - 1] = runs.length
  main.push(...page)
  return [...u32(runs[0]!.from), ...u32(runs.at(-1)!.to), ...u32(number)]
}

const ownStyle = 0xffe
const noStyle = 0xfff

function styleTable(styles: readonly TestStyle[]): number[] {
  const general = [...u16(styles.length), ...u16(10), ...new Array(14).fill(0)]
  const stored = styles.flatMap(({ name, base = noStyle, paragraph = [], run = [] }, index) => {
    const head = [...u16(index && ownStyle), ...u16(1 | (base << 4)), ...u16(2), 0, 0, 0, 0]
    const text = [...u16(name.length), ...[...name].flatMap(sign => u16(sign.charCodeAt(0))), 0, 0]
    const look = [...u16(2 + paragraph.length), ...u16(index), ...paragraph]
    if (look.length & 1) look.push(0)
    const style = [...head, ...text, ...look, ...u16(run.length), ...run]
    return [...u16(style.length), ...style]
  })
  return [...u16(general.length), ...general, ...stored]
}
