import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** What the first fills of a workbook mean, whatever its file says of them: nothing, and grey dots. */
export const reservedFills: readonly XmlElement[] = ['none', 'gray125'].map(patternType =>
  makeElement('s:fill', {}, [makeElement('s:patternFill', { patternType })]),
)
