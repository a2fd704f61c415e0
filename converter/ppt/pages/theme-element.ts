import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The colours of a scheme in their order, by the names that themes have for them. */
const names = ['lt1', 'dk1', 'lt2', 'dk2', 'accent1', 'accent2', 'hlink', 'folHlink']

export function themeElement(colors: readonly string[]): XmlElement {
  const scheme = names.flatMap((name, at) => {
    const val = colors[at]
    return val ? makeElement(`a:${name}`, {}, [makeElement('a:srgbClr', { val })]) : []
  })
  return makeElement('a:theme', {}, [
    makeElement('a:themeElements', {}, [makeElement('a:clrScheme', {}, scheme)]),
  ])
}
