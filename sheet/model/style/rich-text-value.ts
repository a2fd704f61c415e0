import { FontRecord, type FontValues } from './part-records.ts'
import { fontKeys, fontKeysByShort, renameKeys } from './short-keys.ts'

/** A piece of a cell's text. Without a font it has that of the cell. */
export interface RichTextRun {
  /** its text */
  tx: string
  /** its font */
  s: FontRecord | null
}

/** As it stands in snapshots and commands. */
export interface RichTextJson {
  readonly t: 'r'
  readonly v: readonly { readonly tx: string; readonly s?: object | null }[]
}

/** A cell's text in which parts have fonts of their own. */
export class RichTextValue {
  readonly v: RichTextRun[]

  constructor(runs: RichTextRun[] = []) {
    this.v = runs
  }

  static fromJSON(json: RichTextJson): RichTextValue {
    return new RichTextValue(
      json.v.map(({ tx, s }) => ({
        tx,
        s: s ? new FontRecord().assign(renameKeys(fontKeysByShort, s)) : null,
      })),
    )
  }

  getText(): string {
    return this.v.map(run => run.tx).join('')
  }

  toString(): string {
    return this.getText()
  }

  /** Drops the apostrophe that marks a typed text as plain. */
  removeFirstChar(): this {
    const first = this.v[0]
    if (first) first.tx = first.tx.slice(1)
    if (first?.tx === '') this.v.shift()
    return this
  }

  insertFirst(text: string): this {
    this.v.unshift({ tx: text, s: null })
    return this
  }

  equals(other: RichTextValue): boolean {
    return (
      this.v.length === other.v.length &&
      this.v.every((run, at) => {
        const { tx, s } = other.v[at]!
        return run.tx === tx && areFontsEqual(run.s, s)
      })
    )
  }

  clone(): RichTextValue {
    return new RichTextValue(this.v.map(({ tx, s }) => ({ tx, s: s?.clone() ?? null })))
  }

  /** Changes the fonts of the runs. Runs without a font stay so. */
  setCellStyle(font: Partial<FontValues>): this {
    for (const run of this.v) run.s?.assign(font)
    return this
  }

  removeStyle(font: Partial<FontValues>): this {
    for (const run of this.v) run.s?.remove(font)
    return this
  }

  toJSON(): RichTextJson {
    return {
      t: 'r',
      v: this.v.map(({ tx, s }) => (s ? { tx, s: renameKeys(fontKeys, s.toJSON()) } : { tx })),
    }
  }
}

export function areFontsEqual(a: FontRecord | null, b: FontRecord | null): boolean {
  return a === b || (a !== null && b !== null && a.equals(b))
}
