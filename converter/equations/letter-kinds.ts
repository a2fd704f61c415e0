/** Where the letters and digits of one kind begin in Unicode. */
interface LetterKind {
  readonly capitals: readonly [usual: number, bold: number]
  readonly small: readonly [usual: number, bold: number]
  readonly digits?: number
  /** letters that Unicode has elsewhere, each behind its plain one, as in "Cℂ"; only in the usual weight */
  readonly others?: string
}

/** By the names that files have for them (`m:scr`) */
const kinds: ReadonlyMap<string, LetterKind> = new Map([
  [
    'double-struck',
    {
      capitals: [0x1d538, 0x1d538],
      small: [0x1d552, 0x1d552],
      digits: 0x1d7d8,
      others: 'CℂHℍNℕPℙQℚRℝZℤ',
    },
  ],
  [
    'script',
    { capitals: [0x1d49c, 0x1d4d0], small: [0x1d4b6, 0x1d4ea], others: 'BℬEℰFℱHℋIℐLℒMℳRℛeℯgℊoℴ' },
  ],
  ['fraktur', { capitals: [0x1d504, 0x1d56c], small: [0x1d51e, 0x1d586], others: 'CℭHℌIℑRℜZℨ' }],
  ['sans-serif', { capitals: [0x1d5a0, 0x1d5d4], small: [0x1d5ba, 0x1d5ee], digits: 0x1d7e2 }],
  ['monospace', { capitals: [0x1d670, 0x1d670], small: [0x1d68a, 0x1d68a], digits: 0x1d7f6 }],
])

/** A text of a formula in letters of this kind, which are characters of their own: no style makes plain ones look so. */
export function lettersOfKind(text: string, name: string | undefined, isBold: boolean): string {
  const kind = kinds.get(name ?? '')
  if (!kind) return text
  const weight = isBold ? 1 : 0
  return text.replace(/[A-Za-z0-9]/g, letter => {
    const known = weight ? -1 : (kind.others?.indexOf(letter) ?? -1)
    if (known >= 0) return kind.others![known + 1]!
    if (letter <= '9') return kind.digits ? letterFrom(kind.digits, Number(letter)) : letter
    const [first, from] = letter <= 'Z' ? ['A', kind.capitals] : ['a', kind.small]
    return letterFrom(from[weight], letter.charCodeAt(0) - first.charCodeAt(0))
  })
}

const letterFrom = (first: number, distance: number): string =>
  String.fromCodePoint(first + distance)
