import type { RecordItemJson } from '#sheet/pivot/pivot-json.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { childrenNamed, elements } from '../../xml/xml-element.ts'
import { readItem } from './pivot-cache.ts'

/** bytes, enough for a million values. More would leave too little of what may be read for the rest of the file. */
const mostBytes = 16 * 1024 * 1024

/**
 * The rows of the data as they were when the table was refreshed last. Files may leave them out. Without them
 * the table can be changed once it is refreshed.
 */
export function readPivotRecords(
  file: OfficePackage,
  part: string | undefined,
): readonly (readonly RecordItemJson[])[] {
  if (part === undefined || file.sizeOf(part) > mostBytes) return []
  return childrenNamed(file.readXml(part), 's:r').map(record =>
    elements(record).map((item): RecordItemJson => {
      if (item.name !== 's:x') return readItem(item)
      return { type: 'shared', value: Number(item.attributes.v) || 0 }
    }),
  )
}
