/*
 * Tests the steps that change a chart's settings and its table cells, as parts of a real document.
 * Each test builds a small document with one chart at position 3, changes it through `Transform`
 * or a step made by hand, and reads the chart's attributes back. Undoing is tested by inverting a
 * step against the document as it was before that step, which is where the old values still are.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import { InlineObjectType } from '#office/model/schema/inline-types.ts'
import { testSpec } from '#office/model/testing/test-schema.ts'
import { TrackingSchema } from '#office/model/tracking/tracking-schema.ts'
import { Step } from '../steps/step.ts'
import { Transform } from '../transforms/transform.ts'
import { SetChartConfigStep, SetChartDataValueStep } from './chart-steps.ts'

class ChartType extends InlineObjectType {
  get isChart(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { config: AttrSpec.createOptional(), data: AttrSpec.createOptional() }
  }
}

/**
 * The list for `inline` replaces the one in `testSpec`, so it has to repeat text and image. Being
 * in it is what lets a paragraph hold a chart.
 */
const schema = new TrackingSchema({
  ...testSpec,
  nodes: { ...testSpec.nodes, chart: { type: ChartType } },
  groups: { ...testSpec.groups, inline: ['text', 'image', 'chart'] },
})

/** A paragraph "ab" and a chart behind it, which starts at 3. */
function transformOf(attrs: AttrValues): Transform {
  // The paragraph opens at 0 and its content starts at 1. The two letters take up 1 to 3, so the
  // chart covers 3 to 4.
  const content = [
    { type: 'text', text: 'ab' },
    { type: 'chart', attrs },
  ]
  const doc = schema.nodeFromJSON({ type: 'doc', content: [{ type: 'paragraph', content }] })
  if (!(doc instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return new Transform(doc.updateState(), new CommentStore())
}

const attrOf = (transform: Transform, name: string) =>
  transform.doc.resolve(3).self?.getAttrValue(name)

describe('a chart in a document', () => {
  it('is changed by a command that can be stored and undone', () => {
    const data = [[1]]
    const transform = transformOf({ data }).setChartConfig(3, 'applyLegendHidden', [true])
    expect(attrOf(transform, 'config')).toEqual({ legend: { hidden: true } })
    expect(attrOf(transform, 'data')).toEqual(data)

    const json = transform.lastStep!.toJSON()
    const cmds = [{ name: 'applyLegendHidden', args: [true] }]
    expect(json).toEqual({ stepType: 'setChartConfig', from: 3, to: 4, cmds })
    // The undo step is made from the step read back, not from the one that ran, so the stored form
    // must hold all that undoing needs.
    const read = Step.fromJSON(schema, json)
    const undo = read.invert(transform.baseDoc, transform.baseCommentStore)!
    // There was no legend setting before, so null is the old value. Running it must leave no empty
    // `legend` object behind.
    expect(undo.toJSON().cmds).toEqual([{ name: 'applyLegendHidden', args: [null] }])
    expect(attrOf(transform.step(undo), 'config')).toBeNull()
  })

  const setTitle = (text: string) => ({ name: 'applyTitleText', args: ['title', text] })

  it.each([
    ['of one setting', [setTitle('one'), setTitle('two')]],
    [
      'that depend on each other',
      [
        { name: 'applyChartSetting', args: ['pie'] },
        { name: 'applySeriesColor', args: [0, '#ff0000'] },
      ],
    ],
  ])('gets back what was there before several changes %s', (_name, cmds) => {
    const config = { title: { text: 'before' } }
    const transform = transformOf({ config, data: [[1], [2]] })
    const step = new SetChartConfigStep(3, 4, cmds)
    // This must come before the step runs, as it reads the old settings from the document. With
    // two titles in a row, undoing has to lead to "before" and not to "one".
    const undo = step.invert(transform.doc, transform.commentStore)!
    // Without this check, a step that did nothing would pass.
    expect(attrOf(transform.step(step), 'config')).not.toEqual(config)
    expect(attrOf(transform.step(undo), 'config')).toEqual(config)
  })

  it.each([
    [5, 5],
    [null, ''],
    [true, 'true'],
  ])('stores %s in a cell as %j', (value, stored) => {
    const transform = transformOf({
      data: [
        ['', 'A'],
        ['s', 1],
      ],
    })
    // Cells are counted from 0 with the headings included, so 1, 1 is the number beside "s".
    transform.setChartDataValue(3, 1, 1, value)
    expect(attrOf(transform, 'data')).toEqual([
      ['', 'A'],
      ['s', stored],
    ])
    const undo = transform.lastStep!.invert(transform.baseDoc, transform.baseCommentStore)!
    expect(attrOf(transform.step(undo), 'data')).toEqual([
      ['', 'A'],
      ['s', 1],
    ])
  })

  it('stays as it is when the cell is outside its table', () => {
    const transform = transformOf({ data: [[1]] })
    const before = transform.doc
    // `toBe` asks for the very same document object, not an equal copy. The step is still
    // recorded, but has nothing to undo.
    expect(transform.setChartDataValue(3, 1, 0, 5).doc).toBe(before)
    expect(transform.lastStep!.invert(before, transform.commentStore)).toBeNull()
  })

  it('takes its steps along, and drops them when it goes', () => {
    const step = new SetChartDataValueStep(3, 4, 0, 0, 5)
    // One character is removed at 1, which moves the chart from 3 to 2. The second map removes the
    // chart itself, so its step has no target left.
    const textGone = ReplacePosMap.create([1, 1, 0])
    expect(step.map(textGone)?.toJSON()).toMatchObject({ from: 2, to: 3, value: 5 })
    expect(step.map(ReplacePosMap.create([3, 1, 0]))).toBeNull()
  })

  it('says what is wrong with a change', () => {
    const transform = transformOf({})
    expect(() => transform.setChartConfig(3, 'getAllColors')).toThrow(
      new RangeError('Given command name getAllColors is invalid.'),
    )
    expect(() => transform.setChartConfig(1, 'applyLegendHidden', [true])).toThrow(
      new RangeError('No chart node at given position'),
    )
    expect(() => transform.step(new SetChartDataValueStep(1, 2, 0, 0, 1))).toThrow(
      'No valid node in given `from`.',
    )
    // The constructor accepts the bad names; they are reported when the step is applied, while
    // inverting answers null instead of throwing.
    const wrong = new SetChartConfigStep(3, 4, [{ name: 'apply' }, { name: 'apply' }])
    expect(() => transform.step(wrong)).toThrow(
      'Invalid command at index 0 of commands ([object Object],[object Object]).',
    )
    expect(wrong.invert(transform.doc, transform.commentStore)).toBeNull()
  })
})
