import { toOfficeDay } from '#common/days.ts'
import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { localChild } from '../../xml/local-name.ts'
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

/** Whether Excel for Mac was the last to store a workbook. */
export function isFromMac(file: OfficePackage): boolean {
  return readProperty(file, 'Application', 'extended-properties') === 'Microsoft Macintosh Excel'
}

function readProperty(
  file: OfficePackage,
  name: string,
  partType = 'core-properties',
): string | undefined {
  const part = findRelated(file.relationshipsOf(''), partType)
  const property = localChild(part === undefined ? undefined : file.readXml(part), name)
  return property && ownText(property)
}
