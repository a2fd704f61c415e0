import type { OfficePackage } from './office-package.ts'

export const presentationPart = 'ppt/presentation.xml'
export const workbookPart = 'xl/workbook.xml'

/** Where the document is when the package doesn't say so. */
const usualMainParts = ['word/document.xml', presentationPart, workbookPart, 'content.xml']

/** Throws where the package holds no document. */
export function findMainPart(file: Pick<OfficePackage, 'has' | 'relationshipsOf'>): string {
  const named = [...file.relationshipsOf('').values()]
    .filter(({ type, external }) => type === 'officeDocument' && !external)
    .map(({ target }) => target)
  const found = [...named, ...usualMainParts].find(part => file.has(part))
  if (found === undefined) throw new Error('The archive holds no office document.')
  return found
}
