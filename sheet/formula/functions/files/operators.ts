import { anything, keepNull } from '../../evaluate/argument.ts'
import { defineFunction, type OperatorTable } from '../../evaluate/formula-function.ts'
import { defineArithmetic, defineBinary, operatorTable } from '../../evaluate/operators.ts'
import { raise } from '../math/powers.ts'
import { readOperand } from './read-operand.ts'

const operand = keepNull(anything)

/** Arithmetic takes texts that a person would take for a number. */
export const fileOperators: OperatorTable = {
  ...operatorTable,
  ...defineArithmetic(readOperand, operand),
  // 0^0 is #NUM! and 0^-1 is #DIV/0!. In workbooks that are made here they are 1 and #NUM!.
  '^': defineBinary(raise, readOperand, operand),
  plus: defineFunction({ args: [operand], call: value => value }),
}
