/*
 * Runs list changes on small documents and compares the stored list map, the paragraph markers and
 * the JSON of steps and their inverses. Most tests build a `Transform` with `change`, call an
 * operation, and then read `tr.doc` or invert `tr.lastStep` against `tr.lastDoc`, the document
 * that this step was applied to.
 */
import { describe, expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { getListText } from '#office/schema/lists/list-paragraph.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { areaOf, paragraphSchema } from '#office/schema/testing/paragraph-schema.ts'
import { Step } from '../steps/step.ts'
import { Transform } from '../transforms/transform.ts'
import './list-operations.ts'

/** A document with an item of list "a" at each of the levels. */
function documentOf(levels: readonly number[], listMap: AttrValues): RootNode {
  const blocks = levels.map(listLevel => ({ type: 'paragraph', attrs: { listId: 'a', listLevel } }))
  // `areaOf` gives the container, whose parent is the root that a transform needs. The container
  // is the first child of that root, which is why the tests address it as position 0.
  return areaOf(blocks, { listMap }).getState<RootNode>('parent')!
}

const isContainer = (type: string | undefined) =>
  type !== undefined && ['edit_area', 'header', 'footer'].includes(type)

const change = (doc: RootNode) => new Transform(doc, new CommentStore())
const listMapOf = (doc: RootNode) => doc.child(0).getAttrValue<AttrValues>('listMap')
const markersOf = (doc: RootNode) => doc.child(0).getContent().map(getListText)

describe('changes of the lists of a container', () => {
  it('add lists that it lacks, and drop those that nobody is in', () => {
    const doc = documentOf([0], { a: { type: 'ol' } })
    // The null for "a" must not replace the info it has. "b" is new and is stored with null.
    const tr = change(doc).addListMap(0, { a: null, b: null })
    expect(listMapOf(tr.doc)).toEqual({ a: { type: 'ol' }, b: null })
    expect(listMapOf(tr.trimListMap().doc)).toEqual({ a: { type: 'ol' } })
    const { doc: trimmed } = tr
    // A second trim finds nothing to drop and must give the very same document object, not an
    // equal copy.
    expect(tr.trimListMap().doc).toBe(trimmed)
  })

  it('bring back what was dropped, beside what came since', () => {
    const listMap = { a: { type: 'ol' } }
    // The replacer sees each value of the JSON, so every edit area, header and footer gets list
    // "a", which no paragraph uses.
    const json = JSON.stringify(documentJson([{ type: 'paragraph' }]), (_, value) => {
      return isContainer(value?.type) ? { ...value, attrs: { ...value.attrs, listMap } } : value
    })
    const doc = loadDocument(JSON.parse(json))
    const tr = change(doc).trimListMap()
    expect(tr.doc.toJSON()).not.toEqual(doc.toJSON())
    // The trip through JSON shows that the inverse survives being stored. Several containers lost
    // a list, hence the step for many.
    const inverse = JSON.parse(JSON.stringify(tr.lastStep!.invert(tr.lastDoc!, tr.commentStore)))
    expect(inverse.stepType).toBe('addListMaps')
    tr.step(Step.fromJSON(doc.schema, inverse))
    expect(tr.doc.toJSON()).toEqual(doc.toJSON())
  })

  it('number paragraphs that waited for their list', () => {
    const doc = documentOf([0, 0], {})
    // The paragraphs name list "a" while the map lacks it, so they have no marker yet.
    expect(markersOf(doc)).toEqual(['', ''])
    expect(markersOf(change(doc).addListInfo(0, 'a', { type: 'ol' }).doc)).toEqual(['1.', '2.'])
  })

  it('turn bullets into numbers, and back', () => {
    // The list exists with an empty info, so `addListInfo` takes the way of `setListInfo`. Its
    // inverse holds null for `type`, as there was none before.
    const tr = change(documentOf([0, 1, 2], { a: {} })).addListInfo(0, 'a', { type: 'ol' })
    expect(markersOf(tr.doc)).toEqual(['1.', 'a.', 'i.'])
    const inverse = tr.lastStep!.invert(tr.lastDoc!, tr.commentStore)!
    expect(inverse.toJSON()).toEqual({
      stepType: 'setListInfo',
      pos: 0,
      id: 'a',
      attrs: { type: null },
    })
    expect(markersOf(tr.step(Step.fromJSON(paragraphSchema, inverse.toJSON())).doc)).toEqual([
      '●',
      '○',
      '■',
    ])
  })

  it('change one level and leave the others', () => {
    const configs = [{ text: '%1)' }, null, { text: '%1.%3', start: 4 }]
    const tr = change(documentOf([0, 1, 2], { a: { type: 'ol', configs } }))
    tr.setListConfig(0, 'a', 2, { format: 'upperRoman', start: null })
    // Level 2 shows the number of level 0, then its own. Removing `start` brings it back to 1, so
    // the marker ends in I; with the old start of 4 it would end in IV.
    expect(markersOf(tr.doc)).toEqual(['1)', 'a.', '1.I'])
    expect(tr.lastStep!.toJSON()).toEqual({
      stepType: 'setListConfigs',
      pos: 0,
      id: 'a',
      configs: [null, null, { format: 'upperRoman', start: null }],
    })
    expect(tr.lastStep!.invert(tr.lastDoc!, tr.commentStore)!.toJSON().configs).toEqual([
      null,
      null,
      { format: null, start: 4 },
    ])
  })

  it('drop values that no list can have', () => {
    const tr = change(documentOf([0], { a: { type: 'ol' } }))
    // The checks let these values through, but the step drops a start and an alignment that it
    // can't keep. Only the text remains, so the marker is "1)" and not "12000)".
    tr.setListConfig(0, 'a', 0, { start: 12000, align: 'center', text: '%1)' })
    expect(markersOf(tr.doc)).toEqual(['1)'])
  })

  it.each<[(tr: Transform) => unknown, string]>([
    [tr => tr.addListMap(1, {}), 'Invalid node at pos 1.'],
    [tr => tr.setListInfo(0, 'a', { size: 1 }), 'Invalid list info {"size":1}.'],
    [tr => tr.setListConfigs(0, 'a', Array(10).fill({})), 'Invalid list configs length 10.'],
    [
      tr => tr.setListConfigs(0, 'a', [null, { color: 1 }]),
      'Invalid list config {"color":1} at level 1.',
    ],
    [tr => tr.setListConfig(0, 'a', 9, {}), 'Invalid list level 9.'],
  ])('refuse %s', (run, message) => {
    expect(() => run(change(documentOf([0], {})))).toThrow(new RangeError(message))
  })

  it('are refused where there is no container', () => {
    // A step read from JSON skips the checks of the operations. It has to fail by its result
    // instead of throwing.
    const json = { stepType: 'addListMap', pos: 1, infos: {} }
    const result = Step.fromJSON(paragraphSchema, json).apply(
      documentOf([0], {}),
      new CommentStore(),
    )
    expect(result).toMatchObject({ succ: false, reason: 'No valid node at position 1.' })
  })
})
