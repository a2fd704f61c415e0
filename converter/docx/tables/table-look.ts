import { readFlag } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Which special parts of its style a table uses. */
export interface TableLook {
  readonly firstRow: boolean
  readonly lastRow: boolean
  readonly firstColumn: boolean
  readonly lastColumn: boolean
  readonly rowBands: boolean
  readonly columnBands: boolean
}

/** Newer files have an attribute for each, older ones a bit of `w:val`. */
export function readTableLook(element: XmlElement | undefined): TableLook {
  const attributes = element?.attributes
  const bits = Number.parseInt(attributes?.['w:val'] ?? '0', 16) || 0
  const isSet = (name: string, bit: number): boolean => {
    const value = attributes?.[name]
    return value === undefined ? (bits & bit) !== 0 : readFlag(value)
  }
  return {
    firstRow: isSet('w:firstRow', 0x20),
    lastRow: isSet('w:lastRow', 0x40),
    firstColumn: isSet('w:firstColumn', 0x80),
    lastColumn: isSet('w:lastColumn', 0x100),
    rowBands: !isSet('w:noHBand', 0x200),
    columnBands: !isSet('w:noVBand', 0x400),
  }
}
