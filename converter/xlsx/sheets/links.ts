import type { HyperlinkJson } from '#sheet/model/workbook/snapshot.ts'
import type { Relationship } from '../../container/office-package.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { countCells, readArea } from '../area.ts'

/** A link over more cells than this only answers in the first ones. */
const mostCells = 1000
/** Beyond so many cells in all, each link has but its first one. */
const mostInAll = 100_000
/** Letters of all addresses that are written once more for a further cell: a file names one for any number of cells. */
const mostRepeatedLetters = 40_000_000
/** What a link takes besides its address, in letters. */
const lettersOfLink = 100

export function readLinks(
  root: XmlElement,
  relationships: ReadonlyMap<string, Relationship>,
): HyperlinkJson[] {
  const links: HyperlinkJson[] = []
  const known = new Set<string>()
  let repeatedLetters = 0
  for (const { attributes } of childrenNamed(childElement(root, 's:hyperlinks'), 's:hyperlink')) {
    const { ref, location = '', display = '' } = attributes
    const target = relationships.get(attributes['r:id'] ?? '')
    const address = target?.external ? target.target + (location && `#${location}`) : location
    const area = readArea(ref)
    if (!area || !address) continue
    const width = area.right - area.left + 1
    const most = links.length < mostInAll ? mostCells : 1
    const count = Math.min(most, countCells(area))
    for (let at = 0; at < count; at++) {
      if (known.has(address)) {
        if (repeatedLetters > mostRepeatedLetters) break
        repeatedLetters += lettersOfLink + address.length + display.length
      }
      known.add(address)
      const [row, col] = [area.top + Math.floor(at / width), area.left + (at % width)]
      links.push({ id: `l${links.length + 1}`, row, col, display, location: address })
    }
  }
  return links
}
