import type { SheetHookListener, SheetHookName } from '../../model/plugin/sheet-hooks.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { Action } from './action.ts'
import { CompoundedAction } from './action-list.ts'
import { ChangeAction } from './cell-actions.ts'
import { CreateColumnAction, CreateRowAction } from './line-actions.ts'
import { recordedEvents } from './recorded-events.ts'
import { type RecordedHooks, recordedHooks } from './recorded-hooks.ts'

type Cells = readonly (readonly [row: number, col: number, ...unknown[]])[]

/**
 * Makes one action of all that a command does to a workbook, from its hooks and events alone. Notes what
 * changes while it is asked to, and only then.
 */
export class ActionAccumulator {
  readonly #workbook: Workbook
  #actions: Action[] = []
  #isRecording = false

  constructor(workbook: Workbook) {
    this.#workbook = workbook
    for (const hook of Object.keys(recordedHooks) as SheetHookName[]) this.#listen(hook)
    const controller = workbook.getController()
    for (const [name, record] of Object.entries(recordedEvents)) {
      controller.on(name as keyof typeof recordedEvents, (...args) =>
        this.#record(() => (record as (...args: unknown[]) => Action)(...args)),
      )
    }
    workbook.getPivotTableManager().events?.on('afterPivotCommand', action => {
      this.#record(() => (action instanceof Action ? action : undefined))
    })
  }

  get isRecording(): boolean {
    return this.#isRecording
  }

  /**
   * What `run` has changed, as one action; nothing where nothing did. When it throws, the recording goes on
   * until `clear`, so that the caller can fetch what was done until then.
   */
  accumulate(run: () => void): Action | undefined {
    this.#actions = []
    this.#isRecording = true
    run()
    this.#isRecording = false
    const actions = this.#actions
    for (const action of actions) this.#addNumberFormats(action)
    return actions.length > 1 ? new CompoundedAction(actions) : actions[0]
  }

  /** What a command has done until it failed, and what is therefore to be undone */
  getUndoneActions(): readonly Action[] {
    return this.#actions
  }

  clear(): void {
    this.#actions = []
    this.#isRecording = false
  }

  #listen<Name extends SheetHookName>(hook: Name): void {
    const record: RecordedHooks[Name] = recordedHooks[hook]
    const listener: SheetHookListener<Name> = (sheet, ...args) =>
      this.#record(() => record?.(sheet, ...args))
    this.#workbook.hooks.add(hook, listener)
  }

  #record(create: () => Action | undefined): void {
    const action = this.#isRecording ? create() : undefined
    if (action) this.#actions.push(action)
  }

  /**
   * Other people who have the workbook open get new values with their number formats, to show them before they know the
   * formats of this workbook.
   */
  #addNumberFormats(action: Action): void {
    if (action instanceof ChangeAction) {
      const [sheetId, changes, nfRefs, nfs] = action.args
      this.#fillNumberFormats(sheetId, changes, nfRefs, nfs)
    } else if (action instanceof CreateRowAction || action instanceof CreateColumnAction) {
      const [sheetId, , , , data] = action.args
      const { changes, nfRefs, nfs } = (data ?? {}) as Partial<RestoredValues>
      if (changes && nfRefs && nfs) this.#fillNumberFormats(sheetId, changes, nfRefs, nfs)
    }
  }

  /**
   * Fills the two lists of an action, which are empty until the whole command is done. `nfs` gets the codes of the
   * formats, `nfRefs` for each cell the place of its code, counted from 1, or 0 for the default.
   */
  #fillNumberFormats(sheetId: string, changes: Cells, nfRefs: number[], nfs: string[]): void {
    const sheet = this.#workbook.getSheetById(sheetId)
    if (!sheet) return
    nfRefs.length = 0
    nfs.length = 0
    const places = new Map<string, number>()
    let lastStyle: object | undefined
    let place = 0
    for (const [row, col] of changes) {
      const style = sheet.getComputedCellStyle(row, col)
      // Neighbours mostly look alike.
      if (style !== lastStyle) {
        const format = style.getNumberFormat()
        const code = format.fc ?? ''
        place = format.isDefault() ? 0 : (places.get(code) ?? nfs.push(code))
        if (place > 0) places.set(code, place)
        lastStyle = style
      }
      nfRefs.push(place)
    }
  }
}

/** The part of `RestoreData` that `collectRemovedBlock` makes of the cells' values */
interface RestoredValues {
  readonly changes: Cells
  readonly nfRefs: number[]
  readonly nfs: string[]
}
