/*
 * Checks in which order hook handlers run, when they are dropped, and what happens when they
 * change the lists during a run. Most tests use a bare registry with a plain object as the
 * context, and handlers that write their name into a shared list. The last one goes through a real
 * sheet and plugin instead.
 */
import { expect, it } from 'vitest'
import { createSheet } from '../workbook/testing/create-workbook.ts'
import { GlobalHookRegistry } from './hook-registry.ts'
import { SheetPlugin } from './sheet-plugin.ts'

function setUp() {
  const hooks = new GlobalHookRegistry<object, { change: []; other: [] }>()
  const sheet = {}
  const calls: string[] = []
  const log = (name: string) => () => {
    calls.push(name)
  }
  const run = () => {
    // The same array serves each run, so a result that must outlive the next run has to be copied.
    calls.length = 0
    hooks.run(sheet, 'change')
    return calls
  }
  return { hooks, sheet, log, run }
}

it("runs the sheet's own handlers first, each once and in the order of registration", () => {
  const { hooks, sheet, log, run } = setUp()
  const first = log('first')
  hooks.add('change', log('common'))
  hooks.add('change', first, sheet)
  hooks.add('change', log('second'), sheet)
  hooks.add('change', first, sheet)
  expect(run()).toEqual(['first', 'second', 'common'])
  hooks.remove('change', first, sheet)
  expect(run()).toEqual(['second', 'common'])
  hooks.removeContext(sheet)
  expect(run()).toEqual(['common'])
})

it('drops a handler that is meant for one run wherever it is registered', () => {
  const { hooks, sheet, log, run } = setUp()
  const once = log('once')
  hooks.add('change', once, sheet)
  hooks.add('change', once)
  // This marks the function itself, not just this registration, so the two plain additions above
  // are also dropped after their run. The one for `other` stays, as that hook has not run.
  hooks.once('other', once, sheet)
  expect(run()).toEqual(['once', 'once'])
  expect(run()).toEqual([])
  expect(hooks.has('other', sheet)).toBe(true)
})

it('keeps a handler for one run that joins during another', () => {
  const { hooks, sheet, log, run } = setUp()
  const again = log('again')
  hooks.once('change', () => hooks.once('change', again, sheet), sheet)
  // The first run only registers `again`, since a run walks the list that it began with. Clearing
  // out the finished handler must then keep the newcomer for run two.
  expect([1, 2, 3].map(() => [...run()])).toEqual([[], ['again'], []])
})

it('lets handlers join and leave during a run', () => {
  const { hooks, sheet, log, run } = setUp()
  const late = log('late')
  const adding = () => {
    hooks.add('change', late, sheet)
    hooks.add('change', log('common'))
    hooks.remove('change', adding, sheet)
    // `left` was in the list when the run began, but is skipped because it is gone before its
    // turn. `late` has to wait for the next run, while `common` still joins this one: the common
    // list is read after the sheet's own handlers are through.
    hooks.remove('change', left, sheet)
  }
  const left = log('left')
  hooks.add('change', adding, sheet)
  hooks.add('change', left, sheet)
  expect(run()).toEqual(['common'])
  expect(run()).toEqual(['late', 'common'])
})

it('tells plugins of the life of their sheet and forgets them with it', () => {
  const events: string[] = []
  class Listener extends SheetPlugin {
    constructor(sheet: SheetPlugin['sheet']) {
      super(sheet, 'orliSort')
    }

    override enablePlugin() {
      // The sheet has no id yet at this point, hence the empty quotes expected below; the `init`
      // hook is the first here to see it.
      events.push(`enabled in "${this.sheet.sheetId}"`)
      this.addHook('init', ({ sheetId }) => events.push(`cells of ${sheetId}`))
      this.addHook('afterInit', (_, { cfs }) => {
        events.push(`${cfs!.length} formats`)
      })
      // Two handlers, so that forgetting only one of them would show at the end.
      for (const event of ['grouped', 'grouped too']) {
        this.registerWorkbookHook('afterGroup', () => events.push(event))
      }
    }
  }
  const sheet = createSheet({ cfs: null }, [Listener])
  const { hooks } = sheet.getWorkbook()
  expect(events).toEqual(['enabled in ""', 'cells of sh_1', '0 formats'])
  sheet.destroy()
  // Without a context, `has` asks for the handlers common to all sheets.
  expect([hooks.has('init', sheet), hooks.has('afterGroup')]).toEqual([false, false])
})
