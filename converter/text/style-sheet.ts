import { readStyle } from './page-style.ts'

type Declarations = ReadonlyMap<string, string>

/** What selectors ask of an element. */
export interface PageElement {
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
}

interface Rule {
  /** of the element and those around it, such as `["table.grid", "td"]` */
  readonly parts: readonly Part[]
  readonly declarations: Declarations
  /** The more a selector asks for, the later it counts. */
  readonly weight: number
  readonly id: number
}

interface Part {
  /** "" for any */
  readonly name: string
  readonly classes: readonly string[]
  readonly id: string | undefined
}

/** Of rules that may hold for an element, of elements that one asks for, and of classes. No page needs more, and each costs time. */
const mostRules = 200
const mostParts = 6
const mostClasses = 50
/** Around an element, from the nearest on */
const mostAround = 32
/** More come from programs that write each element's look anew. */
const mostKept = 10_000

/** The style sheets of a web page. Selectors that ask for more than names, classes and ids say nothing. */
export class StyleSheet {
  /** by what the last part of the selector asks for: ".total", "#sum", "td" or "" */
  readonly #rules = new Map<string, Rule[]>()
  /** Elements that look alike share what is said of them: by the rules and their own style. */
  readonly #known = new Map<string, Declarations>()
  #ruleCount = 0
  /** by the name of a kind of page, "" for all */
  readonly pages = new Map<string, Declarations>()

  add(css: string): void {
    const plain = css.replace(/<!--|-->/g, '').replace(/\/\*[^*]*\*+(?:[^/*][^*]*\*+)*\//g, '')
    for (const rule of plain.split('}')) {
      const brace = rule.lastIndexOf('{')
      if (brace < 0) continue
      const declarations = readStyle(rule.slice(brace + 1))
      const selectors = rule.slice(rule.lastIndexOf('{', brace - 1) + 1, brace).toLowerCase()
      for (const selector of selectors.split(',')) this.#addRule(selector.trim(), declarations)
    }
  }

  /** What all rules and the element's own style say of it. `around` are the elements around it, from the outermost on. */
  declarationsOf(element: PageElement, around: readonly PageElement[] = []): Declarations {
    const { name, attributes } = element
    const id = attributes.id && `#${attributes.id.toLowerCase()}`
    const keys = ['', name, ...classesOf(element).map(one => `.${one}`), ...(id ? [id] : [])]
    const rules = keys
      .flatMap(key => this.#rules.get(key) ?? [])
      .slice(0, mostRules)
      .filter(({ parts }) => holdsFor(parts, element, around))
      .sort((one, other) => one.weight - other.weight)
    const key = `${rules.map(rule => rule.id).join(' ')};${attributes.style ?? ''}`
    const known = this.#known.get(key)
    if (known) return known
    const all = [...rules.map(rule => rule.declarations), readStyle(attributes.style)]
    const found: Declarations = new Map(all.flatMap(declarations => [...declarations]))
    if (this.#known.size >= mostKept) this.#known.clear()
    this.#known.set(key, found)
    return found
  }

  #addRule(selector: string, declarations: Declarations): void {
    if (selector.startsWith('@')) {
      const [, page] = /^@page\s*([\w-]*)$/.exec(selector) ?? []
      if (page !== undefined) this.pages.set(page, declarations)
      return
    }
    const texts = selector.split(/[\s>]+/)
    const parts = texts.length <= mostParts ? texts.map(readPart) : []
    const last = parts.at(-1)
    if (!last || !parts.every(part => part !== undefined)) return
    const key = last.id ? `#${last.id}` : last.classes[0] ? `.${last.classes[0]}` : last.name
    const rules = this.#rules.get(key) ?? []
    if (rules.length >= mostRules) return
    const weight = parts.reduce((sum, part) => sum + weightOf(part), 0)
    this.#rules.set(key, [...rules, { parts, declarations, weight, id: this.#ruleCount++ }])
  }
}

const weightOf = ({ name, classes, id }: Part) =>
  (id ? 10_000 : 0) + 100 * classes.length + (name ? 1 : 0)

function readPart(text: string): Part | undefined {
  const [, name = '', others = ''] = /^(\*|[a-z][\w:\\-]*)?((?:[.#][\w-]+)*)$/.exec(text) ?? []
  if (name === '' && others === '') return undefined
  const asked = others.match(/[.#][\w-]+/g) ?? []
  return {
    name: name === '*' ? '' : name.replaceAll('\\', ''),
    classes: asked.filter(one => one.startsWith('.')).map(one => one.slice(1)),
    id: asked.find(one => one.startsWith('#'))?.slice(1),
  }
}

const noClasses: readonly string[] = []
const classes = new WeakMap<PageElement['attributes'], readonly string[]>()

/** They are asked for again by every element inside. */
function classesOf({ attributes }: PageElement): readonly string[] {
  if (!attributes.class) return noClasses
  const known = classes.get(attributes)
  if (known) return known
  const found = attributes.class.toLowerCase().split(/\s+/, mostClasses).filter(Boolean)
  classes.set(attributes, found)
  return found
}

function isMeant({ name, classes: asked, id }: Part, element: PageElement): boolean {
  if (name !== '' && name !== element.name) return false
  if (id !== undefined && id !== element.attributes.id?.toLowerCase()) return false
  if (asked.length === 0) return true
  const own = classesOf(element)
  return asked.every(one => own.includes(one))
}

function holdsFor(
  parts: readonly Part[],
  element: PageElement,
  around: readonly PageElement[],
): boolean {
  if (!isMeant(parts.at(-1)!, element)) return false
  let next = parts.length - 2
  const first = Math.max(0, around.length - mostAround)
  for (let at = around.length - 1; next >= 0 && at >= first; at--) {
    if (isMeant(parts[next]!, around[at]!)) next--
  }
  return next < 0
}
