/** The usual prefix by the file's own. Drawings in web pages name no namespace. */
export type Prefixes = ReadonlyMap<string, string | undefined>

export const outermostPrefixes: Prefixes = new Map([
  ['', 'svg'],
  ['xml', 'xml'],
])

/** Of SVG's own namespaces. Each element that declares one copies the list. */
const maximalPrefixCount = 20

const namespaces = new Map([
  ['http://www.w3.org/2000/svg', 'svg'],
  ['http://www.w3.org/1999/xlink', 'xlink'],
])

export function splitName(name: string): [prefix: string, localName: string] {
  const colon = name.indexOf(':')
  return colon < 0 ? ['', name] : [name.slice(0, colon), name.slice(colon + 1)]
}

/** Those that hold within an element with these attributes. */
export function prefixesWithin(outer: Prefixes, given: Readonly<Record<string, string>>): Prefixes {
  let prefixes: Map<string, string | undefined> | undefined
  for (const name in given) {
    if (!name.startsWith('xmlns')) continue
    const usual = namespaces.get(given[name]!)
    const prefix = name.slice('xmlns:'.length)
    if (outer.get(prefix) === usual) continue
    prefixes ??= new Map(outer)
    prefixes.set(prefix, usual)
  }
  if (prefixes && prefixes.size > maximalPrefixCount) {
    throw new Error('The drawing has too many namespaces.')
  }
  return prefixes ?? outer
}

/** By their names without a prefix, but for those of XML itself. Those of other programs are left out. */
export function attributesOf(
  given: Readonly<Record<string, string>>,
  prefixes: Prefixes,
): ReadonlyMap<string, string> {
  const attributes = new Map<string, string>()
  for (const key in given) {
    const [prefix, name] = splitName(key)
    if (prefix === '') attributes.set(name, given[key]!)
    else if (prefix === 'xml') attributes.set(key, given[key]!)
    else if (prefixes.get(prefix) === 'xlink' && name === 'href' && given.href === undefined) {
      attributes.set(name, given[key]!)
    }
  }
  return attributes
}
