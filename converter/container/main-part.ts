import { childrenNamed } from '../xml/xml-element.ts'
import { contentTypeOf } from './content-type.ts'
import type { OfficePackage } from './office-package.ts'
import { contentTypesPart, relationshipsPartOf, resolvePartName } from './part-name.ts'

export const presentationPart = 'ppt/presentation.xml'
export const workbookPart = 'xl/workbook.xml'

/** Where the document is when the package doesn't say so. */
const usualMainParts = ['word/document.xml', presentationPart, workbookPart, 'content.xml']

/** Throws where the package holds no document. */
export function findMainPart(
  file: Pick<OfficePackage, 'has' | 'readXml' | 'relationshipsOf'>,
): string {
  const named = [...file.relationshipsOf('').values()]
    .filter(({ type, external }) => type === 'officeDocument' && !external)
    .map(({ target }) => target)
  const [found, ...others] = [...named, ...usualMainParts].filter(part => file.has(part))
  if (found === undefined) return findLostPart(file)
  return (isOther(file, found) && others[0]) || found
}

/** Sheets and slides can be shown without the part that lists them. */
const listingParts: ReadonlyMap<string, string> = new Map([
  [presentationPart, 'ppt/slides/slide1.xml'],
  [workbookPart, 'xl/worksheets/sheet1.xml'],
  // Some programs write workbooks without folders.
  ['workbook.xml', 'sheet1.xml'],
])

/** Where neither the package's links nor its usual names lead to a document. */
function findLostPart(file: Pick<OfficePackage, 'has' | 'readXml'>): string {
  const types = childrenNamed(file.readXml(contentTypesPart), 'Override')
  const main = types.find(
    ({ attributes }) => isMainType(attributes.ContentType) && file.has(attributes.PartName ?? ''),
  )
  if (main) return resolvePartName('', main.attributes.PartName!)
  for (const [part, first] of listingParts) {
    if (file.has(relationshipsPartOf(part)) || file.has(first)) return part
  }
  throw new Error('The archive holds no office document.')
}

/** Only the types of documents have it in them. */
const isMainType = (type = ''): boolean => /\bmain\b/.test(type)

/** Damaged packages name one of the document's other parts. */
function isOther(file: Pick<OfficePackage, 'readXml'>, part: string): boolean {
  if (usualMainParts.includes(part)) return false
  const type = contentTypeOf(file, part)
  return type !== '' && !isMainType(type)
}
