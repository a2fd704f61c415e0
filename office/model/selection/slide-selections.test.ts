/*
 * Checks the selections that presentations have: objects, slides, gaps between slides, and the
 * sections that slides are arranged in. Nodes are addressed by child indexes from the root, where
 * 1 leads to the slides and 2 to the masters, and `resolveIndex` turns such a path into a
 * position. The import for side effects registers the kinds, without which converting a selection
 * and reading it from JSON would fail.
 */
import './selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import type { RootNode } from '../nodes/root-node.ts'
import { paragraph } from '../testing/test-schema.ts'
import { box, group, slide, slideShow, tableBox } from '../testing/test-slides.ts'
import { table } from '../testing/test-tables.ts'
import { MultiCellSelection } from './multi-cell-selection.ts'
import { MultiFloatingSelection } from './multi-floating-selection.ts'
import { MultiSelection, type SelectionOptions } from './multi-selection.ts'
import { MultiSlideSelection } from './multi-slide-selection.ts'
import { MultiSlideSeparatorSelection } from './multi-slide-separator-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { arrangeSections } from './slide-sections.ts'

/**
 * Child indexes from the root down: [1, 0, 0, 2] is the third object on the first slide.
 */
type Path = readonly number[]

/**
 * Selects the nodes at the paths together; undefined where they can't form one selection.
 */
function selectObjects(root: RootNode, ...paths: readonly Path[]) {
  const selections = paths.map(path => NodeSelection.createResolved(root.resolveIndex(path)))
  return MultiFloatingSelection.createSelected(selections, true)
}

function positions(root: RootNode, ...paths: readonly Path[]): number[] {
  return paths.map(path => root.resolveIndex(path).pos)
}

describe('selected objects', () => {
  // On the first slide, object 1 is a group of a box and this inner group, so the boxes lie at two
  // depths.
  const inner = group(box(), box())
  const root = slideShow([
    slide('a', box(paragraph('ab')), group(box(), inner), box()),
    slide('b', box()),
  ])
  const onFirst = (...path: Path): Path => [1, 0, 0, ...path]

  it('lie on one slide, and within one group or outside of any', () => {
    const select = (...paths: readonly Path[]) =>
      selectObjects(root, ...paths)?.ranges.map(({ from }) => from)
    // The second path leads to the other slide.
    expect(select(onFirst(0), [1, 1, 0, 0])).toBeUndefined()
    // A box outside of groups together with a member of a group: the member gives way to its whole
    // group.
    expect(select(onFirst(0), onFirst(1, 0))).toEqual(positions(root, onFirst(0), onFirst(1)))
    // Both are members of the same group. The box stays, and the inner group is replaced by its
    // two boxes.
    expect(select(onFirst(1, 0), onFirst(1, 1))).toEqual(
      positions(root, onFirst(1, 0), onFirst(1, 1, 0), onFirst(1, 1, 1)),
    )
  })

  it('are listed with everything in their groups', () => {
    const objects = selectObjects(root, onFirst(1))
    if (!(objects instanceof MultiFloatingSelection)) throw new Error('No object is selected.')
    const boxes: number[] = []
    objects.forEachBox((_box, pos) => {
      boxes.push(pos)
    })
    // Groups are listed too, each ahead of its members, which gives five positions; `forEachBox`
    // leaves out the two groups.
    expect([...objects.iterateFloatings()].map(({ pos }) => pos)).toEqual(
      positions(root, onFirst(1), onFirst(1, 0), onFirst(1, 1), onFirst(1, 1, 0), onFirst(1, 1, 1)),
    )
    expect(boxes).toEqual(positions(root, onFirst(1, 0), onFirst(1, 1, 0), onFirst(1, 1, 1)))
  })

  it('are typed into at the end of their text, if there is one alone', () => {
    // The text "ab" of the first box lies at 6–8, so the cursor goes to 8.
    const typable = selectObjects(root, onFirst(0))?.getTypableSelection()
    expect(typable?.toJSON().selections).toEqual([{ type: 'text', range: [8, 8] }])
    expect(selectObjects(root, onFirst(0), onFirst(2))?.getTypableSelection()).toBeNull()
  })
})

it('goes from a box with a table to the table', () => {
  const grid = table(['ab', 'cd'], ['ef', 'gh'])
  const root = slideShow([slide('a', tableBox(grid))])
  const objects = selectObjects(root, [1, 0, 0, 0])
  // Typing goes on at the end of the first row.
  expect(objects?.getTypableSelection()?.$from().nodeBefore?.textDescendants()).toBe('cd')
  // From the selected box alone, the cell selection takes in all four cells of its table.
  const cells = MultiCellSelection.createAdapted([objects!.selection()], true)
  expect(cells?.ranges.map(cell => cell.textBetween())).toEqual(['ab', 'cd', 'ef', 'gh'])
})

describe('selected slides', () => {
  const root = slideShow([slide('a'), slide('b')])

  it('know their master', () => {
    const select = (options?: SelectionOptions) =>
      MultiSlideSelection.createResolved([root.resolveIndex([1, 1])], true, options)
    // Not-a-number marks a result that isn't a selection of slides, so that it can't pass for a
    // missing master, which is undefined.
    const masterOf = (slides?: MultiSelection) =>
      slides instanceof MultiSlideSelection ? slides.activeMasterSelection?.from : Number.NaN
    expect(masterOf(select())).toBe(root.resolveIndex([2, 0]).pos)
    expect(masterOf(select({ skip_master_tracking: true }))).toBeUndefined()
  })

  it('never include more than one master', () => {
    const masters = [0, 1].map(i => NodeSelection.createResolved(root.resolveIndex([2, i])))
    // Of the two masters the last one stays.
    expect(MultiSlideSelection.createSelected(masters)?.ranges).toEqual([masters[1]])
  })

  it('take the place of what is lost outside of any text', () => {
    const lost = (pos: number) => {
      const { type, selections } = MultiSelection.createFailed(root.resolve(pos))!.toJSON()
      return [type, selections[0]?.range[0]]
    }
    const [first, last] = positions(root, [1, 0], [1, 1])
    // The slides lie at 2–6 and 6–10. Position 1 is before their container and yields the first
    // slide; 7, inside the second slide, and 10, right behind it, both yield the second.
    expect(lost(1)).toEqual(['slide_content', first])
    expect(lost(last! + 1)).toEqual(['slide_content', last])
    expect(lost(last! + 4)).toEqual(['slide_content', last])
  })

  it('replace their empty container once there are any', () => {
    const empty = slideShow([])
    const container = NodeSelection.create(empty, 1).toMultiSelection()!.toJSON()
    expect(container.type).toBe('slide_container')
    // 1–11 is what the container spans with two slides of size 4 in it. Read against that
    // document, the selection becomes one of the first slide, at 2–6.
    const json = { ...container, selections: [{ type: 'node', range: [1, 11] as const }] }
    expect(MultiSelection.fromJSON(root, json)?.toJSON()).toEqual({
      type: 'slide',
      selections: [{ type: 'node', range: [2, 6] }],
      options: null,
    })
  })
})

describe('sections', () => {
  // B names a slide that isn't there.
  const sections = [
    { id: 'A', slideId: 's2' },
    { id: 'B', slideId: 's9' },
  ]

  it('start at the first slide, and are empty without a slide of their own', () => {
    // No record names `s1`, so the first record, A, starts there instead of at `s2` and takes all
    // three slides. B names an unknown slide, so it is empty and comes after the last one, at
    // index 3.
    expect(arrangeSections(['s1', 's2', 's3'], sections)).toEqual([
      { id: 'A', slideId: 's1', indexStarted: 0, contentLength: 3 },
      { id: 'B', slideId: null, indexStarted: 3, contentLength: 0 },
    ])
  })

  it('decide on which side of its slide a gap lies', () => {
    const root = slideShow([slide('s1'), slide('s2'), slide('s3')], { sections })
    // Gives the gap as a half index, -0.5 being before the first slide, and the section it belongs
    // to, or undefined if no gap got selected.
    const gap = (index: number, options: SelectionOptions) => {
      const $slide = root.resolveIndex([1, index])
      const created = MultiSlideSeparatorSelection.createResolved([$slide], true, options)
      return created instanceof MultiSlideSeparatorSelection
        ? [created.separatorIndex, created.sectionId]
        : undefined
    }
    // A starts at this slide, so the gap before it belongs to A.
    expect(gap(0, { sectionId: 'A' })).toEqual([-0.5, 'A'])
    // B is empty and stands behind the last slide, which puts the gap after slide 2.
    expect(gap(2, { sectionId: 'B' })).toEqual([2.5, 'B'])
    // A doesn't start at slide 2: the gap is the plain one before it, without a section.
    expect(gap(2, { sectionId: 'A' })).toEqual([1.5, null])
    // No section has the id C, so the gap before slide 1 has none either.
    expect(gap(1, { sectionId: 'C', bias: -1 })).toEqual([0.5, null])
  })
})
