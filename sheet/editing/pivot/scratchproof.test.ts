// @ts-nocheck
import { expect, it, vi } from 'vitest'
import * as c from '../commands/pivot-commands.ts'
import { createValueCommand } from '../commands/cell-commands.ts'
import { createInsertRowColCommand, createMoveCommand, createRemoveRowColCommand } from '../commands/line-commands.ts'
import { openPivotTable, sales } from './testing/open-pivot-table.ts'

// Runs random commands on a pivot table for about 40 seconds. A round opens a new workbook and
// takes up to 12 steps; a step builds a record, predicts its result, runs it, undoes it and redoes
// it, comparing the state in between. Differences don't fail the test: they are collected in
// `problems` and printed at the end. An error thrown outside the `try` blocks does fail it, as
// does running past 100 seconds.
it('random', async () => {
  let seed = 99
  // A repeatable generator: the first call turns 99 into 4778829, so `rnd(2)` gives 1. The product
  // stays below 2 ** 53, so no digits get lost. The sequence is the same in every run, but how
  // many rounds fit in the time is not.
  const rnd = n => { seed = (seed * 48271) % 2147483647; return seed % n }
  const pick = list => list[rnd(list.length)]
  const problems = new Map()
  // Counts by kind of problem and keeps the detail of the first case alone, so a frequent problem
  // doesn't flood the output.
  const note = (what, detail) => { const p = problems.get(what) ?? { n: 0, detail }; p.n++; problems.set(what, p) }
  const start = performance.now()
  let ran = 0, refused = 0
  // The added rows bring in a new region, a repeated item, one date twice and a missing region.
  const rows = [...sales, ['South', 'a', new Date('2021-07-01'), 8], ['East', 'c', new Date('2022-01-01'), 31], [null, 'c', new Date('2022-01-01'), 2]]
  // The clock is read between rounds, so a round that has begun is finished even when the time is
  // up.
  for (let round = 0; performance.now() - start < 40000; round++) {
    const { manager, run, show, bridge } = await openPivotTable({ row: ['Region'], col: rnd(2) ? ['Product'] : [], data: ['Sales'] }, rows)
    for (let step = 0; step < 12; step++) {
      // Looked up again at every step, because a command may put another object in the place of
      // the table.
      const table = manager.getTableById('table')
      const fields = table.pivotFields
      const f = pick(fields)
      const items = f.items.map(({ type, value }) => ({ type, value }))
      const axes = ['row', 'col', 'page', null]
      // Functions, so that the random arguments are drawn, and the data fields looked up, when one
      // is called. They give null where the table lacks the data field they need. The two strings
      // stand for grouping by hand, whose changes must first be awaited from the bridge.
      const make = [
        () => c.movePivotAxisFieldCommand('table', pick([...fields.map(x => x.id), 'values_field']), pick(axes), rnd(5) - 1),
        () => c.movePivotAxisFieldCommand('table', f.id, pick(['row', 'col']), rnd(5) - 1),
        () => c.insertPivotDataFieldCommand('table', f.id, rnd(4) - 1, rnd(2) ? undefined : { aggregation: pick(['sum', 'max', 'countA', 'var']) }),
        () => table.dataFields.length ? c.removePivotDataFieldCommand('table', pick(table.dataFields).id) : null,
        () => table.dataFields.length ? c.movePivotDataFieldCommand('table', pick(table.dataFields).id, rnd(3)) : null,
        () => table.dataFields.length ? c.setPivotDataFieldAttrCommand('table', pick(table.dataFields).id, [[pick(['aggregation']), pick(['min', 'sum', 'avg'])]]) : null,
        () => table.dataFields.length ? c.setPivotDataFieldAttrCommand('table', pick(table.dataFields).id, [['name', 'N' + rnd(99)], ['autoName', false]]) : null,
        () => items.length ? c.setPivotFieldItemAttrCommand('table', f.id, pick(['folded', 'hidden']), [[pick(items), !!rnd(3)]]) : null,
        () => items.length ? c.setPivotFieldItemAttrCommand('table', f.id, 'order', [[pick(items), rnd(items.length)]]) : null,
        () => items.length ? c.setPivotFieldItemAttrCommand('table', f.id, 'caption', [[pick(items), 'c' + rnd(9)]]) : null,
        () => c.setPivotFieldAttrCommand('table', f.id, [pick([['subtotals', pick(['none', 'default', ['sum', 'max']])], ['sorting', { type: pick(['asc', 'desc']), fieldId: pick([null, ...table.dataFields.map(d => d.id)]) }], ['name', 'F' + rnd(99)], ['filter', { type: 'custom', operator: ['greaterThan'], value: [10] }]])]),
        () => c.setPivotFieldNumberGroupCommand('table', 'Sales', rnd(3) ? { interval: 5 + rnd(20) } : null),
        () => c.setPivotFieldDatetimeGroupCommand('table', 'Day', rnd(4) ? { years: !!rnd(2), quarters: !!rnd(2), months: !!rnd(2) } : null, rnd(2) ? { default: { axis: pick(['row', 'col']), position: 0 } } : {}),
        () => c.setPivotTableCaptionCommand('table', pick(['rowHeader', 'values', 'grandTotal']), 'C' + rnd(9)),
        () => c.movePivotTableCommand('table', pick(['sh_1', 'sh_2']), { row: rnd(20), col: rnd(4) }),
        'group', 'ungroup',
      ]
      let kind = pick(make)
      // 0 joins the record with others, 1 edits the data and updates the table instead, 2 swaps in
      // a change of rows or columns one time in three, and 3 leaves the record as it is.
      const mode = rnd(4)
      let record
      if (kind === 'group' || kind === 'ungroup') {
        if (!items.length) continue
        // One or two items of the same field; the same item may be drawn twice.
        const sel = Array.from({ length: 1 + rnd(2) }, () => [f.id, pick(items)])
        if (kind === 'group') {
          const g = await bridge.getManualGroupChanges('table', sel)
          if (!g) continue
          record = c.groupPivotFieldItemsCommand('table', [{ fieldId: g.fieldId, childFieldIds: [g.childFieldId], changes: g.changes }])
        } else {
          const g = await bridge.getManualUngroupChanges('table', sel)
          if (!g?.length) continue
          record = c.ungroupPivotFieldItemsCommand('table', g)
        }
      } else record = kind()
      if (!record) continue
      if (mode === 0) {
        // Up to two more records, without the strings and nulls. They are built from the table as
        // it is now, so an earlier record of the compound may make a later one impossible.
        const others = [pick(make), pick(make)].flatMap(m => typeof m === 'string' ? [] : m() ?? [])
        record = c.createPivotCompoundCommand([record, ...others])
      }
      if (mode === 1) {
        // Row 0 holds the headers, so 1 to 6 hits the data. The values fit their column: numbers
        // for sales, day numbers from 43000 to 44999 for dates, and otherwise texts, among them
        // 'EAST', which differs from 'East' in case alone, and a formula that gives an error.
        const col = rnd(4), row = 1 + rnd(6)
        const value = col === 3 ? rnd(60) : col === 2 ? 43000 + rnd(2000) : pick(['East', 'EAST', 'Mars', 'a', 'b', 'z', '=1/0'])
        await run(createValueCommand('sh_3', [[row, col, value]]))
        // One time in six a header changes as well, so that a field may lose its name or share it
        // with another.
        if (!rnd(6)) await run(createValueCommand('sh_3', [[0, rnd(4), 'H' + rnd(3)]]))
        const { id, source } = manager.getCacheById('cache')
        const { cacheContent } = await bridge.calcPivotCacheContent(source.sheetId, source.range, id)
        if (!cacheContent) continue
        const content = await bridge.calcPivotTableContent(cacheContent.fields, source.range.from, 'table')
        // Takes the place of the record picked above: the present table, overlaid with the content
        // calculated from the edited data.
        record = c.updatePivotTableCommand({ ...(await bridge.getPivotTable('table')), ...content, rowItems: [], colItems: [] }, { id, source, ...cacheContent })
      }
      if (mode === 2 && !rnd(3)) record = pick([createInsertRowColCommand('sh_3', pick(['row', 'col']), rnd(3), 1), createInsertRowColCommand('sh_1', pick(['row', 'col']), 0, 1), createRemoveRowColCommand('sh_1', 'row', 0, 1), createMoveCommand('sh_1', 'row', 0, 1, 2, false)])
      const text = JSON.stringify(record).slice(0, 400)
      // The detour through JSON detaches the state from the live table and drops undefined values.
      // The records of the cache are blanked to keep them out of the comparison, and the data
      // sheet isn't shown.
      const snap = () => {
        const t = manager.getTableById('table')
        const j = JSON.parse(JSON.stringify([t.toJSON(), { ...t.cache.toJSON(), records: 0 }]))
        return { j, cells: [show('sh_1'), show('sh_2')] }
      }
      // Taken after the edits of the data sheet, which are commands of their own, so the undo
      // below has to bring back just what the record changed.
      const before = snap()
      let predicted
      try { predicted = manager.calcPivotTableNewResult('table', [record]) } catch (e) { note('predict throws ' + record.cmd + ' ' + e.message, text) }
      // A prediction works on a copy, so neither the table nor the cells may differ after it, even
      // when it threw.
      if (JSON.stringify(snap()) !== JSON.stringify(before)) note('prediction changes ' + record.cmd, text)
      let action
      // A command that throws must leave everything as it was; the step ends here, as there is no
      // action to undo.
      try { action = await run(record) } catch (e) { note('throws ' + record.cmd + ': ' + e.message, text); if (JSON.stringify(snap()) !== JSON.stringify(before)) note('throws+changes', text); continue }
      if (!action) { refused++; if (JSON.stringify(snap().cells) !== JSON.stringify(before.cells)) note('refused but changed ' + record.cmd, text); continue }
      ran++
      const after = snap()
      const ranges = manager.getTableById('table').location.getPartRanges().map(r => r.toArray())
      // Commands for rows and columns are left out. A prediction that threw or was refused counts
      // as different here, since the command itself went through.
      if (record.cmd.includes('pivot') && JSON.stringify(predicted?.ranges.map(r => r.toArray())) !== JSON.stringify(ranges)) note('prediction differs ' + record.cmd, text + JSON.stringify([predicted, ranges]))
      // The command goes through JSON, so an undo that relies on live objects or on undefined
      // values shows up as a difference.
      const undo = await run(JSON.parse(JSON.stringify(action.getUndoCommand())))
      const undone = snap()
      // The first four lines that differ, compared by position: one missing line shifts those
      // after it, which then differ too.
      const lines = (a, b) => a.flat().map((l, i) => l === b.flat()[i] ? '' : `${l} | ${b.flat()[i]}`).filter(Boolean).slice(0, 4).join(' // ')
      if (JSON.stringify(undone.cells) !== JSON.stringify(before.cells)) note('undo cells ' + record.cmd, text + ' :: ' + lines(before.cells, undone.cells))
      else {
        const diff = []
        // Goes down through the keys of both sides, so that added and removed ones count as well,
        // and notes the path where the values part.
        const walk = (a, b, path) => { if (JSON.stringify(a) === JSON.stringify(b)) return; if (a && b && typeof a === 'object' && typeof b === 'object') { for (const k of new Set([...Object.keys(a), ...Object.keys(b)])) walk(a[k], b[k], path + '.' + k) } else diff.push(`${path}: ${JSON.stringify(a)?.slice(0, 60)} -> ${JSON.stringify(b)?.slice(0, 60)}`) }
        walk(before.j, undone.j, '')
        // Digits become '#', so that `items.3` and `items.12` count as one kind of problem.
        if (diff.length) note('undo model ' + record.cmd + ' ' + diff[0].replace(/\d+/g, '#').slice(0, 60), text + ' :: ' + diff.slice(0, 4).join(' ; '))
      }
      // The next step starts from the redone state, so changes pile up over a round.
      const redo = await run(JSON.parse(JSON.stringify(action.getRedoCommand())))
      if (JSON.stringify(snap().cells) !== JSON.stringify(after.cells)) note('redo cells ' + record.cmd, text + ' :: ' + lines(after.cells, snap().cells))
    }
  }
  console.log('RAN', ran, 'refused', refused)
  for (const [what, { n, detail }] of problems) console.log('PROBLEM', n, what, '\n      ', detail.slice(0, 900))
}, 100000)
