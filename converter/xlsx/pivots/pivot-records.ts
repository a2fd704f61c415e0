import type { RecordItemJson } from '#sheet/pivot/pivot-json.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { childrenNamed, elements } from '../../xml/xml-element.ts'
import { readItem } from './pivot-cache.ts'

/** The rows of the data as they were when the table was refreshed last. Files may leave them out. */
export function readPivotRecords(
  file: OfficePackage,
  part: string | undefined,
): readonly (readonly RecordItemJson[])[] {
  const root = part === undefined ? undefined : file.readXml(part)
  return childrenNamed(root, 's:r').map(record =>
    elements(record).map((item): RecordItemJson => {
      if (item.name !== 's:x') return readItem(item)
      return { type: 'shared', value: Number(item.attributes.v) || 0 }
    }),
  )
}
