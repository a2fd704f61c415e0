import type { Constant, FormulaHandler, LazyArgument, OperatorName } from './formula-handler.ts'

/** One call of the handler, or two that always go together. Values wait on a stack for the step that takes them. */
export type Step =
  | OperandStep
  /** Makes the constant before it a value. */
  | { readonly do: 'constant' }
  | { readonly do: 'array'; readonly rowLengths: readonly number[] }
  | { readonly do: 'range' }
  | { readonly do: 'operator'; readonly name: OperatorName; readonly operands: 1 | 2 }
  | EnterStep
  | { readonly do: 'call'; readonly name: string; readonly upperCaseName: string }
  /** Calls the value below its arguments. */
  | { readonly do: 'callValue'; readonly name: string }
  | { readonly do: 'arguments'; readonly hasFirst: boolean }
  | {
      readonly do: 'argument'
      readonly isEmpty: boolean
      /** The first argument was left out, which only its comma tells. */
      readonly followsEmpty: boolean
    }

export interface EnterStep {
  readonly do: 'enter'
  readonly name: string
  /** The place of the step that calls the function, or a value. What is between gives its arguments. */
  call: number
}

/** A step that adds a value and takes none of those that are there already */
type OperandStep =
  | { readonly do: 'number' | 'negativeNumber' | 'string' | 'error'; readonly text: string }
  | { readonly do: 'logic'; readonly value: boolean }
  | { readonly do: ReferenceStep; readonly text: string; readonly sheetPrefix?: string }

export type ReferenceStep = 'cell' | 'columns' | 'rows' | 'name'

/** A formula in the order in which its parts are evaluated. */
export type FormulaProgram = readonly Step[]

export function runProgram<Value, Arguments>(
  program: FormulaProgram,
  handler: FormulaHandler<Value, Arguments>,
): Value {
  return runSteps(program, 0, program.length, handler)
}

function runSteps<Value, Arguments>(
  program: FormulaProgram,
  start: number,
  end: number,
  handler: FormulaHandler<Value, Arguments>,
): Value {
  // What a step takes is what the steps before it left, which the compiler can't see.
  const stack: unknown[] = []
  const pop = <T>(): T => stack.pop() as T

  for (let at = start; at < end; at++) {
    const step = program[at]!
    switch (step.do) {
      case 'range': {
        const right = pop<Value>()
        handler.addCellRef(stack.at(-1) as Value, right)
        break
      }
      case 'constant':
        stack.push(handler.createExpr(pop<Constant>()))
        break
      case 'array':
        stack.push(handler.createConstantArrayExpr(takeRows(stack as Constant[], step.rowLengths)))
        break
      case 'operator': {
        const last = pop<Value>()
        const operands = step.operands === 1 ? [last] : [pop<Value>(), last]
        stack.push(handler.callOperator(step.name, operands))
        break
      }
      case 'enter':
        if (program[step.call]!.do === 'call' && handler.lazyCalls?.isLazy(step.name)) {
          stack.push(handler.lazyCalls.callLazily(step.name, listArguments(program, at, handler)))
          at = step.call
        } else {
          handler.enterFunction(step.name)
        }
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
      case 'callValue': {
        const args = pop<Arguments>()
        handler.leaveFunction(step.name)
        stack.push(handler.callValue(pop<Value>(), args))
        break
      }
      default:
        stack.push(createOperand(step, handler))
    }
  }
  return pop<Value>()
}

/** The arguments of the function that is entered at a step */
function listArguments<Value, Arguments>(
  program: FormulaProgram,
  entered: number,
  handler: FormulaHandler<Value, Arguments>,
): readonly LazyArgument<Value>[] {
  const args: LazyArgument<Value>[] = []
  const empty: LazyArgument<Value> = { name: undefined, evaluate: () => handler.createExpr() }
  const { call } = program[entered] as EnterStep
  let start = entered + 1
  for (let at = start; at < call; at++) {
    const step = program[at]!
    if (step.do === 'enter') at = step.call
    if (step.do !== 'arguments' && step.do !== 'argument') continue
    if (step.do === 'argument' && step.followsEmpty) args.push(empty)
    const isEmpty = step.do === 'argument' ? step.isEmpty : !step.hasFirst
    if (!isEmpty) args.push(createLazyArgument(program, start, at, handler))
    else if (step.do === 'argument') args.push(empty)
    start = at + 1
  }
  return args
}

function createLazyArgument<Value, Arguments>(
  program: FormulaProgram,
  start: number,
  end: number,
  handler: FormulaHandler<Value, Arguments>,
): LazyArgument<Value> {
  const first = program[start]!
  const isName = end === start + 1 && first.do === 'name' && first.sheetPrefix === undefined
  return {
    name: isName ? first.text : undefined,
    evaluate: () => runSteps(program, start, end, handler),
  }
}

function createOperand<Value, Arguments>(
  step: OperandStep,
  handler: FormulaHandler<Value, Arguments>,
): Value | Constant {
  switch (step.do) {
    case 'cell':
      return handler.createCellRefExpr(step.text, step.sheetPrefix)
    case 'columns':
      return handler.createColRefExpr(step.text, step.sheetPrefix)
    case 'rows':
      return handler.createRowRefExpr(step.text, step.sheetPrefix)
    case 'name':
      return handler.getVariableExpr(step.text, step.sheetPrefix)
    case 'number':
      return handler.numberify(step.text)
    case 'negativeNumber':
      return -handler.numberify(step.text)
    case 'string':
      return handler.extractString(step.text)
    case 'logic':
      return step.value
    case 'error':
      return handler.getErrorFromText(step.text)
  }
}

/** Takes the elements of an array off the stack, on which they lie row by row. */
function takeRows(stack: Constant[], rowLengths: readonly number[]): Constant[][] {
  const count = rowLengths.reduce((sum, length) => sum + length, 0)
  const elements = stack.splice(stack.length - count)
  let end = 0
  return rowLengths.map(length => {
    end += length
    return elements.slice(end - length, end)
  })
}
