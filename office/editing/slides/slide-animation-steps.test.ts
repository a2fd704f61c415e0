/*
 * Checks the steps that change the list of effects in a slide's `animations` attribute: what each
 * does to the list, what its inverse says, and how it adapts to a step that came before it. Steps
 * are read from JSON by their type, so the step file is imported for its registrations. The cases
 * build on one `empty` deck, where `withEntries` first sets a list if one is needed. Inverses are
 * worked out on the document before the step and applied to the one after it.
 */
import { describe, expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { deckOf } from '#office/presentation/testing/deck-of.ts'
import { Step, type StepJson } from '../steps/step.ts'
import './slide-animation-steps.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import { AttrPathWalker } from './attr-path-walker.ts'

const slides = [
  ['m', 'l'],
  ['m', 'l'],
] as const
const empty = deckOf([['m', 'l']], slides)
const comments = CommentStore.fromJSON([])

type Fields = Readonly<Record<string, unknown>>

/** For the first slide, or another. */
function stepOf(type: string, fields: Fields, slideIndex = 0): Step {
  const { node, offset } = empty.getSlideData(slideIndex)!
  const range = { from: offset, to: offset + node.nodeSize, path: null }
  return Step.fromJSON(empty.schema, { stepType: `${type}SlideAnimation`, ...range, ...fields })
}

function apply(doc: RootNode, step: Step): RootNode {
  const result = step.apply(doc, comments)
  if (!result.succ) throw new Error(result.reason)
  return result.doc
}

const entry = (id: string): Fields => ({ id, type: id })
const withEntries = (...ids: readonly string[]) =>
  apply(empty, stepOf('set', { value: ids.map(entry) }))

/**
 * Gives `undefined` where the slide has no list at all, and an empty string for an effect without
 * a type, such as one that only fills a gap.
 */
const entriesOf = (doc: RootNode) =>
  (doc.queryNode('slide')!.attrs.animations as readonly Fields[] | undefined)?.map(
    ({ type }) => type ?? '',
  )

/**
 * Leaves only the fields that differ between cases. A missing step stays `null`, which is not the
 * same as a step without fields.
 */
const fieldsOf = (step: Step | null) => {
  const { from, to, path, stepType, ...fields } = (step?.toJSON() ?? {}) as StepJson
  return step && fields
}

/** As somebody else would have it: read from JSON, it knows nothing of the step that it takes back. */
const stored = (step: Step) => step.deepCopy(empty.schema)

describe('the effects of a slide', () => {
  // The `value` of a reorder is a gap, counted before anything is taken out: with 0 and 3, A goes
  // in front of D and ends at index 2, so the inverse says 2 and 0. A gap of 9 is cut to the end
  // of the list. From 1 to 2 is where B already stands, so there is nothing to invert.
  it.each<[string, string[], string, Fields, string[], Fields | null]>([
    [
      'come in',
      ['A', 'B'],
      'insert',
      { index: 1, value: entry('V') },
      ['A', 'V', 'B'],
      { index: 1 },
    ],
    ['go', ['A', 'B'], 'remove', { index: 0 }, ['B'], { index: 0, value: entry('A') }],
    [
      'move',
      ['A', 'B', 'C', 'D'],
      'reorder',
      { index: 0, value: 3 },
      ['B', 'C', 'A', 'D'],
      { index: 2, value: 0 },
    ],
    [
      'move to the end',
      ['A', 'B', 'C'],
      'reorder',
      { index: 0, value: 9 },
      ['B', 'C', 'A'],
      { index: 2, value: 0 },
    ],
    ['stay', ['A', 'B', 'C'], 'reorder', { index: 1, value: 2 }, ['A', 'B', 'C'], null],
    ['stay where none is to go', ['A', 'B'], 'remove', { index: 5 }, ['A', 'B'], null],
    [
      'change',
      ['A', 'B'],
      'modify',
      { index: 1, value: { type: 'V', start: 2 } },
      ['A', 'V'],
      { index: 1, value: { type: 'B', start: null } },
    ],
  ])('%s', (_case, before, type, fields, after, inverse) => {
    const doc = withEntries(...before)
    const step = stepOf(type, fields)
    const changed = apply(doc, step)
    expect(entriesOf(changed)).toEqual(after)
    const undo = step.invert(doc, comments)
    expect(fieldsOf(undo)).toEqual(inverse)
    if (undo) expect(entriesOf(apply(changed, stored(undo)))).toEqual(before)
  })

  // Only index 0 is in use, so an insertion at 3 has to fill 1 and 2 as well, or V would not stand
  // where it was told to.
  it('have new ones before them where they come in past the end', () => {
    const step = stepOf('insert', { index: 3, value: entry('V') })
    expect(entriesOf(apply(withEntries('A'), step))).toEqual(['A', '', '', 'V'])
  })

  it('are there or not', () => {
    const doc = withEntries('A')
    const step = stepOf('set', { value: null })
    expect(entriesOf(apply(doc, step))).toBeUndefined()
    expect(fieldsOf(step.invert(doc, comments))).toEqual({ value: [entry('A')] })
    // Without a list nothing is filled up: the 5 becomes 0, and the inverse has to name the index
    // that was really used.
    const first = stepOf('insert', { index: 5, value: entry('V') })
    expect(entriesOf(apply(empty, first))).toEqual(['V'])
    expect(fieldsOf(first.invert(empty, comments))).toEqual({ index: 0 })
  })
})

describe('a change of an effect', () => {
  const other = (type: string, fields: Fields, slideIndex?: number) =>
    stepOf(type, fields, slideIndex)

  // The second step of a row happened first, and the first one is mapped over it. A removal at 2
  // becomes one at 3 after an insertion at 0. Of a reorder both numbers are mapped: 0 and 3 become
  // 0 and 4 after an insertion at 1.
  it.each<[string, Step, Step, Fields | null]>([
    [
      'follows it past a new one',
      stepOf('remove', { index: 2 }),
      other('insert', { index: 0, value: {} }),
      { index: 3 },
    ],
    ['goes with it', stepOf('remove', { index: 2 }), other('remove', { index: 2 }), null],
    [
      'minds only its own slide',
      stepOf('remove', { index: 2 }),
      other('insert', { index: 0, value: {} }, 1),
      { index: 2 },
    ],
    [
      'comes in where another one went',
      stepOf('insert', { index: 2, value: 1 }),
      other('remove', { index: 2 }),
      { index: 2, value: 1 },
    ],
    [
      'is pointless in a new list',
      stepOf('insert', { index: 2, value: 1 }),
      other('set', { value: [] }),
      null,
    ],
    [
      'moves it among moved ones',
      stepOf('reorder', { index: 0, value: 3 }),
      other('insert', { index: 1, value: {} }),
      { index: 0, value: 4 },
    ],
  ])('%s', (_case, step, before, fields) => {
    const mapping = new Mapping([before.posMap(empty)], [before.customMap(empty)])
    expect(fieldsOf(step.map(mapping))).toEqual(fields)
  })

  it('needs a slide', () => {
    const step = Step.fromJSON(empty.schema, { ...stepOf('remove', { index: 0 }).toJSON(), to: 9 })
    const result = step.apply(empty, comments)
    expect(!result.succ && result.reason).toMatch(/^No node at given position \d+ - 9\.$/)
  })
})

it('finds lists inside lists', () => {
  const inner = AttrSpec.createOptional({ array: AttrSpec.optional })
  const outer = AttrSpec.createOptional({ array: AttrSpec.create({ deep: { b: inner } }) })
  const attrs = { a: [{}, { b: [7] }] }
  // Index 1 picks the second item of `a`, whose `b` holds 7. `build` names only the branch that
  // leads to the new list, with that index as a key.
  const walker = new AttrPathWalker({ a: outer }, attrs, ['a', 'b'], [1])
  expect([walker.list, walker.build([8])]).toEqual([[7], { a: { 1: { b: [8] } } }])
  const lost = new AttrPathWalker({ a: outer }, attrs, ['a', 'b', 'c'])
  expect([lost.success, lost.length]).toEqual([false, 1])
})
