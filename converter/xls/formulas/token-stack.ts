import { viewOf } from '#common/view-of.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'

/** Letters of a formula, and values of an array in it. Spreadsheet programs take no more than 8192 letters. */
export const longestText = 100_000

/**
 * The tokens of a formula while they are read, and what is written of them. They stand in the order in which they are
 * computed: "1 + 2" is stored as 1, 2, +, so each operator takes back the texts that it joins.
 */
export class TokenStack {
  readonly place: CellPlace
  readonly globals: WorkbookGlobals
  readonly #view: DataView
  readonly #stack: string[] = []
  #at = 0

  constructor(bytes: Uint8Array, place: CellPlace, globals: WorkbookGlobals) {
    this.place = place
    this.globals = globals
    this.#view = viewOf(bytes)
  }

  get isAtEnd(): boolean {
    return this.#at >= this.#view.byteLength
  }

  /** What is written, once all tokens are read. */
  get text(): string {
    if (this.#stack.length !== 1) throw new Error('A formula has no end.')
    return this.#stack[0]!
  }

  u8(): number {
    return this.#view.getUint8(this.#at++)
  }

  u16(): number {
    this.#at += 2
    return this.#view.getUint16(this.#at - 2, true)
  }

  f64(): number {
    this.#at += 8
    return this.#view.getFloat64(this.#at - 8, true)
  }

  skip(count: number): void {
    this.#at += count
  }

  push(text: string): void {
    if (text.length > longestText) throw new Error('A formula is too long.')
    this.#stack.push(text)
  }

  pop(): string {
    const top = this.#stack.pop()
    if (top === undefined) throw new Error('An operand is missing.')
    return top
  }

  popAll(count: number): string[] {
    return Array.from({ length: count }, () => this.pop()).reverse()
  }

  call(name: string, args: readonly string[]): void {
    this.push(`${name}(${args.join(',')})`)
  }
}
