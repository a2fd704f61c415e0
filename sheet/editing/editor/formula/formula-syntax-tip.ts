/*
 * Shows a line such as "NAME(number, [text])" under the input while the caret is between a
 * function's brackets. `show` rebuilds the panel from the function's entry in the table on each
 * call, and sets the current argument in bold. The panel hangs on the body from the constructor
 * until `destroy`.
 */
import type { Argument } from '../../../formula/evaluate/argument.ts'
import {
  toBoolean,
  toComplexText,
  toInteger,
  toNumberValue,
} from '../../../formula/evaluate/converters.ts'
import { toText } from '../../../formula/evaluate/to-text.ts'
import { functionTable } from '../../../formula/functions/function-table.ts'
import type { OpenFunction } from './open-function.ts'
import './formula-syntax-tip.css'

/**
 * Keyed by the converter functions themselves, as an argument has no other mark of its kind here.
 * One with a converter that isn't listed is called "value".
 */
const kinds = new Map<unknown, string>([
  [toNumberValue, 'number'],
  [toInteger, 'number'],
  [toBoolean, 'logical'],
  [toText, 'text'],
  [toComplexText, 'text'],
])

/** Says what the function takes in whose brackets one types, and which argument comes now. */
export class FormulaSyntaxTip {
  readonly #panel = document.createElement('div')

  constructor() {
    this.#panel.className = 'formula-syntax-tip'
    this.#panel.hidden = true
    document.body.append(this.#panel)
  }

  /** Below the input. Hides where no function is known by the name. */
  show(open: OpenFunction | null, input: HTMLElement): void {
    const found = open && functionTable.get(open.name.toUpperCase())
    this.#panel.hidden = !found
    if (!open || !found) return
    const { args, repeat } = found
    const beyond = open.argument - args.length
    // Arguments past the fixed ones go round the repeated ones. With one fixed and two repeated,
    // argument 4 is 3 beyond, so 1 + 3 % 2 marks index 2. Where nothing repeats, the remainder is
    // NaN, which equals no index, and nothing is bold.
    const current = beyond < 0 ? open.argument : args.length + (beyond % repeat.length)
    const parts = [...args, ...repeat].map((argument, index) => {
      const part = document.createElement(index === current ? 'b' : 'span')
      const kind = describeKind(argument)
      part.textContent = argument.isOptional || index >= args.length ? `[${kind}]` : kind
      return part
    })
    const list = parts.flatMap((part, index) => (index > 0 ? [', ', part] : [part]))
    const end = repeat.length > 0 ? ', …)' : ')'
    this.#panel.replaceChildren(`${open.name.toUpperCase()}(`, ...list, end)
    // Measured anew on each call, as the panel doesn't follow the input by itself.
    const { left, bottom } = input.getBoundingClientRect()
    this.#panel.style.left = `${left}px`
    this.#panel.style.top = `${bottom}px`
  }

  collapse(): void {
    this.#panel.hidden = true
  }

  destroy(): void {
    this.#panel.remove()
  }
}

function describeKind({ scope, convert }: Argument<unknown>): string {
  if (scope === 'reference' || scope === 'whole') return 'range'
  return kinds.get(convert) ?? 'value'
}
