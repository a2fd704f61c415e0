import type { FormulaRange } from './formula-range.ts'

/** Hears of changes in ranges, each holder in its own way. */
export interface DependencyHolder {
  readonly deps: FormulaRange[]
  registerRange(range: FormulaRange): void
  unregisterRange(range: FormulaRange): void
}

/** The ranges take the place of those before. */
export function registerDeps(holder: DependencyHolder, ranges: Iterable<FormulaRange>): void {
  unregisterDeps(holder)
  for (const range of ranges) {
    holder.deps.push(range)
    holder.registerRange(range)
  }
}

export function unregisterDeps(holder: DependencyHolder): void {
  for (const range of holder.deps) holder.unregisterRange(range)
  holder.deps.length = 0
}
