/*
 * Gathers what the sheets of a workbook are read with, from theme and styles to shared strings and
 * formula names. Parts are found through the relationships of the main part, and the steps build
 * on each other: theme and style sheet give the colours, these and the number formats give the
 * cell formats, and their default font gives the digit widths. Readers of styles and of strings
 * receive the same colours and fonts.
 */
import { findRelated } from '../container/find-related.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { openTheme } from '../drawing/read-theme.ts'
import type { Theme } from '../drawing/theme.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { CellSource } from './cells/entry-reader.ts'
import { readRichValues } from './cells/rich-values.ts'
import { SharedStrings } from './cells/shared-strings.ts'
import { createFormulaContext } from './formulas/workbook-names.ts'
import type { WorkbookInfo } from './read-workbook.ts'
import { measureMacDigits, measureScreenDigits, type ScreenDigit } from './sheets/digit-width.ts'
import { type FormatOverlay, usualSize } from './styles/cell-format.ts'
import { readCellFormats } from './styles/cell-formats.ts'
import { CellStyles } from './styles/cell-styles.ts'
import { FewFonts } from './styles/few-fonts.ts'
import { NumberFormatCodes } from './styles/number-format-codes.ts'
import { SheetColors } from './styles/sheet-colors.ts'
import { sizeIndents } from './styles/size-indents.ts'
import { StyleBook } from './styles/style-book.ts'
import { findProgramLanguage, isFromMac } from './styles/workbook-origin.ts'
import type { SheetTable } from './tables/read-tables.ts'
import { TableStyles } from './tables/table-styles.ts'

/** What the sheets of a workbook share. */
export interface SheetSource extends CellSource {
  readonly file: OfficePackage
  readonly images: DrawnImages
  readonly theme: Theme
  /**
   * A conditional format finds its overlay here by `dxfId`, which is an index, so dropping or
   * sorting entries would give rules the wrong look.
   */
  readonly overlays: readonly FormatOverlay[]
  readonly tableStyles: TableStyles
  readonly numberFormats: NumberFormatCodes
  /** The language of the program that wrote the file, as far as it is known. */
  readonly programLanguage: string | undefined
  /** of the workbook's first font, on several screens */
  readonly digits: readonly ScreenDigit[]
}

/**
 * `isEditable` decides more than the indents: a workbook with `isIterative` set gets `computesAll`
 * false even when it is editable.
 */
export function readSheetSource(
  file: OfficePackage,
  images: DrawnImages,
  info: WorkbookInfo,
  tables: readonly SheetTable[],
  isEditable: boolean,
): SheetSource {
  const findPart = (type: string) => findRelated(file.relationshipsOf(file.mainPart), type)
  // A workbook without such a part gives undefined instead of failing, so what takes the result
  // has to cope with a missing root.
  const readPart = (type: string): XmlElement | undefined => {
    const part = findPart(type)
    return part === undefined ? undefined : file.readXml(part)
  }
  const theme = openTheme(file, findPart('theme'))
  const styleSheet = readPart('styles')
  const colors = new SheetColors(theme, styleSheet)
  // One instance goes to both `StyleBook` and `SharedStrings`, so cell styles and rich texts draw
  // on the same fonts.
  const fonts = new FewFonts()
  // Has to come before the number formats, which take the language as their `home`.
  const programLanguage = findProgramLanguage(file, styleSheet)
  const numberFormats = new NumberFormatCodes(styleSheet, { home: programLanguage })
  const { formats, overlays, defaultFont } = readCellFormats(styleSheet, colors, numberFormats)
  // Where a workbook is to be changed, its indents stay whole levels.
  const shown = isEditable ? formats : sizeIndents(formats, defaultFont)
  return {
    // Formulas that need their own results are computed again and again until these settle, which the engine doesn't
    // do.
    computesAll: isEditable && !info.isIterative,
    isEditable,
    file,
    images,
    theme,
    colors,
    fonts,
    overlays,
    styles: new CellStyles(shown, new StyleBook(fonts)),
    tableStyles: new TableStyles(styleSheet, overlays, colors),
    strings: SharedStrings.read(file, findPart('sharedStrings'), { colors, fonts }),
    formulas: createFormulaContext(info.sheets, info.names, tables),
    numberFormats,
    from1904: info.from1904,
    programLanguage,
    budget: file.budget,
    digits: (isFromMac(file) ? measureMacDigits : measureScreenDigits)(defaultFont),
    usualFontSize: defaultFont.sz ?? usualSize,
    richValues: readRichValues(file, type => {
      const root = readPart(type)
      // `readPart` returns no path, so it is looked up again; the `!` holds because a root exists
      // only where `findPart` found a part.
      return root && { path: findPart(type)!, root }
    }),
  }
}
