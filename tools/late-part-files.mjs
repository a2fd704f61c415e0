/*
 * Builds tiny .xlsx files in memory from strings of XML. Each entry of the table holds ready-made
 * sheet markup, put together by the small helpers, along with the text to expect. The writer takes
 * one entry, wraps its markup in the few parts that a workbook needs and zips them; it ignores the
 * expected text.
 */
import { strToU8, zipSync } from 'fflate'

/*
 * Small workbooks, each with a feature that one late part of the viewer serves and nothing else, so that no other
 * feature brings the part along. `text` is what a person copies of all cells.
 */

const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const relations = 'http://schemas.openxmlformats.org/package/2006/relationships'
/**
 * Serves twice: as the beginning of each relationship's type, and as the namespace of `r:id` in
 * the workbook.
 */
const types = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const contentTypes = 'http://schemas.openxmlformats.org/package/2006/content-types'
const mediaType = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/**
 * One row per text, all in the first column: the second of `texts('Yes', 'No')` gets `r="2"`.
 * Nothing is escaped here or in the helpers below, so callers pass XML, such as `&lt;` for a
 * less-than sign.
 */
const texts = (...column) =>
  column
    .map((text, at) => `<row r="${at + 1}"><c t="inlineStr"><is><t>${text}</t></is></c></row>`)
    .join('')

const validation = (type, formula) =>
  `<dataValidations count="1"><dataValidation type="${type}" sqref="A1:A9"><formula1>${formula}</formula1></dataValidation></dataValidations>`

const format = (type, formula) =>
  `<conditionalFormatting sqref="A1:A9"><cfRule type="${type}" dxfId="0" priority="1"><formula>${formula}</formula></cfRule></conditionalFormatting>`

/**
 * `after` is markup that follows the cells. The formula in `no-result.xlsx` has no stored value,
 * so its 5 has to be computed.
 */
export const latePartFiles = {
  'typed-list.xlsx': {
    rows: texts('Yes', 'No'),
    after: validation('list', '"Yes,No"'),
    text: 'Yes\nNo',
  },
  'whole-numbers.xlsx': { rows: texts('a'), after: validation('whole', '5'), text: 'a' },
  'computed-rule.xlsx': {
    rows: texts('a'),
    after: validation('custom', 'LEN(A1)&lt;5'),
    text: 'a',
  },
  'computed-colour.xlsx': {
    rows: texts('ab'),
    after: format('expression', 'LEN(A1)=2'),
    text: 'ab',
  },
  'filter.xlsx': { rows: texts('a', 'b'), after: '<autoFilter ref="A1:A2"/>', text: 'a\nb' },
  'no-result.xlsx': { rows: '<row r="1"><c r="A1"><f>SUM(2,3)</f></c></row>', text: '5' },
  'hebrew.xlsx': { rows: texts('שלום abc'), text: 'שלום abc' },
}

/** The bytes of such a workbook. */
export function writeWorkbook({ rows, after = '' }) {
  // Both relationship files hold a single entry, so `r1` can serve in each; the sheet's `r:id`
  // must match it. Targets count from the folder of the part they belong to: `sheet.xml` means
  // `xl/sheet.xml`.
  const relation = (type, target) =>
    `<Relationships xmlns="${relations}"><Relationship Id="r1" Type="${types}/${type}" Target="${target}"/></Relationships>`
  const override = (part, type) =>
    `<Override PartName="/${part}" ContentType="${mediaType}.${type}+xml"/>`
  const parts = {
    '[Content_Types].xml': `<Types xmlns="${contentTypes}"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>${override('xl/workbook.xml', 'sheet.main')}${override('xl/sheet.xml', 'worksheet')}</Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'sheet.xml'),
    'xl/workbook.xml': `<workbook xmlns="${main}" xmlns:r="${types}"><sheets><sheet name="Sheet1" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/sheet.xml': `<worksheet xmlns="${main}"><sheetData>${rows}</sheetData>${after}</worksheet>`,
  }
  return zipSync(
    Object.fromEntries(Object.entries(parts).map(([name, xml]) => [name, strToU8(xml)])),
  )
}
