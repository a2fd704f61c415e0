import { toOfficeDay } from '#common/days.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { localChild } from '../../drawing/names.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'

/**
 * Languages by the name that programs in them give to the usual style of cells, which is "Normal" in English. Only those
 * are here in which dates aren't written with "/".
 */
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
export function findProgramLanguage(
  file: OfficePackage,
  styleSheet: XmlElement | undefined,
): string | undefined {
  const styles = childrenNamed(childElement(styleSheet, 's:cellStyles'), 's:cellStyle')
  const usual = styles.find(({ attributes }) => attributes.builtinId === '0')?.attributes.name
  const named = usualStyles.get(usual?.toLowerCase() ?? '')
  if (named) return named
  return readProperty(file, 'language')
}

/** The day on which a workbook was stored, as its cells count days. */
export function findSavedDay(file: OfficePackage): number | undefined {
  const time = Date.parse(readProperty(file, 'modified') ?? '')
  return Number.isFinite(time) ? Math.floor(toOfficeDay(time)) : undefined
}

function readProperty(file: OfficePackage, name: string): string | undefined {
  const links = [...file.relationshipsOf('').values()]
  const link = links.find(({ type, external }) => type === 'core-properties' && !external)
  const property = localChild(link && file.readXml(link.target), name)
  return property && ownText(property)
}
