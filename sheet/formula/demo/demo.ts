/*
 * Sets up a page with a grid of input boxes over a workbook of one sheet, and a separate box whose
 * formula is evaluated as it is typed. An edit goes through `write` into the sheet and its
 * dependencies, after which `showAll` fills the boxes from the evaluated values, once right away
 * and once more when the background has finished. `boxes` ties both directions together: it holds
 * the inputs at the row and column of their cells, and `createGrid` has to fill it before anything
 * can be shown.
 */
import { Sheet } from '../../model/cells/sheet.ts'
import { editableFeatures } from '../../model/control/editable-features.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { coordToLabel, labelToCoord } from '../../syntax/coord-labels.ts'
import { isError } from '../../syntax/error-values.ts'
import { columnIndexToLabel } from '../../syntax/labels.ts'
import { asComputing } from '../computing.ts'
import { FormulaItemBase } from '../depend/formula-item-base.ts'
import { FormulaPlugin } from '../depend/formula-plugin.ts'
import { getNumberFormatByHint } from '../evaluate/number-format-hint.ts'
import { sampleCells } from './sample-cells.ts'

const rowCount = 14
const colCount = 7
const sheetId = 'sh_1'

const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
const workbook = new Workbook(
  new LocaleHelper(),
  Sheet,
  [FormulaPlugin],
  constants,
  false,
  editableFeatures,
)
const sheet = workbook.createSheet({ sheetId, snapshot: { rowCount, colCount } }, 0, {
  title: 'Sheet1',
})!
const formulaBox = document.querySelector<HTMLInputElement>('#formula')!
const boxes: HTMLInputElement[][] = []

function write(row: number, col: number, text: string): void {
  // Read before the cell is overwritten, as the change is reported with both the old and the new
  // value.
  const old = sheet.getDataAtCell(row, col)
  const value = text === '' ? null : (getInputParser(workbook.getLocale()).parse(text)?.v ?? text)
  sheet.setDataAtCell(row, col, value)
  sheet.formula!.generateChangeDep([[row, col, old, value]])
}

/**
 * Arrays become lines with tabs between their values, each value formatted by the same hint.
 * Errors and empty values are dealt with before the number format, which would otherwise be
 * applied to them.
 */
function toText(value: unknown, hint = 0): string {
  if (Array.isArray(value)) {
    return value.map(row => row.map((one: unknown) => toText(one, hint)).join('\t')).join('\n')
  }
  if (isError(value)) return value.message
  if (isEmptyValue(value)) return ''
  return workbook
    .getLocale()
    .getSSF()
    .format(getNumberFormatByHint(workbook, hint) || 'General', value).v
}

function showCell(row: number, col: number): void {
  const box = boxes[row]![col]!
  const value = sheet.formula!.getCellValue(row, col)
  // A cell that holds nothing itself but still has a value got it from the array result of a
  // formula elsewhere.
  const isFilled = isEmptyValue(sheet.getDataAtCell(row, col)) && !isEmptyValue(value)
  box.parentElement!.className = isError(value) ? 'failed' : isFilled ? 'filled' : ''
  // The box with the focus keeps what is being typed, even when the background finishes meanwhile.
  // Its `blur` listener shows the value afterwards.
  if (box === document.activeElement) return
  // The hint comes last because `getCellValue` above may evaluate the formula, and that sets it.
  box.value = toText(value, sheet.formula!.getNumberFormatHint(row, col))
}

function showFormula(): void {
  // A new item for each run, so no format hint is left from the formula typed before. `exec`
  // leaves the hint in `nfId`, which is why the format is looked up after it.
  const item = new FormulaItemBase()
  const engine = asComputing(workbook).getFormulaParser()
  const { error, result } = engine.exec(formulaBox.value, { sheetId, item })
  const { height, width } = engine.execArrayDimension(formulaBox.value, { sheetId })
  const format = getNumberFormatByHint(workbook, item.nfId ?? 0)
  document.querySelector('#result')!.textContent = toText(error ?? result, item.nfId)
  document.querySelector('#size')!.textContent = `${height} × ${width}`
  document.querySelector('#format')!.textContent = format || 'General'
}

/** What the background finds out later is shown too. */
async function showAll(): Promise<void> {
  const show = () => {
    for (const [row, line] of boxes.entries()) for (const col of line.keys()) showCell(row, col)
    showFormula()
  }
  show()
  await asComputing(workbook).getAsyncCalculator().start()
  show()
}

function createCell(row: number, col: number): HTMLInputElement {
  const box = document.createElement('input')
  box.className = 'cell'
  box.spellcheck = false
  box.setAttribute('aria-label', coordToLabel({ row, col }))
  box.addEventListener('focus', () => {
    // While a cell is edited, its box has the stored content, such as the text of a formula,
    // instead of the result.
    box.value = String(sheet.getDataAtCell(row, col) ?? '')
  })
  box.addEventListener('change', () => {
    write(row, col, box.value)
    showAll()
  })
  box.addEventListener('blur', () => showCell(row, col))
  box.addEventListener('keydown', event => {
    // Below the last row there is no box, and the focus stays where it is.
    if (event.key === 'Enter') boxes[row + 1]?.[col]?.focus()
  })
  return box
}

function createGrid(): HTMLTableElement {
  const table = document.createElement('table')
  const header = table.createTHead().insertRow()
  const addHeader = (line: HTMLTableRowElement, text: string) => {
    const cell = document.createElement('th')
    cell.textContent = text
    line.append(cell)
  }
  addHeader(header, '')
  for (let col = 0; col < colCount; col++) addHeader(header, columnIndexToLabel(col))
  const body = table.createTBody()
  for (let row = 0; row < rowCount; row++) {
    const line = body.insertRow()
    addHeader(line, String(row + 1))
    boxes.push(Array.from({ length: colCount }, (_, col) => createCell(row, col)))
    for (const box of boxes[row]!) line.insertCell().append(box)
  }
  return table
}

for (const [label, text] of Object.entries(sampleCells)) {
  const { row, col } = labelToCoord(label)
  write(row!, col!, text)
}
// The samples above only touch the workbook, so they can be written before there are boxes.
// `showAll` needs the grid.
document.querySelector('main')!.append(createGrid())
formulaBox.addEventListener('input', showFormula)
showAll()
