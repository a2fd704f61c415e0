/*
 * Runs formulas through the tokenizer and checks the list that comes out: its tokens, bracket
 * pairs and text positions, the edits made to it, and the references read from it. Positions are
 * sums of the token texts' lengths, so text that can't be read has to stay in the list as a token
 * too.
 */
import { expect, it } from 'vitest'
import { getFormulaRanges } from './formula-ranges.ts'
import { RangeGroupToken } from './range-group-token.ts'
import { getSingleFormulaRange, splitRangeList } from './range-text.ts'
import { tokenizeFormula } from './token-list.ts'
import { PairToken } from './tokens.ts'

const listTexts = (formula: string) =>
  tokenizeFormula(formula)
    .getTokens()
    .map(one => one.getText())

// A second cell with a sheet of its own keeps S!A1:S!B2 from becoming one group.
it.each([
  ['=SUM(A1:B2, S!C3)', ['=', 'SUM', '(', 'A1:B2', ',', ' ', 'S!C3', ')']],
  ['S!A1 : B2:C3', ['S!A1 : B2:C3']],
  ['S!A1:S!B2', ['S!A1', ':', 'S!B2']],
  ['=A1+#x', ['=', 'A1', '+', '#x']],
])('joins what belongs together in %s', (formula, texts) => {
  expect(listTexts(formula)).toEqual(texts)
})

it('tells readable text from other', () => {
  const formulas = ['=A1+1', '=A1+#', '=Sheet1!']
  expect(formulas.map(formula => tokenizeFormula(formula).isValid())).toEqual([true, false, false])
})

it('pairs brackets', () => {
  const list = tokenizeFormula('=(A1)+{1})(')
  const pairs = list.getTokens().filter(token => token instanceof PairToken)
  // A bracket without a partner gives -1. The spare ")" doesn't pair with the "(" behind it, which
  // stays open and so is the top scope.
  const partners = pairs.map(token => pairs.indexOf(token.getPair()!))
  expect(partners).toEqual([1, 0, 3, 2, -1, -1])
  expect(list.getTopScope()).toBe(pairs[5])
})

it('finds the token before the caret', () => {
  const list = tokenizeFormula('=A1:B2+1')
  expect(list.getTokenByPos(0)).toBeNull()
  const place = list.getTokenByPos(3)!
  expect(place.pos).toBe(1)
  const group = place.token as RangeGroupToken
  expect(list.getPosByToken(group.get(2)!)).toBe(4)
  expect(list.flatten()).toHaveLength(6)
})

it.each([
  ['=', 1, '=SUM(', 4],
  ['=SU', 3, '=SUM(', 2],
  ['=SU()', 3, '=SUM()', 2],
])('puts SUM into %s', (formula, caret, text, distance) => {
  const list = tokenizeFormula(formula)
  // The distance takes the caret right behind the bracket: 1 + 4 and 3 + 2 both give 5. A bracket
  // that is already there isn't doubled.
  expect(list.insertFormulaText('SUM', caret)).toBe(distance)
  expect(list.getText()).toBe(text)
})

it('takes picked ranges', () => {
  const list = tokenizeFormula('=A1')
  // The new range takes in the comma put before the reference: 14 characters, from 3 to 17.
  expect(list.insertRange('B2', 'cell', 2, true, 'My Sheet')).toEqual({
    oldRange: [3, 3],
    newRange: [3, 17],
  })
  expect(list.getText()).toBe("=A1,'My Sheet'!B2")
  expect(list.updateRange(list.get(1)!, 'C3:D4', 'cell')).toEqual({
    oldRange: [1, 3],
    newRange: [1, 6],
  })
  expect(list.get(1)).toBeInstanceOf(RangeGroupToken)
})

it('finds references', () => {
  const label = (text: string) => getSingleFormulaRange(text)?.toLabel()
  // Corners are put in order. The last three texts give nothing: several tokens, a name, and white
  // space that is a token of its own.
  expect(['S!B2:A1', '$A:C', 'A1+1', 'Total', ' A1'].map(label)).toEqual([
    'S!A1:B2',
    'A:C',
    undefined,
    undefined,
    undefined,
  ])
  expect(getFormulaRanges('SUM(A:B,Total)')).toMatchObject([{ from: 0, to: 1 }, { name: 'total' }])
  const cells = getFormulaRanges("B2 : A1+'S 1'!C3:S!D4")
  expect(cells).toMatchObject([
    { from: { row: 0, col: 0 }, to: { row: 1, col: 1 }, shName: undefined },
    { from: { row: 2, col: 2 }, to: { row: 2, col: 2 }, shName: 'S 1' },
    { from: { row: 3, col: 3 }, to: { row: 3, col: 3 }, shName: 'S' },
  ])
})

// Quoted names must be matched as a whole, or the prefix would end at the "!" in 'a!b,c' and the
// comma behind it would cut the name.
it.each([
  [" A1:B2 , 'x,y'!C3,D4 ", ['A1:B2', "'x,y'!C3", 'D4']],
  ["'a!b,c'!A1,B2", ["'a!b,c'!A1", 'B2']],
  ['A1,,B2', ['A1', '', 'B2']],
])('splits the list %s', (text, items) => {
  expect(splitRangeList(text)).toEqual(items)
})
