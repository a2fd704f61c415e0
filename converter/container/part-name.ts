import { withoutAddressEscapes } from '#common/without-address-escapes.ts'

/** The part that says what each part of a package is. Only modern files have it. */
export const contentTypesPart = '[Content_Types].xml'

/** Under this key a part is found, however its name is written. */
export function partKey(name: string): string {
  return withoutAddressEscapes(name).replace(/\\/g, '/').replace(/^\/+/, '').toLowerCase()
}

/** The name that a reference in the part `source` means; the package itself refers from "". */
export function resolvePartName(source: string, target: string): string {
  const path = withoutAddressEscapes(target).replace(/\\/g, '/').replace(/#.*$/, '')
  const steps = path.startsWith('/') ? [] : source.split('/').slice(0, -1)
  for (const step of path.split('/')) {
    if (step === '..') steps.pop()
    else if (step !== '' && step !== '.') steps.push(step)
  }
  return steps.join('/')
}

/** Where the relationships of `part` stand; those of the package itself with "". */
export function relationshipsPartOf(part: string): string {
  const slash = part.lastIndexOf('/') + 1
  return `${part.slice(0, slash)}_rels/${part.slice(slash)}.rels`
}
