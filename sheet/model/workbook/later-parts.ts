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
  readonly #sections = new Set<SheetSection>()
  #formulas: Promise<void> | undefined

  constructor(workbook: Owner, features: LaterFeatures<Owner>) {
    this.#workbook = workbook
    this.#features = features
  }

  async loadPlugins(sections: readonly SheetSection[]): Promise<void> {
    const missing = sections.filter(section => !this.#sections.has(section))
    for (const section of missing) this.#sections.add(section)
    const plugins = await Promise.all(missing.map(section => this.#features.loadPlugin(section)))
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
