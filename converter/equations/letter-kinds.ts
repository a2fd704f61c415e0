/** Where the letters and digits of one kind begin in Unicode. */
interface LetterSet {
  readonly capitals: number
  readonly small: number
  readonly digits?: number
  /** letters that Unicode has elsewhere, each behind its plain one, as in "Cℂ" */
  readonly others?: string
}

interface LetterKind {
  readonly usual: LetterSet
  /** Kinds without it look the same in bold texts. */
  readonly bold?: LetterSet
}

/** By the names that files have for them (`m:scr`) */
const kinds: ReadonlyMap<string, LetterKind> = new Map<string, LetterKind>([
  [
    'double-struck',
    {
      usual: { capitals: 0x1d538, small: 0x1d552, digits: 0x1d7d8, others: 'CℂHℍNℕPℙQℚRℝZℤ' },
    },
  ],
  [
    'script',
    {
      usual: { capitals: 0x1d49c, small: 0x1d4b6, others: 'BℬEℰFℱHℋIℐLℒMℳRℛeℯgℊoℴ' },
      bold: { capitals: 0x1d4d0, small: 0x1d4ea },
    },
  ],
  [
    'fraktur',
    {
      usual: { capitals: 0x1d504, small: 0x1d51e, others: 'CℭHℌIℑRℜZℨ' },
      bold: { capitals: 0x1d56c, small: 0x1d586 },
    },
  ],
  [
    'sans-serif',
    {
      usual: { capitals: 0x1d5a0, small: 0x1d5ba, digits: 0x1d7e2 },
      bold: { capitals: 0x1d5d4, small: 0x1d5ee, digits: 0x1d7ec },
    },
  ],
  ['monospace', { usual: { capitals: 0x1d670, small: 0x1d68a, digits: 0x1d7f6 } }],
])

/** A text of a formula in letters of this kind, which are characters of their own: no style makes plain ones look so. */
export function lettersOfKind(text: string, name: string | undefined, isBold: boolean): string {
  const kind = kinds.get(name ?? '')
  if (!kind) return text
  const { capitals, small, digits, others = '' } = (isBold && kind.bold) || kind.usual
  return text.replace(/[A-Za-z0-9]/g, letter => {
    const known = others.indexOf(letter)
    if (known >= 0) return others[known + 1]!
    if (letter <= '9') return digits ? letterFrom(digits, Number(letter)) : letter
    const [first, from] = letter <= 'Z' ? ['A', capitals] : ['a', small]
    return letterFrom(from, letter.charCodeAt(0) - first.charCodeAt(0))
  })
}

const letterFrom = (first: number, distance: number): string =>
  String.fromCodePoint(first + distance)
