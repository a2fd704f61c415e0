import { packStreams } from '../../testing/pack-streams.ts'
import { type TableName, tableNumbers } from '../document-head.ts'
import { addPage, u16, u32 } from './build-doc.ts'

/** Characters in the character set of the file's language, with their modifiers. */
export type OlderRun = readonly [text: readonly number[], ...modifiers: number[]]

/** A drawing that a character holds. */
export interface OlderDrawing {
  readonly character: number
  readonly objects: readonly number[]
  /** how long the text in its box is, its end included */
  readonly textLength?: number
}

const headSize = 768

/**
 * A Word file of 1995: everything in one stream, modifiers with short codes, and one format for all
 * paragraphs. `charsets` are those of its fonts. The texts of the drawings are the last ones.
 */
export function buildOlderDoc(
  language: number,
  runs: readonly OlderRun[],
  charsets: readonly number[] = [],
  drawings: readonly OlderDrawing[] = [],
): Uint8Array {
  const main: number[] = new Array(headSize).fill(0)
  const characterRuns = runs.map(([text, ...format]) => {
    const from = main.length
    main.push(...text)
    return { from, to: main.length, format }
  })
  const end = main.length
  const ends = main.flatMap((byte, at) => (byte === 0x0d ? [at + 1] : []))
  const paragraphRuns = ends.map((to, index) => ({
    from: ends[index - 1] ?? headSize,
    to,
    format: [],
  }))
  const name = 'A'.charCodeAt(0)
  const fonts = charsets.flatMap(charset => [7, 0, 0, 0, charset, 0, name, 0])
  const tables: Partial<Record<TableName, readonly number[]>> = {
    characterPages: shortened(
      addPage(main, characterRuns, 1, format => [format.length, ...format]),
    ),
    paragraphPages: shortened(addPage(main, paragraphRuns, 7, () => [1, 0, 0])),
    styles: styleTable(),
    fonts: [...u16(2 + fonts.length), ...fonts],
  }
  const textEnds = [0]
  for (const { textLength } of drawings) {
    if (textLength) textEnds.push(textEnds.at(-1)! + textLength)
  }
  const boxLength = textEnds.at(-1)!
  const places: [at: number, value: number][] = [
    [0x18, headSize],
    [0x34, end - headSize - boxLength],
    [0x4c, boxLength],
  ]
  if (drawings.length > 0) {
    const records = drawings.flatMap(({ objects, textLength }) => {
      const place = main.length
      main.push(0, 0, ...u16(10 + objects.length), 2, 2, 0, 0x20, 0, 0, ...objects)
      return [...u32(place), ...u16(textLength ? 1 : 0)]
    })
    const characters = [...drawings.map(({ character }) => character), end - headSize - boxLength]
    tables.olderShapes = [...characters.flatMap(u32), ...records]
    tables.boxTexts = textEnds.flatMap(u32)
  }
  for (const [name, bytes] of Object.entries(tables)) {
    const number = tableNumbers[name as TableName]
    const at = (number < tableNumbers.olderShapes ? 0x58 : 0x62) + number * 8
    places.push([at, main.length], [at + 4, bytes.length])
    main.push(...bytes)
  }
  const bytes = Uint8Array.from(main)
  bytes.set(u16(0xa5dc))
  bytes.set(u16(language), 6)
  for (const [at, value] of places) bytes.set(u32(value), at)
  return packStreams({ WordDocument: bytes })
}

/** Pages had numbers of two bytes. */
function shortened(table: readonly number[]): readonly number[] {
  return table.slice(0, -2)
}

function styleTable(): number[] {
  const name = [...'Normal'].map(sign => sign.charCodeAt(0))
  const style = [0, 0, ...u16(0xfff1), ...u16(2), 0, 0, name.length, ...name, 0]
  const formats = [...u16(2), 0, 0, ...u16(0)]
  const size = style.length + formats.length
  return [...u16(4), ...u16(1), ...u16(8), ...u16(size), ...style, ...formats]
}
