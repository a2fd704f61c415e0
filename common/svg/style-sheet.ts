import { pushTo } from '../push-to.ts'
import { withoutCssComments } from '../without-css-comments.ts'
import { type Compound, parseSelector, type Selector } from './selectors.ts'
import { withoutEscapes } from './style-value.ts'

/** Properties with their values as the file has them. */
export interface Declaration {
  readonly property: string
  readonly value: string
  readonly isImportant: boolean
}

export interface StyleRule {
  readonly selector: Selector
  readonly declarations: readonly Declaration[]
  /** characters of these */
  readonly length: number
  /** its place among all rules */
  readonly order: number
}

/** The rules of a style sheet that can match anything in a drawing that stands still. */
export class StyleSheet {
  /** by what the last part of their selectors asks for: "#id", ".class", a name or "*" */
  readonly #rules = new Map<string, StyleRule[]>()
  /** Custom properties of all rules, whatever these are for: what holds where no element around sets them. */
  readonly variables = new Map<string, string>()
  #count = 0

  constructor(css: string) {
    this.#read(withoutCssComments(css).replace(/<!--|-->/g, ' '), 0)
  }

  get isEmpty(): boolean {
    return this.#count === 0
  }

  /** `key` is one of those of `#rules`. Whoever looks for an element's rules has to ask for all keys that fit it. */
  rulesFor(key: string): readonly StyleRule[] {
    return this.#rules.get(key) ?? []
  }

  #read(css: string, depth: number): void {
    for (const [head, body] of blocks(css)) {
      if (head.startsWith('@')) {
        if (depth < deepestMedia && /^@media\s+(?:only\s+)?(?:all|screen)$/i.test(head)) {
          this.#read(body, depth + 1)
        }
        continue
      }
      const declarations = readDeclarations(body)
      for (const { property, value } of declarations) {
        if (property.startsWith('--')) this.variables.set(property, value)
      }
      for (const text of head.split(',')) {
        const selector = parseSelector(text)
        if (!selector) continue
        const rule = { selector, declarations, length: body.length, order: this.#count++ }
        pushTo(this.#rules, keyOf(selector.last), rule)
      }
    }
  }
}

/** Media rules within each other. What stands in them is read again for each. */
const deepestMedia = 2

function keyOf({ id, classes, name }: Compound): string {
  if (id !== undefined) return `#${id}`
  return classes[0] === undefined ? (name ?? '*') : `.${classes[0]}`
}

/** What stands before each pair of braces, and within them. */
function* blocks(css: string): Generator<[head: string, body: string]> {
  for (let at = 0; ; ) {
    const open = css.indexOf('{', at)
    if (open < 0) return
    const end = endOfBlock(css, open)
    const before = css.slice(at, open)
    // Imports and the like end with a semicolon.
    yield [before.slice(before.lastIndexOf(';') + 1).trim(), css.slice(open + 1, end)]
    at = end + 1
  }
}

function endOfBlock(css: string, open: number): number {
  const brace = /[{}]/g
  brace.lastIndex = open + 1
  for (let depth = 1; depth > 0; ) {
    const found = brace.exec(css)
    if (!found) return css.length
    depth += found[0] === '{' ? 1 : -1
  }
  return brace.lastIndex - 1
}

export function readDeclarations(css: string): Declaration[] {
  const declarations: Declaration[] = []
  for (const text of withoutCssComments(css).split(';')) {
    const colon = text.indexOf(':')
    if (colon < 0) continue
    const name = withoutEscapes(text.slice(0, colon)).trim()
    const value = text.slice(colon + 1).trim()
    const plain = value.replace(/!\s*important$/i, '').trimEnd()
    declarations.push({
      property: name.startsWith('--') ? name : name.toLowerCase(),
      value: plain,
      isImportant: plain !== value,
    })
  }
  return declarations
}
