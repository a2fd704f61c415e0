/*
 * Opens a test pivot table and puts a `WorkbookAction` on top of it, with a faked user interface
 * and a list that collects finished actions. Tests make their edits through the returned `action`
 * and undo or redo them through `doneActions` and the data bridge. The small `Edit` functions at
 * the end can be chained.
 */
import { vi } from 'vitest'
import type { PivotValue } from '../../../../pivot/pivot-json.ts'
import type { TestTable } from '../../../../pivot/testing/create-pivot-table.ts'
import { openPivotTable, sales } from '../../../pivot/testing/open-pivot-table.ts'
import type { Action } from '../../../undo/action.ts'
import type { Transport } from '../../action-options.ts'
import type { EditingUIBridge } from '../../edit-context.ts'
import { WorkbookAction } from '../../workbook-action.ts'

interface Settings {
  readonly table?: TestTable
  readonly rows?: typeof sales
  /**
   * Spread over the fakes last, so an answer given here replaces the default one.
   */
  readonly answers?: Partial<EditingUIBridge>
  readonly transport?: Transport
}

/** A pivot table from A11 on, and what somebody has who edits it. The person says yes to everything. */
export async function editPivotTable({
  table = { row: ['Region'], data: ['Sales'] },
  rows = sales,
  answers,
  transport,
}: Settings = {}) {
  const opened = await openPivotTable(table, rows)
  const dataBridge = opened.bridge
  const doneActions: Action[] = []
  const uiBridge = {
    getUserInfo: () => ({ uid: 1, gids: [], canOrganize: true }),
    // Texts come out as their keys, so expectations don't depend on a language.
    getString: (section: string, key: string) => `${section}.${key}`,
    onAlert: vi.fn(async () => {}),
    onConfirm: vi.fn(async () => true),
    onActionDone: vi.fn(),
    onLockUI: vi.fn(),
    onReleaseUI: vi.fn(),
    ...answers,
  } as unknown as EditingUIBridge
  // The same array goes to the action and to the test, which therefore sees each action as it is
  // done.
  const undoRedo = { doneActions, done: (one: Action) => doneActions.push(one) }
  const action = new WorkbookAction({
    dataBridge,
    uiBridge,
    undoRedo,
    transport: transport ?? null,
  })
  return { ...opened, action, doneActions, uiBridge }
}

export type EditedTable = Awaited<ReturnType<typeof editPivotTable>>

export type Edit = (opened: EditedTable) => Promise<unknown>

export const inTurn =
  (...steps: readonly Edit[]): Edit =>
  async opened => {
    // Each step waits for the one before, as it builds on the state that one left.
    for (const step of steps) await step(opened)
  }

export const text = (value: string): PivotValue => ({ type: 'string', value })

export const toColumns: Edit = ({ action }) =>
  action.movePivotAxisFieldCommand('table', 'Product', 'col', 0)
export const addMax: Edit = ({ action }) =>
  action.insertPivotDataFieldCommand('table', 'Sales', 1, { id: 'max', aggregation: 'max' })
