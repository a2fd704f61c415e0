interface Letters {
  readonly text: string
  /** undefined for letters that say nothing of how they look */
  readonly slant?: 'upright' | 'italic'
  readonly isBold?: boolean
}

/** Letters that Unicode has a second time, for formulas: few fonts have them, and a search for plain ones misses them. */
const kinds: readonly (readonly [from: number, to: number, look: Omit<Letters, 'text'>])[] = [
  [0x1d400, 0x1d433, { slant: 'upright', isBold: true }],
  [0x1d434, 0x1d467, { slant: 'italic' }],
  [0x1d468, 0x1d49b, { slant: 'italic', isBold: true }],
  [0x1d6a4, 0x1d6a5, { slant: 'italic' }],
  [0x1d6a8, 0x1d6e1, { slant: 'upright', isBold: true }],
  [0x1d6e2, 0x1d71b, { slant: 'italic' }],
  [0x1d71c, 0x1d755, { slant: 'italic', isBold: true }],
  [0x1d7ce, 0x1d7d7, { slant: 'upright', isBold: true }],
  // "ℎ", which Unicode had before the other italic letters
  [0x210e, 0x210e, { slant: 'italic' }],
]

/** Greek letters with another form, such as ϕ beside φ: NFKC would turn those of formulas into the usual form. */
const secondForms = 'ϵϑϰϕϱϖ'
/** Where these begin among the letters for formulas: bold, italic, and both */
const firstOfSecondForms = [0x1d6dc, 0x1d716, 0x1d750]

/** A text of a formula in ordinary letters, with how they are to look. */
export function plainLetters(text: string): Letters[] {
  if (!/[\u210e\u{1d400}-\u{1d7ff}]/u.test(text)) return [{ text }]
  const found: Letters[] = []
  let last: Omit<Letters, 'text'> | undefined
  for (const letter of text) {
    const code = letter.codePointAt(0)!
    const look = kinds.find(([from, to]) => code >= from && code <= to)?.[2]
    const plain = look ? plainLetter(letter, code) : letter
    const before = found.at(-1)
    if (before && look === last) found[found.length - 1] = { ...before, text: before.text + plain }
    else found.push({ text: plain, ...look })
    last = look
  }
  return found
}

function plainLetter(letter: string, code: number): string {
  const at = firstOfSecondForms.find(first => code >= first && code < first + secondForms.length)
  return at === undefined ? letter.normalize('NFKC') : secondForms[code - at]!
}
