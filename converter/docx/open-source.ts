/*
 * Gathers what the texts of a document refer to into one `DocxSource`. The parts are found by the
 * types of their relationships, and then each reader gets what those before it have made: the
 * settings complete the theme, both make the palette, and styles and numbering build on these. The
 * order of the steps is therefore fixed. A document inside another also takes notes and paragraph
 * bases from the outer one. Single settings can be asked for without any of this.
 */
import type { OfficePackage } from '../container/office-package.ts'
import { openTheme } from '../drawing/read-theme.ts'
import type { DrawnImages } from '../images/image-names.ts'
import { ordersByRuns } from '../orders-by-runs.ts'
import { hasDecimalCommas } from '../text-behind-point.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { Comments, readComments } from './comments.ts'
import type { DocxSource, SharedSource } from './docx-source.ts'
import { BoundTexts } from './fields/bound-texts.ts'
import { Notes } from './notes.ts'
import { NumberingDefinitions } from './numbering/numbering-definitions.ts'
import { readPictureBullets } from './numbering/picture-bullets.ts'
import { hasOn } from './property-values.ts'
import { readSettings } from './settings.ts'
import { completeTheme } from './styles/complete-theme.ts'
import { Palette } from './styles/palette.ts'
import { ParagraphFormats } from './styles/paragraph-formats.ts'
import { StyleSheet } from './styles/style-sheet.ts'
import { TableStyles } from './tables/table-styles.ts'
import { RunFormats } from './text/run-formats.ts'
import { RunOrders } from './text/run-orders.ts'

/** By type, the names of the parts that a document refers to. */
function partsBeside(file: OfficePackage, documentPart: string): ReadonlyMap<string, string> {
  // Holds one name for each type, the last one winning, so it suits parts that a document has
  // once, such as settings or styles.
  const parts = new Map<string, string>()
  for (const { type, target, external } of file.relationshipsOf(documentPart).values()) {
    // External targets lie outside the package and can't be read from it.
    if (!external) parts.set(type, target)
  }
  return parts
}

/** Pages may be bound at their upper edge. */
export const hasGutterAtTop = (file: OfficePackage, documentPart: string): boolean =>
  hasSetting(file, documentPart, 'w:gutterAtTop')

/** Whether a setting is on, for those who need nothing else of the document. */
export function hasSetting(file: OfficePackage, documentPart: string, name: string): boolean {
  // Without a settings part every setting counts as off.
  const part = partsBeside(file, documentPart).get('settings')
  return part !== undefined && hasOn(file.readXml(part), name)
}

/** Reads what a document's texts refer to. One inside another document gets that one as `outer`. */
export function openSource(
  file: OfficePackage,
  images: DrawnImages,
  documentPart: string,
  shared: SharedSource,
  outer?: DocxSource,
): DocxSource {
  const parts = partsBeside(file, documentPart)
  // A part that the document doesn't have is undefined, and the readers have to cope with that.
  const read = (type: string): XmlElement | undefined => {
    const part = parts.get(type)
    return part === undefined ? undefined : file.readXml(part)
  }
  // Read once and kept, as theme, settings, palette and notes all need it.
  const settingsPart = read('settings')
  const theme = completeTheme(openTheme(file, parts.get('theme')), settingsPart)
  const settings = readSettings(settingsPart)
  const palette = new Palette(theme, settingsPart)
  const styles = new StyleSheet(read('styles'), palette, theme)
  const lists = read('numbering')
  // The part's name is needed besides its content, because the ids of pictures are resolved by the
  // relationships of the numbering part, not by those of the document.
  const bullets = readPictureBullets(lists, parts.get('numbering') ?? '', file, images)
  // Needs the finished styles and bullets, and has to be there before `ParagraphFormats`, which
  // gets both styles and numbering.
  const numbering = new NumberingDefinitions(lists, styles, palette, theme, bullets)
  return {
    ...shared,
    package: file,
    images,
    theme,
    palette,
    settings,
    styles,
    tableStyles: new TableStyles(styles, palette, theme),
    numbering,
    paragraphs: new ParagraphFormats(styles, numbering, palette, settings, outer?.paragraphs.bases),
    runs: new RunFormats(styles, palette, theme, settings),
    orders: ordersByRuns(file, parts.get('settings'))
      ? new RunOrders(styles.complexLanguage)
      : undefined,
    hasDecimalCommas: settings.decimalSign
      ? settings.decimalSign === ','
      : hasDecimalCommas(styles.language ?? ''),
    // Those of an embedded document aren't shown.
    comments: outer ? new Comments([], new Map()) : readComments(file, parts),
    notes: new Notes(settingsPart, outer?.notes),
    boundTexts: new BoundTexts(file, documentPart),
    shapeTypes: new Map(),
  }
}
