/**
 * The shapes of a letter, or of a pair that is written as one: alone, at the end of a word, at its
 * beginning and within it. A letter without the last two doesn't join the one after it.
 */
type Forms = readonly string[]

/** Marks stand on letters: those before and after them join all the same. */
const transparent = /\p{Mn}/u
const tatweel = '\u0640'

/**
 * Where Unicode keeps the shapes. Their order matters for letters such as ى, which have their first two shapes in the
 * one block and the others in the other.
 */
const blocks = [
  [0xfe80, 0xfefc],
  [0xfb50, 0xfbff],
] as const

/** Listed for the first text that has such letters. */
let formsByLetter: ReadonlyMap<string, Forms> | undefined

function listForms(): ReadonlyMap<string, Forms> {
  const forms = new Map<string, string[]>()
  for (const [first, last] of blocks) {
    for (let code = first; code <= last; code++) {
      const shape = String.fromCodePoint(code)
      const letter = shape.normalize('NFKC')
      if (letter === shape) continue
      const list = forms.get(letter)
      if (list) list.push(shape)
      else forms.set(letter, [shape])
    }
  }
  return forms
}

/** Letters as they look among their neighbours, for whoever draws texts without knowing how they join. */
export function shapeArabic(text: string): string {
  if (!/[\u0621-\u06d3]/.test(text)) return text
  formsByLetter ??= listForms()
  const letters = joinPairs([...text], formsByLetter)
  const nextLetter = (from: number, step: 1 | -1) => {
    let at = from + step
    while (letters[at] && transparent.test(letters[at]!)) at += step
    return letters[at]
  }
  return letters
    .map((letter, at) => {
      const forms = formsByLetter!.get(letter)
      if (!forms) return letter
      const isJoinedBefore = joinsNext(nextLetter(at, -1))
      const next = nextLetter(at, 1)
      const isJoinedAfter = joinsNext(letter) && (next === tatweel || countForms(next) > 1)
      const form = Number(isJoinedBefore) + 2 * Number(isJoinedAfter)
      return forms[form] ?? forms[0]!
    })
    .join('')
}

function joinsNext(letter: string | undefined): boolean {
  return letter === tatweel || countForms(letter) > 2
}

function countForms(letter = ''): number {
  return formsByLetter?.get(letter)?.length ?? 0
}

/** Lam and alef are always written as one. */
function joinPairs(letters: readonly string[], forms: ReadonlyMap<string, Forms>): string[] {
  const joined: string[] = []
  for (const letter of letters) {
    const pair = `${joined.at(-1)}${letter}`
    if (joined.at(-1) === '\u0644' && forms.has(pair)) joined[joined.length - 1] = pair
    else joined.push(letter)
  }
  return joined
}
