import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type Content, equationCommands, type Look, type Options } from './equation-commands.ts'

/** A part of a field's code, with how its letters look (`w:rPr`). */
export interface CodeRun {
  readonly text: string
  readonly look: Look
}

export const runOf = ({ text, look }: CodeRun): XmlElement =>
  makeElement('w:r', {}, [look, makeElement('w:t', {}, [text])])

/**
 * The equation that the code of an `EQ` field describes, such as "x = \f(1,\r(2))", in the elements of modern ones.
 * Office programs store no result with it and draw it from the code.
 */
export function readEquationCode(runs: readonly CodeRun[]): XmlElement {
  return makeElement('m:oMath', {}, new CodeReader(runs).readContent().all)
}

/** Whatever lies deeper is written as it stands. */
const mostLevels = 30

/** It says how the field is formatted, not what stands in it: "\* MERGEFORMAT" */
const formatSwitch = /\\\*\s*(?:"[^"]*"|[^\s\\"]+)\s*/y
/**
 * A command's letter, one of those in `equationCommands`, and its options up to the bracket. It has few of them: without a
 * limit, a long row of options would be read anew from each.
 */
const command = /\\([abdfilorsx])((?:\s*\\(?:[lrbfv]c\s*\\.|[a-z]{2}(?:\s*-?\d+)?)){0,10})\s*\(/isuy
const options = /\\(?:([lrbfv]c)\s*\\(.)|([a-z]{2})\s*(-?\d*))/gisu
/** A sign after a backslash stands for itself. */
const text = /[^\\(),;]+|\\?(.)/suy

class CodeReader {
  readonly #runs: readonly CodeRun[]
  readonly #code: string
  #at: number
  #level = 0
  /** the run that is read, and where it ends in the code */
  #run = 0
  #end: number

  constructor(runs: readonly CodeRun[]) {
    this.#runs = runs
    this.#code = runs.map(run => run.text).join('')
    this.#at = /^\s*eq\s*/i.exec(this.#code)?.[0].length ?? 0
    this.#end = runs[0]?.text.length ?? 0
  }

  /** Up to the bracket that ends it. Those of the text itself come in pairs. */
  readContent(): Content {
    const all: XmlElement[] = []
    const separators = new Map<XmlElement, string>()
    let open = 0
    while (this.#at < this.#code.length) {
      if (this.#take(formatSwitch)) continue
      const look = this.#look()
      const found = this.#level < mostLevels ? this.#take(command) : null
      if (found) {
        all.push(...this.#readCommand(found, look))
        continue
      }
      const [written, sign] = this.#takeText()
      if (written === ')' && open === 0 && this.#level > 0) break
      if (written === '(') open += 1
      if (written === ')') open -= 1
      const run = runOf({ text: sign ?? written, look })
      if ((written === ',' || written === ';') && open === 0) separators.set(run, written)
      all.push(run)
    }
    return { all, parts: cut(all, separators) }
  }

  #readCommand([, name = '', before = '']: RegExpExecArray, look: Look): readonly XmlElement[] {
    this.#level += 1
    const content = this.readContent()
    this.#level -= 1
    const said: Options = new Map(
      Array.from(before.matchAll(options), ([, bracket, sign = '', option = '', number = '']) => {
        return bracket ? [bracket.toLowerCase(), sign] : [option.toLowerCase(), number]
      }),
    )
    // Without regard to case, "ſ" matches the "s" of `command`, too, but names none.
    return equationCommands.get(name.toLowerCase())?.(content, said, look) ?? content.all
  }

  /** How the letters look that come next. Goes on to their run, at whose end `#takeText` stops. */
  #look(): Look {
    while (this.#at >= this.#end && this.#run + 1 < this.#runs.length) {
      this.#run += 1
      this.#end += this.#runs[this.#run]!.text.length
    }
    return this.#runs[this.#run]?.look
  }

  #take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.#at
    const found = pattern.exec(this.#code)
    if (found) this.#at = pattern.lastIndex
    return found
  }

  /** No further than its letters look the same. */
  #takeText(): readonly [written: string, sign?: string] {
    const from = this.#at
    const [written, sign] = this.#take(text)!
    if (sign !== undefined || this.#at <= this.#end) return [written, sign]
    this.#at = this.#end
    return [this.#code.slice(from, this.#end)]
  }
}

/** Where numbers have a comma in them, semicolons stand between the parts. */
function cut(
  all: readonly XmlElement[],
  separators: ReadonlyMap<XmlElement, string>,
): XmlElement[][] {
  const sign = [...separators.values()].includes(';') ? ';' : ','
  const parts: XmlElement[][] = [[]]
  for (const element of all) {
    if (separators.get(element) === sign) parts.push([])
    else parts.at(-1)!.push(element)
  }
  return parts
}
