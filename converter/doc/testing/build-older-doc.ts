import { packStreams } from '../../testing/pack-streams.ts'
import { type TableName, tableNumbers } from '../document-head.ts'
import { addPage, u16, u32 } from './build-doc.ts'

/** Characters in the character set of the file's language, with their modifiers. */
export type OlderRun = readonly [text: readonly number[], ...modifiers: number[]]

const headSize = 1024

/**
 * A Word file of 1995: everything in one stream, modifiers with short codes, and one paragraph. `charsets`
 * are those of its fonts.
 */
export function buildOlderDoc(
  language: number,
  runs: readonly OlderRun[],
  charsets: readonly number[] = [],
): Uint8Array {
  const main: number[] = new Array(headSize).fill(0)
  const characterRuns = runs.map(([text, ...format]) => {
    const from = main.length
    main.push(...text)
    return { from, to: main.length, format }
  })
  const end = main.length
  const tables: Partial<Record<TableName, readonly number[]>> = {
    characterPages: shortened(
      addPage(main, characterRuns, 1, format => [format.length, ...format]),
    ),
    paragraphPages: shortened(
      addPage(main, [{ from: headSize, to: end, format: [] }], 7, () => [1, 0, 0]),
    ),
    styles: styleTable(),
    fonts: [0, 0, ...charsets.flatMap(charset => [6, 0, 0, 0, charset, 0, 0])],
  }
  const places: [at: number, value: number][] = [
    [0x18, headSize],
    [0x34, end - headSize],
  ]
  for (const [name, bytes] of Object.entries(tables)) {
    const at = 0x58 + tableNumbers[name as TableName] * 8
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
