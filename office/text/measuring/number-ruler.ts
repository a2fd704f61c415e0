import type { TextContext } from '#common/text/measuring/styled-context.ts'

/** Numbers, dates and times as cells show them. Fonts join none of these signs to others. */
const numeric = /^[\d.,:/%() +-]+$/

/** Each of those signs has a lower code. */
const codeCount = 128

/**
 * Measures numbers by their signs. Each cell that scrolls into view has another one, and a canvas takes as
 * long to measure a text as to paint it. Signs may stand closer beside some others than beside the rest, so it
 * is pairs that are measured, each once.
 */
export class NumberRuler {
  readonly #context: TextContext
  /** px by the codes of the sign and the one before it, 0 for none */
  readonly #advances = new Map<number, number>()

  constructor(context: TextContext) {
    this.#context = context
  }

  /** Undefined for a text that is more than a number. */
  measure(text: string): number | undefined {
    if (!numeric.test(text)) return undefined
    let width = 0
    let before = 0
    for (let at = 0; at < text.length; at++) {
      const code = text.charCodeAt(at)
      width += this.#advances.get(before * codeCount + code) ?? this.#measurePair(before, code)
      before = code
    }
    return width
  }

  #measurePair(before: number, code: number): number {
    const sign = String.fromCharCode(code)
    const first = before === 0 ? '' : String.fromCharCode(before)
    const advance = this.#widthOf(first + sign) - this.#widthOf(first)
    this.#advances.set(before * codeCount + code, advance)
    return advance
  }

  #widthOf(text: string): number {
    return this.#context.measureText(text).width
  }
}
