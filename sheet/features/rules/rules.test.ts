/*
 * Checks the path from a rule as it is entered to the formula or comparison that decides it, and
 * back to the text that people read. The first two tables call one function directly. The
 * conversion cases need a workbook, because entries are read against its sheets.
 */
import { expect, it } from 'vitest'
import { getLocaleConverter } from '../../model/locale/locale-converter.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { convertCfRule } from '../conditional-formats/convert-cf-rule.ts'
import { localizeCf } from '../conditional-formats/localize-cf.ts'
import { compareByOperator } from './compare-by-operator.ts'
import { buildTextRuleFormula } from './rule-templates.ts'

// The number 5 is searched for as the quoted text "5", while the string B1 goes in bare and so
// stays a reference. An unknown type gives an empty formula instead of throwing.
it.each([
  ['containsText', 5, 'NOT(ISERROR(SEARCH(("5"),(A1))))'],
  ['exactText', 'B1', 'EXACT((A1), (B1))'],
  ['unknown', 'B1', ''],
])('writes the test %s of %s', (type, operand, formula) => {
  expect(buildTextRuleFormula(type, 'A1', operand)).toBe(formula)
})

// Bounds in the wrong order are not swapped, so 5 is not between 10 and 1. With `strictType` the
// number 5 and the text "5" differ. Text ranks above numbers, and case is ignored.
it.each([
  [5, { operator: 'between', formula1: 10, formula2: 1 }, false],
  [5, { operator: 'equal', formula1: '5', strictType: true }, false],
  [5, { operator: 'notEqual', formula1: '5', strictType: true }, true],
  ['b', { operator: 'notBetween', formula1: 'a', formula2: 0, strictType: true }, false],
  ['abc', { operator: 'greaterThan', formula1: 5 }, true],
  ['ABC', { operator: 'equal', formula1: 'abc' }, true],
])('compares %s with %o', (value, comparison, holds) => {
  expect(compareByOperator(value, comparison)).toBe(holds)
})

// Read month first, 1/2/2021 is 2 January, which is day 44198.
it.each([
  [
    { operator: 'notContains', text: '=B1' },
    {
      type: 'notContainsText',
      op: 'notContainsText',
      f1: 'ISERROR(SEARCH((B1),(A1)))',
      text: '=B1',
    },
  ],
  [
    { operator: 'equal', f1: '1/2/2021', f2: '' },
    { type: 'cellIs', f1: 44198, f2: '' },
  ],
  [{ operator: 'equal', f1: 'a "b"' }, { f1: '"a ""b"""' }],
])('makes a rule of the entry %o', (entered, expected) => {
  const workbook = createWorkbook({ Sheet1: {} })
  // The workbook has no Sheet2, so A1:A3 alone is expected to remain.
  const rest = { id: 'c', type: 'cellIs', ranges: 'A1:A3,Sheet2!B1' }
  const rule = convertCfRule({ ...rest, ...entered }, workbook, 'sh_1')
  expect(rule).toMatchObject({ cfId: 'c', ranges: ['A1:A3'], ...expected })
})

it('writes a rule as people type it where a comma begins the decimals', () => {
  const converter = getLocaleConverter(new LocaleHelper('de_DE', { dec_sym: ',', group_sym: '.' }))
  const rule = { cfId: 'c', f1: 1.5, f2: 'SUM(A1,1.5)', text: '=B1*0.5', ranges: ['A1'] }
  expect(localizeCf(rule, converter)).toEqual({
    ...rule,
    f1: '1,5',
    f2: 'SUM(A1;1,5)',
    text: '=B1*0,5',
  })
})
