import { withoutAddressEscapes } from '../without-address-escapes.ts'
import { withoutCssComments } from '../without-css-comments.ts'
import { styleFunctions } from './known-names.ts'

/** What a drawing's own names stand for. */
export interface DrawingNames {
  /** the new name of the element that the file calls `id` */
  readonly idOf: (id: string) => string | undefined
  /** values of custom properties */
  readonly variables: ReadonlyMap<string, string>
}

/** Characters. No drawing program writes more, but for the points of an outline. */
export const longestValue = 10_000

/**
 * The value as every browser reads it, without escapes, comments and variables. Undefined when it calls
 * anything but known functions, or refers to something outside of the drawing.
 */
export function readStyleValue(source: string, names: DrawingNames): string | undefined {
  if (source.length > longestValue) return undefined
  if (/^[\w\s.#%,+-]*$/.test(source)) return source
  const value = withoutVariables(withoutEscapes(source), names)?.trim()
  if (value === undefined || /[\\;{}<@]|\/\*/.test(value)) return undefined

  let isKnown = true
  // The look-behind lets a name begin only at its first letter: tried from each, a very long one would take minutes.
  const resolved = value.replace(
    /(?<![\w-])([\w-]*)\((?:\s*"([^"]*)"\s*\)|\s*'([^']*)'\s*\)|([^"'()]*)\))?/g,
    (call, name: string, double?: string, single?: string, plain?: string) => {
      const called = name.toLowerCase()
      if (called === 'url') {
        const id = idIn(double ?? single ?? plain ?? '', names)
        // Browsers leave out what an address without an element would add, too.
        return id === undefined ? 'none' : `url(#${id})`
      }
      isKnown &&= called === '' || styleFunctions.has(called)
      return call
    },
  )
  return isKnown ? resolved : undefined
}

const variable = /var\(\s*(--[\w-]+)\s*(?:,([^()]*(?:\([^()]*\)[^()]*)*))?\)/gi
/** How often a variable may name the next one. Some name themselves. */
const deepestVariable = 8

/** Undefined for a value that gets too long. */
function withoutVariables(source: string, { variables }: DrawingNames): string | undefined {
  let value = source
  let length = source.length
  for (let depth = 0; depth < deepestVariable && /var\(/i.test(value); depth++) {
    value = value.replace(variable, (_, name: string, otherwise = '') => {
      const meant = variables.get(name) ?? otherwise
      length += meant.length
      return length > longestValue ? '' : meant
    })
    if (length > longestValue) return undefined
  }
  return value
}

/** The new name of the element in the same drawing that an address points at. */
export function idIn(address: string, { idOf }: DrawingNames): string | undefined {
  const reference = address.trim()
  if (!reference.startsWith('#')) return undefined
  const id = reference.slice(1)
  return idOf(id) ?? idOf(withoutAddressEscapes(id))
}

/** Letters may be written by their numbers, and comments may stand anywhere. */
export function withoutEscapes(css: string): string {
  const plain = withoutCssComments(css)
  if (!plain.includes('\\')) return plain
  return plain.replace(/\\(?:([\da-f]{1,6})\s?|([^\n]))/gi, (_, code?: string, letter?: string) => {
    const point = Number.parseInt(code ?? '', 16)
    return letter ?? (point > 0 && point < 0x11_0000 ? String.fromCodePoint(point) : '\ufffd')
  })
}
