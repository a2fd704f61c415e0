import { describe, expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { SetNodeAttrsStep } from '../steps/attr-steps.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { RevisionTransform } from './revision-transform.ts'

const type = (pos: number, text: string, to = pos) =>
  new ReplaceStep(pos, to, Slice.from(testSchema.text(text)))

function start(...blocks: NodeJson[]): RevisionTransform {
  const tr = new RevisionTransform(testDocument(...blocks), new CommentStore())
  tr.setUserInfo({ id: 5, name: 'Ann' })
  return tr
}

const stepsSince = (tr: RevisionTransform, length: number) =>
  tr.steps.slice(length).map(step => step.toJSON())

describe('comments on changing content', () => {
  //  0 <p> 1 some text 10 </p> 11
  function comment(...ranges: number[]): RevisionTransform {
    const tr = start(paragraph('some text'))
    tr.createCommentWithRange({ id: 'a', type: 0, text: 'hm' }, ranges)
    tr.setTracking(true)
    return tr
  }
  const rangesOf = (tr: RevisionTransform) => tr.commentStore.getBy('a')?.ranges

  it('let go of what is deleted, before it is', () => {
    const tr = comment(1, 5).step(new ReplaceStep(3, 7))
    expect(stepsSince(tr, 2)).toMatchObject([
      { stepType: 'removeCommentTracking', operator: 5, ids: ['a'], ranges: [3, 5] },
      { stepType: 'replace', from: 3, to: 7 },
    ])
    expect([rangesOf(tr), tr.lastActiveStep]).toEqual([[1, 3], tr.steps[3]])
  })

  it('take in what is typed among their content, not after it', () => {
    const tr = comment(1, 5).step(type(3, 'x')).step(type(6, 'y'))
    expect(rangesOf(tr)).toEqual([1, 6])
    expect(stepsSince(tr, 2).map(({ stepType }) => stepType)).toEqual([
      'replace',
      'addCommentTracking',
      'replace',
    ])
  })

  it('take in what is typed between two of their images, once', () => {
    const marks = [{ _: 'tracking', id: ['a'] }]
    const image = { type: 'image', attrs: { trackingSelf: ['a'] }, marks }
    const tr = start({ type: 'paragraph', content: [image, image] })
    tr.createComment({ id: 'a', type: 0, text: 'hm' }).setTracking(true)
    tr.step(type(2, 'x'))
    expect(tr.doc.child(0).child(1).toJSON().marks).toEqual(marks)
    expect(tr.lastStep!.toJSON().ids).toEqual(['a'])
  })

  it('get lost content back when it is pasted', () => {
    const tr = comment(1, 5)
    const cut = tr.doc.slice(1, 5)
    tr.step(new ReplaceStep(1, 5))
      .step(new ReplaceStep(6, 6, cut))
      .step(new ReplaceStep(1, 1, cut))
    expect(rangesOf(tr)).toEqual([10, 14])
  })

  it('keep their content when a step fails', () => {
    const tr = comment(1, 5)
    expect(tr.maybeStep(new ReplaceStep(0, 3)).succ).toBe(false)
    expect([tr.length, rangesOf(tr)]).toEqual([2, [1, 5]])
  })

  it('need ranges that make sense', () => {
    expect(rangesOf(comment(5, 9, 1, 3))).toEqual([1, 3, 5, 9])
    expect(() => comment(1, 5, 3, 7)).toThrow('Invalid tracking ranges with overlaps: 1,5,3,7')
    expect(() => comment(1, 5, 3)).toThrow('Odd tracking ranges: 1,5,3')
    expect(() => comment()).toThrow('Empty ranges when creating comment from')
  })

  it('go with all that ties them to the document', () => {
    const tr = comment(1, 5).removeComment('a')
    expect(stepsSince(tr, 2).map(({ stepType }) => stepType)).toEqual([
      'removeCommentTracking',
      'removeCommentV2',
    ])
    expect(tr.doc.toJSON()).toEqual(testDocument(paragraph('some text')).toJSON())
  })
})

describe('while changes are only suggested', () => {
  //  0 <p> 1 a cat 6 </p> 7
  function revise(): RevisionTransform {
    const tr = start(paragraph('a cat'))
    tr.setTracking(true)
    tr.setRevising(true)
    return tr
  }
  const suggestionsOf = ({ commentStore, doc }: RevisionTransform) =>
    commentStore
      .getAllCommentValues()
      .map(({ text, ranges: [from = 0, to = 0] }) => [
        JSON.parse(text).op,
        doc.textBetween(from, to),
      ])
      .sort()
  const textOf = (tr: RevisionTransform) => tr.doc.textDescendants()

  it('a replacement keeps both texts', () => {
    const tr = revise().step(type(3, 'dog', 6))
    expect(textOf(tr)).toBe('a catdog')
    expect(suggestionsOf(tr)).toEqual([
      ['deletion', 'cat'],
      ['insertion', 'dog'],
    ])
    const [first] = tr.commentStore.getAllCommentValues()
    expect(first).toMatchObject({ author: 5, type: 1, text: '{"step":"replace","op":"deletion"}' })
  })

  it('typing letter by letter makes one suggestion, and deleting them leaves none', () => {
    const tr = revise().step(type(6, 's')).step(type(7, 'a')).step(type(8, 't'))
    expect(suggestionsOf(tr)).toEqual([['insertion', 'sat']])
    tr.step(new ReplaceStep(6, 9))
    expect([textOf(tr), suggestionsOf(tr)]).toEqual(['a cat', [['insertion', '']]])
  })

  it.each<[string, (tr: RevisionTransform) => unknown, string]>([
    ['accepted', tr => tr.acceptAllSuggestions(), 'a dog'],
    ['rejected', tr => tr.rejectAllSuggestions(), 'a cat'],
    [
      'decided one by one',
      tr => {
        for (const { id } of tr.commentStore.getAllCommentValues()) tr.rejectSuggestion(id)
      },
      'a cat',
    ],
  ])('suggestions can be %s', (_, decide, expected) => {
    const tr = revise().step(type(3, 'dog', 6))
    decide(tr)
    expect(tr.doc.toJSON()).toEqual(testDocument(paragraph(expected)).toJSON())
    expect(tr.commentStore.getAllCommentValues().every(({ isResolved }) => isResolved)).toBe(true)
  })

  it('a deleted paragraph stays until that is accepted', () => {
    const blocks = [paragraph('one'), paragraph('two')]
    const deleteFirst = () => {
      const tr = start(...blocks)
      tr.setTracking(true)
      tr.setRevising(true)
      return tr.deleteNode(0)
    }
    expect(textOf(deleteFirst())).toBe('onetwo')
    const [rejected, accepted] = [deleteFirst(), deleteFirst()]
    rejected.rejectSuggestion(rejected.commentStore.getAllCommentValues()[0]!.id)
    expect(rejected.doc.toJSON()).toEqual(testDocument(...blocks).toJSON())
    accepted.acceptSuggestion(accepted.commentStore.getAllCommentValues()[0]!.id)
    expect(accepted.doc.toJSON()).toEqual(testDocument(blocks[1]!).toJSON())
  })

  it('a suggestion that has grown is as it was when that is undone', () => {
    const tr = start(paragraph('a'), paragraph('b'))
    tr.setTracking(true)
    tr.setRevising(true)
    const readRanges = () => tr.commentStore.getAllCommentValues().map(({ ranges }) => ranges)
    tr.deleteNode(3)
    expect(readRanges()).toEqual([[3, 6]])
    const place = tr.steps.length
    tr.join(3)
    expect(readRanges()).toEqual([[2, 6]])
    tr.setRevising(false)
    tr.step(tr.steps[place]!.invert(tr.docs[place]!, tr.commentStores[place]!)!)
    expect(readRanges()).toEqual([[3, 6]])
  })

  it('a decision outlives the next one', () => {
    const tr = revise().step(type(3, 'dog', 6))
    tr.acceptAllSuggestions({ keepResolvedTracking: true }).rejectAllSuggestions()
    expect(textOf(tr)).toBe('a dog')
  })

  it('what cannot be suggested is done, and so is what asks for it', () => {
    const tr = revise()
      .step(new SetNodeAttrsStep(0, { align: 'right' }))
      .step(type(1, 'x'), false)
    tr.withoutRevising(() => tr.step(new ReplaceStep(2, 4)))
    expect([textOf(tr), tr.commentStore.getCommentCount(), tr.isRevising()]).toEqual([
      'xcat',
      0,
      true,
    ])
  })
})
