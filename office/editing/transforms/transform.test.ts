/*
 * Tests a transform's history, selection, active marks and repeated steps, then what its editing
 * operations do to small documents. The cases build a Transform on a document, call it, and often
 * compare the document printed as a string. Those strings show names, texts and marks but no
 * attributes, so attributes are checked through the steps' JSON or a node's attrs. A position
 * counts one for each character and for each opening or closing of a node.
 */
import { describe, expect, it, vi } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { Transform } from './transform.ts'
import { TransformError } from './transform-error.ts'

const quote = (...content: NodeJson[]): NodeJson => ({ type: 'quote', content })
//  0 <p> 1 ab 3 </p> 4 <quote> 5 <p> 6 cd 8 </p> 9 </quote> 10
const doc = testDocument(paragraph('ab', { align: 'center' }), quote(paragraph('cd')))
const start = () => new Transform(doc, new CommentStore())
const type = (pos: number, text: string) =>
  new ReplaceStep(pos, pos, Slice.from(testSchema.text(text)))
const strong = testSchema.mark('strong')

describe('a transform', () => {
  it('keeps the state before each step, and none of a step that fails', () => {
    const tr = start().step(type(1, 'x')).step(type(7, 'y'))
    expect([tr.baseDoc, tr.lastDoc]).toEqual([doc, tr.docs[1]])
    expect(String(tr.doc)).toBe('doc(paragraph("xab"), quote(paragraph("ycd")))')
    // Text can't stand directly in the doc node. The refused step must leave no trace: still two
    // steps and two position maps.
    expect(() => tr.step(type(0, 'z'))).toThrow(new TransformError('Invalid content for node doc'))
    expect([tr.length, tr.posMaps.length]).toEqual([2, 2])
    // The "x" at 1 moves position 6 to 7, and the "y" put in at 7 pushes it to 8. From the second
    // map on, as in the next check, 6 lies before the insertion and stays.
    expect(tr.map(6)).toBe(8)
    expect(tr.map(6, 1, 1)).toBe(6)
  })

  it('takes its selection along, through the steps that were made since', () => {
    const tr = start().step(type(1, 'x')).selectText(3, 4)
    tr.storeSelection()
    tr.step(type(1, 'yy'))
    expect(tr.selection?.getRange()).toEqual([5, 6])
    // With stateIndex 0 the position counts in the document before the first step: 6, the start of
    // "cd", moves by one for "x" and by two for "yy".
    tr.selectText(6, null, { stateIndex: 0 })
    expect(tr.selection?.getRange()).toEqual([9, 9])
    // Stored as 3 to 4 before "yy" came in, the selection comes back where its text is now, not at
    // its old numbers.
    expect(tr.restoreSelection()).toBe(true)
    expect(tr.selection?.getRange()).toEqual([5, 6])
    const run = () =>
      tr.runWithSelectionRecovery(() => {
        tr.selectText(1)
        throw new Error('stop')
      })
    expect(run).toThrow('stop')
    expect(tr.selection?.getRange()).toEqual([5, 6])
  })

  it('selects only what can be selected in its own document', () => {
    const tr = start().selectText(2)
    expect(() => tr.selectText(0)).toThrow(
      'Setting text selection with invalid anchor 0 and head undefined.',
    )
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    tr.select(
      new Transform(testDocument(paragraph('z')), new CommentStore()).selectText(1).selection,
    )
    expect(log).toHaveBeenCalledWith('Try to select at a different root node.')
    log.mockRestore()
    expect(tr.selection?.from).toBe(2)
  })

  it('knows the marks of what is typed next', () => {
    const tr = start().addMarks(1, 3, strong).selectText(2)
    expect(tr.getActiveMarks()).toEqual([strong])
    // Position 2 is still inside strong text, but the stored marks are now an empty list, and that
    // list decides.
    tr.removeActiveMarks(strong)
    expect([tr.getStoredMarks(), tr.getActiveMarks()]).toEqual([[], []])
    expect(tr.selectText(7).getActiveMarks()).toEqual([])
  })

  it('repeats steps that were made elsewhere on top of its own', () => {
    const { steps, posMaps, customMaps } = start()
      .step(type(2, 'one'))
      .step(new ReplaceStep(2, 5))
      .step(type(7, 'far'))
      .step(type(2, 'two'))
    // Takes away the quote, and with it the place for "far". That step is left out, so one own
    // step and three repeated ones make 4. Position 6 is the end of "atwob" in both documents.
    const tr = start().step(new ReplaceStep(4, 10))
    const mapping = tr.cherryPick(steps, posMaps, customMaps)
    expect(String(tr.doc)).toBe('doc(paragraph("atwob"))')
    expect([tr.length, mapping.map(6)]).toEqual([4, 6])

    // Here position 7 is the end of the document, outside any paragraph, so "far" is refused. With
    // suppressFailure the step after it is still made.
    const shorter = testDocument(paragraph('ab'), paragraph('c'))
    const pick = (suppressFailure: boolean) => {
      const other = new Transform(shorter, new CommentStore())
      other.cherryPick(steps, posMaps, customMaps, Mapping.empty, { suppressFailure })
      return String(other.doc)
    }
    expect(() => pick(false)).toThrow('Invalid content for node doc')
    expect(pick(true)).toBe('doc(paragraph("atwob"), paragraph("c"))')
  })
})

describe('an operation', () => {
  // The paragraphs meet at 5, with their texts from 1 to 4 and from 6 to 8. A silent join at 9
  // would reach to 10, past the end, and one at 3 would have to delete "bc".
  const inTwo = testDocument(paragraph('abc', { align: 'center' }), paragraph('de'))
  const change = () => new Transform(inTwo, new CommentStore())

  it.each<[string, (tr: Transform) => unknown, string]>([
    ['splits', tr => tr.split(2), 'doc(paragraph("a"), paragraph("bc"), paragraph("de"))'],
    ['joins', tr => tr.join(5), 'doc(paragraph("abcde"))'],
    ['does not join at the end', tr => tr.join(9, 1, true), String(inTwo)],
    ['does not join inside a text', tr => tr.join(3, 1, true), String(inTwo)],
    [
      'marks text across blocks',
      tr => tr.addMarks(2, 7, strong),
      'doc(paragraph("a", strong("bc")), paragraph(strong("d"), "e"))',
    ],
    ['clears marks', tr => tr.addMarks(1, 8, strong).clearMarks(0, 9), String(inTwo)],
    [
      'replaces all',
      tr => tr.overwrite({ type: 'doc', content: [paragraph('x')] }, []),
      'doc(paragraph("x"))',
    ],
  ])('%s', (_, operate, expected) => {
    const tr = change()
    operate(tr)
    expect(String(tr.doc)).toBe(expected)
  })

  //  0 <p> 1 ab 3 <field> 4 of it 9 </field> 10 cd 12 </p> 13
  it.each([
    [2, 6, 'doc(paragraph("a", strong("b"), strong(field("of it")), "cd"))'],
    [6, 11, 'doc(paragraph("ab", strong(field("of it")), strong("c"), "d"))'],
    [4, 6, 'doc(paragraph("ab", strong(field("of it")), "cd"))'],
  ])('marks a field as a whole, also from %i to %i', (from, to, expected) => {
    const field = { type: 'field', content: [{ type: 'text', text: 'of it' }] }
    const [ab, cd] = ['ab', 'cd'].map(text => ({ type: 'text', text }))
    const line = testDocument({ type: 'paragraph', content: [ab!, field, cd!] })
    // A range that ends or starts inside a field takes in all of it: 2 to 6 stops after "of", yet
    // the mark goes on the field node, not on part of its text.
    const tr = new Transform(line, new CommentStore()).addMarks(from, to, strong)
    expect(String(tr.doc)).toBe(expected)
    expect(String(tr.removeMarks(from, to, strong).doc)).toBe(String(line))
  })

  it('marks neighbours in one step and gives a whole block the style', () => {
    // Both paragraphs are covered whole, so each also gets the mark in its textMarks, the later
    // block first. The text runs 1 to 4 and 6 to 8 become one step from 1 to 8.
    const tr = change().addMarks(0, 9, strong)
    expect(tr.steps.map(step => step.toJSON())).toMatchObject([
      { stepType: 'setNodeAttrs', pos: 5, attrs: { textMarks: [{ _: 'strong' }] } },
      { stepType: 'setNodeAttrs', pos: 0 },
      { stepType: 'addMark', from: 1, to: 8 },
    ])
    // The alignment goes and textMarks stays, as only attributes with a clearable spec are reset.
    expect(tr.clearNodeAttrs(0).doc.child(0).attrs).toEqual({ textMarks: [{ _: 'strong' }] })
  })

  it.each<[string, (tr: Transform) => unknown, string]>([
    ['no node', tr => tr.setNodeAttrs(2, {}), 'No node at pos 2.'],
    [
      'no attributes',
      tr => tr.setNodeAttrs(0, undefined),
      'Invalid attrs for node type paragraph.',
    ],
    [
      'unknown ones',
      tr => tr.setNodeAttrs(0, { x: 1 }),
      'Invalid attrs for node type paragraph. {"x":1}',
    ],
    ['nothing to delete', tr => tr.deleteNode(2), 'No valid node at position 2.'],
    ['another root', tr => tr.overwrite({ type: 'quote' }, []), 'Invalid root type: quote'],
  ])('refuses %s', (_, operate, message) => {
    expect(() => operate(change())).toThrow(message)
  })
})
