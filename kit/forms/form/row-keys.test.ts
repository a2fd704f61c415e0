/*
 * Checks which rows keep their key when a list is replaced by another, since the key decides
 * whether a row's state survives.
 */
import { expect, it } from 'vitest'
import { RowKeys } from './row-keys.ts'

const [ann, ben, cleo] = [{ name: 'Ann' }, { name: 'Ben' }, { name: 'Cleo' }]

/** Which of the three earlier rows each item has now, by number; "new" for a row of its own. */
function rowsAfter(before: unknown[], after: unknown[], removed?: number): (number | 'new')[] {
  // `expectRemoval` looks up an index among the rows already followed, so the earlier list has to
  // come first.
  const keys = new RowKeys()
  const old = keys.follow(before)
  if (removed !== undefined) keys.expectRemoval(removed)
  return keys.follow(after).map(key => (old.includes(key) ? old.indexOf(key) : 'new'))
}

// In the case of equal texts, the announced removal of row 0 gives [1, 2]. Without it, the first
// 'a' would match from the start and the result would be [0, 2].
it.each<[string, unknown[], unknown[], number | undefined, (number | 'new')[]]>([
  ['a text goes', ['a', 'b', 'c'], ['a', 'c'], undefined, [0, 2]],
  ['one of several equal texts goes', ['a', 'a', 'b'], ['a', 'b'], 0, [1, 2]],
  ['a text is typed', ['a', 'b', 'c'], ['a', 'bc', 'c'], undefined, [0, 1, 2]],
  ['a record is replaced by a changed copy', [ann, ben], [ann, { name: 'Bea' }], undefined, [0, 1]],
  ['records change places', [ann, ben, cleo], [cleo, ann, ben], undefined, [2, 0, 1]],
  ['the first goes and the others are copied', [ann, ben], [{ ...ben }], 0, [1]],
  ['one comes', [ann, ben], [ann, cleo, ben], undefined, [0, 'new', 1]],
])('lets every row keep its state when %s', (_, before, after, removed, rows) => {
  expect(rowsAfter(before, after, removed)).toEqual(rows)
})

it('forgets that a row was to go when its owner has kept it', () => {
  const keys = new RowKeys()
  const [first] = keys.follow(['a', 'a'])
  keys.expectRemoval(0)
  // A list of unchanged length uses up the announcement. Were it still remembered, the last call
  // would drop the first row and return the second key.
  keys.follow(['a', 'a'])
  expect(keys.follow(['a'])).toEqual([first])
})
