/*
 * Builds `w:styles`: first the defaults for the whole document, then the stored styles in the
 * order of their numbers. Each style carries only what it says itself and reaches the rest through
 * `w:basedOn`, so both ids must come from `styleId` with the same numbering.
 */
import { property } from '../word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'
import type { StoredStyle } from './stored-styles.ts'
import { noStyle, styleId } from './style-id.ts'
import { generalFonts, type Styles } from './styles.ts'

/** Writes the styles as those of a modern file (`w:styles`). */
export function writeStyles(
  styles: Styles,
  head: DocumentHead,
  fonts: readonly string[],
): XmlElement {
  // The index counts unused places and table styles as well. Filtering the list beforehand would
  // shift the ids away from the numbers that `base` holds.
  const content = styles.stored.flatMap((style, index) =>
    style && style.kind !== 'table' ? [styleElement(styles, style, index)] : [],
  )
  const [usual] = styles.stored
  // What style 0 says of languages comes last and so wins over the East Asian language of the
  // head.
  const languages = {
    ...(head.eastAsianLanguage && { 'w:eastAsia': head.eastAsianLanguage }),
    ...(usual && childElement(styles.charactersOf(usual), 'w:lang')?.attributes),
  }
  return makeElement('w:styles', {}, [defaults(styles, fonts, languages), ...content])
}

/**
 * Style 0 becomes the default one. Property elements that would be empty are left out.
 */
function styleElement(styles: Styles, style: StoredStyle, index: number): XmlElement {
  const { kind, name, base } = style
  const paragraph = styles.paragraphsOf(style)
  const characters = styles.charactersOf(style)
  return makeElement(
    'w:style',
    {
      'w:type': kind,
      'w:styleId': styleId(index),
      ...(index === 0 && { 'w:default': '1' }),
    },
    [
      property('w:name', name),
      ...(base === noStyle ? [] : [property('w:basedOn', styleId(base))]),
      ...(paragraph.length > 0 ? [makeElement('w:pPr', {}, paragraph)] : []),
      ...(characters.children.length > 0 ? [characters] : []),
    ],
  )
}

/** Text without any format is 10 pt high, in a font for each group of scripts. */
function defaults(
  styles: Styles,
  fonts: readonly string[],
  languages: XmlElement['attributes'],
): XmlElement {
  // Font number 0 is valid, hence the check for undefined. A number beyond the list or an empty
  // name also ends at the fallback.
  const fontAt = (place: number) => {
    const number = styles.generalFont(place)
    return (number !== undefined && fonts[number]) || 'Times New Roman'
  }
  const names = {
    'w:ascii': fontAt(generalFonts.latin),
    'w:eastAsia': fontAt(generalFonts.eastAsian),
    'w:hAnsi': fontAt(generalFonts.others),
  }
  // `w:sz` counts half points, so 20 means 10 pt.
  const run = makeElement('w:rPr', {}, [
    makeElement('w:rFonts', names),
    property('w:sz', 20),
    makeElement('w:lang', languages),
  ])
  return makeElement('w:docDefaults', {}, [makeElement('w:rPrDefault', {}, [run])])
}
