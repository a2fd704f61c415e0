import './registered-steps.ts'
import { describe, expect, it, vi } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { SetNodeAttrsStep, SetRootNodeAttrsStep } from './attr-steps.ts'
import { AddMarkStep, RemoveMarkStep } from './mark-steps.ts'
import { DeleteNodeStep, InsertNodeStep } from './node-steps.ts'
import { OrderNodeStep } from './order-node-step.ts'
import { OverwriteStep } from './overwrite-step.ts'
import { PositionStep } from './position-step.ts'
import { ReplaceAroundStep } from './replace-around-step.ts'
import { ReplaceStep } from './replace-step.ts'
import { Step, type StepOutcome } from './step.ts'
import { StepError } from './step-error.ts'

const quote = (...content: NodeJson[]): NodeJson => ({ type: 'quote', content })

//  0 <p> 1 ab 3 </p> 4 <quote> 5 <p> 6 cd 8 </p> 9 <p> 10 </p> 11 </quote> 12
const doc = testDocument(paragraph('ab', { align: 'center' }), quote(paragraph('cd'), paragraph()))
const noComments = new CommentStore()
const typed = Slice.from(testSchema.text('x'))
const strong = testSchema.mark('strong')
const wrapper = Slice.from(testSchema.nodeType('quote').create())

function apply(step: Step): string {
  const result = step.apply(doc, noComments)
  return result.succ ? String(result.doc) : result.reason
}

describe('a step', () => {
  it.each([
    [new ReplaceStep(2, 2, typed), 'doc(paragraph("axb"), quote(paragraph("cd"), paragraph))'],
    [new ReplaceStep(8, 10, Slice.empty, true), 'doc(paragraph("ab"), quote(paragraph("cd")))'],
    [new ReplaceStep(7, 10, Slice.empty, true), 'Structure replace would overwrite content'],
    [new ReplaceStep(0, 0, typed), 'Invalid content for node doc'],
    [
      new ReplaceAroundStep(0, 4, 0, 4, wrapper, 1, true),
      'doc(quote(paragraph("ab")), quote(paragraph("cd"), paragraph))',
    ],
    [
      new ReplaceAroundStep(4, 12, 5, 11, Slice.empty, 0, true),
      'doc(paragraph("ab"), paragraph("cd"), paragraph)',
    ],
    [new ReplaceAroundStep(0, 4, 1, 4, wrapper, 1, true), 'Gap is not a flat range'],
    [
      new ReplaceAroundStep(0, 4, 2, 3, wrapper, 1, true),
      'Structure gap-replace would overwrite content',
    ],
    [new ReplaceAroundStep(0, 4, 0, 4, wrapper, 3), 'Content does not fit in gap'],
    [new DeleteNodeStep(4), 'doc(paragraph("ab"))'],
    [new DeleteNodeStep(2), 'No valid node at position 2.'],
    [new OrderNodeStep(5, 9, 7), 'doc(paragraph("ab"), quote(paragraph, paragraph("cd")))'],
    [new OrderNodeStep(0, 4, 1), 'doc(quote(paragraph("cd"), paragraph), paragraph("ab"))'],
    [new OrderNodeStep(5, 8, 1), 'No valid node in given from.'],
    [
      new AddMarkStep(2, 7, strong),
      'doc(paragraph("a", strong("b")), quote(paragraph(strong("c"), "d"), paragraph))',
    ],
    [new OverwriteStep(testDocument(paragraph('new')), []), 'doc(paragraph("new"))'],
  ])('%j', (step, expected) => {
    expect(apply(step)).toBe(expected)
    // Written and read again it does the same.
    expect(apply(Step.fromJSON(testSchema, step.toJSON()))).toBe(expected)
  })

  it('moves no node to where its kind may not stand', () => {
    const schema = testSchema.copy({ nodes: { doc: { content: 'quote paragraph' } } })
    const titled = schema.nodeFromJSON({
      type: 'doc',
      content: [{ type: 'quote', content: [paragraph('a')] }, paragraph('b')],
    }) as RootNode
    const result = new OrderNodeStep(0, 5, 1).apply(titled.updateState(), noComments)
    expect(result).toMatchObject({ succ: false, reason: 'Invalid order of content for node doc' })
  })

  it('sets and resets attributes, and can take back both', () => {
    const reset = Step.fromJSON(testSchema, { stepType: 'setNodeAttrs', from: 0, attrs: null })
    const result = reset.apply(doc, noComments)
    expect(result.succ && result.doc.child(0).attrs).toEqual({})
    expect(reset.invert(doc, noComments)?.toJSON()).toEqual({
      stepType: 'setNodeAttrs',
      pos: 0,
      attrs: { align: 'center', textMarks: null },
    })
    const root = new SetRootNodeAttrsStep({ type: 'x' }).apply(doc)
    expect(root.succ && root.doc.attrs).toEqual({ schema: 3, type: 'x' })
  })

  it('tells the inverse in positions of the new document', () => {
    const step = new ReplaceStep(
      2,
      7,
      testDocument(paragraph('123'), quote(paragraph('4'))).slice(1, 8),
    )
    expect(step.invert(doc, noComments)?.toJSON()).toMatchObject({ from: 2, to: 9 })
    expect(new OrderNodeStep(5, 9, 1).invert(doc, noComments)).toMatchObject({
      from: 7,
      to: 11,
      index: 0,
    })
    // A text joins its neighbours: it is no node of its own any more.
    const insertion = new InsertNodeStep(2, testSchema.text('x'))
    expect(insertion.invert(doc, noComments)).toMatchObject({ stepType: 'replace', from: 2, to: 3 })
  })
})

describe('a step for a document that has changed since', () => {
  const inserted = new Mapping([ReplacePosMap.create([10, 0, 3])])
  const deleted = new Mapping([ReplacePosMap.create([8, 10, 0])])
  it.each([
    [new InsertNodeStep(10, testSchema.text('x')), { pos: 13 }, null],
    [new DeleteNodeStep(10), { pos: 13 }, null],
    [new SetNodeAttrsStep(20, {}), { pos: 23 }, { pos: 10 }],
    [new ReplaceStep(10, 12), { from: 13, to: 15 }, null],
    [new ReplaceStep(10, 20, typed), { from: 13, to: 23 }, { from: 8, to: 10 }],
    [new RemoveMarkStep(4, 12, strong), { from: 4, to: 15 }, { from: 4, to: 8 }],
    [new OrderNodeStep(10, 20, 2), { from: 13, to: 23, index: 2 }, null],
  ])('%j', (step, afterInsertion, afterDeletion) => {
    const expected = (fields: object | null) => fields && expect.objectContaining(fields)
    expect(step.map(inserted)).toEqual(expected(afterInsertion))
    expect(step.map(deleted)).toEqual(expected(afterDeletion))
  })
})

describe('a class of steps', () => {
  class TestStep extends Step {
    readonly run: () => unknown
    constructor(run: () => unknown) {
      super()
      this.run = run
    }
    protected override doApply(): StepOutcome {
      return this.run() as StepOutcome
    }
    protected override doInvert(): Step {
      throw new Error('no way back')
    }
  }
  const fail = (error: Error) => () => {
    throw error
  }

  it.each([
    ['a reason', () => 'full', { succ: false, reason: 'full' }],
    ['a store', () => noComments, { succ: true, doc, commentStore: noComments }],
    [
      'something else',
      () => 7,
      { succ: false, reason: 'Invalid returned value of Step.prototype.doApply(). (7)' },
    ],
    ['refused content', fail(new ReplaceError('too deep')), { succ: false, reason: 'too deep' }],
    ['a step error', fail(new StepError('gone')), { succ: false, reason: 'gone' }],
  ])('may answer with %s', (_, run, expected) => {
    expect(new TestStep(run).apply(doc, noComments)).toMatchObject(expected)
  })

  it('lets other errors through, but none while it looks for an inverse', () => {
    expect(() => new TestStep(fail(new RangeError('out'))).apply(doc, noComments)).toThrow('out')
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    expect(new TestStep(() => '').invert(doc, noComments)).toBe(null)
    expect(log).toHaveBeenCalledWith('Caught exception during Step.invert().')
    log.mockRestore()
  })

  it('may take its fields in another order than it sets them', () => {
    class SwappedStep extends PositionStep {
      readonly size: number
      constructor(size: number, pos: number) {
        super(pos)
        this.size = size
      }
    }
    const inserted = new Mapping([ReplacePosMap.create([0, 0, 3])])
    expect(new SwappedStep(7, 10).map(inserted)).toEqual(new SwappedStep(7, 13))
  })

  it('has an id of its own', () => {
    expect(() => TestStep.register('replace')).toThrow('Duplicate use of step JSON ID `replace`.')
    expect(() => Step.fromJSON(testSchema, { stepType: 'constructor' })).toThrow(
      'No step named constructor',
    )
    expect(
      ['removeCommentV2', 'insertTableRowv12', 'reopenComment'].map(Step.normalizeStepId),
    ).toEqual(['removeComment', 'insertTableRow', 'reopenComment'])
  })
})
