import { own } from '#common/own.ts'
import type { FormulaItem } from '../../../formula/depend/formula-item.ts'
import type { RuleDependent } from '../../../formula/depend/rule-items.ts'
import { type Axis, axes } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import { changeFormula, moveFormula } from '../../../syntax/change-formula.ts'
import { changeFormulaRange, removeFormulaRange } from '../../../syntax/move-cells.ts'
import type { CellRangeRef } from '../../../syntax/references.ts'
import { renameSheetInFormula } from '../../../syntax/rewrite-references.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { isPlacedRef, NameDependency } from '../../names/name-dependency.ts'
import { workbookScope } from '../../names/workbook-scope.ts'
import type { CrossOutput } from '../../plugin/cross-changes.ts'
import { getLineHook } from '../../plugin/line-hooks.ts'
import { recalcCrossReferences } from '../../workbook/cross-references.ts'
import { FLUSH_TYPE } from '../../workbook/flush-type.ts'
import type { NameManager, ScopedName } from '../../workbook/name-manager.ts'
import type { DefinedNamesJson } from '../../workbook/snapshot.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/** What happens to names, for whoever records it. */
export type NameEvents = {
  afterCreateDefinedName: [name: string, formula: string, scope: string]
  afterRemoveDefinedName: [name: string, formula: string, scope: string]
  afterModifyDefinedName: [
    change: {
      name: [old: string, now: string]
      value: [old: string, now: string]
      scope: string
    },
  ]
  afterUpdateDefinedName: []
}

/** The controller of the workbook, on which changes are announced. */
export interface NameControllerOwner {
  readonly workbook: Workbook
  emit<Name extends keyof NameEvents>(name: Name, ...args: NameEvents[Name]): void
}

/** The key under which the undo of a move keeps formulas of names. */
const moveKey = 'orliDefinedName'

/** Formulas of names stand on no sheet: cells without a sheet's name aren't those of any moved or removed block. */
const noSheet = ''

type NameInScope = readonly [name: string, scope: string]

/** Changes the defined names, and keeps their formulas right when the sheets change. */
export class NameController {
  readonly #owner: NameControllerOwner

  constructor(owner: NameControllerOwner) {
    this.#owner = owner
  }

  init(): void {
    const { hooks } = this.#owner.workbook
    for (const axis of axes) {
      hooks.add(getLineHook('afterCreate', axis), (sheet: Sheet, index: number, count: number) =>
        this.afterAlterGrid(sheet, axis, index, count),
      )
      hooks.add(getLineHook('afterRemove', axis), (sheet: Sheet, index: number, count: number) =>
        this.afterAlterGrid(sheet, axis, index, -count),
      )
      hooks.add(getLineHook('beforeMove', axis), (sheet, sections, saved, collected) =>
        this.beforeMove(sheet, axis, sections, saved as MoveData, collected),
      )
    }
  }

  /** A name that exists, in whatever letter case, stays as it is. */
  create(name: string, formula: string, owner?: string | null): void {
    const scope = owner || workbookScope
    if (this.#names.getVariable(name, scope)) return
    this.#names.set(name, formula, scope)
    this.#owner.emit('afterCreateDefinedName', name, formula, scope)
    this.#announce([[name, scope]])
  }

  /** Gives what the name stood for. */
  remove(name: string, owner?: string | null): string | undefined {
    const scope = owner || workbookScope
    const formula = this.#names.remove(name, scope)
    if (formula === undefined) return undefined
    this.#owner.emit('afterRemoveDefinedName', name, formula, scope)
    this.#announce([[name, scope]])
    return formula
  }

  /** Does nothing when the new name is taken, even by the name itself in other letters: "tax" can't become "Tax". */
  modify(
    name: string,
    change: { readonly name: string; readonly value: string } | null | undefined,
    owner?: string | null,
  ): void {
    const scope = owner || workbookScope
    const old = this.#names.getVariable(name, scope)
    if (!old || !change) return
    const isRenamed = change.name !== name
    if (isRenamed && this.#names.get(change.name, scope)) return
    if (!isRenamed && change.value === old.value) return
    if (isRenamed) this.#names.remove(name, scope)
    this.#names.set(change.name, change.value, scope)
    this.#owner.emit('afterModifyDefinedName', {
      name: [name, change.name],
      value: [old.value, change.value],
      scope,
    })
    const changed: NameInScope[] = [[change.name, scope]]
    this.#announce(isRenamed ? [[name, scope], ...changed] : changed)
  }

  /** Lines came or, with a negative delta, went. */
  afterAlterGrid(sheet: Sheet, axis: Axis, index: number, delta: number): void {
    const change = { delta, start: { [axis]: index } }
    this.#rewrite(({ value }) => changeFormula(value, change, sheet.getName()))
  }

  /** The names that refer to any of these lines, on whatever sheet: `repair` leaves those that nothing has changed. */
  collectRemovedInfo(axis: Axis, index: number, count: number): ScopedName[] {
    const last = index + count - 1
    const concerned = new Set<string>()
    this.#names.getContainer().forAllRange((ref, { id }) => {
      const isInside =
        isPlacedRef(ref) &&
        (axis === 'row' ? ref.isBetweenRow(index, last) : ref.isBetweenCol(index, last))
      if (isInside) concerned.add(id)
      // One such reference is enough: false goes on to the next name.
      return !isInside
    })
    return this.#names
      .list()
      .filter(({ name, scope }) =>
        concerned.has(NameDependency.createId(name.toLowerCase(), scope)),
      )
  }

  /** Gives names back the formulas that they had. Names that don't exist any more aren't made again. */
  repair(records: readonly ScopedName[]): void {
    const lost = records.filter(({ name, value, scope }) => {
      const current = this.#names.get(name, scope)
      return current !== undefined && current !== value
    })
    for (const { name, value, scope } of lost) this.#names.set(name, value, scope)
    this.#announce(lost.map(({ name, scope }) => [name, scope]))
  }

  /**
   * `data` comes with an undo: the formulas as they were, since moving back doesn't always give them again. What the
   * undo of this move will need goes into `out`.
   */
  beforeMove(
    sheet: Sheet,
    axis: Axis,
    sections: MoveSections,
    data: MoveData,
    out: CrossOutput,
  ): void {
    const known = data?.[moveKey] ?? {}
    const getKnown = ({ name, scope }: ScopedName) => own(own(known, scope) ?? {}, name)
    const changed = this.#rewrite(
      one => getKnown(one) ?? moveFormula(axis, one.value, sections, sheet.getName()),
    )
    const computed = changed.filter(one => getKnown(one) === undefined)
    if (computed.length === 0) return
    const scopes = new Set(computed.map(({ scope }) => scope))
    const listNames = (scope: string) => computed.filter(one => one.scope === scope)
    out[moveKey] = Object.fromEntries(
      Array.from(scopes, scope => [
        scope,
        Object.fromEntries(listNames(scope).map(({ name, value }) => [name, value])),
      ]),
    )
  }

  /** With `keepMovingPart` a reference that holds one edge of the source follows that edge. */
  moveFormulaRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    out: CrossOutput,
  ): void {
    out.define = this.#rewrite(({ value }) =>
      changeFormulaRange(value, source, target, noSheet, false, keepMovingPart),
    )
  }

  removeFormulaRange(source: CellRangeRef, out: CrossOutput): void {
    out.define = this.#rewrite(({ value }) => removeFormulaRange(value, source, noSheet))
  }

  onRenameSheet(oldName: string, newName: string): void {
    this.#rewrite(({ value }) => renameSheetInFormula(value, oldName, newName))
  }

  get #names(): NameManager {
    return this.#owner.workbook.getNameManager()
  }

  /** Gives the names that changed, as they were. */
  #rewrite(rewrite: (name: ScopedName) => string): ScopedName[] {
    const changed: ScopedName[] = []
    for (const one of this.#names.list()) {
      const formula = rewrite(one)
      if (formula === one.value) continue
      this.#names.set(one.name, formula, one.scope)
      changed.push(one)
    }
    this.#announce(changed.map(({ name, scope }) => [name, scope]))
    return changed
  }

  /** Has everything evaluated anew that uses the names, directly or by other names. */
  #announce(changed: readonly NameInScope[]): void {
    if (changed.length === 0) return
    const { workbook } = this.#owner
    const items = new Set<FormulaItem>()
    const conds = new Set<RuleDependent>()
    for (const [name, scope] of changed) {
      const found = this.#names.getContainer().getNameDependencies(name, scope)
      for (const item of found.deps) items.add(item)
      for (const cond of found.conds) conds.add(cond)
    }
    // Formulas are made anew, for a name may lead to another sheet now.
    recalcCrossReferences([...items], 'renew')
    for (const cond of conds) cond.notifyUpdate()
    this.#owner.emit('afterUpdateDefinedName')
    workbook.notifyDataChange(FLUSH_TYPE.DEFINE)
  }
}

type MoveData = { readonly [moveKey]?: DefinedNamesJson } | null | undefined
