import { childrenNamed } from '../xml/xml-element.ts'
import type { OfficePackage } from './office-package.ts'
import { contentTypesPart, partKey } from './part-name.ts'

/** What the package says of the part. Empty where it says nothing of this one alone. */
export function contentTypeOf(file: Pick<OfficePackage, 'readXml'>, part: string): string {
  const types = childrenNamed(file.readXml(contentTypesPart), 'Override')
  const own = types.find(({ attributes }) => partKey(attributes.PartName ?? '') === partKey(part))
  return own?.attributes.ContentType ?? ''
}
