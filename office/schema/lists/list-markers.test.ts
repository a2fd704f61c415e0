/*
 * Checks the text of markers from the stored list to the finished string, and which paragraphs are
 * drawn again when a list changes. Small helpers build an area whose paragraphs belong to lists,
 * and `getListText` reads each marker from the computed state. The tables cover counting, unusual
 * templates and every level of the presets they name. The last group first resets the render
 * ranks, so that a change shows up only in the paragraphs it touches.
 */
import { describe, expect, it } from 'vitest'
import { Transform } from '#office/editing/transforms/transform.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { paragraphState } from '../node-state.ts'
import { areaOf, paragraphSchema } from '../testing/paragraph-schema.ts'
import '#office/editing/lists/list-operations.ts'
import type { ListInfo } from './list-map.ts'
import { getListText } from './list-paragraph.ts'
import { bulletListPresets, orderedListPresets } from './presets.ts'

/**
 * The extra attributes come last, so they can also replace the list or the level.
 */
const item = (listLevel = 0, listId = 'a', attrs?: AttrValues) => ({
  type: 'paragraph',
  attrs: { listId, listLevel, ...attrs },
})

/**
 * A paragraph without a marker gives an empty string, which keeps the results in line with the
 * blocks.
 */
const markersOf = (area: Node) => area.getContent().map(getListText)

/** The markers of items at the levels, all of one list. */
function markers(levels: readonly number[], info: ListInfo | null): string[] {
  return markersOf(
    areaOf(
      levels.map(level => item(level)),
      { listMap: { a: info } },
    ),
  )
}

describe('the markers of list paragraphs', () => {
  // In the case with skipped levels, the item at level 2 comes first. Levels 0 and 1 still have
  // their start as index, so they are moved on as if each had an item, and the path is [1, 1, 1].
  // The next item, at level 0, gets 2 and sets the deeper levels back. The last one finds level 0
  // already begun, leaves it alone and gets [2, 1].
  it.each<[what: string, levels: number[], info: ListInfo | null, expected: string[]]>([
    ['go on after a nested list', [0, 1, 1, 0, 1], { type: 'ol' }, ['1.', 'a.', 'b.', '2.', 'a.']],
    [
      'count levels that were skipped as begun',
      [2, 0, 1],
      { configs: orderedListPresets.get('decimalOutline') },
      ['1.1.1.', '2.', '2.1.'],
    ],
    ['are bullets where nothing is said', [0, 1, 2, 3], null, ['●', '○', '■', '●']],
    [
      'are numbers at some levels of a bullet list',
      [0, 0, 1],
      { type: 'ul', configs: [{ format: 'decimal', text: '%1)' }] },
      ['1)', '2)', '○'],
    ],
    ['start at 0', [0, 0], { type: 'ol', configs: [{ start: 0 }] }, ['0.', '1.']],
    [
      'have no letter for 0',
      [0, 0],
      { type: 'ol', configs: [{ start: 0, format: 'lowerLetter' }] },
      ['.', 'a.'],
    ],
    [
      'show nothing for levels that are not above',
      [0, 1],
      { type: 'ol', configs: [{ text: '%0.' }, { text: '%3' }] },
      ['.', ''],
    ],
    [
      'ignore values that are no text',
      [0],
      { type: 'ol', configs: [{ format: 7, text: {} } as object] },
      ['1.'],
    ],
  ])('%s', (_what, levels, info, expected) => {
    // "%0" asks for level -1 and "%3" for a level deeper than the item's own; neither has a
    // number, so only the literal text is left. The letter format writes nothing for 0, which
    // leaves the ".". A format or text that is no string is dropped, and the default "1." shows.
    expect(markers(levels, info)).toEqual(expected)
  })

  it('count each list by itself, whatever stands between its items', () => {
    // List b and the plain paragraph stand between the items of a, which still goes on with 2. The
    // list x isn't in the map, so its item has no marker.
    const blocks = [item(0, 'a'), item(0, 'b'), { type: 'paragraph' }, item(0, 'a'), item(0, 'x')]
    const area = areaOf(blocks, { listMap: { a: { type: 'ol' }, b: { type: 'ol' } } })
    expect(markersOf(area)).toEqual(['1.', '1.', '', '2.', ''])
  })

  it('take no list from the prototype of a record', () => {
    // `JSON.parse` makes "__proto__" a property of the record itself, whereas an object literal
    // would set the prototype. That list therefore counts as stored. "constructor" is found on the
    // prototype alone and must not pass for a list.
    const listMap = JSON.parse('{"__proto__": {"type": "ol"}}')
    const area = areaOf([item(0, '__proto__'), item(0, 'constructor')], { listMap })
    expect(markersOf(area)).toEqual(['1.', ''])
  })

  // Each string has the markers of levels 0 to 8, separated by spaces.
  it.each([
    ['decimalPeriod', '1. a. i. 1. a. i. 1. a. i.'],
    ['decimalParenthesis', '1) a) i) (1) (a) (i) 1. a. i.'],
    ['decimalParentheses', '(1) (a) (i) 1) a) i) 1. a. i.'],
    ['decimalZeroPeriod', '01. a. i. 1. a. i. 1. a. i.'],
    ['upperLetterPeriod', 'A. a. i. 1. a. i. 1. a. i.'],
    ['upperLetterParenthesis', 'A) a) i) (1) (a) (i) 1. a. i.'],
    ['upperLetterParentheses', '(A) (a) (i) 1) a) i) 1. a. i.'],
    ['lowerLetterPeriod', 'a. i. 1. a. i. 1. a. i. 1.'],
    ['lowerLetterParenthesis', 'a) i) 1) (a) (i) (1) a. i. 1.'],
    ['lowerLetterParentheses', '(a) (i) (1) a) i) 1) a. i. 1.'],
    ['upperRomanPeriod', 'I. A. 1. (i) (a) (1) i) a) 1)'],
    ['upperRomanParenthesis', 'I) A. 1. (i) (a) (1) i. a. 1.'],
    ['upperRomanParentheses', '(I) A. 1. i) a) 1) i. a. 1.'],
    [
      'decimalOutline',
      '1. 1.1. 1.1.1. 1.1.1.1. 1.1.1.1.1. 1.1.1.1.1.1. 1.1.1.1.1.1.1. 1.1.1.1.1.1.1.1. 1.1.1.1.1.1.1.1.1.',
    ],
    ['taiwaneseCountingIdeographicComma', '一、 （一） 1. (1) A. a. 1. (1) A.'],
    ['taiwaneseLegalCountingIdeographicComma', '壹、 一、 （一） 1. (1) A. a. 1. (1)'],
    ['taiwaneseCountingPeriod', '一. (一) 1. (1) A. a. 1. (1) A.'],
    ['taiwaneseCountingPresentationPeriod', '一. 1. (1) A. a. 1. (1) A. a.'],
    ['taiwaneseLegalCountingPresentationPeriod', '壹. 一. 1. (1) A. a. 1. (1) A.'],
    ['chineseCountingIdeographicComma', '一、 （一） 1. (1) A. a. 1. (1) A.'],
    ['chineseLegalCountingIdeographicComma', '壹、 一、 （一） 1. (1) A. a. 1. (1)'],
    ['chineseCountingPeriod', '一. (一) 1. (1) A. a. 1. (1) A.'],
    ['chineseCountingPresentationPeriod', '一. 1. (1) A. a. 1. (1) A. a.'],
    ['chineseLegalCountingPresentationPeriod', '壹. 一. 1. (1) A. a. 1. (1) A.'],
    ['bulletHollowSquare', '● ○ ■ ● ○ ■ ● ○ ■'],
    ['diamondxArrow3dSquare', '❖ ➢ ■ ● ◆ ➢ ■ ● ◆'],
    ['arrowDiamondBullet', '➔ ◆ ● ○ ◆ ● ○ ◆ ●'],
    ['starHollowSquare', '★ ○ ■ ● ○ ■ ● ○ ■'],
    ['arrow3dHollowSquare', '➢ ○ ■ ● ○ ■ ● ○ ■'],
    ['checkbox', '❏ ❏ ❏ ❏ ❏ ❏ ❏ ❏ ❏'],
    ['plus', '+ + + + + + + + +'],
    ['minus', '- - - - - - - - -'],
  ])('of the preset %s', (name, expected) => {
    // No type is given, so the list inherits from the bullet levels: the numbers seen here must
    // come from the preset's own formats.
    const configs = orderedListPresets.get(name) ?? bulletListPresets.get(name)
    // Each item is one level deeper than the one before, so every number is the first of its
    // level. In "decimalOutline" the marker at level 8 thus has nine ones.
    expect(markers([0, 1, 2, 3, 4, 5, 6, 7, 8], { configs }).join(' ')).toBe(expected)
  })
})

it('tells the first item of a list from the others', () => {
  const blocks = [item(), item(), item(1)]
  // The start of 5 makes sure that the first item is known by its position and not by the number
  // 1. The item at level 1 is the first of its level, but not of the list.
  const area = areaOf(blocks, { listMap: { a: { configs: [{ start: 5 }] } } })
  expect(area.getContent().map(node => paragraphState(node).list_head)).toEqual([
    true,
    false,
    false,
  ])
})

it('gives a marker the style of its level and, over it, that of its paragraph', () => {
  // The underline is refused for markers and doesn't appear in the result.
  const marks = [{ _: 'strong' }, { _: 'font_size', value: 20 }, { _: 'underline' }]
  // The paragraph's size 8 takes the place of the level's 20, while strong, which the paragraph
  // doesn't mention, is kept.
  const own = { listMarks: [{ _: 'font_size', value: 8 }] }
  const area = areaOf([item(0, 'a', own)], { listMap: { a: { configs: [{ marks }] } } })
  const shown = paragraphState(area.child(0)).list_marks
  expect(shown?.map(mark => `${mark.name} ${mark.getValue()}`)).toEqual([
    'font_size 8',
    'strong true',
  ])
})

describe('after a change', () => {
  function drawnRoot(info: ListInfo, levels: readonly number[]) {
    const blocks = levels.map(level => item(level))
    // The area's parent is needed because the changes below are made to the whole document.
    const root = areaOf(blocks, { listMap: { a: info } }).getState<RootNode>('parent')!
    // Clears what building the document left behind; otherwise the first drawing would count as a
    // change.
    root.descendants(node => node.resetRenderRank())
    return root
  }
  const redrawn = (area: Node) => area.getContent().map(node => node.getRenderRank() === 2)

  it('draws only the markers anew whose numbers moved', () => {
    const root = drawnRoot({ type: 'ol' }, [0, 0, 1, 0])
    const added = paragraphSchema.nodeFromJSON(item())
    // The area opens at position 0 and each empty paragraph takes two positions, so 3 lies between
    // the first and the second item.
    const area = root.replace(3, 3, Slice.from(added)).child(0)
    expect(markersOf(area)).toEqual(['1.', '2.', '3.', 'a.', '4.'])
    // The new item is drawn, and the two after it at level 0 move from 2 to 3 and from 3 to 4. The
    // nested item is still the first under its parent and keeps "a.".
    expect(redrawn(area)).toEqual([false, true, true, false, true])
  })

  it('draws those anew whose level looks different', () => {
    // The third level also shows the number of the first, so its marker depends on a format that
    // isn't its own.
    const configs = [{}, {}, { text: '%1.%3.' }]
    const root = drawnRoot({ type: 'ol', configs }, [0, 1, 2])
    // Changes level 0 of list a in the container at position 0.
    const changed = new Transform(root, new CommentStore())
      .setListConfig(0, 'a', 0, { format: 'upperRoman' })
      .doc.child(0)
    expect(markersOf(changed)).toEqual(['I.', 'a.', 'I.i.'])
    // The marker at level 2 goes from "1.i." to "I.i." and is drawn again, though its own level is
    // unchanged. The one at level 1 shows only its own number and stays as it is.
    expect(redrawn(changed)).toEqual([true, false, true])
  })
})
