import { type DependencyHolder, registerDeps, unregisterDeps } from './dependency-holder.ts'
import { FormulaItemBase } from './formula-item-base.ts'
import type { FormulaRange } from './formula-range.ts'

/** Must be worked out anew when the ranges that it reads change. */
export class DependentItem extends FormulaItemBase implements DependencyHolder {
  /** The ranges that the formula names */
  readonly deps: FormulaRange[] = []
  /** Further ranges that it read, as only its evaluation showed */
  implicitDeps: Set<FormulaRange> | undefined = undefined

  register(ranges: Iterable<FormulaRange>): void {
    registerDeps(this, ranges)
  }

  unregister(): void {
    unregisterDeps(this)
  }

  registerImplicit(range: FormulaRange): void {
    if (this.isRegistered(range)) return
    this.implicitDeps ??= new Set()
    this.implicitDeps.add(range)
    this.registerRange(range)
  }

  unregisterImplicit(): void {
    if (!this.implicitDeps) return
    for (const range of this.implicitDeps) this.unregisterRange(range)
    this.implicitDeps = undefined
  }

  hasImplicitDeps(): boolean {
    return this.implicitDeps !== undefined
  }

  isRegistered(range: FormulaRange): boolean {
    return (this.implicitDeps?.has(range) ?? false) || this.deps.includes(range)
  }

  unregisterAll(): void {
    this.unregister()
    this.unregisterImplicit()
  }

  registerRange(range: FormulaRange): void {
    range.register(this)
  }

  unregisterRange(range: FormulaRange): void {
    range.unregister(this)
  }
}
