/*
 * Checks that commands can be undone, redone and taken back after a failure, by comparing saves of
 * the workbook from before and after. The `commands` table feeds both the test of single commands
 * and the random rows of them, while `followed` feeds the test that lets one hook after another
 * fail. Tests that need a workbook open their own, so only the tables are shared, and commands
 * from them are cloned before they run. Other tests cover who is told of a change, errors thrown
 * by listeners, and the decoding of short style names.
 */
import { afterEach, expect, it, vi } from 'vitest'
import * as cells from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createCompoundCommand } from '../commands/command-record.ts'
import { decodeCommand } from '../commands/decode-command.ts'
import * as filters from '../commands/filter-commands.ts'
import * as lines from '../commands/line-commands.ts'
import * as rules from '../commands/rule-commands.ts'
import * as names from '../commands/workbook-commands.ts'
import * as sheets from '../commands/worksheet-commands.ts'
import { createBridge, save } from '../testing/editable-workbook.ts'
import { openFullWorkbook, saveAll } from '../testing/full-workbook.ts'
import type { Action } from '../undo/action.ts'

// Some tests silence `console.error` or `window.reportError`. Left in place, those mocks would
// also swallow what later tests report.
afterEach(() => vi.restoreAllMocks())

const id = 'sh_1'
const range = [1, 1, 2, 2] as const
const rule = { type: 'range', range: 'B2', sheetId: id, creator: 1, acl: null, description: '' }

/**
 * Each entry has to change the workbook that `createBridge` gives, or the first test fails for it.
 * In the random test the same entries meet a workbook that others have already changed. The
 * compound entry has parts that build on each other: it merges [1, 1, 2, 2] and [5, 5, 6, 6], then
 * unmerges what overlaps [0, 0, 3, 3], which touches only the first.
 */
const commands: readonly CommandRecord[] = [
  cells.createSortCommand(id, [2, 0, 1], [1, 1, 3, 4]),
  cells.createMoveRangeCommand(id, [0, 0, 1, 1], [1, 1, 2, 2]),
  lines.createMoveCommand(id, 'row', 1, 2, 3, false),
  lines.createMoveCommand(id, 'col', 0, 1, 2, true),
  cells.createValueCommand(id, [
    [0, 0, '12%'],
    [1, 1, '=C3'],
  ]),
  cells.createNoteCommand(id, [[0, 0, 'Note']]),
  cells.createFormatCommand(id, [[0, 0, '0.00']]),
  cells.createStyleCommand(id, 'Font', [[0, 0, { bold: true }]]),
  cells.createStyleCommand(id, 'Border', [[2, 2, { top: '#00FF00' }]]),
  cells.createDimensionStyleCommand(id, 'row', 'Fill', [[2, { bg: 'FFEE00' }]]),
  cells.createDimensionStyleCommand(id, 'col', 'QuotePrefix', [[4, true]]),
  cells.createGlobalStyleCommand(id, 'Font', { italic: true }),
  cells.createMergeCommand(id, true, range),
  createCompoundCommand([
    cells.createMergeCommand(id, true, range),
    cells.createMergeCommand(id, true, [5, 5, 6, 6]),
    cells.createUnmergeOverlapsCommand(id, [0, 0, 3, 3]),
  ]),
  cells.createClearRangeDataCommand(id, range),
  cells.createMoveFormulaRangeCommand(id, [0, 0, 1, 1], id, [4, 4, 5, 5]),
  cells.createRemoveFormulaRangeCommand(id, [0, 0, 0, 0]),
  lines.createResizeRowCommand(id, 1, 3, 40),
  lines.createResizeColumnCommand(id, 1, 3, [40, 50, 60]),
  lines.createInsertRowColCommand(id, 'row', 2, 2, 1),
  lines.createRemoveRowColCommand(id, 'row', 1, 2),
  lines.createRemoveRowColCommand(id, 'col', 0, 3),
  lines.createFixRowCommand(id, 2),
  lines.createHiddenCommand(id, true, 'row', 2, 3),
  lines.createGroupCommand(id, 'col', 1, 2),
  lines.createUpdateGroupCommand(id, 'row', 1, [1, 2, 1]),
  lines.createSetWorksheetRtlCommand(id, true),
  filters.createCreateFilterCommand(id, 'f', [0, 0, 5, 3]),
  rules.createCreateValidationCommand(id, { validId: 'v', type: 'number', op: '>', f1: '3' }, 'B2'),
  names.createCreateDefineCommand('total', 'SUM(One!$A$1:$A$3)'),
  names.createCreateRuleCommand({ ...rule, ruleId: 'r' }),
  sheets.createRenameWorksheetCommand(id, 'Renamed'),
  sheets.createSetWorksheetHiddenCommand(id, true),
  sheets.createSetWorksheetColorCommand(id, 'FF0000'),
  sheets.createReorderWorksheetCommand(['sh_2', id]),
  sheets.createDeleteWorksheetCommand('sh_2'),
]

it.each(commands.map(command => [command.cmd, command] as const))(
  'runs "%s", undoes it and does it again',
  async (_, command) => {
    const bridge = createBridge()
    const workbook = bridge.getWorkbook()
    const before = save(workbook)
    // The clone keeps the shared table intact, should running a command alter its record.
    const action = await bridge.execCommand(structuredClone(command))
    const after = save(workbook)
    // Without this, a command that does nothing would pass all the checks that follow.
    expect(after).not.toEqual(before)
    // Running an undo command gives an action too, which is kept to undo the undo at the end.
    const undone = await bridge.execCommand(action!.getUndoCommand())
    expect(save(workbook)).toEqual(before)
    await bridge.execCommand(action!.getRedoCommand())
    expect(save(workbook)).toEqual(after)
    await bridge.execCommand(action!.getUndoCommand())
    // The workbook is back at `before`, the state in which the first undo left it, so undoing that
    // undo has to lead to `after`.
    await bridge.execCommand(undone!.getUndoCommand())
    expect(save(workbook)).toEqual(after)
  },
)

it('tells each listener of a change, and whether it was made here, until it is taken off', async () => {
  const bridge = createBridge()
  const told: unknown[][] = []
  const listeners = ['first', 'second'].map(name => (...args: unknown[]) => {
    told.push([name, ...args])
  })
  for (const listener of listeners) bridge.events.on('afterCommand', listener)
  const command = cells.createValueCommand(id, [[0, 0, 1]])
  await bridge.execRemoteCommand(command)
  // Two listeners and two changes would make four entries; taking the first listener off in
  // between leaves three.
  bridge.events.off('afterCommand', listeners[0]!)
  const action = await bridge.execCommand(cells.createValueCommand(id, [[0, 0, 2]]))
  // A change from elsewhere is told as the very command with false, one made here as the action's
  // data with true. The order counts as well: listeners hear in the order they were added.
  expect(told).toEqual([
    ['first', command, false],
    ['second', command, false],
    ['second', action!.toData(), true],
  ])
})

it('takes back what a failing command has done, and tells nobody', async () => {
  const bridge = createBridge()
  const told: unknown[] = []
  bridge.events.on('afterCommand', record => told.push(record))
  const before = save(bridge.getWorkbook())
  // The cast gets null past the type check, so that the command fails only when it runs.
  const broken = { cmd: 'value', id, changes: null as unknown as [] } as const
  // The row removal comes first, so there is something to take back by the time the broken part
  // throws.
  const command = createCompoundCommand([lines.createRemoveRowColCommand(id, 'row', 1, 2), broken])
  await expect(bridge.execCommand(command)).rejects.toThrow(TypeError)
  expect([save(bridge.getWorkbook()), told]).toEqual([before, []])
  // An empty list of changes and an unknown sheet are no failures: the promise resolves, but
  // without an action, so callers must allow for undefined.
  expect(await bridge.execCommand(cells.createValueCommand(id, []))).toBeUndefined()
  expect(await bridge.execCommand(cells.createValueCommand('gone', [[0, 0, 1]]))).toBeUndefined()
})

/** What much else in a sheet follows */
const followed: readonly CommandRecord[] = [
  cells.createSortCommand(id, [2, 0, 1], [1, 1, 3, 4]),
  cells.createMoveRangeCommand(id, [0, 0, 2, 3], [4, 1, 6, 4], true),
  cells.createClearRangeRelatedCommand(id, [1, 1, 6, 6], true),
  lines.createMoveCommand(id, 'col', 0, 1, 2, true),
  lines.createInsertRowColCommand(id, 'row', 2, 2, 1),
  lines.createRemoveRowColCommand(id, 'row', 1, 2),
  sheets.createRenameWorksheetCommand(id, 'Renamed'),
  sheets.createDeleteWorksheetCommand('sh_2'),
]

it.each(followed.map(command => [command.cmd, command] as const))(
  'takes the whole of "%s" back when somebody who listens fails on the way',
  async (_, command) => {
    const { workbook, dataBridge } = await openFullWorkbook()
    const before = saveAll(workbook)
    // The spy has no replacement, so the hooks still run and it only records their calls.
    const hooks = vi.spyOn(workbook.hooks, 'runWithArgs')
    const action = await dataBridge.execCommand(structuredClone(command))
    // The names come from a real run, so a hook that is added to a command later is covered
    // without a list to keep. They are gathered before the undo, whose own hooks would otherwise
    // be mixed in.
    const names = new Set(hooks.mock.calls.map(([, name]) => name))
    // Brings the workbook back to `before`, where each turn of the loop has to start. After that,
    // the taking back under test does the same for the next turn.
    await dataBridge.execCommand(action!.getUndoCommand())

    const fail = () => {
      throw new Error('I failed')
    }
    vi.spyOn(console, 'error').mockReturnValue()
    for (const name of names) {
      workbook.hooks.add(name, fail)
      await expect(dataBridge.execCommand(structuredClone(command))).rejects.toThrow('I failed')
      // Removed before the next name is tried, so that one hook at a time fails. The name passed
      // to `expect` tells which one left something behind.
      workbook.hooks.remove(name, fail)
      expect(saveAll(workbook), name).toEqual(before)
    }
  },
)

it('takes all back when somebody fails who listens to the whole workbook', async () => {
  const { workbook, dataBridge } = await openFullWorkbook()
  const before = saveAll(workbook)
  vi.spyOn(console, 'error').mockReturnValue()
  workbook.getController().on('afterUpdateDefinedName', () => {
    throw new Error('I failed')
  })
  const command = lines.createInsertRowColCommand(id, 'row', 2, 2, 1)
  // The rejection also shows that inserting rows reaches this event; if it didn't, the command
  // would simply succeed.
  await expect(dataBridge.execCommand(command)).rejects.toThrow('I failed')
  expect(saveAll(workbook)).toEqual(before)
})

// The listener starts a second command while the first is running. With proper changes, undoing
// the first must undo both; with null the second throws, and the first has to fail with it and
// leave nothing.
it.each([
  ['undone', [[9, 0, 'Followed']]],
  ['taken back', null as unknown as []],
] as const)('has what those run who listen to a command %s with it', async (way, changes) => {
  const { workbook, dataBridge } = await openFullWorkbook()
  const before = saveAll(workbook)
  vi.spyOn(console, 'error').mockReturnValue()
  const follow = () => {
    // The listener takes itself off before anything else, so it starts just one command however
    // often the hook runs.
    workbook.hooks.remove('afterCreateRow', follow)
    // Not awaited, as the error is expected to come out of the outer command. The cell is on
    // another sheet than the inserted rows, so the undo has to reach beyond the first sheet.
    void dataBridge.execCommand({ cmd: 'value', id: 'sh_2', changes })
  }
  workbook.hooks.add('afterCreateRow', follow)
  const running = dataBridge.execCommand(lines.createInsertRowColCommand(id, 'row', 2, 2, 1))
  if (way === 'taken back') await expect(running).rejects.toThrow(TypeError)
  else await dataBridge.execCommand((await running)!.getUndoCommand())
  expect(saveAll(workbook)).toEqual(before)
})

it('can undo what somebody has failed to hear of', async () => {
  const bridge = createBridge()
  const before = save(bridge.getWorkbook())
  const report = vi.spyOn(window, 'reportError').mockReturnValue()
  bridge.events.on('afterCommand', () => {
    throw new Error('I failed')
  })
  const action = await bridge.execCommand(lines.createInsertRowColCommand(id, 'row', 2, 2, 1))
  await bridge.execCommand(action!.getUndoCommand())
  expect(save(bridge.getWorkbook())).toEqual(before)
  // Once for the command and once for its undo, as the listener fails both times.
  expect(report).toHaveBeenCalledTimes(2)
})

it("makes somebody else's change, whoever fails to hear of it", async () => {
  const bridge = createBridge()
  const report = vi.spyOn(window, 'reportError').mockReturnValue()
  bridge.events.on('afterCommand', () => {
    throw new Error('I failed')
  })
  // This must not reject: the listener's error goes to `reportError`, and the change stands.
  await bridge.execRemoteCommand(lines.createInsertRowColCommand(id, 'row', 2, 2, 1))
  expect(report).toHaveBeenCalledOnce()
})

it('reads styles that are written with short names, at every depth', () => {
  const font = cells.createStyleCommand(id, 'Font', [
    [0, 0, { b: true, zz: 1 }],
    [1, 0, null],
  ])
  // The short form lists the sides as top, right, bottom, left, so the null in third place becomes
  // `bottom: null` and is not dropped.
  const border = cells.createStyleCommand(id, 'Border', [[0, 0, ['a', 'b', null, 'd']]])
  // The font command lies two compounds deep and the border one deep, so decoding has to descend
  // through both.
  const command = createCompoundCommand([createCompoundCommand([font]), border])
  const longFont = [
    [0, 0, { bold: true }],
    [1, 0, null],
  ]
  const sides = { top: 'a', right: 'b', bottom: null, left: 'd' }
  expect(decodeCommand(structuredClone(command))).toMatchObject({
    actions: [{ actions: [{ changes: longFont }] }, { changes: [[0, 0, sides]] }],
  })
})

/** The same numbers between 0 and 1 in every run */
function* createRandom(seed: number): Generator<number, never> {
  // The yield stands in the update part, so the seed itself is never given out. For seed 1 the
  // state becomes 1103515245 + 12345 = 1103527590, which gives about 0.5139. Larger products are
  // rounded, but equally in every run, and the remainder stays below 2 ** 31, so the result stays
  // below 1.
  for (let state = seed; ; yield state / 2 ** 31) state = (state * 1103515245 + 12345) % 2 ** 31
}

it.each([1, 2, 3])('undoes and redoes a row of commands that follow no plan: %d', async seed => {
  const bridge = createBridge()
  const workbook = bridge.getWorkbook()
  const random = createRandom(seed)
  const steps: { readonly action: Action; readonly before: unknown; readonly after: unknown }[] = []
  for (let step = 0; step < 12; step++) {
    // For seed 1 the first index is floor(0.5139 * 36) = 18, the resizing of columns. `never` as
    // the generator's return type makes `value` a plain number.
    const command = commands[Math.floor(random.next().value * commands.length)]!
    const before = save(workbook)
    const action = await bridge.execCommand(structuredClone(command))
    // A command that finds nothing to do in the present state gives no action and is left out, so
    // there may be fewer than 12 steps.
    if (action) steps.push({ action, before, after: save(workbook) })
  }
  // Last step first, as each undo fits only the state that its own command left behind. The
  // redoing below goes forwards for the same reason.
  for (const { action, before } of steps.toReversed()) {
    await bridge.execCommand(action.getUndoCommand())
    expect(save(workbook), action.constructor.name).toEqual(before)
  }
  for (const { action, after } of steps) {
    await bridge.execCommand(action.getRedoCommand())
    expect(save(workbook), action.constructor.name).toEqual(after)
  }
})
