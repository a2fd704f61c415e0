import type { Size } from '#common/size.ts'
import * as errors from '../../syntax/error-values.ts'
import type { OperatorName } from '../../syntax/formula-handler.ts'
import { acceptsCount } from './call-function.ts'
import { FunctionCallHandler } from './call-handler.ts'
import { EvalValue, ExprType } from './eval-value.ts'
import type { FormulaFunction } from './formula-function.ts'
import { measureCall } from './measure.ts'

/** A result that is only measured. */
class SizedValue extends EvalValue {
  constructor(readonly size: Size) {
    super(ExprType.ARRAY, [])
  }

  override resolveDimension(): Size {
    return this.size
  }
}

/** Finds how large a formula's result will be, and evaluates only what its size depends on. */
export class DimensionCallHandler extends FunctionCallHandler {
  override enterFunction(upperCaseName: string): void {
    this.context.getDimHelper().enter(upperCaseName)
  }

  override leaveFunction(_name: string): void {
    this.context.getDimHelper().leave()
  }

  override createArgs(...first: EvalValue[]): EvalValue[] {
    this.context.getDimHelper().countArguments(first.length)
    return super.createArgs(...first)
  }

  override pushArgs(args: EvalValue[], value: EvalValue): void {
    this.context.getDimHelper().countArguments(1)
    super.pushArgs(args, value)
  }

  override callFunction(upperCaseName: string, args: EvalValue[]): EvalValue {
    const target = this.context.functions.get(upperCaseName)
    if (!target) return this.callNamed(upperCaseName, args) ?? EvalValue.fromValue(0)
    if (target.size === 'evaluate' || this.#needsRealValue()) {
      return super.callFunction(upperCaseName, args)
    }
    return acceptsCount(target, args.length)
      ? this.#measure(target, args)
      : EvalValue.fromValue(errors.na)
  }

  override callOperator(name: OperatorName, operands: EvalValue[]): EvalValue {
    if (this.#needsRealValue()) return super.callOperator(name, operands)
    return this.#measure(this.context.language.operators[name], operands)
  }

  /** Whether what is read counts by its value and not just by its size, for any of the functions around it. */
  #needsRealValue(): boolean {
    const { functions } = this.context
    return this.context.getDimHelper().some((name, argCount) => {
      const target = functions.get(name)
      return target !== undefined && (target.size === 'evaluate' || argCount < target.valuedForSize)
    })
  }

  /** Gives 0 for a single value, whichever it is: only sizes count here. */
  #measure(target: FormulaFunction, args: readonly EvalValue[]): EvalValue {
    const size = measureCall(target, args, this.context)
    return size.height > 0 && size.width > 0 ? new SizedValue(size) : EvalValue.fromValue(0)
  }
}
