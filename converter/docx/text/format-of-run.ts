import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { propertyValue } from '../property-values.ts'
import type { RunFormat, TextStyle } from './run-format.ts'

/** What the text around a run gives it. */
interface RunSurroundings {
  readonly style: TextStyle
  /** It belongs to a table of contents. */
  readonly isContents: boolean
}

/** How the text of a run (`w:r`) looks. */
export function formatOfRun(
  run: XmlElement,
  { style, isContents }: RunSurroundings,
  source: DocxSource,
): RunFormat {
  const properties = childElement(run, 'w:rPr')
  const own = isContents ? withoutLinkStyle(properties, source) : properties
  return inLanguage(source.runs.of(style, own), own, source)
}

/** Only capitals and the order of numbers depend on it. */
function inLanguage(
  format: RunFormat,
  own: XmlElement | undefined,
  { styles }: DocxSource,
): RunFormat {
  if (format.capitals === 'none' && !format.runsLeft) return format
  const languages = childElement(own, 'w:lang')?.attributes
  return {
    ...format,
    language: languages?.['w:val'] ?? styles.language,
    complexLanguage: languages?.['w:bidi'],
  }
}

/** The links of a table of contents look like its other text, whatever their style says. */
function withoutLinkStyle(
  properties: XmlElement | undefined,
  { styles }: DocxSource,
): XmlElement | undefined {
  const id = propertyValue(properties, 'w:rStyle')
  if (!properties || styles.find(id, 'character')?.name !== 'hyperlink') {
    return properties
  }
  const children = properties.children.filter(child => {
    return !isElement(child) || child.name !== 'w:rStyle'
  })
  return { ...properties, children }
}
