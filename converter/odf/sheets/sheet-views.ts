import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** How a sheet was seen last. */
export interface SheetView {
  readonly frozenRows: number
  readonly frozenCols: number
  readonly hidesGrid: boolean
}

/** The mode of a split whose first part doesn't scroll */
const frozen = '2'

/**
 * Settings are lists within lists. Those of sheets are mostly on the third level, but all are asked: no others have such
 * items.
 */
const deepestList = 10

/** By the names of the sheets. */
export function readSheetViews(settings: XmlElement | undefined): ReadonlyMap<string, SheetView> {
  const views = new Map<string, SheetView>()
  const visit = (element: XmlElement, depth: number): void => {
    const items = new Map(elements(element).map(item => [nameOf(item), ownText(item)]))
    const countOf = (direction: string) =>
      items.get(`${direction}SplitMode`) === frozen
        ? Number(items.get(`${direction}SplitPosition`)) || 0
        : 0
    const [frozenCols, frozenRows] = [countOf('Horizontal'), countOf('Vertical')]
    const hidesGrid = items.get('ShowGrid') === 'false'
    if (frozenRows > 0 || frozenCols > 0 || hidesGrid) {
      views.set(nameOf(element), { frozenRows, frozenCols, hidesGrid })
    }
    if (depth < deepestList) for (const child of elements(element)) visit(child, depth + 1)
  }
  if (settings) visit(settings, 0)
  return views
}

function nameOf({ attributes }: XmlElement): string {
  return attributes['config:name'] ?? ''
}
