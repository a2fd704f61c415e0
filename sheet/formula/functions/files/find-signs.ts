import type { Whole } from '../../evaluate/argument.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'

/** What is empty is an empty text. */
export function listTexts(areas: readonly Whole<string | null>[]): readonly string[] {
  return flatten(areas).map(one => one ?? '')
}

interface TextPlace {
  readonly start: number
  readonly end: number
}

/** Where any of the signs stands. Of those that begin at one place, the first counts. */
export function* findSigns(
  text: string,
  signs: Whole<string | null>,
  ignoresCase: boolean,
  budget: WorkBudget,
): Generator<TextPlace, void> {
  const fold = (one: string) => (ignoresCase ? toLowerLetters(one) : one)
  const searched = fold(text)
  const wanted = [...new Set(listTexts([signs]).filter(Boolean).map(fold))]
  const findFrom = (sign: string, start: number) => {
    const at = searched.indexOf(sign, start)
    budget.spend((at === -1 ? searched.length : at) - start + 1)
    return at === -1 ? Number.POSITIVE_INFINITY : at
  }
  /** of each sign, from the end of the last place on */
  const next = wanted.map(sign => findFrom(sign, 0))
  for (;;) {
    budget.spend(wanted.length)
    let first = 0
    for (let at = 1; at < next.length; at++) if (next[at]! < next[first]!) first = at
    const start = next[first] ?? Number.POSITIVE_INFINITY
    if (start === Number.POSITIVE_INFINITY) return
    const end = start + wanted[first]!.length
    yield { start, end }
    for (let at = 0; at < next.length; at++) {
      if (next[at]! < end) next[at] = findFrom(wanted[at]!, end)
    }
  }
}

/** Of the same length, so that places are those of the text itself. */
export function toLowerLetters(text: string): string {
  const lower = text.toLowerCase()
  if (lower.length === text.length) return lower
  return text.replace(/[^İ]+/g, part => part.toLowerCase())
}
