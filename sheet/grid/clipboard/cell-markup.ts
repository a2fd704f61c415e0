import { escapeHtml } from '#common/markup/html-escape.ts'
import { getTextDirection } from '#common/text/characters/text-direction.ts'
import type { CellTextDesc } from '../../cell/cell-text-desc.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { driveLinkPrefix, toSafeHref } from '../../model/plugin/link-address.ts'
import { findLinkHash } from '../../model/plugin/link-hash.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { Coord } from '../../range/coord.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { addFillCss, addFontCss, addStyleCss, type CssProperties, writeCss } from './cell-css.ts'
import type { CopiedCell } from './copied-cells.ts'

interface CellContent {
  /** Where the copy has the cell: its formula is written as seen from there. */
  readonly place: Coord
  readonly value: CellValue | undefined
  /** The lines around the cell; the rest of its look is added. */
  readonly css: CssProperties
  readonly baseUrl: string | undefined
  /** Markup of those that stand in the cell. */
  readonly drawings?: string | undefined
}

/** Markup of what other programs show of a cell, with what only sheets understand as attributes. */
export function writeCell(
  sheet: Sheet,
  { source, rowSpan, colSpan }: CopiedCell,
  { place, value, css, baseUrl, drawings = '' }: CellContent,
): string {
  const { row, col } = source
  const desc = sheet.getCellTextDesc(row, col)
  const style = sheet.getComputedCellStyle(row, col)
  const cfStyle = sheet.getCfStyle(row, col)
  addLook(css, sheet, source, desc, cfStyle)

  const isFormula = typeof value === 'string' && value.startsWith('=') && !style.quotePrefix
  const hasValue = !isEmptyValue(value)
  const isReversed =
    desc?.isNumber() === false &&
    getTextDirection(desc.v, style.getAlignment().readingOrder) === 'rtl'
  const attributes = {
    style: writeCss(css),
    dir: isReversed && 'rtl',
    rowspan: rowSpan > 1 && rowSpan,
    colspan: colSpan > 1 && colSpan,
    'data-sheets-formula': isFormula && writeFormula(sheet, value, place),
    'data-orli-value': hasValue && !isFormula && JSON.stringify(value),
    'data-orli-repr': hasValue && desc?.v,
    'data-orli-numberformat': style.getNumberFormat().fc,
    'data-orli-quote': style.quotePrefix,
    'data-sheets-note': sheet.getCellNote(row, col) || false,
  }
  const written = Object.entries(attributes).map(([name, content]) =>
    content === undefined || content === null || content === false
      ? ''
      : ` ${name}="${escapeHtml(String(content))}"`,
  )
  const content = desc ? writeContent(sheet, source, desc, cfStyle, baseUrl) : ''
  const gap = drawings && content && '<br>'
  return `<td${written.join('')}>${drawings}${gap}${content}</td>`
}

/**
 * Undefined as long as the workbook can't compute: the copy then has the result alone. Formulas that are only
 * an error or a text, such as `=#N/A`, name no cells and are written all the same.
 */
function writeFormula(sheet: Sheet, formula: string, place: Coord): string | undefined {
  const { formulas } = sheet.getWorkbook()
  if (formulas) return `=${formulas.writeRelative(formula.slice(1), place)}`
  return /^=[#"]/.test(formula) ? formula : undefined
}

/** Later ones win: the pivot table's style, the cell's own, the conditional format, the number format. */
function addLook(
  css: CssProperties,
  sheet: Sheet,
  { row, col }: Coord,
  desc: CellTextDesc | undefined,
  cfStyle: ConditionalStyle | null,
): void {
  const pivotStyle = sheet.getCellProperty(row, col, 'pivot')?.style
  addFontCss(css, pivotStyle?.font)
  addFillCss(css, pivotStyle?.fill?.bg)
  addStyleCss(css, sheet.getComputedCellStyle(row, col))
  addFontCss(css, cfStyle)
  addFillCss(css, cfStyle?.bgColor)
  addFontCss(css, desc?.c ? { color: desc.c } : null)
  if (desc?.isNumber() && !css.has('text-align')) css.set('text-align', 'right')
  css.set('padding', '2px 4px')
  if (!css.has('vertical-align')) css.set('vertical-align', 'middle')
}

function writeContent(
  sheet: Sheet,
  { row, col }: Coord,
  desc: CellTextDesc,
  cfStyle: ConditionalStyle | null,
  baseUrl: string | undefined,
): string {
  const value = sheet.getDataAtCell(row, col)
  const isRich = desc.isRichText() && isRichText(value)
  const cellFont = sheet.getComputedCellStyle(row, col).getFont()
  const runs = isRich ? value.v : [{ tx: desc.v, s: null }]
  const content = runs
    .map(({ tx, s }) => {
      const text = escapeHtml(tx).replace(/\r?\n/g, '<br>')
      if (!isRich) return text
      const css: CssProperties = new Map()
      // A part with a font has nothing of the cell's, which it would inherit here. Only lines can't be taken back.
      if (s && cellFont.bold) css.set('font-weight', 'normal')
      if (s && cellFont.italic) css.set('font-style', 'normal')
      addFontCss(css, s)
      addFontCss(css, cfStyle)
      const style = css.size > 0 ? ` style="${escapeHtml(writeCss(css))}"` : ''
      return `<span${style}>${text}</span>`
    })
    .join('')
  const href = desc.isLink() && findHref(sheet, { row, col }, desc, baseUrl)
  return href ? `<a href="${escapeHtml(href)}">${content}</a>` : content
}

/** A link into the workbook becomes one to the page that shows it here. Empty where the link leads nowhere. */
function findHref(
  sheet: Sheet,
  { row, col }: Coord,
  desc: CellTextDesc,
  baseUrl: string | undefined,
): string {
  const state = sheet.getCellHyperlinkState(row, col)
  // Links into the workbook follow their cells, and have an `href`, only where formulas are loaded. Elsewhere no cell moves,
  // and the place that was stored holds.
  const hash = state && !state.href && findLinkHash(state.location, sheet.getWorkbook())
  const href = state?.href || hash || toSafeHref(desc.e ?? '')
  if (href.startsWith(driveLinkPrefix)) {
    return baseUrl ? baseUrl + href.slice(driveLinkPrefix.length) : ''
  }
  return href.startsWith('#') ? new URL(href, location.href).href : href
}
