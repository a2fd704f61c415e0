import { pushTo } from '#common/push-to.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import type { SheetHookListener, SheetHookName } from './sheet-hooks.ts'
import type { NamedPlugin } from './sheet-plugins.ts'
import { startFeature } from './start-feature.ts'

type Sheet = WorkbookParts['sheet']

/** What a sheet makes of each class in the workbook's list. */
export type SheetPluginClass = new (sheet: Sheet) => SheetPlugin

/** A feature of one sheet. It follows the sheet by hooks, and others find it by its name. */
export class SheetPlugin implements NamedPlugin {
  readonly sheet: Sheet
  readonly pluginName: string

  /** By hook, the functions that remove the listeners */
  readonly #sheetListeners = new Map<SheetHookName, (() => void)[]>()
  /** The functions that remove the listeners to hooks of all sheets */
  readonly #workbookListeners: (() => void)[] = []

  constructor(sheet: Sheet, pluginName: string) {
    this.sheet = sheet
    this.pluginName = pluginName
    this.addHook('beforeInit', () => this.init())
  }

  init(): void {
    this.enablePlugin()
  }

  /** The place to add hooks. The sheet has neither cells nor an id yet. */
  enablePlugin(): void {}

  addHook<Name extends SheetHookName>(name: Name, listener: SheetHookListener<Name>): void {
    this.sheet.addHook(name, listener)
    pushTo(this.#sheetListeners, name, () => this.sheet.removeHook(name, listener))
  }

  /** Reads what the snapshot has of the feature, when all cells of the sheet are there. */
  protected onStart(read: (snapshot: SheetSnapshot) => void): void {
    this.addHook('afterInit', (_, snapshot) => startPlugin(this, () => read(snapshot)))
  }

  /** Removes those that this plugin added. */
  removeHooks(name: SheetHookName): void {
    for (const remove of this.#sheetListeners.get(name) ?? []) remove()
  }

  /** Listens to a hook of all sheets; the listener is given the sheet. */
  registerWorkbookHook<Name extends SheetHookName>(
    name: Name,
    listener: SheetHookListener<Name>,
  ): void {
    const { hooks } = this.sheet.getWorkbook()
    hooks.add(name, listener)
    this.#workbookListeners.push(() => hooks.remove(name, listener))
  }

  destroy(): void {
    for (const name of this.#sheetListeners.keys()) this.removeHooks(name)
    for (const remove of this.#workbookListeners) remove()
    this.#sheetListeners.clear()
    this.#workbookListeners.length = 0
    // Somebody may keep the plugin by mistake: the sheet's cells can be freed nevertheless.
    for (const field of Object.keys(this)) Reflect.set(this, field, undefined)
  }
}

/** As `startFeature`, for a plugin of one sheet. When it fails, the sheet loses the plugin. */
export function startPlugin<Plugin extends NamedPlugin, Result>(
  plugin: Plugin | undefined,
  start: (plugin: Plugin) => Result,
): Result | undefined {
  if (!plugin) return undefined
  const { sheet, pluginName } = plugin
  const removePlugin = () => sheet.removePlugin(plugin)
  return startFeature(sheet.getWorkbook(), pluginName, () => start(plugin), removePlugin)
}
