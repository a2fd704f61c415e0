/*
 * Feeds small OpenDocument snippets through the spreadsheet conversion and compares what comes
 * out. The first groups parse a single number style and compare the code that writeFormatCode
 * builds from it, with no package around it. Most later cases pack a table and its styles with
 * makeOdf and open it with openOfficeFile, which offers the result under xlsx part names such as
 * xl/worksheets/sheet1.xml. They then look either at these parts or at the content that
 * convertXlsx makes of them. Cases share only string helpers, so they can run in any order, but
 * the one that replaces a method of Intl has to put it back.
 */
import { expect, it, vi } from 'vitest'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { openPackage } from '../../container/open-package.ts'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { convertEditableXlsx } from '../../xlsx/convert-editable-xlsx.ts'
import { convertXlsx } from '../../xlsx/convert-xlsx.ts'
import { NumberFormatCodes } from '../../xlsx/styles/number-format-codes.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { descendant, elements, ownText } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { contentXml, makeOdf } from '../testing/make-odf.ts'
import { CellFormats } from './cell-formats.ts'
import { writeFormatCode } from './format-code.ts'
import { convertFormula } from './formula.ts'
import { readTop } from './read-top.ts'

/**
 * Without arguments this gives a number that names neither decimals nor grouping, for which
 * writeNumber answers "General". Rows that expect digits therefore have to name at least one of
 * the two.
 */
const number = (attributes = '', content = '') =>
  `<number:number ${attributes}>${content}</number:number>`

// The row with the dash shows how the whole part grows from right to left. Seven digits are asked
// for and the text has position 4, so positions 0 to 3 give 0000, the dash goes in front of them,
// and positions 4 to 6 add 000. In "##0.0E+0" the interval of 3 less one required digit leaves two
// "#" in front. The scientific number that names no decimals gets the nine optional ones.
it.each([
  ['# ?/8', '<number:fraction number:min-integer-digits="0" number:denominator-value="8"/>'],
  [
    '#,##0 ??/??',
    '<number:fraction number:min-integer-digits="1" number:grouping="true" number:min-numerator-digits="2" number:min-denominator-digits="2"/>',
  ],
  [
    '000"-"0000',
    number(
      'number:decimal-places="0" number:min-integer-digits="7"',
      '<number:embedded-text number:position="4">-</number:embedded-text>',
    ),
  ],
  [
    '##0.0E+0',
    '<number:scientific-number number:decimal-places="1" number:min-integer-digits="1" number:min-exponent-digits="1" number:exponent-interval="3"/>',
  ],
  ['0..#########E+00', '<number:scientific-number number:min-integer-digits="1"/>'],
  [
    '0" x 5"\\"" wide"',
    `${number('number:decimal-places="0"')}<number:text> x 5" wide</number:text>`,
  ],
  ['#,##0.00', number('number:min-decimal-places="2" number:grouping="true"')],
  ['0.0#', number('number:decimal-places="2" number:min-decimal-places="1"')],
  [
    '0;[Red]-0',
    '<style:text-properties fo:color="#FF0000"/><number:text>-</number:text>' +
      `${number('number:decimal-places="0"')}<style:map style:condition="value()&gt;=0" style:apply-style-name="P"/>`,
  ],
  [
    '-* 0',
    `<loext:text>-</loext:text><loext:fill-character> </loext:fill-character>${number('number:decimal-places="0"')}`,
  ],
  [
    '[>=100]0;General',
    `${number()}<style:map style:condition="value()&gt;=100" style:apply-style-name="P"/>`,
  ],
])('writes the number format %s', (code, content) => {
  const format = (name: string, parts: string) =>
    `<number:number-style style:name="${name}">${parts}</number:number-style>`
  // The target of the style:map elements in the rows above. It yields "0", which comes first in
  // the joined code, while the parts of F itself follow after the semicolon. The condition >=0 is
  // left out there, as a code of two sections already splits at zero, but >=100 has to be written.
  const positive = format('P', number('number:decimal-places="0"'))
  // F stands before P in the XML, so a map must also find a style that comes later in the
  // document.
  const root = parseXml(contentXml('spreadsheet', '', format('F', content) + positive))
  expect(writeFormatCode('F', new OdfStyles([root]))).toBe(code)
})

// What is missing in the style comes from elsewhere or is spelled out: the empty currency symbol
// becomes "$" through the country of the default style, and minutes that may run past an hour get
// brackets. The percent sign has to stay outside the quotes, because a quoted one would be plain
// text and the value would no longer be shown times 100. That is why "%) of all" is cut after its
// first character.
it.each([
  [
    '"$"#,##0',
    'currency',
    '',
    `<number:currency-symbol/>${number('number:decimal-places="0" number:grouping="true"')}`,
  ],
  [
    '[$-407]d mmmm',
    'date',
    'number:language="de"',
    '<number:day/><number:text> </number:text><number:month number:textual="true" number:style="long"/>',
  ],
  ['[mm]', 'time', 'number:truncate-on-overflow="false"', '<number:minutes number:style="long"/>'],
  [
    '0" "%',
    'percentage',
    '',
    `${number('number:decimal-places="0"')}<number:text> %</number:text>`,
  ],
  [
    '(0%") of all"',
    'percentage',
    '',
    `<number:text>(</number:text>${number('number:decimal-places="0"')}<number:text>%) of all</number:text>`,
  ],
])(
  'writes %s for a %s that leaves something to its surroundings',
  (code, kind, attributes, parts) => {
    // Gives the document a country for styles that name none. The German date has its own
    // language, and so it keeps [$-407] despite this default.
    const usual = `<style:default-style style:family="table-cell"><style:text-properties fo:country="US"/></style:default-style>`
    const format = `<number:${kind}-style style:name="F" ${attributes}>${parts}</number:${kind}-style>`
    const root = parseXml(contentXml('spreadsheet', '', usual + format))
    expect(writeFormatCode('F', new OdfStyles([root]))).toBe(code)
  },
)

// The parts of these dates carry no number:style, and format-source leaves the choice to the
// language. The number of digits thus follows language and country together: French gives
// dd/mm/yyyy for France but d/mm/yy for Belgium.
it.each([
  ['fr', 'FR', 'dd/mm/yyyy'],
  ['fr', 'BE', 'd/mm/yy'],
  ['de', 'DE', 'dd/mm/yy'],
  ['en', 'US', 'd/m/yy'],
])('writes dates that are left to %s-%s with its digits', (language, country, shown) => {
  // The order is the same for all four rows, so en-US expects d/m/yy as well: the locale decides
  // how many digits a part has, not where it stands.
  const [day, month, year] = ['day', 'month', 'year'].map(part => `<number:${part}/>`)
  const slash = '<number:text>/</number:text>'
  const format = `<number:date-style style:name="F" number:format-source="language"
    number:language="${language}" number:country="${country}">${[day, month, year].join(slash)}</number:date-style>`
  const code = writeFormatCode(
    'F',
    new OdfStyles([parseXml(contentXml('spreadsheet', '', format))]),
  )
  // Drops the bracketed language and the backslashes that escape the slashes, so that the
  // comparison is about order and digits alone.
  expect(code.replace(/\[.*\]|\\/g, '')).toBe(shown)
})

// The second column is the digit one in the wanted script, which is how a style names its
// numerals. Thai and Arabic digits become part of the number in the locale bracket, as 7041e turns
// into d07041e, whereas the Japanese numerals need a [DBNum2] of their own before the bracket. A
// long year gives yyyy and a short one yy, and a long era gives ggg.
it.each([
  [
    'ja',
    '',
    '<number:era number:style="long"/><number:year number:calendar="gengou"/>',
    '[$-411]ggge',
  ],
  ['th', '', '<number:year number:calendar="buddhist" number:style="long"/>', '[$-7041e]yyyy'],
  ['th', '๑', '<number:year number:calendar="buddhist"/>', '[$-d07041e]yy'],
  ['ar', '١', '<number:year/>', '[$-2000401]yy'],
  ['ja', '壱', '<number:year/>', '[DBNum2][$-411]yy'],
])('writes the years and digits of "%s"', (language, one, parts, code) => {
  // The line break falls inside the start tag, before its closing bracket, which keeps white space
  // out of the content of the style.
  const format = `<number:date-style style:name="F" number:language="${language}"
    number:transliteration-format="${one}" number:transliteration-language="${language}"
    >${parts}</number:date-style>`
  const styles = new OdfStyles([parseXml(contentXml('spreadsheet', '', format))])
  expect(writeFormatCode('F', styles)).toBe(code)
})

const tenths = 'number:min-integer-digits="1" number:decimal-places="2"'

// All rows ask for one whole digit and two decimals. A least number of 0 makes both decimals
// optional, which gives "..##". The replacement "--" cancels that: the engine can't show such a
// sign, so countFixedDecimals returns both decimals as fixed and the code is 0.00. In the last row
// nothing lowers the two decimals, 3 - 1 = 2 gives the leading "##", and the sign that isn't
// forced gives "E-". Two of the rows use the loext prefix, which is read where the number prefix
// is absent.
it.each([
  [`<number:number ${tenths} loext:min-decimal-places="0"/>`, '0..##'],
  [`<number:number ${tenths} number:decimal-replacement=""/>`, '0..##'],
  [
    `<number:number ${tenths} number:min-decimal-places="0" number:decimal-replacement="--"/>`,
    '0.00',
  ],
  [
    `<number:scientific-number ${tenths} number:min-exponent-digits="1" loext:exponent-interval="3" loext:forced-exponent-sign="false"/>`,
    '##0.00E-0',
  ],
])('writes %s', (part, code) => {
  const format = `<number:number-style style:name="F" xmlns:loext="urn:org:documentfoundation:names:experimental:office:xmlns:loext:1.0">${part}</number:number-style>`
  const styles = new OdfStyles([parseXml(contentXml('spreadsheet', '', format))])
  expect(writeFormatCode('F', styles)).toBe(code)
})

it('writes Chinese numerals in a document whose own language they are of', () => {
  const format = `<number:number-style style:name="F" number:transliteration-format="一"
    number:transliteration-language="zh" number:transliteration-country="CN"
    ><number:number number:min-integer-digits="1"/></number:number-style>`
  const styles = new OdfStyles([parseXml(contentXml('spreadsheet', '', format))])
  // The number names neither decimals nor grouping, so its own code is General although it asks
  // for a whole digit. The numerals come from the two prefixes alone.
  expect(writeFormatCode('F', styles)).toBe('[DBNum1][$-804]General')
})

// A date style without a language takes that of the reader for Japanese and Chinese, where the
// names of days would otherwise come out in another script. For German the code stays without a
// prefix.
it.each([
  ['ja-JP', '[$-411]ddd'],
  ['zh-CN', '[$-804]ddd'],
  ['de-DE', 'ddd'],
])('writes dates without a language for readers of %s', (locale, code) => {
  // Has to be read before the method is replaced, as it needs the real answer for this locale.
  const options = new Intl.NumberFormat(locale).resolvedOptions()
  // The method sits on the prototype, so number formats that are made anywhere report this locale
  // until mockRestore. Without the restore, later cases would run as if the reader had it too.
  const reader = vi.spyOn(Intl.NumberFormat.prototype, 'resolvedOptions').mockReturnValue(options)
  const format = '<number:date-style style:name="F"><number:day-of-week/></number:date-style>'
  const root = parseXml(contentXml('spreadsheet', '', format))
  expect(writeFormatCode('F', new OdfStyles([root]))).toBe(code)
  reader.mockRestore()
})

// A formula that reads another file can't be worked out again, so the first cell keeps its stored
// 8 and loses the formula. One with #REF! stays a formula, as nothing in it points outside. The
// second table is the copy of the other file's cells that the document carries along, and it must
// not turn up among the sheets.
it('keeps what formulas gave that read other files, and shows no sheet for these', async () => {
  const cell = (formula: string, value: number, attributes = '') =>
    `<table:table-cell table:formula="${formula}" office:value-type="float" office:value="${value}" ${attributes}/>`
  const other = "'file:///C:/Prices.ods'#$Prices"
  const content = `<table:table table:name="One"><table:table-row>
      ${cell(`of:=[${other}.A1]*2`, 8)}${cell('of:=#REF!+[.A1]', 0)}
      ${cell('of:=[.A1:.A2]*2', 1, 'table:number-matrix-columns-spanned="1" table:number-matrix-rows-spanned="2"')}
    </table:table-row><table:table-row><table:table-cell table:number-columns-repeated="2"/>
      <table:table-cell office:value-type="float" office:value="4"/></table:table-row></table:table>
    <table:table table:name="'file:///C:/Prices.ods'#Prices"><table:table-row/></table:table>`
  const file = await openOfficeFile(makeOdf('spreadsheet', { content }), new ReadingBudget())
  const { sh_1, index } = convertEditableXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { cells: Record<number, Record<number, { v?: unknown }>> }
    index: { order: string[] }
  }
  const rows = Object.values(sh_1.cells).map(row => Object.values(row).map(({ v }) => v))
  expect(rows).toEqual([[8, '=#REF!+A1', '=A1:A2*2'], [undefined]])
  expect(index.order).toEqual(['sh_1'])
})

// Both errors are stored as the number 0, and the shown text alone gives them away. "#DIV/0!" is
// known and written as it is. "#WERT!" is in the language of the author, so the formula is
// wrapped: it gives its own error if it has one, and #VALUE! otherwise. A text such as "#0" in a
// cell without a formula is no error and leaves the 0 alone.
it('takes an error that is stored as 0 for one, and a result that is missing for none', async () => {
  const cell = (attributes: string, text: string) =>
    `<table:table-cell office:value-type="float" ${attributes}><text:p>${text}</text:p></table:table-cell>`
  const formula = 'table:formula="of:=1/[.D1]"'
  const content = `<table:table table:name="One"><table:table-row>
      ${cell(`office:value="0" ${formula}`, '#DIV/0!')}${cell(`office:value="0" ${formula}`, '#WERT!')}
      ${cell(formula, '')}${cell('office:value="0"', '#0')}${cell('', '5')}
    </table:table-row></table:table>`
  const file = await openOfficeFile(makeOdf('spreadsheet', { content }), new ReadingBudget())
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { cells: Record<number, Record<number, { v?: unknown; r?: unknown }>> }
  }
  // Takes r where a cell has one and v otherwise, so that formulas and plain values can be
  // compared in one list.
  expect(Object.values(sh_1.cells[0]!).map(({ v, r }) => r ?? v)).toEqual([
    '=#DIV/0!',
    '=LET(found_,1/D1,IF(ISERROR(found_),found_,#VALUE!))',
    '=1/D1',
    0,
    '5',
  ])
})

// The pattern of the first row accepts 17 and 3 in either order, as a date without a style follows
// the locale. A time of 26 hours must show as 26:30:00 and not start again after 24. Midnight
// shows no time at all, while 13:45:30 shows without its seconds. The rows with style D follow
// that style's month and day, also where the stored date ends in "Z".
it.each([
  ['date', 'office:date-value="2024-03-17T00:00:00"', /^(?=.*17)(?=.*3)[\d/.-]+$/],
  ['date', 'office:date-value="2024-03-17T13:45:30Z"', / 13:45$/],
  ['date', 'office:date-value="2024-03-17Z" table:style-name="D"', /^03-17$/],
  ['date', 'office:date-value="2024-03-17" table:style-name="D"', /^03-17$/],
  ['time', 'office:time-value="PT26H30M00S"', /^26:30:00$/],
  ['time', 'office:time-value="-PT1H30M"', /^-1:30:00$/],
  ['percentage', 'office:value="0.125"', /^12\.5%$/],
  ['percentage', 'office:value="0.07"', /^7%$/],
  ['currency', 'office:value="1234.5" office:currency="EUR"', /^€1,234\.50$/],
  ['float', 'office:value="0.5"', /^0\.5$/],
  ['boolean', 'office:value="1"', /^1$/],
])('shows a %s with %s as what it is, with or without a style', async (kind, value, shown) => {
  const cell = `<table:table-cell office:value-type="${kind}" ${value}/>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', {
      content: `<table:table table:name="One"><table:table-row>${cell}</table:table-row></table:table>`,
      styles: `<style:style style:name="D" style:family="table-cell" style:data-style-name="F"/>
        <number:date-style style:name="F"><number:month number:style="long"/><number:text>-</number:text><number:day/></number:date-style>`,
    }),
    new ReadingBudget(),
  )
  const text = (part: string) => new TextDecoder().decode(file.readBytes(part))
  // Picks the style number and the stored value of the first cell that has both. The value is a
  // plain number by now, also for dates and times, and gets its look from the format code alone.
  const [, style, number] = /s="(\d+)"[^>]*><v>([^<]*)/.exec(text('xl/worksheets/sheet1.xml'))!
  const formats = new NumberFormatCodes(file.readXml('xl/styles.xml'))
  // Relies on the converter storing the format of a cell under its style number plus 200. Style 3,
  // for instance, has its code under 203. If that numbering changes, this lookup falls back to
  // General and the rows with dates fail.
  const code = formats.get(200 + Number(style)) || 'General'
  expect(new NumberFormatter().format(code, Number(number)).v).toMatch(shown)
})

it('joins empty cells, and gives words within a cell their own look', async () => {
  const content = `<table:table table:name="One"><table:table-row>
    <table:table-cell table:number-columns-spanned="2" table:number-rows-spanned="1"/><table:covered-table-cell/>
    <table:table-cell table:style-name="C"><text:p>a <text:span text:style-name="B">b<text:span text:style-name="R">2</text:span></text:span></text:p><text:p>c</text:p></table:table-cell>
  </table:table-row></table:table>`
  const styles = `<style:style style:name="C" style:family="table-cell"><style:text-properties fo:font-size="12pt" fo:font-family="'Verdana', sans-serif"/></style:style>
    <style:style style:name="B" style:family="text"><style:text-properties fo:font-weight="bold"/></style:style>
    <style:style style:name="R" style:family="text"><style:text-properties fo:color="#ff0000" fo:font-weight="normal"/></style:style>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { mergeCells: unknown; cells: Record<number, Record<number, { v?: unknown }>> }
  }
  // A1 and B1 are joined although both are empty. The last number is the end column, 1.
  expect(sh_1.mergeCells).toEqual([[0, 0, 0, 1]])
  const font = { n: 'Verdana', sz: 12 }
  // The cell is at index 2 because the covered cell takes up index 1. Pieces with a style of their
  // own repeat the font of the cell, Verdana at 12, since their look stands for itself, while "a "
  // has none and follows the cell. The inner span sets its weight back to normal and so loses the
  // bold of the span around it. The end of the first paragraph becomes a piece with a line break.
  expect(sh_1.cells[0]![2]!.v).toEqual({
    t: 'r',
    v: [
      { tx: 'a ' },
      { tx: 'b', s: { ...font, b: true } },
      { tx: '2', s: { ...font, c: 'ff0000' } },
      { tx: '\n' },
      { tx: 'c' },
    ],
  })
})

it('keeps the text of a cell with endless parts, without a look for those that nobody sees', async () => {
  const parts = '<text:span text:style-name="B">ab </text:span>'.repeat(5000)
  const content = `<table:table table:name="One"><table:table-row><table:table-cell><text:p>${parts}</text:p></table:table-cell></table:table-row></table:table>`
  const styles =
    '<style:style style:name="B" style:family="text"><style:text-properties fo:font-weight="bold"/></style:style>'
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { cells: Record<number, Record<number, { v: { v: { tx: string; s?: object }[] } }>> }
  }
  const runs = sh_1.cells[0]![0]!.v.v
  expect(runs.map(({ tx }) => tx).join('')).toBe('ab '.repeat(5000))
  // Of 5000 bold spans, 1000 pieces are left with a look, and one last piece without a look takes
  // in all remaining text. The joined text is compared first, as the limit must not cost a single
  // letter.
  expect([runs.length, runs.at(-2)!.s, runs.at(-1)!.s]).toEqual([
    1001,
    expect.objectContaining({ b: true }),
    undefined,
  ])
})

// The separators change by place: ";" becomes "," between arguments and within a row of an array,
// and "|" becomes ";" between rows. The same characters inside quotes, as in "a;b" and "c|d", must
// stay. A range of one cell shrinks to A1, and a range over several sheets moves both names in
// front of the "!". FLOOR with a mode has to become FLOOR.MATH, because FLOOR itself takes two
// arguments in Excel.
it.each([
  ['of:=SUM([$Log.$C:.$C];[.2:.2];[.A1:.A1])', "SUM('Log'!$C:$C,2:2,A1)"],
  ["of:=SUM([$One.A1:$'Two ''b'.B2];[.C1:.C2])", "SUM('One:Two ''b'!A1:B2,C1:C2)"],
  ['of:=SUM({1;"a;b"|"c|d";2};[.A1])', 'SUM({1,"a;b";"c|d",2},A1)'],
  ['of:=FLOOR([.A1];2;1)+COM.MICROSOFT.FLOOR(5;2)', 'FLOOR.MATH(A1,2,1)+FLOOR(5,2)'],
])('writes %s as %s', (stored, formula) => {
  expect(convertFormula(stored)).toBe(formula)
})

// A dot parts sheet and cell in these addresses, but 'Q1.EU' has one within its quotes, so the
// address can't be cut at its first dot. The name of the sheet is written once, before the range,
// and the cells become absolute.
it.each([
  ['One.A1:One.B3', "'One'!$A$1:$B$3"],
  ["'Q1.EU'.A1:'Q1.EU'.B3", "'Q1.EU'!$A$1:$B$3"],
])('names the cells of a table at %s, wherever they are asked for', async (address, range) => {
  const file = await openOfficeFile(
    makeOdf('spreadsheet', {
      content: `<table:table table:name="One"/><table:database-ranges><table:database-range table:name="T" table:target-range-address="${address}"/></table:database-ranges>`,
    }),
    new ReadingBudget(),
  )
  const names = descendant(file.readXml('xl/workbook.xml'), 's:definedNames', 's:definedName')
  expect(ownText(names!)).toBe(range)
})

it('frames and crosses out joined cells as a whole, and writes white on dark ones', async () => {
  const content = `<table:table table:name="One"><table:table-row>
    <table:table-cell/><table:table-cell table:number-columns-spanned="2"/><table:covered-table-cell/></table:table-row><table:table-row>
    <table:table-cell table:style-name="C" table:number-columns-spanned="2"><text:p>x</text:p></table:table-cell>
    <table:covered-table-cell/></table:table-row></table:table>`
  const styles = `<style:style style:name="C" style:family="table-cell">
    <style:table-cell-properties fo:border="thin solid #ff0000" style:diagonal-bl-tr="thin solid #00ff00" fo:background-color="#000080"/></style:style>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const sheet = new TextDecoder().decode(file.readBytes('xl/worksheets/sheet1.xml'))
  // The back reference demands the same style for A2 and for B2, which the joined area hides. The
  // right line of the area lies on B2 and would be missing if that cell had no style.
  expect(sheet).toMatch(/<c r="A2" s="(\d+)".*<c r="B2" s="\1"/)
  const looks = JSON.stringify(file.readXml('xl/styles.xml'))
  expect(looks).toMatch(/"s:right".*ff0000/)
  expect(looks).toMatch(/\{"diagonalUp":"1"\}.*"s:diagonal".*00ff00/)
  // The cell names no colour for its letters. White follows from the dark background #000080.
  expect(looks).toMatch(/"s:color","attributes":\{"rgb":"ffffff"/)
})

it('gives each of two joined areas side by side its own lines, also where their hidden cells are stored as one', async () => {
  const joined = (style: string) =>
    `<table:table-cell table:style-name="${style}" table:number-columns-spanned="2" table:number-rows-spanned="2"/><table:covered-table-cell/>`
  // The four hidden cells of the second row are stored as one element that repeats, across the
  // border of both areas. It has to be split in the middle: A2 and B2 belong to the first area, C2
  // and D2 to the second.
  const content = `<table:table table:name="One"><table:table-row>${joined('C')}${joined('D')}</table:table-row>
    <table:table-row><table:covered-table-cell table:number-columns-repeated="4"/></table:table-row></table:table>`
  const styles = ['C', 'D'].map(
    (name, at) => `<style:style style:name="${name}" style:family="table-cell">
      <style:table-cell-properties fo:border="${at + 1}pt solid #ff0000"/></style:style>`,
  )
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles: styles.join('') }),
    new ReadingBudget(),
  )
  const sheet = new TextDecoder().decode(file.readBytes('xl/worksheets/sheet1.xml'))
  const looks = Array.from(sheet.matchAll(/<c r="[A-D]2" s="(\d+)"/g), ([, look]) => look)
  const [first, second] = ['A1', 'C1'].map(
    cell => new RegExp(`r="${cell}" s="(\\d+)"`).exec(sheet)![1],
  )
  expect(first).not.toBe(second)
  expect(looks).toEqual([first, first, second, second])
})

// The third column says whether the lines of A1 go on down the whole column, so that column and
// cell share a style number. The default style of the column alone isn't enough for that: it ends
// where the rows end, or where the last rows have a style without lines.
it.each([
  ['end with its rows', '', false],
  ['end where the last rows have none', ' table:style-name="N"', false],
  ['go on with the last rows', ' table:style-name="C"', true],
])('has lines around the columns of a table that %s', async (_, last, goesOn) => {
  // Together with the first row these make 1,048,576 rows, the full height of a sheet.
  const rest = `<table:table-row table:number-rows-repeated="1048575"><table:table-cell${last}/></table:table-row>`
  const content = `<table:table table:name="One"><table:table-column table:default-cell-style-name="C"/>
    <table:table-row><table:table-cell/></table:table-row>${last && rest}</table:table>`
  const styles = `<style:style style:name="N" style:family="table-cell"/>
    <style:style style:name="C" style:family="table-cell"><style:table-cell-properties fo:border="thin solid #ff0000"/></style:style>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const sheet = new TextDecoder().decode(file.readBytes('xl/worksheets/sheet1.xml'))
  const [, ofColumn, ofCell] = /<col [^>]*style="(\d+)".*<c r="A1" s="(\d+)"/s.exec(sheet)!
  expect(ofColumn === ofCell).toBe(goesOn)
})

it('has a sheet run from right to left, without grid and with a coloured tab, where its file says so', async () => {
  const row =
    '<table:table-row><table:table-cell><text:p>x</text:p></table:table-cell></table:table-row>'
  const content = `<table:table table:name="One" table:style-name="T">${row}</table:table>`
  const styles = `<style:style style:name="T" style:family="table">
    <style:table-properties style:writing-mode="rl-tb" table:tab-color="#ff0000"/></style:style>`
  const config = 'xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"'
  // The grid is no matter of style: it is switched off in settings.xml, in an entry that is found
  // by the name of the sheet. The entry must therefore be called "One" like the table.
  const settings = `<config:config-item-map-named ${config}><config:config-item-map-entry config:name="One">
    <config:config-item config:name="ShowGrid">false</config:config-item></config:config-item-map-entry></config:config-item-map-named>`
  const bytes = makeOdf('spreadsheet', { content, styles, parts: { 'settings.xml': settings } })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { content: book } = convertXlsx(file, new FileImages(file))
  expect(book.sh_1).toMatchObject({ rightToLeft: true, global: { hidesGrid: true } })
  expect(JSON.stringify(book.index)).toMatch(/"ff0000"/i)
})

it('gives columns that differ in their last rows alone different looks, and rows what no column has', async () => {
  const cells = (...styles: readonly string[]) =>
    styles.map(style => `<table:table-cell table:style-name="${style}"/>`).join('')
  const rest = (row: string) =>
    `<table:table-row table:number-rows-repeated="1048576">${row}</table:table-row>`
  const columns = (style: string) =>
    `<table:table-column table:number-columns-repeated="3" table:default-cell-style-name="${style}"/>`
  // One column element covers three columns, yet the rows colour just the first. It has to fall
  // apart into column 1 and columns 2 to 3. In the second sheet the columns are plain and the rows
  // bring the colour.
  const content = `<table:table table:name="One">${columns('C')}${rest(cells('C', 'N', 'N'))}</table:table>
    <table:table table:name="Two">${columns('N')}${rest(cells('N', 'C'))}</table:table>`
  const styles = `<style:style style:name="N" style:family="table-cell"/>
    <style:style style:name="C" style:family="table-cell"><style:table-cell-properties fo:background-color="#ff0000"/></style:style>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const [one, two] = [1, 2].map(number =>
    new TextDecoder().decode(file.readBytes(`xl/worksheets/sheet${number}.xml`)),
  )
  const [, red, plain] =
    /<col min="1" max="1"[^>]* style="(\d+)"\/><col min="2" max="3"[^>]* style="(\d+)"/.exec(one!)!
  expect(red).not.toBe(plain)
  // The number taken from the first sheet is valid here too, as both sheets refer to the same list
  // of styles.
  expect(two).toContain(`<c r="B1" s="${red}"`)
})

it('gives a coloured column the other colour of its last rows, whatever the very last one has', async () => {
  const row = (count: number, style: string) =>
    `<table:table-row table:number-rows-repeated="${count}"><table:table-cell table:style-name="${style}"/></table:table-row>`
  // The counts add up to 1 + 1,048,574 + 1 = 1,048,576 rows. Blue fills all but the last one, so
  // the column should become blue although its default is red and its very last cell is plain.
  const content = `<table:table table:name="One"><table:table-column table:default-cell-style-name="Red"/>
    ${row(1, 'Blue')}${row(1_048_574, 'Blue')}${row(1, 'Plain')}</table:table>`
  const filled = (name: string, color: string) =>
    `<style:style style:name="${name}" style:family="table-cell"><style:table-cell-properties fo:background-color="${color}"/></style:style>`
  const styles = `<style:style style:name="Plain" style:family="table-cell"/>${filled('Red', '#ff0000')}${filled('Blue', '#0000ff')}`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const sheet = new TextDecoder().decode(file.readBytes('xl/worksheets/sheet1.xml'))
  const cells = [...sheet.matchAll(/<c r="(\w+)" s="(\d+)"/g)].map(([, cell, style]) => [
    cell,
    style,
  ])
  const [, ofColumn] = /<col [^>]* style="(\d+)"/.exec(sheet)!
  // A1 is blue and shares its number with the column, which proves the column blue. No other cell
  // is written, not even the plain one at the bottom.
  expect(cells).toEqual([['A1', ofColumn]])
})

it('shows the first rows of a long file, and the names of all its sheets', () => {
  // A row holds 25,000 characters of text, so 200 of them come to about five million before the
  // second table starts. Its name has to be found nevertheless.
  const rows = (count: number) =>
    `<table:table-row><table:table-cell><text:p>${'long '.repeat(5000)}</text:p></table:table-cell></table:table-row>`.repeat(
      count,
    )
  const content = `<table:table table:name="One"><table:table-row-group>${rows(200)}</table:table-row-group></table:table>
    <table:table table:name="Two">${rows(1)}</table:table>`
  const { index, sh_1 } = readTop(openPackage(makeOdf('spreadsheet', { content })))!
    .content as unknown as {
    index: { sheets: Record<string, { title: string }> }
    sh_1: { cells: object }
  }
  expect(Object.values(index.sheets).map(({ title }) => title)).toEqual(['One', 'Two'])
  // Half of the 200 rows are kept, also though they lie in a row group and not directly in the
  // table.
  expect(Object.keys(sh_1.cells)).toHaveLength(100)
  expect(
    readTop(openPackage(makeOdf('spreadsheet', { content: content.slice(-200) }))),
  ).toBeUndefined()
})

it('leads from cells to other places and pages, and moves their texts in', async () => {
  const cell = (address: string) =>
    `<table:table-cell table:style-name="C"><text:p><text:a xlink:href="${address}">x</text:a></text:p></table:table-cell>`
  const bytes = makeOdf('spreadsheet', {
    content:
      `<table:table table:name="One"><table:table-row>${cell('https://example.com/')}${cell('#Two.B3')}</table:table-row></table:table>` +
      '<table:table table:name="Two"/>',
    styles:
      '<style:style style:name="C" style:family="table-cell"><style:paragraph-properties fo:margin-left="0.706cm"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { sh_1, style } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { hyperlinks: unknown }
    style: { alignments: unknown }
  }
  expect(JSON.stringify(sh_1.hyperlinks)).toMatch(/example\.com.*'Two'!B3/)
  // 0.706cm are about 20pt, and 20 / 7.5 gives 2.67 steps of indent. closeTo compares to two
  // decimals by default.
  expect(style.alignments).toContainEqual(expect.objectContaining({ i: expect.closeTo(2.67) }))
})

it('repeats the links of repeated cells, and notes as long as they take little', async () => {
  const cells = (content: string) =>
    `<table:table-cell table:number-columns-repeated="100">${content}<text:p/></table:table-cell>`
  const note = (text: string) =>
    cells(`<office:annotation><text:p>${text}</text:p></office:annotation>`)
  const link = (address: string) =>
    cells(`<text:p><text:a xlink:href="${address}">x</text:a></text:p>`)
  // Two million characters. Repeated for all 100 cells, this note alone would take 200 million.
  const long = 'long '.repeat(400_000)
  const row = [note('short'), note(long), link('#One.B3')].join('')
  const content = `<table:table table:name="One"><table:table-row>${row}</table:table-row></table:table>`
  const file = await openOfficeFile(makeOdf('spreadsheet', { content }), new ReadingBudget())
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { hyperlinks: { location: string }[] }
  }
  const addresses = sh_1.hyperlinks.map(({ location }) => location)
  expect(addresses).toEqual(Array(100).fill("'One'!B3"))
  const written = JSON.stringify(sh_1)
  // Splitting at 100 occurrences gives 101 pieces, so the short note is there for all its cells.
  // The limit below leaves room for fewer than ten copies of the long one.
  expect(written.split('short')).toHaveLength(101)
  expect(written.length).toBeLessThan(10 * long.length)
})

it('shows a turned shape as high as it was wide', async () => {
  const shape =
    '<draw:rect svg:width="100pt" svg:height="20pt" draw:transform="rotate(-1.5707963) translate(50pt 0pt)"/>'
  const content = `<table:table table:name="One"><table:table-row><table:table-cell>${shape}</table:table-cell></table:table-row></table:table>`
  const file = await openOfficeFile(makeOdf('spreadsheet', { content }), new ReadingBudget())
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { drawing: { pos: { width: number; height: number } }[] }
  }
  const [{ pos }] = sh_1.drawing as [{ pos: { width: number; height: number } }]
  // A quarter turn swaps the sides. At 96 pixels to the inch, 20pt are 26.7 pixels and 100pt are
  // 133.3, and the expected sizes are about one pixel larger than these.
  expect([pos.width, pos.height].map(Math.round)).toEqual([28, 134])
})

it('keeps a drawing that lies on the page at the cells where its author saw it', async () => {
  const row = (style: string, count: number, hidden = '') =>
    `<table:table-row table:style-name="${style}" table:number-rows-repeated="${count}"${hidden}><table:table-cell office:value-type="string"><text:p>a</text:p></table:table-cell></table:table-row>`
  const content =
    '<table:table table:name="One"><table:shapes><draw:rect svg:x="70pt" svg:y="75pt" svg:width="9pt" svg:height="9pt"/></table:shapes>' +
    `<table:table-column/>${row('Low', 3)}${row('Low', 5, ' table:visibility="collapse"')}${row('High', 4)}</table:table>`
  const styles = [
    ['Low', 10],
    ['High', 30],
  ].map(
    ([name, height]) =>
      `<style:style style:name="${name}" style:family="table-row"><style:table-row-properties style:row-height="${height}pt"/></style:style>`,
  )
  const bytes = makeOdf('spreadsheet', { content, styles: styles.join('') })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { drawing: { pos: object }[] }
  }
  // Three low rows take 30 of the 75pt and the five collapsed ones take none. The remaining 45pt
  // reach one and a half high rows further. The first high row has index 3 + 5 = 8, so the shape
  // starts in row 9. Counting the hidden rows with their 10pt would put it too far up.
  expect(sh_1.drawing[0]!.pos).toMatchObject({ type: 1, from: { row: 9, col: 1 } })
})

// Where the height is marked as optimal but 15pt can't hold the letters, no height is given, so
// that it can be worked out anew. A height that somebody set stays, even if it cuts letters off:
// 15pt are 20 pixels.
it.each([
  ['too low for its letters', 'true', 'fo:font-size="24pt"', '', undefined],
  ['too low for letters that run up', 'true', '', 'style:rotation-angle="90"', undefined],
  ['as low as somebody chose it', 'false', 'fo:font-size="24pt"', '', 20],
])('reads the height of a row that is %s', async (_, isOptimal, letters, cell, height) => {
  const content = `<table:table table:name="One"><table:table-row table:style-name="R">
    <table:table-cell table:style-name="C"><text:p>running up</text:p></table:table-cell></table:table-row></table:table>`
  const styles = `<style:style style:name="R" style:family="table-row"><style:table-row-properties
      style:row-height="15pt" style:use-optimal-row-height="${isOptimal}"/></style:style>
    <style:style style:name="C" style:family="table-cell"><style:table-cell-properties ${cell}/><style:text-properties ${letters}/></style:style>`
  const file = await openOfficeFile(
    makeOdf('spreadsheet', { content, styles }),
    new ReadingBudget(),
  )
  const { sh_1 } = convertXlsx(file, new FileImages(file)).content as unknown as {
    sh_1: { rows: { h?: number }[] }
  }
  expect(sh_1.rows[0]?.h).toBe(height)
})

it('slants the letters of cells whose style calls them oblique', () => {
  const style =
    '<style:style style:name="A" style:family="table-cell"><style:text-properties fo:font-style="oblique"/></style:style>'
  const formats = new CellFormats(new OdfStyles([parseXml(contentXml('spreadsheet', '', style))]))
  const font = elements(formats.fonts.write('A'))
  expect(font.map(({ name }) => name)).toContain('s:i')
})

// Both rows describe the same picture in two ways. Either the cells after the second are red
// themselves, or the columns are red and the first two cells turn plain through style P.
it.each([
  ['rows', '', 'table:style-name="R"', ''],
  ['columns', 'table:default-cell-style-name="R"', '', 'table:style-name="P"'],
])(
  'opens a long sheet whose %s are coloured to their ends, and keeps the other cells as they are',
  async (_, ofColumns, ofRest, ofOthers) => {
    // 1 + 1 + 16,382 cells fill the 16,384 columns. Written out one by one, 100 such rows would
    // make over 1.6 million cells, far above the 5000 elements that the budget below allows.
    const row = `<table:table-row><table:table-cell ${ofOthers} office:value-type="float" office:value="1"/><table:table-cell ${ofOthers}/>
    <table:table-cell ${ofRest} table:number-columns-repeated="16382"/></table:table-row>`
    const bytes = makeOdf('spreadsheet', {
      styles: `<style:style style:name="P" style:family="table-cell"/>
      <style:style style:name="R" style:family="table-cell"><style:table-cell-properties fo:background-color="#ff0000"/></style:style>`,
      content: `<table:table table:name="One"><table:table-column table:number-columns-repeated="16384" ${ofColumns}/>${row.repeat(100)}</table:table>`,
    })
    const budget = new ReadingBudget(() => {}, { unpacked: 1e7, text: 1e7, elements: 5000 })
    const file = await openOfficeFile(bytes, budget)
    const { content } = convertXlsx(file, new FileImages(file))
    const { rows, cells, colCount } = content.sh_1 as {
      readonly rows: Record<string, { readonly s?: number }>
      readonly cells: Record<string, Record<string, { readonly s?: number }>>
      readonly colCount: number
    }
    const red = cells[0]?.[2]?.s
    expect(red).toBeGreaterThan(0)
    expect(rows[99]?.s).toBe(red)
    // The empty second cell must stay in the result with the style of its neighbour. Without an
    // entry of its own it would take the red of its row.
    expect(cells[99]?.[1]).toEqual({ s: cells[99]?.[0]?.s })
    // The width stays far below the 16,384 stored columns, as the colour beyond the cells now
    // comes from the rows.
    expect(colCount).toBe(258)
  },
)
