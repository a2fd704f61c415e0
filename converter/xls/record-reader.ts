import { charsetDecoder } from '#common/charsets/charset-decoder.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { narrowText } from '../container/narrow-text.ts'

/** How a file writes its texts. */
export interface TextFormat {
  /** Files up to 1995 have bytes in the character set of their country. */
  readonly charset: string | undefined
}

/** A text whose parts have fonts. */
export interface FontedText {
  readonly text: string
  /** where each font begins, by its number */
  readonly runs: readonly (readonly [from: number, font: number])[]
}

/** In the byte before a text: its characters have two bytes, and what stands behind them */
const textFlag = { isWide: 1, hasReading: 4, hasRuns: 8 } as const

/** Texts are no longer than 65,535 characters, so they go on in few other parts. */
const mostPartsOfText = 20

/**
 * Where the text that `richText` reads at this place ends, in the joined parts of a record. `part` is the number of the place's
 * own. Infinite where there can't be any text.
 */
export function endOfText(
  view: DataView,
  at: number,
  partEnds: readonly number[],
  part: number,
): number {
  const none = Number.POSITIVE_INFINITY
  const most = Math.min(partEnds.length, part + mostPartsOfText)
  const flags = at + 3 <= partEnds[part]! ? view.getUint8(at + 2) : -1
  if ((flags & ~(textFlag.isWide | textFlag.hasReading | textFlag.hasRuns)) !== 0) return none
  let from = at + 3 + (flags & textFlag.hasRuns ? 2 : 0) + (flags & textFlag.hasReading ? 4 : 0)
  if (from > partEnds[part]!) return none
  let behind = flags & textFlag.hasRuns ? view.getUint16(at + 3, true) * 4 : 0
  if (flags & textFlag.hasReading) behind += view.getUint32(from - 4, true)
  let width = flags & textFlag.isWide ? 2 : 1
  let missing = view.getUint16(at, true)
  for (let index = part; index < most; index++) {
    const end = partEnds[index]!
    if (from + missing * width <= end) return from + missing * width + behind
    if ((end - from) % width !== 0 || end === view.byteLength) return none
    missing -= (end - from) / width
    width = view.getUint8(end) & textFlag.isWide ? 2 : 1
    from = end + 1
  }
  return none
}

/**
 * Reads the values of one record. What doesn't fit into a record goes on in others, which count as parts
 * of it here. Throws where the last part ends before what is read.
 */
export class RecordReader {
  readonly #parts: readonly Uint8Array[]
  readonly #text: TextFormat
  #part = 0
  #at = 0

  constructor(parts: readonly Uint8Array[], text: TextFormat) {
    this.#parts = parts
    this.#text = text
  }

  /** Reads on from the same place, without moving this one. */
  clone(): RecordReader {
    const copy = new RecordReader(this.#parts, this.#text)
    copy.#part = this.#part
    copy.#at = this.#at
    return copy
  }

  /** bytes */
  get leftInPart(): number {
    return this.#left()
  }

  u8(): number {
    while (this.#left() <= 0) this.#nextPart()
    return this.#parts[this.#part]![this.#at++]!
  }

  u16(): number {
    return this.u8() | (this.u8() << 8)
  }

  i16(): number {
    return (this.u16() << 16) >> 16
  }

  u32(): number {
    return (this.u16() | (this.u16() << 16)) >>> 0
  }

  f64(): number {
    const view = new DataView(new ArrayBuffer(8))
    for (let index = 0; index < 8; index++) view.setUint8(index, this.u8())
    return view.getFloat64(0, true)
  }

  bytes(count: number): Uint8Array {
    const bytes: number[] = []
    for (let index = 0; index < count; index++) bytes.push(this.u8())
    return Uint8Array.from(bytes)
  }

  /** All that is left. */
  rest(): Uint8Array {
    const parts = this.#parts.slice(this.#part)
    const bytes = joinBytes(parts).subarray(this.#at)
    this.#part = this.#parts.length
    this.#at = 0
    return bytes
  }

  skip(count: number): void {
    let rest = count
    while (rest > this.#left()) {
      rest -= this.#left()
      this.#nextPart()
    }
    this.#at += rest
  }

  /** A text of so many characters, with what its kind of file writes before them. */
  text(length: number): string {
    const { charset } = this.#text
    if (charset) return charsetDecoder(charset).decode(this.bytes(length))
    return this.characters(length, this.#readWidth())
  }

  /** In a new part the characters may go on in the other width. */
  characters(length: number, areWide: boolean): string {
    let text = ''
    let missing = length
    let isWide = areWide
    let decoder: TextDecoder | undefined
    while (missing > 0) {
      if (this.#left() <= 0) {
        this.#nextPart()
        isWide = this.#readWidth()
      }
      const width = isWide ? 2 : 1
      const count = Math.min(missing, Math.floor(this.#left() / width))
      if (count === 0) throw new Error('A character is cut in two.')
      missing -= count
      const bytes = this.#take(count * width)
      if (isWide) {
        // Kept for the next part, which may have the second half of an emoji.
        decoder ??= new TextDecoder('utf-16le', { ignoreBOM: true })
        text += decoder.decode(bytes, { stream: missing > 0 })
      } else text += narrowText(bytes)
    }
    return text
  }

  /**
   * The text of a cell. How East Asian letters are read stands behind it, and is passed
   * over.
   */
  richText(): FontedText {
    const length = this.u16()
    const flags = this.u8()
    const runCount = flags & textFlag.hasRuns ? this.u16() : 0
    const readingSize = flags & textFlag.hasReading ? this.u32() : 0
    const text = this.characters(length, (flags & textFlag.isWide) !== 0)
    const runs: [number, number][] = []
    for (let index = 0; index < runCount; index++) runs.push([this.u16(), this.u16()])
    this.skip(readingSize)
    return { text, runs }
  }

  /** Whether the characters that follow have two bytes */
  #readWidth(): boolean {
    return (this.u8() & textFlag.isWide) !== 0
  }

  /** `size` bytes, which the current part must have. */
  #take(size: number): Uint8Array {
    this.#at += size
    return this.#parts[this.#part]!.subarray(this.#at - size, this.#at)
  }

  #left(): number {
    return (this.#parts[this.#part]?.length ?? 0) - this.#at
  }

  #nextPart(): void {
    if (this.#part >= this.#parts.length - 1) throw new Error('A record ends too early.')
    this.#part++
    this.#at = 0
  }
}
