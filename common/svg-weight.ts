import { Parser } from 'htmlparser2'

/** Elements that a browser draws without a noticeable pause */
const maximalWeight = 100_000
/** A step of a filter goes over each pixel of what it is laid on. */
const filterStepWeight = 20
/** They are drawn in the time of one element. */
const lettersOfElement = 10
/** How deep elements may stand in each other, and references lead on: browsers follow both by recursion. */
const maximalDepth = 200

/**
 * Whether a browser can draw an SVG text without standing still. Parts that are used over and over, or
 * clipped by others that are clipped themselves, make endless work of a small text.
 */
export function isLightSvg(text: string): boolean {
  return new SvgScales().weigh(text) <= maximalWeight
}

/** An element with an id and what stands in it, or the style rules for a class. */
interface Part {
  elementCount: number
  /** how often each other part is drawn with this one */
  readonly uses: Map<string, number>
}

interface Measure {
  /** elements to draw */
  readonly weight: number
  readonly depth: number
}

const nothing: Measure = { weight: 0, depth: 0 }
const endless: Measure = { weight: Number.POSITIVE_INFINITY, depth: Number.POSITIVE_INFINITY }

class SvgScales {
  /** by "#id" or ".class"; all that has no id belongs to "" */
  readonly #parts = new Map<string, Part>()
  readonly #measures = new Map<string, Measure>()
  readonly #open: Part[] = [this.#partOf('')]
  #style = ''
  #isStyle = false
  #isTooDeep = false

  weigh(text: string): number {
    const parser = new Parser(this, { xmlMode: true })
    parser.write(text)
    parser.end()
    this.#readStyle()
    return this.#isTooDeep ? endless.weight : this.#measure('', 0).weight
  }

  onopentag(name: string, attributes: Readonly<Record<string, string>>): void {
    const outer = this.#open.at(-1)!
    const { id } = attributes
    const part = id === undefined ? outer : this.#partOf(`#${id}`)
    if (part !== outer) addUse(outer, `#${id}`)
    part.elementCount += /^(?:svg:)?fe[A-Z]/.test(name) ? filterStepWeight : 1
    this.#open.push(part)
    this.#isTooDeep ||= this.#open.length > maximalDepth
    this.#isStyle = name === 'style'
    for (const key in attributes) {
      const value = attributes[key]!
      if (key === 'class') for (const one of value.split(/\s+/)) addUse(part, `.${one}`)
      else if (!key.endsWith('href')) addReferences(part, value)
      else if (value.startsWith('#')) addUse(part, value)
      else part.elementCount += weightOfInner(value)
    }
  }

  ontext(text: string): void {
    if (this.#isStyle) this.#style += text
    else this.#open.at(-1)!.elementCount += text.trim().length / lettersOfElement
  }

  onclosetag(): void {
    this.#open.pop()
    this.#isStyle = false
  }

  /** Rules for classes: drawing programs write no others. */
  #readStyle(): void {
    for (const rule of this.#style.split('}')) {
      const [selector = '', declarations = ''] = rule.split('{')
      if (!declarations.includes('url(')) continue
      for (const [name] of selector.matchAll(/\.[\w-]+/g)) {
        addReferences(this.#partOf(name), declarations)
      }
    }
  }

  #partOf(name: string): Part {
    let part = this.#parts.get(name)
    if (!part) {
      part = { elementCount: 0, uses: new Map() }
      this.#parts.set(name, part)
    }
    return part
  }

  #measure(name: string, level: number): Measure {
    const known = this.#measures.get(name)
    if (known) return known
    const part = this.#parts.get(name)
    if (!part) return nothing
    if (level > maximalDepth) return endless
    // Browsers draw nothing of a part that uses itself.
    this.#measures.set(name, nothing)
    let weight = part.elementCount
    let depth = 0
    for (const [used, count] of part.uses) {
      const inner = this.#measure(used, level + 1)
      weight += count * inner.weight
      depth = Math.max(depth, inner.depth + 1)
    }
    const measure = depth > maximalDepth ? endless : { weight, depth }
    this.#measures.set(name, measure)
    return measure
  }
}

function addUse({ uses }: Part, name: string): void {
  uses.set(name, (uses.get(name) ?? 0) + 1)
}

function addReferences(part: Part, text: string): void {
  if (!text.includes('url(')) return
  for (const [, id] of text.matchAll(/url\(\s*["']?(#[^"')\s]+)/g)) addUse(part, id!)
}

/** A picture in the picture may be another SVG text. */
function weightOfInner(address: string): number {
  const [head = '', ...data] = address.split(',')
  if (!/^\s*data:image\/svg/i.test(head)) return 0
  try {
    const text = data.join(',')
    return new SvgScales().weigh(/;base64/i.test(head) ? atob(text) : decodeURIComponent(text))
  } catch {
    // What can't be read isn't drawn either.
    return 0
  }
}
