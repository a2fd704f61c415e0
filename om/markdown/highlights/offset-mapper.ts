import { isByteOffsetHighlight, type MarkdownHighlight } from './markdown-highlight.ts'

export interface TextRange {
  readonly start: number
  readonly end: number
}

/** Brings a host's highlights to the offsets that the rendered text counts by. */
export class HighlightOffsetMapper {
  constructor(private readonly text: string) {}

  /**
   * One range per highlight, in UTF-16 code units of the text with normalized line breaks. The text
   * is walked once, however many highlights there are.
   */
  mapHighlightOffset(highlights: readonly MarkdownHighlight[]): TextRange[] {
    const ranges = highlights.map(rangeInBytesOrUnits)
    const byteOffsets = ranges
      .filter(({ inBytes }) => inBytes)
      .flatMap(({ start, end }) => [start, end])
    const unitsAtByte = this.#unitsAtBytes(byteOffsets)
    const inUnits = ranges.map(({ start, end, inBytes }) =>
      inBytes ? { start: unitsAtByte.get(start)!, end: unitsAtByte.get(end)! } : { start, end },
    )
    const normalized = this.#normalizedOffsets(inUnits.flatMap(({ start, end }) => [start, end]))
    return inUnits.map(({ start, end }) => ({
      start: normalized.get(start)!,
      end: normalized.get(end)!,
    }))
  }

  /** A byte inside a character counts as one unit of it: that is how a cut sequence decodes. */
  #unitsAtBytes(byteOffsets: readonly number[]): Map<number, number> {
    const found = new Map<number, number>()
    let units = 0
    let bytes = 0
    let characterStart = 0
    for (const offset of ascending(byteOffsets)) {
      while (bytes < offset && units < this.text.length) {
        const code = this.text.codePointAt(units)!
        characterStart = units
        units += code > 0xffff ? 2 : 1
        bytes += utf8Length(code)
      }
      found.set(offset, bytes > offset ? characterStart + 1 : units)
    }
    return found
  }

  /** Each CR LF before an offset counts one, not two. */
  #normalizedOffsets(offsets: readonly number[]): Map<number, number> {
    const found = new Map<number, number>()
    let pairs = 0
    let next = this.text.indexOf('\r\n')
    for (const offset of ascending(offsets)) {
      while (next >= 0 && next + 2 <= offset) {
        pairs += 1
        next = this.text.indexOf('\r\n', next + 2)
      }
      found.set(offset, Math.min(offset, this.text.length) - pairs)
    }
    return found
  }
}

function rangeInBytesOrUnits(highlight: MarkdownHighlight): TextRange & { inBytes: boolean } {
  if (isByteOffsetHighlight(highlight)) {
    const { start_byte_offset: start, end_byte_offset: end } = highlight
    return { start, end, inBytes: true }
  }
  const { start, end, offsetType } = highlight
  return { start, end, inBytes: offsetType === 'utf8_byte' }
}

function ascending(offsets: readonly number[]): number[] {
  return [...new Set(offsets)].sort((a, b) => a - b)
}

function utf8Length(code: number): number {
  if (code < 0x80) return 1
  if (code < 0x800) return 2
  return code < 0x10000 ? 3 : 4
}
