import { decode } from 'utif2'

/** What codes stand for, by their bits behind a 1: many begin with zeros. */
type Codes = ReadonlyMap<number, number>

const codesOf = (list: Readonly<Record<string, number>>): Codes =>
  new Map(Object.entries(list).map(([bits, value]) => [Number.parseInt(`1${bits}`, 2), value]))

/** How many white or black points follow. Those of 64 and more go on with the next code. */
const { _lens: lengths } = decode as unknown as {
  _lens: readonly Readonly<Record<string, number>>[]
}
const runCodes = lengths.map(codesOf)

const skips = 10
const runs = 11
/** What a row does by the one above: ends a colour as many points beside the end there, skips two ends, or has runs. */
const stepCodes = codesOf({
  '1': 0,
  '011': 1,
  '000011': 2,
  '0000011': 3,
  '010': -1,
  '000010': -2,
  '0000010': -3,
  '0001': skips,
  '001': runs,
})

const mostBits = 13
/** zeros before the 1 that ends a row */
const zerosAtEnd = 11

/**
 * The rows of a fax in a TIFF file, which are drawn up to what is damaged. A row is a list of places where its colour
 * changes, the first time from white.
 */
export class FaxStrip {
  readonly #data: Uint8Array
  /** in bits, as is `#end` */
  #at: number
  readonly #end: number
  readonly #target: Uint8Array
  /** bytes from the target's beginning to the next row */
  #to: number
  readonly #width: number
  readonly #isLowFirst: boolean

  /** `order` is 2 where the first point stands in a byte's lowest bit. */
  constructor(
    data: Uint8Array,
    from: number,
    length: number,
    target: Uint8Array,
    to: number,
    width: number,
    order: number,
  ) {
    this.#data = data
    this.#at = 8 * from
    this.#end = 8 * Math.min(from + length, data.length)
    this.#target = target
    this.#to = to
    this.#width = width
    this.#isLowFirst = order === 2
  }

  /** Each row begins with a byte. */
  unpackPlainRows(): void {
    while (this.#hasRoom()) {
      const row: number[] = []
      const isWhole = this.#readRuns(row)
      this.#draw(row)
      if (!isWhole) return
      this.#at = 8 * Math.ceil(this.#at / 8)
    }
  }

  /** Rows have marks between them, from which it goes on behind damaged ones. Some may go by the row above. */
  unpackMarkedRows(isMixed: boolean): void {
    let above: number[] = []
    let isAlone = true
    let isWhole = true
    while (this.#hasRoom()) {
      while (this.#skipMark(!isWhole)) {
        isWhole = true
        if (isMixed) isAlone = this.#readBit() === 1
      }
      if (!isWhole || this.#at >= this.#end) return
      const row: number[] = []
      isWhole = isAlone ? this.#readRuns(row) : this.#readSteps(row, above)
      this.#draw(row)
      above = row
    }
  }

  /** Each row goes by the one above. */
  unpackJoinedRows(): void {
    let above: number[] = []
    while (this.#hasRoom()) {
      const row: number[] = []
      const isWhole = this.#readSteps(row, above)
      this.#draw(row)
      if (!isWhole) return
      above = row
    }
  }

  #hasRoom(): boolean {
    return this.#at < this.#end && this.#to + Math.ceil(this.#width / 8) <= this.#target.length
  }

  #readBit(): number {
    const byte = this.#data[this.#at >>> 3] ?? 0
    const place = this.#at & 7
    this.#at += 1
    return (byte >>> (this.#isLowFirst ? place : 7 - place)) & 1
  }

  /** Undefined for bits that are no code. */
  #readCode(codes: Codes): number | undefined {
    let word = 1
    for (let count = 0; count < mostBits && this.#at < this.#end; count++) {
      word = 2 * word + this.#readBit()
      const value = codes.get(word)
      if (value !== undefined) return value
    }
    return undefined
  }

  /** Whether the next row's mark follows, which is skipped then. `isFar`: behind whatever there is. */
  #skipMark(isFar: boolean): boolean {
    const from = this.#at
    let zeros = 0
    while (this.#at < this.#end) {
      if (this.#readBit() === 0) zeros += 1
      else if (zeros >= zerosAtEnd) return true
      else if (isFar) zeros = 0
      else break
    }
    this.#at = from
    return false
  }

  #readRun(color: number): number | undefined {
    let length = 0
    while (length <= this.#width) {
      const part = this.#readCode(runCodes[color]!)
      if (part === undefined) return undefined
      length += part
      if (part < 64) return length
    }
    return undefined
  }

  /** Adds what there is to the row and answers whether that is all of it, as does `#readSteps`. */
  #readRuns(row: number[]): boolean {
    for (let place = 0; place < this.#width; ) {
      const length = this.#readRun(row.length % 2)
      if (length === undefined) return false
      place += length
      row.push(place)
    }
    return true
  }

  #readSteps(row: number[], above: readonly number[]): boolean {
    const width = this.#width
    const changeAbove = (index: number) => above[index] ?? width
    // Before the first point, as the row above may change its colour there.
    let place = -1
    let next = 0
    while (place < width) {
      const color = row.length % 2
      while (next > 0 && changeAbove(next - 1) > place) next -= 1
      while (next < above.length && changeAbove(next) <= place) next += 1
      if (next % 2 !== color) next += 1
      const step = this.#readCode(stepCodes)
      if (step === undefined) return false
      if (step === skips) place = changeAbove(next + 1)
      else if (step === runs) {
        for (const one of [color, 1 - color]) {
          const length = this.#readRun(one)
          if (length === undefined) return false
          place = Math.max(0, place) + length
          row.push(place)
        }
      } else {
        const change = changeAbove(next) + step
        if (change < Math.max(0, place)) return false
        place = change
        row.push(place)
      }
    }
    return true
  }

  #draw(row: readonly number[]): void {
    const target = this.#target
    const first = 8 * this.#to
    for (let index = 0; index < row.length; index += 2) {
      const end = first + Math.min(row[index + 1] ?? 0, this.#width)
      for (let bit = first + row[index]!; bit < end; ) {
        if ((bit & 7) === 0 && bit + 8 <= end) {
          target[bit >>> 3] = 255
          bit += 8
        } else {
          target[bit >>> 3]! |= 128 >>> (bit & 7)
          bit += 1
        }
      }
    }
    this.#to += Math.ceil(this.#width / 8)
  }
}
