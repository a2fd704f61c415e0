import type { XmlElement } from '../../xml/xml-element.ts'
import { readShare, readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { listTableParts } from '../table-parts.ts'
import { textWidth } from './page-size.ts'
import { noSection } from './section-look.ts'

/** 1/20 pt of a column that says nothing of its width: 3 cm */
const usualWidth = 1700

export interface TableWidths {
  /** 1/20 pt. Where `share` is set they may also be mere parts of the table's width: only their ratio counts there. */
  readonly widths: readonly number[]
  /** of the room between the margins, where the table has no width of its own */
  readonly share?: number
  /** The file says nothing of the columns: their text decides. */
  readonly isOpen?: boolean
}

export function readWidths(
  table: XmlElement,
  look: Properties,
  styles: OdfStyles,
  section = noSection,
): TableWidths {
  const columns = listTableParts(table, 'table:table-column').map(({ attributes }) =>
    styles.propertiesOf('table-column', attributes['table:style-name']),
  )
  const own = columns.map(column => readTwips(column.get('style:column-width')))
  const parts = columns.map(column =>
    Number.parseInt(column.get('style:rel-column-width') ?? '', 10),
  )
  const hasLengths = own.some(Boolean)
  if (!hasLengths && !parts.some(part => part > 0)) {
    return { widths: own.map(() => usualWidth), share: 1, isOpen: true }
  }
  // Parts count only where every column has one, and none has a length.
  if (hasLengths || !parts.every(part => part > 0)) {
    const widths = own.map(width => width ?? usualWidth)
    // A section with margins leaves less room than there is between those of the page.
    const hasAllRoom = section.left === 0 && section.right === 0
    return hasAllRoom && reachesMargins(look) ? { widths, share: 1 } : { widths }
  }
  const whole = parts.reduce((sum, part) => sum + part, 0)
  const width = readTwips(look.get('style:width'))
  if (width) return { widths: parts.map(part => Math.round((part / whole) * width)) }
  return {
    widths: parts,
    share: readShare(look.get('style:rel-width')) ?? shareBetween(look, styles),
  }
}

/** What a table's own margins leave of the room between those of the page. */
function shareBetween(look: Properties, styles: OdfStyles): number {
  const room = textWidth(styles)
  const [left = 0, right = 0] = ['left', 'right'].map(side =>
    readTwips(look.get(`fo:margin-${side}`)),
  )
  const share = (room - left - right) / room
  return share > 0 ? share : 1
}

/**
 * Whether a table is as wide as the room for it, whatever width the file stores. One without an alignment and a width is,
 * too, as scripts write it.
 */
function reachesMargins(look: Properties): boolean {
  const hasMargin = ['left', 'right'].some(side => readTwips(look.get(`fo:margin-${side}`)))
  const usual = look.has('style:width') ? undefined : 'margins'
  return (look.get('table:align') ?? usual) === 'margins' && !hasMargin
}
