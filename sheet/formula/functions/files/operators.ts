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
  '^': defineBinary(raise, readOperand, operand),
  plus: defineFunction({ args: [operand], call: value => value }),
}
