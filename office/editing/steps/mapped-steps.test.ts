/*
 * Guards the stored form of steps: each listed kind is read from JSON, mapped, written and read
 * again, and must not lose a field on the way. The table `steps` supplies one example for each
 * kind, and the first test compares its keys, together with the `former` names, with the kinds
 * that were really registered. A new kind therefore fails that test until it has an entry here.
 */
import { expect, it, vi } from 'vitest'
import { Mapping } from '#office/model/maps/mapping.ts'
import { cellJson } from '#office/schema/tables/testing/table-of.ts'
import { paragraphSchema } from '#office/schema/testing/paragraph-schema.ts'
import { Step, type StepJson } from './step.ts'

// Each kind registers as its module is loaded.
const register = vi.spyOn(Step, 'register')
// This has to be a dynamic import: static ones are evaluated before the module's own code, so the
// kinds would register before the spy is in place. The spy still calls the real `register`, which
// `Step.fromJSON` needs later.
await import('../operations.ts')
const registered = register.mock.calls.map(([id]) => id)

const schema = paragraphSchema.copy({ name: 'document' })
/**
 * The range must not be empty, since a mark step with `from >= to` maps to null, and the test
 * needs a step back.
 */
const range = { from: 2, to: 6 }
/**
 * Going through the schema and back gives the JSON as `toJSON` writes it, so that it can be
 * compared with what a step writes for its nodes.
 */
const node = schema.nodeFromJSON({ type: 'paragraph' }).toJSON()
const cell = schema.nodeFromJSON(cellJson('a')).toJSON()
const slice = { content: [node] }
const mark = { _: 'strong' }
const cells = [[{ index: 0, node: cell }], []]
const cutCells = [{ row: 0, column: 1, covered: 1 }]
const trans = { left: 1, top: 2, width: 3, height: 4 }
const comment = { operator: 5, operation: { id: 'c', time: 7 } }
const tracking = { operator: 5, ids: ['c'], ranges: [[2, 4]], sticky: true }

/** The fields of one step of each kind. */
const steps: Readonly<Record<string, object>> = {
  addCommentTracking: tracking,
  addListMap: { pos: 2, infos: { a: { type: 'ol' } } },
  addListMaps: { additions: [{ stepType: 'addListMap', pos: 2, infos: { a: null } }] },
  addMark: { ...range, mark },
  createCommentV2: comment,
  createReplyV2: comment,
  deleteFloating: range,
  deleteNode: { pos: 2 },
  deleteTableCells: { pos: 2, cells: [{ pos: 4 }] },
  editCommentV2: comment,
  editReplyV2: comment,
  groupFloatingV2: { from_arr: [2, 6], to_arr: [4, 8], node, nested: true },
  insertFloating: { pos: 2, trans, node },
  insertNode: { pos: 2, node },
  insertSlideAnimation: { ...range, path: ['a'], index: 1, value: { id: 'x' } },
  insertTableCells: { pos: 2, cells: [{ pos: 4, node: cell }] },
  insertTableColV2: {
    pos: 2,
    index: 1,
    ratio: 0.5,
    colgroup: [{ width: 9 }, null],
    cells,
    cut_cells: cutCells,
  },
  insertTableRowV2: {
    pos: 2,
    index: 1,
    row_attrs: [{ height: 9 }, null],
    cells,
    cut_cells: cutCells,
  },
  liftDownFloating: { ...range, trans, node, index: 1 },
  modifySlideAnimation: { ...range, path: ['a'], index: 1, value: { id: 'x' } },
  orderNode: { ...range, index: 3, next: 8, previous: 2, places: { count: 2 } },
  overwrite: { root: { type: 'doc' }, comments: [] },
  removeCommentTracking: tracking,
  removeCommentV2: comment,
  removeMark: { ...range, mark },
  removeReplyV2: comment,
  removeSlideAnimation: { ...range, path: ['a'], index: 1 },
  removeTableColV2: { pos: 2, index: 1, ratio: 0.5, count: 2 },
  removeTableRowV2: { pos: 2, index: 1, count: 2 },
  reopenCommentV2: comment,
  reorderSlideAnimation: { ...range, path: ['a'], index: 1, value: 3 },
  // What it would join may be gone by then.
  replace: { ...range, slice, structure: false },
  replaceAround: { ...range, gapFrom: 3, gapTo: 5, slice, insert: 1, structure: true },
  replaceTableCells: { pos: 2, cells: [{ pos: 4, node: cell, range: [5, 6] }] },
  resolveCommentV2: comment,
  setChartConfig: { ...range, cmds: [['a']] },
  setChartDataValue: { ...range, row: 1, col: 2, value: 3 },
  setListConfigs: { pos: 2, id: 'a', configs: [{ start: 3 }] },
  setListInfo: { pos: 2, id: 'a', attrs: { type: 'ul' } },
  setNodeAttrs: { pos: 2, attrs: { a: 1 } },
  setRootNodeAttrs: { attrs: { a: 1 } },
  setSlideAnimation: { ...range, path: ['a'], value: [{ id: 'x' }] },
  setTableCellAttrs: { pos: 2, cells: [{ pos: 4, attrs: { a: 1 } }] },
  transformFloating: { ...range, trans, scale: { x: 1, y: 2 } },
  trimListMap: {},
  ungroupFloating: range,
}

/** Only read, as others or as nothing. */
const former =
  'createComment createCommentRange fixGroup groupFloating insertTableCol insertTableRow removeComment ' +
  'removeCommentRange removeTableCol removeTableRow reopenComment resolveComment'

it('leaves out no kind of step', () => {
  // Both lists are sorted, so the order of loading doesn't matter, but a name registered twice
  // would still make them differ.
  expect(registered.sort()).toEqual([...Object.keys(steps), ...former.split(' ')].sort())
})

it.each(Object.keys(steps))('%s keeps its fields when it is mapped, written and read', stepType => {
  const json = { stepType, ...steps[stepType] } as StepJson
  // A mapping without maps moves no position, so the fields should come out with the same numbers.
  // What is tested is that `map` carries each of them over to the step it returns; a null instead
  // of a step makes the next line throw.
  const mapped = Step.fromJSON(schema, json).map(new Mapping([]))!
  // The written step may have more fields than the example, such as defaults, but none of the
  // example's may be missing or different.
  expect(mapped.toJSON()).toMatchObject(json)
  // The second round has to be exact: what was written once must be read and written again without
  // change.
  expect(Step.fromJSON(schema, mapped.toJSON()).toJSON()).toEqual(mapped.toJSON())
})
