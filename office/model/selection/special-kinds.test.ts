/*
 * Checks which type, range and typable place a selection gets from the block or node that it
 * stands in. `documentOf` builds a document of one block from a schema extended for these tests,
 * and a text or node selection in it goes through `toMultiSelection`. `describeSelection` reduces
 * the result to four values that can be compared. The first import is there for its side effects
 * alone.
 */
import './selection-kinds.ts'
import { expect, it } from 'vitest'
import type { NodeJson } from '../nodes/node-json.ts'
import { RootNode } from '../nodes/root-node.ts'
import { ContainerBlockType, ParagraphType, TextblockType } from '../schema/block-types.ts'
import { InlineFieldTextType, InlineObjectType } from '../schema/inline-types.ts'
import { paragraph, testSchema } from '../testing/test-schema.ts'
import type { MultiSelection } from './multi-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { TextSelection } from './text-selection.ts'

/**
 * Says yes to both list questions whatever its attributes are, so `HolderParagraph` counts as a
 * list paragraph without any list data.
 */
class ListParagraphType extends ParagraphType {
  get isListBlock(): boolean {
    return true
  }

  isValidListBlock(): boolean {
    return true
  }
}

/** Types answer to their own names, so these are the kinds that selections tell apart. */
const schema = testSchema.copy({
  name: 'document',
  nodes: {
    StyleParagraph: { type: ParagraphType, content: 'inline*' },
    HolderParagraph: { type: ListParagraphType, content: 'inline*' },
    PageNumberBlock: { type: TextblockType, content: 'PageNumberText' },
    PageNumberText: { type: InlineFieldTextType },
    Invisible: { type: ContainerBlockType, content: 'Shape*' },
    Shape: { type: InlineObjectType, content: 'paragraph+' },
  },
  groups: {
    block: blocks => [
      ...blocks,
      'StyleParagraph',
      'HolderParagraph',
      'PageNumberBlock',
      'Invisible',
    ],
  },
})

/**
 * The block opens at 0 and its content starts at 1, so `abc` reaches from 1 to 4. The positions in
 * the tests count on this.
 */
function documentOf(type: string, ...content: readonly NodeJson[]): RootNode {
  const root = schema.nodeFromJSON({ type: 'doc', content: [{ type, content }] })
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState()
}

const abc: NodeJson = { type: 'text', text: 'abc' }
/**
 * Put at 1 in its block, the shape has its paragraph at 2 and the text from 3 to 5, so the shape
 * itself ends at 7.
 */
const shape: NodeJson = { type: 'Shape', content: [paragraph('ab')] }
const pageNumber: NodeJson = { type: 'PageNumberText' }

function describeSelection(selection: MultiSelection | undefined) {
  const json = selection?.toJSON()
  const typable = selection?.getTypableSelection()?.toJSON().selections[0]?.range
  return [json?.type, json?.selections[0]?.range, selection?.typable, typable]
}

it('tells text by the paragraph that it stands in', () => {
  // Anchor 4 lies behind head 2, so the selection runs backwards, and its range is expected with
  // the anchor first.
  const select = (type: string) =>
    TextSelection.create(documentOf(type, abc), 4, 2).toMultiSelection()
  expect(describeSelection(select('paragraph'))).toEqual(['text', [4, 2], true, [4, 2]])
  // Of a style's preview no part is selected, only the style.
  expect(describeSelection(select('StyleParagraph'))).toEqual(['style_text', [2, 2], false, [2, 2]])
  expect(describeSelection(select('HolderParagraph'))).toEqual([
    'holder_text',
    [4, 2],
    false,
    undefined,
  ])
})

it('tells nodes by where they stand', () => {
  const select = (type: string, pos: number, content: NodeJson) =>
    NodeSelection.create(documentOf(type, content), pos).toMultiSelection()
  // The three letters and the paragraph's two borders make 0 to 5.
  expect(describeSelection(select('HolderParagraph', 0, abc))).toEqual([
    'holder_list',
    [0, 5],
    false,
    undefined,
  ])
  // Typing goes on at the end of the shape's text.
  expect(describeSelection(select('Invisible', 1, shape))).toEqual([
    'break_graph',
    [1, 7],
    true,
    [5, 5],
  ])
  expect(describeSelection(select('PageNumberBlock', 1, pageNumber))).toEqual([
    'page_num',
    [1, 2],
    false,
    undefined,
  ])
})

it('selects the page number when the text around it is selected', () => {
  // Position 2 is just behind the field, which takes up 1 to 2.
  const selection = TextSelection.create(documentOf('PageNumberBlock', pageNumber), 2)
  expect(selection.toMultiSelection()?.toJSON().selections).toEqual([
    { type: 'node', range: [1, 2] },
  ])
})

it('selects the start of a document that has no place for a selection', () => {
  // `Shape*` lets the block be empty, which leaves no textblock to put a cursor in.
  const root = documentOf('Invisible')
  const initial = schema.getInitialSelection(root)
  expect(initial.toJSON().selections).toEqual([{ type: 'text', range: [0, 0] }])
  expect(initial.doc).toBe(root)
})
