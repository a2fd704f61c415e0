import type { OfficePackage } from '../../container/office-package.ts'
import { localChild } from '../../drawing/names.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** What programs call the usual style of cells, where dates aren't written with "/". */
const usualStyles: ReadonlyMap<string, string> = new Map([
  ['standard', 'de'],
  ['standaard', 'nl-NL'],
  ['normaali', 'fi'],
  ['normál', 'hu'],
  ['normalny', 'pl'],
  ['normální', 'cs'],
  ['normálna', 'sk'],
  ['normálne', 'sk'],
  ['navadno', 'sl'],
  ['обычный', 'ru'],
  ['звичайний', 'uk'],
])

/** The language of the program that wrote a workbook, as far as it tells how dates are written there. */
export function findHome(
  file: OfficePackage,
  styleSheet: XmlElement | undefined,
): string | undefined {
  const styles = childrenNamed(childElement(styleSheet, 's:cellStyles'), 's:cellStyle')
  const usual = styles.find(({ attributes }) => attributes.builtinId === '0')?.attributes.name
  const named = usualStyles.get(usual?.toLowerCase() ?? '')
  if (named) return named
  const links = [...file.relationshipsOf('').values()]
  const link = links.find(({ type, external }) => type === 'core-properties' && !external)
  const language = localChild(link && file.readXml(link.target), 'language')
  return language && ownText(language)
}
