/*
 * Checks grouping, ungrouping, moving, deleting and inserting of slide objects by where the
 * objects end up on the slide. Documents are built from JSON with letters as ids, edited through a
 * `Transform`, and read back with `placesIn`, whose keys show the grouping as well. `undo` then
 * inverts the recorded steps, last first, which has to lead back to the start. Later parts map
 * steps over changes that somebody else made to the same document, make edits as suggestions, and
 * end with random edits.
 */
import { describe, expect, it } from 'vitest'
import { createRemainderDraw } from '#common/testing/seeded-draw.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { floatingState } from '#office/presentation/floating/floating-state.ts'
import type { PresentationRootNode } from '#office/presentation/slides/presentation-root-node.ts'
import { holder, presentationOf } from '#office/presentation/testing/presentation-of.ts'
import { Step } from '../steps/step.ts'
import { RevisionTransform } from '../transforms/revision-transform.ts'
import { Transform } from '../transforms/transform.ts'
import './slide-operations.ts'

const comments = CommentStore.fromJSON([])

type Rect = readonly [left: number, top: number, width: number, height: number]

const transformOf = ([left, top, width, height]: Rect) => ({ left, top, width, height })

/** The id stands for the object in all expectations. */
const picture = (id: string, rect: Rect): NodeJson => ({
  type: 'image_box',
  attrs: { id, transform: transformOf(rect) },
  content: [{ type: 'image' }],
})

const group = (id: string, rect: Rect, ...content: readonly NodeJson[]): NodeJson => ({
  type: 'object_group',
  attrs: { id, transform: transformOf(rect) },
  content,
})

/** From the right side of one picture to the left side of another. */
const connector = (
  id: string,
  rect: Rect,
  start: string,
  end: string,
  attrs?: AttrValues,
): NodeJson => {
  const ties = { cxn_start_id: start, cxn_start_index: 3, cxn_end_id: end, cxn_end_index: 1 }
  return {
    type: 'line_box',
    attrs: { id, transform: transformOf(rect) },
    content: [{ type: 'line', attrs: { ...ties, ...attrs } }],
  }
}

const slideOf = (...objects: readonly NodeJson[]) => presentationOf({ slide: { objects } })

const posOf = (doc: RootNode, id: string): number => {
  const found = doc.queryAll('FloatingObject').find(({ node }) => node.attrs.id === id)
  if (!found) throw new Error(`There is no object ${id}.`)
  return found.offset
}

const round = (value: number) => Math.round(value * 1e6) / 1e6

/** Every object of the first slide: its place on the slide, and the members of groups behind them. */
function placesIn(doc: RootNode): Record<string, Rect> {
  // Keys keep the order in which they were added, but `toEqual` ignores it for records. Cases that
  // care about what covers what compare the `Object.entries` instead.
  const places: Record<string, Rect> = {}
  ;(doc as PresentationRootNode).getSlideNode(0)!.forEachFloating(node => {
    const { left, top, width, height } = floatingState(node).transform!
    places[nameOf(node)] = [left, top, width, height].map(round) as unknown as Rect
  })
  return places
}

/**
 * A group is named after its members, through all levels, as in `((a,b),c)`. An expectation
 * therefore also fails when the right frame has the wrong members in it.
 */
const nameOf = (node: Node): string =>
  node.is('ObjectGroup') ? `(${node.childs.map(nameOf).join()})` : String(node.attrs.id)

const change = (doc: RootNode) => new Transform(doc, comments)

/** Takes the steps back as somebody would who only read them, last first. */
function undo(transform: Transform): RootNode {
  return transform.steps.reduceRight((doc, step, i) => {
    // `docs[i]` is the document that step `i` was applied to, and the inverse has to be worked out
    // on that one, not on the result.
    const inverse = step.invert(transform.docs[i]!, comments)!
    const result = inverse.deepCopy(doc.schema).apply(doc, comments)
    if (!result.succ) throw new Error(result.reason)
    return result.doc
  }, transform.doc)
}

describe('grouping', () => {
  const a = picture('a', [10, 10, 50, 20])
  const b = picture('b', [110, 40, 50, 20])
  const c = picture('c', [0, 0, 5, 5])
  const places = { a: [10, 10, 50, 20], b: [110, 40, 50, 20], c: [0, 0, 5, 5] }

  it('puts a frame around objects, which stay where they are', () => {
    const doc = slideOf(a, c, b)
    const grouped = change(doc).groupFloating([posOf(doc, 'b'), posOf(doc, 'a')])
    expect(placesIn(grouped.doc)).toEqual({ '(a,b)': [10, 10, 150, 50], ...places })
    // The frame spans 10 to 160 across and 10 to 60 down. Members count from its corner, so b at
    // 110, 40 on the slide gets 110 - 10 and 40 - 10.
    expect(grouped.doc.queryNode('object_group')!.child(1).attrs.transform).toMatchObject({
      left: 100,
      top: 30,
    })
    expect(grouped.mapNode(posOf(doc, 'a'))).toBe(posOf(grouped.doc, 'a'))
    // In the old order, too: what comes later covers what comes before it.
    expect(Object.entries(placesIn(undo(grouped)))).toEqual(Object.entries(placesIn(doc)))
  })

  it('and ungrouping keep places under a group that is turned', () => {
    const doc = slideOf(a, b)
    const grouped = change(doc).groupFloating([posOf(doc, 'a'), posOf(doc, 'b')]).doc
    const groupPos = grouped.queryOffset('object_group')
    const turned = change(grouped).transformFloating(groupPos, { deg: 90 }).doc
    // The frame is left out because it doesn't survive the ungrouping. The members' places already
    // include the turn, so each has to take its effect over when it leaves the group.
    const { '(a,b)': _frame, ...members } = placesIn(turned)
    const loose = change(turned).ungroupFloating(groupPos)
    expect(placesIn(loose.doc)).toEqual(members)
    expect(placesIn(undo(loose))).toEqual(placesIn(turned))
  })

  it.each<[string, (doc: RootNode) => number[], string]>([
    [
      'a placeholder',
      doc => [posOf(doc, 'a'), posOf(doc, 't')],
      'No groupable node at given position',
    ],
    ['nothing', () => [0], 'No floating object at given position'],
  ])('refuses %s', (_case, positions, message) => {
    const title = holder('slide', 'title')
    const doc = slideOf(a, { ...title, attrs: { ...title.attrs, id: 't' } })
    expect(() => change(doc).groupFloating(positions(doc))).toThrow(message)
  })

  it('refuses objects of several slides', () => {
    const doc = presentationOf({ slide: { objects: [a] } }, { objects: [b] })
    expect(() => change(doc).groupFloating([posOf(doc, 'a'), posOf(doc, 'b')])).toThrow(
      'Objects of several slides can not be grouped',
    )
  })

  it('refuses an object that is named twice, and leaves one in a group alone', () => {
    const doc = slideOf(c, group('g', [0, 0, 160, 60], a, b))
    const pos = posOf(doc, 'c')
    expect(() => change(doc).groupFloating([pos, pos])).toThrow(
      'No groupable node at given position.',
    )
    // The picture a is in a group already, which leaves c alone, and one object makes no group.
    // `toBe` asks for the very same document, not just an equal one.
    expect(change(doc).groupFloating([pos, posOf(doc, 'a')]).doc).toBe(doc)
  })

  it('is read from what older steps say', () => {
    const doc = slideOf(a, b)
    const transform = { left: 1, top: 2, width: 3, height: 4, deg: 0, skewY: 0 }
    const json = { stepType: 'groupFloating', from_arr: [1], to_arr: [2], trans: transform }
    const step = Step.fromJSON(doc.schema, json).toJSON()
    expect(step).toMatchObject({
      stepType: 'groupFloatingV2',
      from_arr: [1],
      node: { type: 'object_group', attrs: { transform } },
    })
  })
})

describe('a group', () => {
  const doc = slideOf(
    group(
      'g',
      [100, 100, 100, 50],
      picture('a', [0, 0, 20, 20]),
      picture('b', [80, 30, 20, 20]),
      picture('c', [50, 10, 10, 10]),
    ),
  )

  it('scales what is in it', () => {
    // Twice the width doubles lefts and widths inside the group: b goes from 80 to 160, which is
    // 260 on the slide. Tops and heights stay as they are.
    const scaled = change(doc).transformFloating(posOf(doc, 'g'), { width: 200 })
    expect(placesIn(scaled.doc)).toEqual({
      '(a,b,c)': [100, 100, 200, 50],
      a: [100, 100, 40, 20],
      b: [260, 130, 40, 20],
      c: [200, 110, 20, 10],
    })
    expect(placesIn(undo(scaled))).toEqual(placesIn(doc))
  })

  it('without width gets it back, also where somebody has moved a member since', () => {
    const members = [picture('a', [0, 0, 50, 50]), picture('b', [50, 50, 50, 50])]
    const doc = slideOf(group('g', [0, 0, 100, 100], ...members))
    const flat = change(doc).transformFloating(posOf(doc, 'g'), { width: 0 })
    const moved = change(flat.doc).transformFloating(posOf(doc, 'a'), { left: -20 })
    // A width of 0 has scaled the members by 0, which no division can take back. The inverse also
    // meets a member that has moved since it was worked out. The last check filters out `NaN` and
    // infinite numbers, so the lists agree only if there are none.
    const back = flat.steps[0]!.invert(doc, comments)!.map(moved.toRemapping())!
    const places = Object.values(placesIn(moved.step(back).doc)).flat()
    expect(places.filter(Number.isFinite)).toEqual(places)
  })

  it('encloses what is left in it, which stays where it is', () => {
    // What is left spans 150 to 200 and 110 to 150. The frame's corner moves by 50 and 10, and the
    // members' places inside it have to shrink by as much to stay put on the slide.
    const { doc: changed } = change(doc).deleteFloating([posOf(doc, 'a')])
    expect(placesIn(changed)).toEqual({
      '(b,c)': [150, 110, 50, 40],
      b: [180, 130, 20, 20],
      c: [150, 110, 10, 10],
    })
  })

  it('goes with the last but one of its members, and comes back with it', () => {
    const pair = slideOf(
      group('g', [100, 100, 100, 50], picture('a', [0, 0, 20, 20]), picture('b', [80, 30, 20, 20])),
    )
    // One member makes no group, so the frame goes too, and b now counts from the slide: 100 + 80
    // and 100 + 30.
    const deleted = change(pair).deleteFloating([posOf(pair, 'a')])
    expect(placesIn(deleted.doc)).toEqual({ b: [180, 130, 20, 20] })
    expect(placesIn(undo(deleted))).toEqual(placesIn(pair))
    const both = [posOf(pair, 'a'), posOf(pair, 'b')]
    expect(placesIn(change(pair).deleteFloating(both).doc)).toEqual({})
  })

  it('takes in new objects where they are on the slide', () => {
    // The new object's numbers count from the slide, although it goes in before b inside the
    // group. Its top of 60 pulls the frame up from 100, and the height becomes 150 - 60 = 90.
    const node = doc.schema.nodeFromJSON(picture('n', [150, 60, 10, 10]))
    const inserted = change(doc).insertFloating(posOf(doc, 'b'), node)
    expect(placesIn(inserted.doc)).toMatchObject({
      '(a,n,b,c)': [100, 60, 100, 90],
      n: [150, 60, 10, 10],
      b: [180, 130, 20, 20],
    })
  })
})

it('fits the groups around a group, the inner one first', () => {
  const doc = slideOf(
    group(
      'outer',
      [10, 10, 100, 100],
      group('inner', [0, 0, 50, 50], picture('a', [0, 0, 10, 10]), picture('b', [40, 40, 10, 10])),
      picture('c', [90, 90, 10, 10]),
    ),
  )
  // A left of -20 within the inner group is -10 on the slide. The inner frame then runs from -10
  // to 60, and the outer one from -10 to 110. Fitted the other way round, the outer one would go
  // by an inner frame that is out of date.
  const moved = change(doc).transformFloating(posOf(doc, 'a'), { left: -20 })
  expect(placesIn(moved.doc)).toEqual({
    '((a,b),c)': [-10, 10, 120, 100],
    '(a,b)': [-10, 10, 70, 50],
    a: [-10, 10, 10, 10],
    b: [50, 50, 10, 10],
    c: [100, 100, 10, 10],
  })
})

describe('a line between two objects', () => {
  const a = picture('a', [0, 0, 20, 20])
  const b = picture('b', [100, 0, 20, 20])
  const line = connector('l', [20, 10, 80, 0], 'a', 'b')
  const lineIn = (doc: RootNode) => placesIn(doc).l

  it('follows them', () => {
    const doc = slideOf(a, b, line)
    // The middle of b's left side is now at 200, 40. The start stays at 20, 10, so the line
    // becomes 180 by 30.
    const moved = change(doc).transformFloating(posOf(doc, 'b'), { left: 200, top: 30 })
    expect(lineIn(moved.doc)).toEqual([20, 10, 180, 30])
  })

  it('comes back when it is moved itself', () => {
    const doc = slideOf(a, b, line)
    // Only the line has moved, so both ends are off their objects, and both are put back.
    const moved = change(doc).transformFloating(posOf(doc, 'l'), { left: 300 })
    expect(lineIn(moved.doc)).toEqual([20, 10, 80, 0])
  })

  it('stays in a group with them, and is tied to what is outside', () => {
    const inside = slideOf(group('g', [0, 0, 120, 20], a, b, line))
    const moveGroup = (doc: RootNode) =>
      change(doc).transformFloating(posOf(doc, 'g'), { left: 50 }).doc
    // With everything in the group nothing moves against anything else, and the line is just
    // carried along by 50. On the second slide b stays with its side at 100 while that of a goes
    // to 70, which leaves a width of 30.
    expect(lineIn(moveGroup(inside))).toEqual([70, 10, 80, 0])
    const outside = slideOf(b, group('g', [0, 0, 100, 20], a, line))
    expect(lineIn(moveGroup(outside))).toEqual([70, 10, 30, 0])
  })

  it('keeps room to bend', () => {
    const bent = connector('l', [20, 10, 80, 0], 'a', 'b', { line_type: 'bentConnector2' })
    const doc = slideOf(a, b, bent)
    // The left side of b lands exactly on the line's start at 20, 10. There is no distance to take
    // a direction from, so the end goes 1 px to the right and 1 px down, while the start stays
    // with a, which hasn't moved.
    const moved = change(doc).transformFloating(posOf(doc, 'b'), { left: 20 })
    expect(lineIn(moved.doc)).toEqual([20, 10, 1, 1])
  })
})

describe('a step that puts an object somewhere', () => {
  const doc = slideOf(
    group('g', [100, 50, 60, 60], picture('a', [10, 10, 20, 20]), picture('b', [40, 40, 20, 20])),
  )
  const step = () => change(doc).transformFloating(posOf(doc, 'a'), { left: 12 }).steps[0]!

  it('says where it is on the slide once its group is gone', () => {
    const before = change(doc).ungroupFloating(posOf(doc, 'g'))
    const whole = change(doc).transformFloating(
      posOf(doc, 'a'),
      floatingIn(doc, 'a').attrs.transform as TransformRecord,
    )
    // In its group a stands at 10, 10. Without the group, which was at 100, 50, the same spot is
    // 110, 60, and the step has to say so.
    const mapped = whole.steps[0]!.map(before.toRemapping())!.toJSON()
    expect(mapped.from).toBe(posOf(before.doc, 'a'))
    expect(mapped.trans).toMatchObject({ left: 110, top: 60 })
  })

  // A left of 12 becomes 112 once the group at 100 is gone. Where b pulls the group's left edge 10
  // px outwards, members count from there, and 12 becomes 22. `toEqual` fails if a `top` turns up
  // that the step never named.
  it.each<[string, (before: Transform) => Transform, AttrValues]>([
    ['its group goes', before => before.ungroupFloating(posOf(doc, 'g')), { left: 112 }],
    [
      'its group grows to the left',
      before => before.transformFloating(posOf(doc, 'b'), { left: -10 }),
      { left: 22 },
    ],
  ])('says no more of its place than it did when %s', (_case, meanwhile, trans) => {
    const before = meanwhile(change(doc))
    expect(step().map(before.toRemapping())!.toJSON().trans).toEqual(trans)
  })

  it('is dropped with the object', () => {
    const before = change(doc).deleteFloating([posOf(doc, 'a')])
    expect(step().map(before.toRemapping())).toBeNull()
  })
})

/**
 * Cases further up can use this although it is declared here, since the bodies of `it` run only
 * after the whole module has been evaluated.
 */
const floatingIn = (doc: RootNode, id: string) => doc.nodeAt(posOf(doc, id))!

describe('grouping while somebody else changes the slide', () => {
  type Edit = (tr: Transform) => Transform
  /** The object, or the group that it is in. */
  const outerPos = ({ doc }: Transform, id: string) => {
    const $pos = doc.resolve(posOf(doc, id))
    return $pos.parent.is('ObjectGroup') ? $pos.before() : $pos.pos
  }
  const group = (ids: string): Edit => {
    // Positions are looked up when the edit runs, in the document it runs on. Two letters from one
    // group would name that group twice, which is refused, so `(e,f)` goes by e alone.
    return tr => tr.groupFloating([...ids].map(id => outerPos(tr, id)))
  }
  const ungroup: Edit = tr => tr.ungroupFloating(outerPos(tr, 'e'))

  const objects = [...'abcdefg'].map((id, i) => picture(id, [20 * i, 10 * i, 15, 15]))
  const loose = slideOf(...objects)
  const doc = change(loose).groupFloating([posOf(loose, 'e'), posOf(loose, 'f')]).doc

  const make = (before: RootNode, edit: Edit) => {
    const tr = edit(change(before))
    tr.restoreBaseState()
    return tr
  }
  /** What was made of the same document as the others' changes, on top of them. */
  const rebase = (own: Transform, others: Transform) => {
    const tr = change(others.doc)
    // The steps of `own` know nothing of the others' changes, so they have to be mapped over these
    // before they fit `others.doc`.
    tr.cherryPick(own.steps, own.posMaps, own.customMaps, others.toRemapping())
    return tr
  }
  const order = (slides: RootNode) =>
    slides
      .queryAll('FloatingObject')
      .filter(({ offset }) => !slides.resolve(offset).parent.is('ObjectGroup'))
      .map(({ node }) => nameOf(node))
      .join(' ')

  // The new group stands where the last of its objects stood, as g does in the first row. Objects
  // that the others have grouped or deleted meanwhile are left out: `abg` comes to `(b,g)` once a
  // is in `(a,d)`. From a dissolved `(e,f)` neither member is taken in.
  it.each<[string, Edit, Edit, string]>([
    ['other objects were grouped', group('ab'), group('cg'), '(a,b) d (e,f) (c,g)'],
    ['one of them was grouped', group('ad'), group('abg'), 'c (a,d) (e,f) (b,g)'],
    ['a group was dissolved', ungroup, group('acg'), 'b d e f (a,c,g)'],
    ['the last of them was dissolved', ungroup, group('ace'), 'b d (a,c) e f g'],
    [
      'the last of them was deleted',
      tr => tr.deleteFloating([posOf(tr.doc, 'g')]),
      group('acg'),
      'b d (e,f) (a,c)',
    ],
    ['a group to dissolve was grouped', group('de'), ungroup, 'a b c (d,e,f) g'],
  ])('is undone to the last detail when %s', (_case, theirs, own, expected) => {
    const made = make(doc, own)
    const others = theirs(change(doc))
    const before = Object.entries(placesIn(others.doc))
    const tr = rebase(made, others)
    expect(order(tr.doc)).toBe(expected)
    // Only the steps in `tr` are taken back, so what the others did must still be there, order
    // included.
    expect(Object.entries(placesIn(undo(tr)))).toEqual(before)
  })

  it('gives objects their old place back among those that were added since', () => {
    const grouped = group('abdg')(change(doc))
    const undone = make(grouped.doc, tr => {
      for (const [i, step] of [...grouped.steps.entries()].reverse()) {
        tr.step(step.invert(grouped.docs[i]!, comments)!)
      }
      return tr
    })
    const added = change(grouped.doc).insertFloating(
      posOf(grouped.doc, 'c'),
      doc.schema.nodeFromJSON(picture('n', [0, 0, 5, 5])),
    )
    // Grouping had pulled a, b, d and g together behind `(e,f)`. They return to their places
    // around the rest, and n stays in front of c, where it was put.
    expect(order(rebase(undone, added).doc)).toBe('a b n c d (e,f) g')
  })
})

it.each<[string, (tr: Transform, pos: number) => unknown]>([
  ['moved', (tr, pos) => tr.transformFloating(pos, { left: 300 })],
  ['deleted', (tr, pos) => tr.deleteFloating([pos])],
])('gives a title that was %s back the place that its layout has for it', (_, edit) => {
  const transform = transformOf([7, 8, 90, 20])
  const doc = presentationOf({
    layout: { objects: [holder('layout', 'title', { transform })] },
    slide: { objects: [holder('slide', 'title')] },
  })
  const tr = change(doc)
  edit(tr, doc.getSlideOffset(0) + 1 + doc.getSlideNode(0)!.queryOffset('FloatingObject'))
  expect(tr.doc.toJSON()).not.toEqual(doc.toJSON())
  // The whole JSON is compared, because places alone would not tell a title without one of its own
  // from a title that has a copy of the layout's.
  expect(undo(tr).toJSON()).toEqual(doc.toJSON())
})

it('keeps objects whose deletion is only suggested, until that is accepted', () => {
  const [a, b] = [picture('a', [0, 0, 10, 10]), picture('b', [20, 0, 10, 10])]
  const doc = slideOf(group('g', [5, 5, 30, 10], a, b))
  const suggest = () => {
    const tr = new RevisionTransform(doc, comments)
    tr.setTracking(true)
    tr.setRevising(true)
    return tr.deleteFloating([posOf(tr.doc, 'a')])
  }
  const together = { '(a,b)': [5, 5, 30, 10], a: [5, 5, 10, 10], b: [25, 5, 10, 10] }
  expect(placesIn(suggest().doc)).toEqual(together)
  expect(suggest().rejectAllSuggestions().doc.toJSON()).toEqual(doc.toJSON())
  // Only now is the group down to one member and dissolved, which puts b at 5 + 20 = 25 on the
  // slide.
  expect(placesIn(suggest().acceptAllSuggestions().doc)).toEqual({ b: [25, 5, 10, 10] })
})

it('takes back one’s own new objects with their slide, so that it comes back without them', () => {
  const doc = slideOf(picture('a', [0, 0, 10, 10]))
  const tr = new RevisionTransform(doc, comments)
  tr.setTracking(true)
  tr.setRevising(true)
  const added = doc.schema.nodeFromJSON(picture('b', [20, 0, 10, 10]))
  tr.insertFloating(posOf(doc, 'a'), added).deleteNode(doc.queryOffset('slide'))
  expect(tr.rejectAllSuggestions().doc.toJSON()).toEqual(doc.toJSON())
})

it('gives every object back its place, its order and its group, whatever was done to them', () => {
  // Fixed seeds, named in the message below, let a failing run be repeated as it was.
  for (let seed = 1; seed <= 30; seed++) {
    const random = createRemainderDraw(seed)
    const objects = ['a', 'b', 'c', 'd', 'e'].map(id =>
      picture(id, [random(300), random(200), 10 + random(80), 10 + random(50)]),
    )
    const doc = slideOf(...objects)
    const tr = change(doc)
    for (let i = 0; i < 6; i++) {
      // Read again in each round, since an edit may shift positions and change which objects are
      // outermost.
      const all = tr.doc.queryAll('FloatingObject')
      const outer = all.filter(({ offset }) => !tr.doc.resolve(offset).parent.is('ObjectGroup'))
      const { node, offset } = outer[random(outer.length)]!
      const chosen = outer.filter(() => random(2) === 0)
      const kind = random(4)
      // A draw of 0 moves and turns an object, and 1 deletes one as long as there are more than
      // three, groups included. Any other draw, or a 1 with too few left, dissolves the picked
      // object if it is a group, and otherwise groups the chosen ones if there are at least two. A
      // round may thus change nothing.
      if (kind === 0) tr.transformFloating(offset, { left: random(300), deg: random(4) * 90 })
      else if (kind === 1 && all.length > 3) tr.deleteFloating([all[random(all.length)]!.offset])
      else if (node.is('ObjectGroup')) tr.ungroupFloating(offset)
      else if (chosen.length > 1) tr.groupFloating(chosen.map(one => one.offset))
    }
    const places = Object.entries(placesIn(undo(tr)))
    expect(places, `seed ${seed}`).toEqual(Object.entries(placesIn(doc)))
  }
})
