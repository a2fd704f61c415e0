import type { Constant, FormulaHandler, OperatorName } from './formula-handler.ts'

/** One call, or two that always go together. Values wait on a stack for the step that takes them. */
export type Step =
  | { readonly do: 'number' | 'negativeNumber' | 'string' | 'error'; readonly text: string }
  | { readonly do: 'logic'; readonly value: boolean }
  /** Makes the constant before it a value. */
  | { readonly do: 'constant' }
  | { readonly do: 'array'; readonly rowLengths: readonly number[] }
  | { readonly do: ReferenceStep; readonly text: string; readonly sheetPrefix?: string }
  | { readonly do: 'range' }
  | { readonly do: 'operator'; readonly name: OperatorName; readonly operands: 1 | 2 }
  | { readonly do: 'enter'; readonly name: string }
  | { readonly do: 'call'; readonly name: string; readonly upperCaseName: string }
  | { readonly do: 'arguments'; readonly hasFirst: boolean }
  | {
      readonly do: 'argument'
      readonly isEmpty: boolean
      /** The first argument was left out, which only its comma tells. */
      readonly followsEmpty: boolean
    }

export type ReferenceStep = 'cell' | 'columns' | 'rows' | 'name'

/** A formula in the order in which its parts are evaluated. */
export type FormulaProgram = readonly Step[]

export function runProgram<Value, Arguments>(
  program: FormulaProgram,
  handler: FormulaHandler<Value, Arguments>,
): Value {
  // What a step takes is what the steps before it left, which the compiler can't see.
  const stack: unknown[] = []
  const pop = <T>(): T => stack.pop() as T

  for (const step of program) {
    switch (step.do) {
      case 'cell':
        stack.push(handler.createCellRefExpr(step.text, step.sheetPrefix))
        break
      case 'columns':
        stack.push(handler.createColRefExpr(step.text, step.sheetPrefix))
        break
      case 'rows':
        stack.push(handler.createRowRefExpr(step.text, step.sheetPrefix))
        break
      case 'name':
        stack.push(handler.getVariableExpr(step.text, step.sheetPrefix))
        break
      case 'range': {
        const right = pop<Value>()
        handler.addCellRef(stack.at(-1) as Value, right)
        break
      }
      case 'number':
        stack.push(handler.numberify(step.text))
        break
      case 'negativeNumber':
        stack.push(-handler.numberify(step.text))
        break
      case 'string':
        stack.push(handler.extractString(step.text))
        break
      case 'logic':
        stack.push(step.value)
        break
      case 'error':
        stack.push(handler.getErrorFromText(step.text))
        break
      case 'constant':
        stack.push(handler.createExpr(pop<Constant>()))
        break
      case 'array': {
        const count = step.rowLengths.reduce((sum, length) => sum + length, 0)
        const elements = stack.splice(stack.length - count) as Constant[]
        let end = 0
        const rows = step.rowLengths.map(length => {
          end += length
          return elements.slice(end - length, end)
        })
        stack.push(handler.createConstantArrayExpr(rows))
        break
      }
      case 'operator': {
        const last = pop<Value>()
        const operands = step.operands === 1 ? [last] : [pop<Value>(), last]
        stack.push(handler.callOperator(step.name, operands))
        break
      }
      case 'enter':
        handler.enterFunction(step.name)
        break
      case 'arguments':
        stack.push(step.hasFirst ? handler.createArgs(pop<Value>()) : handler.createArgs())
        break
      case 'argument': {
        const given = step.isEmpty ? null : pop<Value>()
        const args = stack.at(-1) as Arguments
        if (step.followsEmpty) handler.pushArgs(args, handler.createExpr())
        handler.pushArgs(args, step.isEmpty ? handler.createExpr() : (given as Value))
        break
      }
      case 'call': {
        const args = pop<Arguments>()
        handler.leaveFunction(step.name)
        stack.push(handler.callFunction(step.upperCaseName, args))
        break
      }
    }
  }
  return pop<Value>()
}
