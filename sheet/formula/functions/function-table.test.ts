/*
 * Checks which number format hint formulas give along with their results, and that the signature
 * lists agree with the function tables. The latter compares names as well as kinds of arguments,
 * for both tables in the same way.
 */
import { expect, it } from 'vitest'
import { getArguments } from '../evaluate/call-function.ts'
import { FormatHint } from '../evaluate/number-format-hint.ts'
import { fileFunctionTable } from './files/file-function-table.ts'
import { fileSignatures, functionSignatures } from './function-signatures.ts'
import { functionTable } from './function-table.ts'
import { TestWorkbook } from './testing/test-workbook.ts'

const workbook = new TestWorkbook({ A1: 1.5 }, { formats: { A1: '0.000' } })
const { hint: cellFormat } = workbook.calculate('A1')

it.each([
  ['TODAY()', FormatHint.DATE],
  ['EDATE(1,1)', FormatHint.DATE],
  ['NOW(1)', FormatHint.DATETIME],
  ['TIME(1,1,1)', FormatHint.TIME],
  ['PMT(0,1,1)', FormatHint.CURRENCY],
  ['IRR({-1,2})', FormatHint.PERCENTAGE],
  ['SUM(A1)', cellFormat],
  ['SUBTOTAL(9,A1)', cellFormat],
  ['DAYS(TODAY(),1)', undefined],
])('%s asks for the number format that suits its result', (formula, hint) => {
  expect(workbook.calculate(formula).hint).toBe(hint)
})

it.each([
  ['made here', functionTable, functionSignatures],
  ['of files', fileFunctionTable, fileSignatures],
])('agrees with the signatures that are there without it: %s', (_, table, signatures) => {
  // Signatures tell less apart than `scope` does: element and single are both "v", whole and
  // reference both "r".
  const kinds = { element: 'v', single: 'v', whole: 'r', reference: 'r', branch: 'b' }
  const listKinds = (name: string, list: readonly unknown[]) =>
    list.map((_, at) => signatures.getArgumentKind(name, at)).join('')
  expect(new Set(table.keys())).toEqual(signatures.names)
  for (const [name, target] of table) {
    // Asks for two rounds of the repeated arguments, so that turns are compared as well: one fixed
    // and two repeated make 1 + 2 * 2 = 5.
    const args = getArguments(target, target.args.length + 2 * target.repeat.length)
    const expected = args.map(({ scope }) => kinds[scope]).join('')
    // The name stands on both sides so that a failure shows which function differs.
    expect(`${name} ${listKinds(name, args)}`).toBe(`${name} ${expected}`)
  }
})
