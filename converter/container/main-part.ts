import { contentTypeOf } from './content-type.ts'
import type { OfficePackage } from './office-package.ts'
import { relationshipsPartOf } from './part-name.ts'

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

/** Sheets and slides can be shown without the part that lists them, as its links tell of them, too. */
function findLostPart(file: Pick<OfficePackage, 'has'>): string {
  const lost = [presentationPart, workbookPart].find(part => file.has(relationshipsPartOf(part)))
  if (lost === undefined) throw new Error('The archive holds no office document.')
  return lost
}

/** Damaged packages name one of the document's other parts. Only the types of documents have "main" in them. */
function isOther(file: Pick<OfficePackage, 'readXml'>, part: string): boolean {
  if (usualMainParts.includes(part)) return false
  const type = contentTypeOf(file, part)
  return type !== '' && !type.includes('main')
}
