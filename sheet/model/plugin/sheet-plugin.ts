import { pushTo } from '#common/push-to.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { HookHandler } from './hook-registry.ts'

/** What a sheet makes of each class in the workbook's list. */
export type SheetPluginClass = new (sheet: Sheet) => SheetPlugin

/** A feature of one sheet. It lives from the sheet's hooks, and is found by its name. */
export class SheetPlugin {
  readonly sheet: Sheet
  readonly pluginName: string

  private readonly sheetHandlers = new Map<string, HookHandler<Sheet>[]>()
  private readonly workbookHandlers = new Map<string, HookHandler<Sheet>>()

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

  addHook(name: string, handler: HookHandler<Sheet>): void {
    this.sheet.addHook(name, handler)
    pushTo(this.sheetHandlers, name, handler)
  }

  /** Removes those that this plugin added. */
  removeHooks(name: string): void {
    for (const handler of this.sheetHandlers.get(name) ?? []) this.sheet.removeHook(name, handler)
  }

  /** Hears a hook of every sheet; the handler is told which. One for each name. */
  registerWorkbookHook(name: string, handler: HookHandler<Sheet>): void {
    this.sheet.getWorkbook().hooks.add(name, handler)
    this.workbookHandlers.set(name, handler)
  }

  /** Nothing may be asked of the plugin afterwards. */
  destroy(): void {
    for (const name of this.sheetHandlers.keys()) this.removeHooks(name)
    const { hooks } = this.sheet.getWorkbook()
    for (const [name, handler] of this.workbookHandlers) hooks.remove(name, handler)
    // What outlives its sheet by mistake shall not keep the cells alive.
    for (const field of Object.keys(this)) Reflect.set(this, field, undefined)
  }
}
