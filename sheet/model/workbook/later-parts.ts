import { isDefined } from '#common/is-defined.ts'
import type { SheetPluginClass } from '../plugin/sheet-plugin.ts'
import type { LaterFeatures, SheetSection } from './features.ts'
import type { WorkbookParts } from './parts.ts'

type WorkbookFormulas = WorkbookParts['formulas']

/** A workbook that can be given more than it was made with. */
interface GrowingWorkbook {
  readonly formulas: WorkbookFormulas | undefined
  readonly fileFormulas: object | undefined
  addPlugins(plugins: readonly SheetPluginClass[]): void
  takeFormulas(formulas: WorkbookFormulas, Plugin: SheetPluginClass): void
}

/** Brings a workbook what it can be shown without, each part once. One that can't be had is missed, and no more. */
export class LaterParts<Owner extends GrowingWorkbook> {
  readonly #workbook: Owner
  readonly #features: LaterFeatures<Owner>
  /** By section, when its plugin is there */
  readonly #sections = new Map<SheetSection, Promise<void>>()
  #formulas: Promise<void> | undefined

  constructor(workbook: Owner, features: LaterFeatures<Owner>) {
    this.#workbook = workbook
    this.#features = features
  }

  async loadPlugins(sections: readonly SheetSection[]): Promise<void> {
    const missing = sections.filter(section => !this.#sections.has(section))
    const added = this.#addPlugins(missing)
    for (const section of missing) this.#sections.set(section, added)
    await Promise.all(sections.map(section => this.#sections.get(section)))
  }

  async #addPlugins(sections: readonly SheetSection[]): Promise<void> {
    const plugins = await Promise.all(sections.map(section => this.#features.loadPlugin(section)))
    this.#workbook.addPlugins(plugins.filter(isDefined))
  }

  loadFormulas(): Promise<void> {
    this.#formulas ??= this.#loadFormulas()
    return this.#formulas
  }

  async #loadFormulas(): Promise<void> {
    const workbook = this.#workbook
    const loaded = workbook.formulas ? undefined : await this.#features.loadFormulas()
    if (loaded) workbook.takeFormulas(loaded.createFormulas(workbook, false), loaded.Plugin)
  }

  /** Brings the formulas, too, and what they call. Answers whether both are there. */
  async loadFunctions(): Promise<boolean> {
    const workbook = this.#workbook
    const [language] = await Promise.all([
      this.#features.loadFunctions(workbook.fileFormulas !== undefined),
      this.loadFormulas(),
    ])
    if (!language || !workbook.formulas) return false
    workbook.formulas.engine.context.language = language
    return true
  }
}
