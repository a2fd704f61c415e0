import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

export interface FrozenPanes {
  readonly rows: number
  readonly cols: number
}

/** How settings say that a split doesn't scroll. */
const frozen = '2'

/** Of lists in each other: those of sheets lie in the third. */
const deepestList = 10

/** By the names of the sheets. */
export function readFrozenPanes(
  settings: XmlElement | undefined,
): ReadonlyMap<string, FrozenPanes> {
  const panes = new Map<string, FrozenPanes>()
  const visit = (element: XmlElement, depth: number): void => {
    const items = new Map(elements(element).map(item => [nameOf(item), ownText(item)]))
    const countOf = (direction: string) =>
      items.get(`${direction}SplitMode`) === frozen
        ? Number(items.get(`${direction}SplitPosition`)) || 0
        : 0
    const [cols, rows] = [countOf('Horizontal'), countOf('Vertical')]
    if (rows > 0 || cols > 0) panes.set(nameOf(element), { rows, cols })
    if (depth < deepestList) for (const child of elements(element)) visit(child, depth + 1)
  }
  if (settings) visit(settings, 0)
  return panes
}

function nameOf({ attributes }: XmlElement): string {
  return attributes['config:name'] ?? ''
}
