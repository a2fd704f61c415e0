import { makeElement } from '../../../xml/make-element.ts'
import { elements, type XmlElement } from '../../../xml/xml-element.ts'

/** What a path's coordinates fill, where it has units of its own */
export interface PathSize {
  readonly w: string
  readonly h: string
}

/** The parts of a shape's outline, with what it leaves unsaid: their light, and which of them are in front. */
export function completePaths(
  paths: readonly XmlElement[],
  type: string,
  sizes: readonly (PathSize | undefined)[],
): readonly XmlElement[] {
  const lit = paths.map((path, at) => {
    const fill = path.attributes.fill ?? litSides.get(type)?.[at]
    return makeElement(path.name, { ...path.attributes, fill, ...sizes[at] }, path.children)
  })
  return type === 'non-primitive' ? lit : withLinesInFront(lit)
}

/**
 * The edges within a shape, such as those of a scroll's rolls, may come before the area that they are seen on. Drawings
 * that are no kind of shape mean the order that they have.
 */
function withLinesInFront(paths: readonly XmlElement[]): readonly XmlElement[] {
  const isLine = (path: XmlElement) => elements(path).at(-1)?.name !== 'a:close'
  const lastArea = paths.findLastIndex(path => !isLine(path))
  const covered = new Set(
    paths.filter((path, at) => at < lastArea && isLine(path) && path.attributes.stroke !== '0'),
  )
  return covered.size === 0
    ? paths
    : [
        ...paths.map(path => (covered.has(path) ? changed(path, { stroke: 0 }) : path)),
        ...Array.from(covered, path => changed(path, { fill: 'none' })),
      ]
}

const changed = (
  { name, attributes, children }: XmlElement,
  look: Readonly<Record<string, string | number>>,
) => makeElement(name, { ...attributes, ...look }, children)

const darkBehind = [undefined, 'darkenLess', 'darkenLess']

/** The light on the parts of older shapes, of which their outlines say nothing. */
const litSides: ReadonlyMap<string, readonly (string | undefined)[]> = new Map([
  ['can', [undefined, 'lighten']],
  ['cube', [undefined, 'lightenLess', 'darkenLess']],
  ['quad-bevel', [undefined, 'lightenLess', 'darken', 'darkenLess', 'lighten']],
  // a bevelled octagon, which has no other name
  ['col-60da8460', [undefined, 'darkenLess', 'darken', 'darken', 'lightenLess', 'lighten']],
  // a bevelled diamond
  ['col-502ad400', [undefined, 'darkenLess', 'darken', 'darkenLess', 'lighten']],
  ['smiley', darkBehind],
  ['paper', darkBehind],
  ['vertical-scroll', darkBehind],
  ['horizontal-scroll', darkBehind],
  ...[102, 103, 104, 105].map(kind => [`mso-spt${kind}`, darkBehind] as const),
])
