export const noteKinds = ['footnote', 'endnote'] as const

export type NoteKind = (typeof noteKinds)[number]

export interface Note {
  readonly kind: NoteKind
  readonly id: string
  readonly number: string
}

export class Notes {
  readonly #referred = new Map<string, Note>()
  readonly #counts: Record<NoteKind, number>

  /** Those of an embedded document are counted on from the ones around it. */
  constructor(outer?: Notes) {
    this.#counts = outer ? outer.#counts : { footnote: 0, endnote: 0 }
  }

  /** The number that is shown for a note; it counts when its first reference is read. */
  refer(kind: NoteKind, id: string): string {
    return this.#find(kind, id, () => {
      const count = ++this.#counts[kind]
      return kind === 'endnote' ? roman(count) : String(count)
    }).number
  }

  /** The text has a sign of its own for the note, which doesn't count then. */
  referBySign(kind: NoteKind, id: string): void {
    this.#find(kind, id, () => '')
  }

  #find(kind: NoteKind, id: string, number: () => string): Note {
    const key = `${kind} ${id}`
    let note = this.#referred.get(key)
    if (!note) {
      note = { kind, id, number: number() }
      this.#referred.set(key, note)
    }
    return note
  }

  of(kind: NoteKind): Note[] {
    return [...this.#referred.values()].filter(note => note.kind === kind)
  }
}

const numerals: readonly (readonly [value: number, text: string])[] = [
  [1000, 'm'],
  [900, 'cm'],
  [500, 'd'],
  [400, 'cd'],
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
]

function roman(number: number): string {
  let rest = number
  let text = ''
  for (const [value, numeral] of numerals) {
    for (; rest >= value; rest -= value) text += numeral
  }
  return text
}
