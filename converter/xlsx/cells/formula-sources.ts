import { getFormulaRanges } from '#sheet/syntax/formula-ranges.ts'
import { type FormulaRef, NameRef, type PlacedRef } from '#sheet/syntax/references.ts'
import { type FormulaContext, mostNestedNames } from '../formulas/formula-context.ts'

/** What gives other values at other times */
export const timeCall = /\b(?:TODAY|NOW)\s*\(/i
/** Which cells these read is only known when they are computed. */
const roamingCall = /\b(?:INDIRECT|OFFSET)\s*\(/i

/** Ranges that a name stands for, with the names in it. One with more counts as reading anything. */
const mostNamed = 1000

/** What a formula or a name depends on. */
interface Sources {
  readonly refs: PlacedRef[]
  asksForTime: boolean
  /** Which cells it reads isn't known, or these are too many. */
  isRoaming: boolean
}

/** What the formulas of a workbook depend on, also by names. Each name is read once. */
export class FormulaSources {
  readonly #formulas: FormulaContext
  /** by scope and name */
  readonly #names = new Map<string, Sources>()

  constructor(formulas: FormulaContext) {
    this.#formulas = formulas
  }

  /** `named` are the references in the text, read for it alone: they get the name of its sheet where they have none. */
  read(text: string, named: readonly FormulaRef[], sheetName: string): Sources {
    return this.#readSources(text, named, sheetName, 0)
  }

  #readSources(
    text: string,
    named: readonly FormulaRef[],
    sheetName: string,
    depth: number,
  ): Sources {
    const sources: Sources = {
      refs: [],
      asksForTime: timeCall.test(text),
      isRoaming: roamingCall.test(text),
    }
    for (const ref of named) {
      if (!(ref instanceof NameRef)) {
        ref.shName ??= sheetName
        sources.refs.push(ref)
        continue
      }
      const meant = this.#readName(ref, sheetName, depth)
      sources.refs.push(...meant.refs)
      sources.asksForTime ||= meant.asksForTime
      sources.isRoaming ||= meant.isRoaming
      if (sources.refs.length <= mostNamed) continue
      sources.refs.length = 0
      sources.isRoaming = true
    }
    return sources
  }

  #readName({ name, shName }: NameRef, sheetName: string, depth: number): Sources {
    const scope = shName ?? sheetName
    const key = `${scope}!${name}`
    const known = this.#names.get(key)
    if (known) return known
    if (depth >= mostNestedNames) return { refs: [], asksForTime: false, isRoaming: true }
    // A name that stands for itself ends here.
    this.#names.set(key, { refs: [], asksForTime: false, isRoaming: false })
    const formulas = this.#formulas
    const text = formulas.definitionOf(name, scope) ?? ''
    const sources = this.#readSources(text, getFormulaRanges(text), scope, depth + 1)
    // A whole table, too, goes by its name.
    if (formulas.tables.has(name)) sources.isRoaming = true
    this.#names.set(key, sources)
    return sources
  }
}
