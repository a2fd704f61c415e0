import type { Argument } from '../../../formula/evaluate/argument.ts'
import { functionTable } from '../../../formula/functions/function-table.ts'
import type { FormulaSyntaxTip } from '../input-companions.ts'
import './argument-tip.css'

/** The kinds of values that a function of the engine takes */
export class ArgumentTip implements FormulaSyntaxTip {
  readonly #panel = document.createElement('div')

  constructor() {
    this.#panel.className = 'formula-syntax-tip'
    this.#panel.hidden = true
    document.body.append(this.#panel)
  }

  /** Hides where no function is known by the name. */
  setState(name: string, argument: number): void {
    const found = functionTable.get(name.toUpperCase())
    this.#panel.hidden = !found
    if (!found) return
    const { args, repeat } = found
    const current = findListed(argument, args.length, repeat.length)
    const parts = [...args, ...repeat].map((one, index) => {
      const part = document.createElement(index === current ? 'b' : 'span')
      const kind = describeKind(one)
      part.textContent = one.isOptional || index >= args.length ? `[${kind}]` : kind
      return part
    })
    const list = parts.flatMap((part, index) => (index > 0 ? [', ', part] : [part]))
    const end = repeat.length > 0 ? ', …)' : ')'
    this.#panel.replaceChildren(`${name.toUpperCase()}(`, ...list, end)
  }

  align(input: HTMLElement): void {
    const { left, bottom } = input.getBoundingClientRect()
    this.#panel.style.left = `${left}px`
    this.#panel.style.top = `${bottom}px`
  }

  /** Never, as nothing in the panel can be pressed. */
  isFocused(): boolean {
    return false
  }

  collapse(): void {
    this.#panel.hidden = true
  }

  destroy(): void {
    this.#panel.remove()
  }
}

/** The place of an argument in the list, whose last ones may be repeated. -1 for one that the function doesn't take. */
function findListed(argument: number, count: number, repeated: number): number {
  if (argument < count) return argument
  return repeated === 0 ? -1 : count + ((argument - count) % repeated)
}

function describeKind({ scope, kind }: Argument<unknown>): string {
  return scope === 'reference' || scope === 'whole' ? 'range' : (kind ?? 'value')
}
