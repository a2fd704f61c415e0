/*
 * Checks what a full walk leaves on the nodes, which nodes a partial walk reaches, and what
 * trimming copies or keeps. The partial cases mark nodes through `StateUpdater`, run `updateState`
 * and look at the nodes that `updatedNodes` noted on the way. Its functions sit in the state map
 * of the root's schema, which outlives a single walk, so they are taken out again afterwards. The
 * last cases look at the map of functions by itself, and at a node that no walk has come to.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '../nodes/node.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { Schema } from '../schema/schema.ts'
import { paragraph, testDocument, testSchema, testSpec } from '../testing/test-schema.ts'
import { RENDER_NONE, STATE_FIND, STATE_SCAN, STATE_UPDATE } from './ranks.ts'
import { StateMap } from './state-map.ts'
import { StateUpdater } from './state-updater.ts'

const noop = () => {}

/**
 * Lists a node before its content, so the ranks read from the list can be compared by place.
 */
function allNodes(node: Node): Node[] {
  return [node, ...node.getContent().flatMap(allNodes)]
}

/** The nodes whose update functions run during the next walk. */
function updatedNodes(root: RootNode, run: () => unknown): Node[] {
  const map = root.schema.state_map
  const updated: Node[] = []
  // `push` gives the new length, and `runMap` takes numbers for ranks; `undefined` keeps the count
  // out of that.
  const note = (node: Node) => updated.push(node) && undefined
  for (const name of ['doc', 'quote', 'paragraph', 'text']) {
    // This phase comes after the children of a node are done, so inner nodes are noted before
    // those around them.
    map.register(map.UPDATE_END, name, 'note', null, note)
  }
  run()
  for (const name of ['doc', 'quote', 'paragraph', 'text'])
    map.unregister(map.UPDATE_END, name, 'note')
  return updated
}

describe('a walk over a new document', () => {
  const root = testDocument({ type: 'quote', content: [paragraph('a'), paragraph('b')] })

  it('leaves no work, and tells every node its parent', () => {
    for (const node of allNodes(root)) {
      expect(node.state_rank).toBe(0)
      for (const child of node.getContent()) expect(child.getState('parent')).toBe(node)
    }
  })

  it('works out the marks in effect', () => {
    const styled = testDocument({
      type: 'paragraph',
      attrs: { textMarks: [{ _: 'font_size', value: 20 }, { _: 'strong' }] },
      content: [
        { type: 'text', text: 'large' },
        { type: 'text', text: 'small', marks: [{ _: 'font_size', value: 8 }] },
      ],
    })
    expect(styled.child(0).childs.map(String)).toEqual([
      'font_size(strong("large"))',
      'font_size(strong("small"))',
    ])
    // The strings above name the marks without their values. The text's own size of 8 wins over
    // the 20 of its paragraph.
    expect(styled.child(0).child(1).marks[0]?.getValue()).toBe(8)
  })

  it('starts at the root', () => {
    expect(() => StateUpdater.update(root.child(0) as RootNode)).toThrow(
      'Only root node can update state.',
    )
  })
})

describe('a partial walk', () => {
  function drawn() {
    const root = testDocument(
      { type: 'quote', content: [paragraph('a'), paragraph('b')] },
      { type: 'quote', content: [paragraph('c')] },
    )
    // Clears what the first walk left for drawing, so that the render ranks seen later come from
    // the partial walk alone.
    for (const node of allNodes(root)) node.resetRenderRank()
    return root
  }

  it('visits what is marked, and leaves marks for drawing', () => {
    const root = drawn()
    StateUpdater.markIndexArr(root, [0, 1])
    const visited = updatedNodes(root, () => root.updateState({ partialUpdate: true }))
    // The text "b" isn't marked itself. The rank of its paragraph is high enough to turn the
    // partial mode off for what is inside, while "a" and the second quote are passed over.
    expect(visited.map(String)).toEqual([
      '"b"',
      'paragraph("b")',
      'quote(paragraph("a"), paragraph("b"))',
      String(root),
    ])
    const ranks = (node: Node) => allNodes(node).map(({ render_rank }) => render_rank)
    // The quote is only on the way to a change, "a" and its paragraph are untouched, and "b" and
    // its paragraph have to be drawn again.
    expect(ranks(root.child(0))).toEqual([1, 0, 0, 2, 2])
    expect(ranks(root.child(1))).toEqual([0, 0, 0])
    expect(allNodes(root).every(({ state_rank }) => state_rank === 0)).toBe(true)
  })

  it('reaches nodes that inherit from an updated one', () => {
    const root = drawn()
    const heir = root.child(1).child(0)
    expect(StateUpdater.markInheritNodesPath([heir])).toBe(STATE_FIND)
    expect([heir, root.child(1), root].map(node => node.state_rank)).toEqual([STATE_SCAN, 1, 1])
    // The four are the text "c", its paragraph, the quote and the root. `STATE_SCAN` suffices to
    // open the paragraph's content to the walk.
    expect(updatedNodes(root, () => root.updateState({ partialUpdate: true }))).toHaveLength(4)
  })
})

describe('a partial walk over many children', () => {
  const texts = Array.from({ length: 30 }, (_, i) => `${i}`)

  it('finds each that was marked, also while it runs, and any number of them', () => {
    const root = testDocument(...texts.map(text => paragraph(text)))
    const walk = () =>
      updatedNodes(root, () => root.updateState({ partialUpdate: true }))
        .filter(node => node.isText)
        .map(node => node.textDescendants())
    const mark = (...indexes: number[]) => {
      for (const index of indexes) StateUpdater.markIndexArr(root, [index])
    }
    const map = root.schema.state_map
    // While the walk stands at number 7, this marks one sibling behind it and one ahead of it.
    map.register(map.SELF_START, 'paragraph', 'mark_others', null, node => {
      if (node === root.child(7)) mark(3, 9)
    })
    mark(20, 7)
    // The search for raised children goes on from index 8, so it meets 9 and then 20, whatever the
    // order of marking. Number 3 keeps its rank for the next walk.
    expect(walk()).toEqual(['7', '9', '20'])
    map.unregister(map.SELF_START, 'paragraph', 'mark_others')
    // Number 3 stood before the one that marked it.
    expect(walk()).toEqual(['3'])
    mark(...texts.keys())
    expect(walk()).toEqual(texts)
  })

  it('finds those that the next version of the tree shares', () => {
    const old = testDocument(...texts.map(text => paragraph(text)))
    // A paragraph with one character takes 3 positions, so this cuts out exactly the first one,
    // and the old child 5 becomes child 4.
    const root = old.replace(0, 3)
    expect(root.child(4)).toBe(old.child(5))
    StateUpdater.markIndexArr(old, [5])
    expect(updatedNodes(old, () => old.updateState({ partialUpdate: true }))).toContain(
      old.child(5),
    )
    // The walk over the old root has set the rank of the shared node back, so it has to be marked
    // anew, by its index in this tree.
    StateUpdater.markIndexArr(root, [4])
    expect(updatedNodes(root, () => root.updateState({ partialUpdate: true }))).toContain(
      root.child(4),
    )
  })
})

describe('trimming', () => {
  it('drops the marks that a text inherits anyway, which stay in effect', () => {
    const strong = [{ _: 'strong' }]
    const text = (value: string) => ({ type: 'text', text: value, marks: strong })
    const json = {
      type: 'doc',
      content: [
        { type: 'paragraph', attrs: { textMarks: strong }, content: [text('a'), text('b')] },
        { type: 'paragraph', content: [text('c')] },
      ],
    }
    const root = testSchema.nodeFromJSON(json) as RootNode
    const trimmed = root.updateStateAndTrim()
    const texts = allNodes(trimmed).filter(node => node.isText)
    // The first two texts get `strong` from their paragraph and lose their own copy of it; the
    // paragraph of "c" has none to give, so that text keeps its mark.
    expect(texts.map(node => node.marksRaw.length)).toEqual([0, 0, 1])
    expect(texts.map(node => node.marks.length)).toEqual([1, 1, 1])
    // Trimming a text copies the paragraph around it, and the children must point to that copy,
    // not to the paragraph it replaced.
    expect(texts[0]!.getState('parent')).toBe(trimmed.child(0))
    expect(trimmed.child(1)).toBe(root.child(1))
    // Nothing is left to trim, so even a forced walk makes no copies and gives the same root back.
    expect(trimmed.updateStateAndTrim({ force: true })).toBe(trimmed)
  })
})

it('puts a trimmed block in the place of the one that it was', () => {
  const schema = new Schema(
    Schema.mergeSpec(testSpec, {
      nodes: {
        paragraph: {
          type: Paragraph =>
            class extends Paragraph {
              /**
               * Null keeps the node as it is; a returned node takes its place in the tree.
               */
              override trimNode(node: Node): Node | null {
                return node.attrs.align === 'left' ? node.duplicateWithAttrs({ align: null }) : null
              }
            },
        },
      },
    }),
  )
  const json = { type: 'doc', content: [paragraph('a', { align: 'left' })] }
  const root = (schema.nodeFromJSON(json) as RootNode).updateStateAndTrim()
  const block = root.child(0)
  expect(block.attrs).toEqual({})
  // The update functions ran for the block before it was trimmed, so the walk itself has to renew
  // the cached attributes and the parent of the children.
  expect(block.getState('cached_attrs')).toBe(block.attrs)
  expect(block.child(0).getState('parent')).toBe(block)
})

describe('the map of update functions', () => {
  it('keeps each once, and in order', () => {
    const map = new StateMap()
    const names = () => map.getMap(map.SELF_END, 'doc').map(({ name }) => name)
    // The second "a" adds no entry and leaves the first where it stood.
    for (const name of ['a', 'b', 'a', 'c']) map.register(map.SELF_END, 'doc', name, null, noop)
    expect(names()).toEqual(['a', 'b', 'c'])
    map.reorder(map.SELF_END, 'doc', 'a')
    expect(names()).toEqual(['b', 'c', 'a'])
    expect(() => map.getMap(9, 'doc')).toThrow('Given phase is invalid.')
  })
})

it('nodes start out due for an update and with nothing drawn', () => {
  // The node is made without a walk, so these are the ranks it was created with.
  expect(testSchema.node('paragraph')).toMatchObject({
    state_rank: STATE_UPDATE,
    render_rank: RENDER_NONE,
  })
})
