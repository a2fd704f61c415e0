import type { HyperlinkJson } from '#sheet/model/workbook/snapshot.ts'
import type { Relationship } from '../../container/office-package.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'

/** A link over more cells than this only answers in the first ones. */
const mostCells = 1000
/** Beyond so many cells in all, each link has but its first one. */
const mostInAll = 100_000

export function readLinks(
  root: XmlElement,
  relationships: ReadonlyMap<string, Relationship>,
): HyperlinkJson[] {
  const links: HyperlinkJson[] = []
  for (const { attributes } of childrenNamed(childElement(root, 's:hyperlinks'), 's:hyperlink')) {
    const { ref, location = '', display = '' } = attributes
    const target = relationships.get(attributes['r:id'] ?? '')
    const address = target?.external ? target.target + (location && `#${location}`) : location
    const area = readArea(ref)
    if (!area || !address) continue
    const most = links.length < mostInAll ? mostCells : 1
    let count = 0
    for (let row = area.top; row <= area.bottom && count < most; row++) {
      for (let col = area.left; col <= area.right && count < most; col++, count++) {
        links.push({ id: `l${links.length + 1}`, row, col, display, location: address })
      }
    }
  }
  return links
}
