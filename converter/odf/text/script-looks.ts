import type { ReadingBudget } from '../../container/reading-budget.ts'
import { complexWords } from '../../fonts/complex-words.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { readPt } from '../lengths.ts'
import type { Properties } from '../properties.ts'

/** How the names of properties end that are for East Asian letters, or for Hebrew, Arabic and the like. */
type Script = '-asian' | '-complex'

/** A stretch of text with all that its letters look like. */
export interface ScriptRun {
  readonly text: string
  readonly look: Properties
}

/** Among these are all letters of scripts that have looks of their own. */
const otherLetters = /[\u0590-\uffef]/

/** Nobody writes a longer paragraph. */
const longest = 1_000_000

/**
 * Parts the text of a paragraph by scripts, each of which has a size, a weight and a slant of its own. Spaces, signs
 * and numbers look like the words before them, or else as the paragraph runs. So the pieces of a paragraph have to be
 * given to one instance, in their order.
 */
export class ScriptLooks {
  /** whether the latest word was Hebrew, Arabic or the like */
  #isComplex: boolean

  constructor(runsLeft: boolean) {
    this.#isComplex = runsLeft
  }

  /** The look of what is no letter and stands behind the text that was parted last. */
  here(look: Properties): Properties {
    return this.#isComplex ? lookIn('-complex', look) : look
  }

  /** The runs of the text that goes on from here. */
  part(text: string, look: Properties): ScriptRun[] {
    const isPlain = !this.#isComplex && !otherLetters.test(text)
    if (isPlain || text.length > longest) return [{ text, look }]
    const start = this.#isComplex ? text.search(/\p{L}|$/u) : 0
    const runs: ScriptRun[] = [{ text: text.slice(0, start), look: this.here(look) }]
    for (const [at, piece] of text.slice(start).split(complexWords).entries()) {
      if (piece === '') continue
      this.#isComplex = at % 2 === 1
      if (this.#isComplex) runs.push({ text: piece, look: this.here(look) })
      else runs.push(...partEastAsian(piece, look))
    }
    return runs.filter(run => run.text !== '')
  }
}

/** The run, its properties and its text */
const elementsOfRun = 3

/**
 * The parts of a text, or all of it in one look where the budget has no room for them: a damaged file may change its script
 * with every letter.
 */
export function withinBudget(
  parts: readonly ScriptRun[],
  whole: ScriptRun,
  budget: ReadingBudget,
): readonly ScriptRun[] {
  const isAffordable = parts.length <= 1 || budget.affordElements(parts.length * elementsOfRun)
  return isAffordable ? parts : [whole]
}

function partEastAsian(text: string, look: Properties): ScriptRun[] {
  const asian = lookIn('-asian', look)
  if (asian === look) return [{ text, look }]
  return text
    .split(eastAsianLetters)
    .map((piece, at) => ({ text: piece, look: at % 2 === 1 ? asian : look }))
}

/** by the look of the text, which names all scripts */
const looks: Record<Script, WeakMap<Properties, Properties>> = {
  '-asian': new WeakMap(),
  '-complex': new WeakMap(),
}

function lookIn(script: Script, look: Properties): Properties {
  const found = looks[script].get(look) ?? makeLook(script, look)
  looks[script].set(look, found)
  return found
}

/**
 * Fonts that programs name for Hebrew, Arabic and the like where nobody chose one, though they only have Indian letters.
 * Such text is drawn in the font of the words around it.
 */
export const indianFonts = /devanagari|lohit|mangal/i

const ownNames = ['font-size', 'font-weight', 'font-style']

function makeLook(script: Script, look: Properties): Properties {
  // Programs that name no size for the script have one look for all letters.
  if (readPt(look.get(`style:font-size${script}`)) === undefined) return look
  const own = new Map(look)
  const change = (name: string, value: string | undefined) => {
    if (value === undefined) own.delete(name)
    else own.set(name, value)
  }
  for (const name of ownNames) change(`fo:${name}`, look.get(`style:${name}${script}`))
  const font = look.get('style:font-name-complex')
  // The font of East Asian letters needs no change: `w:rFonts` has it beside that of Latin ones.
  if (script === '-complex' && font !== undefined && !indianFonts.test(font))
    change('style:font-name', font)
  const isSame = [...look].every(([name, value]) => own.get(name) === value)
  return isSame && own.size === look.size ? look : own
}
