import mitt from 'mitt'
import { dependenciesOf } from '../../../formula/computing.ts'
import type { FormulaItem } from '../../../formula/depend/formula-item.ts'
import { renameSheetInFormula } from '../../../syntax/rewrite-references.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type { CrossRestoreData } from '../../plugin/restore-data.ts'
import { callListener } from '../../plugin/whole-change.ts'
import {
  type ChangeMode,
  recalcCrossReferences,
  recalcUnknownRefs,
  recalcWhenSheetAdded,
} from '../../workbook/cross-references.ts'
import { FLUSH_TYPE } from '../../workbook/flush-type.ts'
import type { SheetTabJson, WorksheetContent } from '../../workbook/snapshot.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import { CommentController, type CommentEvents } from '../comments/comment-controller.ts'
import type { LinkChanges } from '../links/external-workbook.ts'
import { NameController, type NameEvents } from '../names/name-controller.ts'
import { RuleController } from '../protection/rule-controller.ts'
import type { RuleEvents } from '../protection/rule-manager.ts'
import { repairCrossData } from '../sheet/repair-cross-data.ts'
import { copyPivotTable, type PivotTableCopies } from './copy-pivot-table.ts'
import { readWorksheetContent } from './read-worksheet-content.ts'
import { renameSheetInSnapshotText } from './rename-in-snapshot.ts'
import { cleanSheetTitle } from './sheet-title.ts'
import { collectWaitingReferences, findUntouched } from './waiting-references.ts'

/** For each linked workbook what is new of it. */
export type LinkEntries = readonly (readonly [linkId: string, changes: LinkChanges])[]

/** The references that a rename changed beside those to the sheet itself */
export interface RenameTexts {
  /** What named the new title while no sheet had it */
  readonly waiting?: CrossRestoreData | undefined
  /** What named the former title before this sheet had it, and names it again */
  readonly restored?: CrossRestoreData | undefined
}

/** What it takes to bring a deleted sheet back; empty when the one who does that has it already. */
type SavedSheet = [pos?: number, info?: SheetTabJson, content?: WorksheetContent]

type SheetEvents = {
  deleteWorksheet: [id: string, ...saved: SavedSheet]
  undeleteWorksheet: [id: string, pos: number, info: SheetTabJson, content?: WorksheetContent]
  reorderWorksheet: [old: readonly string[], now: readonly string[]]
  renameWorksheet: [id: string, old: string, now: string, texts?: RenameTexts]
  setWorksheetHidden: [id: string, hidden: boolean]
  setWorksheetColor: [id: string, old: string, now: string]
  afterUpdateExternalLinks: [entries: LinkEntries]
  afterRemoveExternalLinks: [linkIds: readonly string[]]
}

/** Each with its arguments. */
export type WorkbookEvents = SheetEvents & NameEvents & CommentEvents & RuleEvents

/**
 * Changes what concerns the workbook as a whole, and announces it so that it can be undone. A change that
 * isn't possible changes nothing, and the result says so.
 */
export class WorkbookController {
  readonly workbook: Workbook
  readonly nameController = new NameController(this)
  readonly commentController = new CommentController(this)
  readonly ruleController = new RuleController(this)
  readonly #events = mitt<WorkbookEvents>()

  constructor(workbook: Workbook) {
    this.workbook = workbook
  }

  init(): void {
    this.nameController.init()
    this.commentController.init()
    this.ruleController.init()
  }

  on<Name extends keyof WorkbookEvents>(
    name: Name,
    handler: (...args: WorkbookEvents[Name]) => void,
  ): void {
    this.#events.on(name, args => callListener(() => handler(...args)))
  }

  emit<Name extends keyof WorkbookEvents>(name: Name, ...args: WorkbookEvents[Name]): void {
    this.#events.emit(name, args)
  }

  createWorksheet(
    sheetId: string,
    pos: number,
    info: SheetTabJson,
    content?: WorksheetContent | null,
  ): boolean {
    if (!this.insertWorksheet(sheetId, pos, info, content)) return false
    this.workbook.setMaxIndex(this.workbook.getMaxIndex() + 1)
    return true
  }

  /** `includeSnapshotData` tells that whoever undoes it has the content already. */
  deleteWorksheet(sheetId: string, includeSnapshotData = false): boolean {
    const { workbook } = this
    const info = workbook.getSheetInfo(sheetId)
    if (!info || workbook.getSheetCount() === 1) return false
    const saved: SavedSheet = includeSnapshotData
      ? []
      : [
          workbook.getSheetPos(sheetId),
          { title: info.name, tabColor: info.color, ...(info.hidden && { hidden: true }) },
          workbook.generateWorksheetContent(sheetId),
        ]
    const sheet = workbook.removeSheet(sheetId)
    if (!sheet) return false
    const { items, conds, units } = dependenciesOf(sheet).getNotMyOwnItems(sheet)
    sheet.destroy()
    this.recalcCrossReferences(items, 'renew')
    for (const cond of conds) cond.notifyUpdate()
    for (const unit of units) unit.notifyDeleteSheet()
    return this.#tell('deleteWorksheet', sheetId, ...saved)
  }

  /** Gives the id of the copy. Formulas that name the original's own cells name those of the copy. */
  dupWorksheet(
    sheetId: string,
    pos: number,
    title: string,
    newId: string,
    pivotTables: PivotTableCopies = [],
  ): string | null {
    const { workbook } = this
    const info = workbook.getSheetInfo(sheetId)
    if (!info) return null
    const snapshot = workbook.getWorksheetSnapshotSync(info.sheet)
    const content = { ws: renameSheetInSnapshotText(snapshot, info.name, title) }
    if (!this.createWorksheet(newId, pos, { title, tabColor: info.color }, content)) return null
    this.#copyNames(sheetId, info.name, newId, title)
    const tables = workbook.getPivotTableManager()
    for (const copy of pivotTables) copyPivotTable(tables, copy, { from: sheetId, to: newId })
    return newId
  }

  /** Another sheet may have taken the title since: then the sheet comes back under a longer one. */
  undeleteWorksheet(
    sheetId: string,
    pos: number,
    info: SheetTabJson,
    content?: WorksheetContent,
  ): boolean {
    if (!info.title) return false
    let { title } = info
    while (this.workbook.getIdByName(title) !== undefined) {
      title += `_conflict_${Math.floor(Date.now() / 1000)}`
    }
    const used =
      content && title !== info.title
        ? { ...content, ws: renameSheetInSnapshotText(content.ws, info.title, title) }
        : content
    if (!this.insertWorksheet(sheetId, pos, { ...info, title }, used)) return false
    // Whoever repeats it has to give the sheet the title that its own formulas name.
    return this.#tell('undeleteWorksheet', sheetId, pos, { ...info, title }, used)
  }

  reorderWorksheet(order: readonly string[]): boolean {
    const old = this.workbook.getOrder()
    if (!Array.isArray(order) || !this.workbook.setOrder(order)) return false
    return this.#tell('reorderWorksheet', old, order)
  }

  /** With `restored` it takes back another rename. */
  renameWorksheet(sheetId: string, title: string, restored?: CrossRestoreData): boolean {
    const { workbook } = this
    const info = workbook.getSheetInfo(sheetId)
    const name = cleanSheetTitle(title)
    // Formulas couldn't tell sheets apart whose names differ in letter case alone.
    const namesake = workbook.getIdByName(name)
    const isTaken = namesake !== undefined && namesake !== sheetId
    if (!info || !name || name === info.name || isTaken) return false
    const oldName = info.name
    const waiting = collectWaitingReferences(workbook, name)
    workbook.rename(sheetId, name)
    this.nameController.onRenameSheet(oldName, name)
    info.sheet.formula?.renameFormulaItems(oldName, name)
    this.recalcWhenSheetAdded(info.sheet)
    if (restored) repairCrossData(workbook, findUntouched(workbook, restored, oldName, name))
    const texts = { waiting, restored }
    this.emit('renameWorksheet', sheetId, oldName, name, ...(waiting || restored ? [texts] : []))
    workbook.notifyDataChange(FLUSH_TYPE.WORKBOOK | FLUSH_TYPE.RULE)
    return true
  }

  setWorksheetHidden(sheetId: string, hidden: boolean): boolean {
    if (this.workbook.getSheetInfo(sheetId)?.hidden === hidden) return true
    if (!this.workbook.setSheetHidden(sheetId, hidden)) return false
    return this.#tell('setWorksheetHidden', sheetId, hidden)
  }

  setWorksheetColor(sheetId: string, color: string): boolean {
    const old = this.workbook.getSheetColor(sheetId) ?? ''
    if (!this.workbook.setSheetColor(sheetId, color)) return false
    return this.#tell('setWorksheetColor', sheetId, old, color)
  }

  /** Refuses an id or, in any letter case, a title that another sheet has. */
  insertWorksheet(
    sheetId: string,
    pos: number,
    info: SheetTabJson,
    content?: WorksheetContent | null,
  ): boolean {
    const { workbook } = this
    const isTaken = workbook.hasSheet(sheetId) || workbook.getIdByName(info.title) !== undefined
    if (isTaken) return false
    const snapshot = content
      ? readWorksheetContent(content, info.title, workbook.getStyleManager())
      : {}
    const sheet = snapshot && workbook.createSheet({ sheetId, snapshot }, pos, info)
    if (!sheet) return false
    workbook.getPivotTableManager().fillSheetMeta?.(sheetId)
    workbook.notifyDataChange(FLUSH_TYPE.WORKBOOK)
    return true
  }

  recalcWhenSheetAdded(sheet: Sheet): void {
    recalcWhenSheetAdded(sheet)
  }

  recalcUnknownRefs(sheet: Sheet): boolean {
    return recalcUnknownRefs(this.workbook, sheet)
  }

  recalcCrossReferences(items: readonly FormulaItem[], mode: ChangeMode): void {
    recalcCrossReferences(items, mode)
  }

  updateExternalLinks(entries: LinkEntries): void {
    const links = this.workbook.getExternalManager()
    for (const [linkId, changes] of entries) links.updateExternal(linkId, changes)
    this.emit('afterUpdateExternalLinks', entries)
  }

  removeExternalLinks(linkIds: readonly string[]): void {
    this.workbook.getExternalManager().removeExternal(linkIds)
    this.emit('afterRemoveExternalLinks', linkIds)
  }

  /** Emits the event and has the tabs drawn anew. True, as the result of the change that was made. */
  #tell<Name extends keyof WorkbookEvents>(name: Name, ...args: WorkbookEvents[Name]): true {
    this.emit(name, ...args)
    this.workbook.notifyDataChange(FLUSH_TYPE.WORKBOOK)
    return true
  }

  /** Copies the names that belong to the sheet. */
  #copyNames(sheetId: string, oldTitle: string, newId: string, title: string): void {
    for (const { name, value, scope } of this.workbook.getNameManager().list()) {
      if (scope !== sheetId) continue
      this.nameController.create(name, renameSheetInFormula(value, oldTitle, title), newId)
    }
  }
}
