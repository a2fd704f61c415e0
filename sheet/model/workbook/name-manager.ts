import { workbookScope } from '../names/workbook-scope.ts'
import type { WorkbookParts } from './parts.ts'
import type { DefinedNamesJson } from './snapshot.ts'

type NameContainer = WorkbookParts['formulas']['names']

/** A name that stands for a formula. */
export interface DefinedName {
  /** As last spelled; letter case makes no difference. */
  readonly name: string
  /** The formula without "=". */
  readonly value: string
}

export interface ScopedName extends DefinedName {
  /** The id of the sheet that the name belongs to, or "global". */
  readonly scope: string
}

/** The defined names of a workbook: each belongs to it as a whole or to one sheet. */
export class NameManager {
  readonly #scopes = new Map<string, Map<string, DefinedName>>()
  #container: NameContainer | undefined

  init(json: DefinedNamesJson | null | undefined): void {
    for (const [scope, names] of Object.entries(json ?? {})) {
      for (const [name, value] of Object.entries(names ?? {})) {
        if (value) this.set(name, value, scope)
      }
    }
  }

  /** From then on formulas hear of each change of a name that they use. */
  connect(container: NameContainer): void {
    this.#container = container
    for (const { name, value, scope } of this.list()) container.update(name, value, scope)
  }

  getContainer(): NameContainer {
    if (!this.#container) throw new Error('Nobody follows the names yet')
    return this.#container
  }

  getWorkbookScope(): string {
    return workbookScope
  }

  getVariable(name: string, scope: string): DefinedName | undefined {
    return this.#scopes.get(scope)?.get(name.toLowerCase())
  }

  /** Without a value the name goes. Gives what it stood for before. Formulas only hear of `set` and `remove`. */
  setVariable(
    name: string,
    value: string | null | undefined,
    scope: string,
  ): DefinedName | undefined {
    const previous = this.getVariable(name, scope)
    const key = name.toLowerCase()
    if (value === null || value === undefined) {
      this.#scopes.get(scope)?.delete(key)
      return previous
    }
    const names = this.#scopes.get(scope)
    if (names) names.set(key, { name, value })
    else this.#scopes.set(scope, new Map([[key, { name, value }]]))
    return previous
  }

  get(name: string, scope?: string | null): string | undefined {
    return this.getVariable(name, scope || workbookScope)?.value
  }

  /** What the name means on a sheet, whose own names come first. */
  find(name: string, sheetId: string): string | undefined {
    return this.get(name, sheetId) ?? this.get(name)
  }

  /** Gives the formula that it had before. */
  set(name: string, value: string, scope?: string | null): string | undefined {
    this.#container?.update(name, value, scope || workbookScope)
    return this.setVariable(name, value, scope || workbookScope)?.value
  }

  /** Gives the formula that it had. */
  remove(name: string, scope?: string | null): string | undefined {
    this.#container?.remove(name, scope || workbookScope)
    return this.setVariable(name, null, scope || workbookScope)?.value
  }

  list(): ScopedName[] {
    return [...this.#scopes].flatMap(([scope, names]) =>
      Array.from(names.values(), ({ name, value }) => ({ name, value, scope })),
    )
  }

  /** Ends where the callback answers false. */
  each(visit: (name: DefinedName, scope: string) => unknown): void {
    for (const [scope, names] of this.#scopes) {
      for (const name of names.values()) if (visit(name, scope) === false) return
    }
  }

  toJSON(): DefinedNamesJson {
    const toRecord = (names: Map<string, DefinedName>) =>
      Object.fromEntries(Array.from(names.values(), ({ name, value }) => [name, value]))
    return Object.fromEntries(
      Array.from(this.#scopes, ([scope, names]) => [scope, toRecord(names)]),
    )
  }

  getStateJSON(): { workbookScope: string; list: ScopedName[] } {
    return { workbookScope, list: this.list() }
  }
}
