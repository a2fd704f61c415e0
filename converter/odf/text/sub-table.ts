import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { noProperties, type Properties } from '../properties.ts'
import { listTableParts } from '../table-parts.ts'

/** Whether a table in a cell only parts the cell into rows and columns. */
export const isSubTable = ({ attributes }: XmlElement) =>
  attributes['table:is-sub-table'] === 'true'

/** A cell that is parted by a table in it has no look, apart from the line at its left, which is that of its first part. */
export function lookOfCell(cell: XmlElement, styles: OdfStyles): Properties {
  const [parts] = elements(cell)
  if (!parts || !isSubTable(parts)) {
    return styles.propertiesOf('table-cell', cell.attributes['table:style-name'])
  }
  const first = listTableParts(parts, 'table:table-row').flatMap(row => elements(row))[0]
  const look = styles.propertiesOf('table-cell', first?.attributes['table:style-name'])
  const line = look.get('fo:border-left') ?? look.get('fo:border')
  return line === undefined ? noProperties : new Map([['fo:border-left', line]])
}

/** One object for each look, as `cellLook` knows looks by their identity. */
const withoutLine = new WeakMap<Properties, Properties>()

export function withoutLeftLine(look: Properties): Properties {
  const changed = withoutLine.get(look) ?? new Map([...look, ['fo:border-left', 'none']])
  withoutLine.set(look, changed)
  return changed
}
