/*
 * Checks the path from the text of a table to the cells of a workbook, both in steps and as a
 * whole. A delimiter is found first, then the text is cut into rows, then each field is read by
 * its locale and by what else stands in its column. Tests of whole tables go through convertCsv
 * and look at the values, style numbers and column widths of the sheet "sh_1". Others call the
 * delimiter search, the row splitter or the readers directly, so that a failure points to one
 * step. Many cases come in pairs that differ in one trait, so changing a rule for one text may
 * turn another.
 */
import { expect, it } from 'vitest'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { ColumnReader } from './column-reader.ts'
import { convertCsv } from './convert-csv.ts'
import { FieldReader } from './field-values.ts'
import { findDelimiter } from './find-delimiter.ts'
import { readRows, splitFields } from './split-fields.ts'

it.each([
  [
    'a,b\n1,2',
    ',',
    [
      ['a', 'b'],
      ['1', '2'],
    ],
  ],
  [
    'a;b\r\n1,5;2,5\r\n',
    ';',
    [
      ['a', 'b'],
      ['1,5', '2,5'],
    ],
  ],
  [
    'a;b\r\r\nc;d',
    ';',
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ],
  [
    '"x, ""y""\nz"\tb\n\tc',
    '\t',
    [
      ['x, "y"\nz', 'b'],
      ['', 'c'],
    ],
  ],
  [
    'a|b|\n1|2|',
    '|',
    [
      ['a', 'b', ''],
      ['1', '2', ''],
    ],
  ],
  [
    '"open,1\nb,2',
    ',',
    [
      ['"open', '1'],
      ['b', '2'],
    ],
  ],
])('cuts %j at %j', (text, delimiter, rows) => {
  // The delimiter is found from the same text that is cut below, so a case fails if either step
  // misreads it. An open quote that never closes stays a letter of its field.
  expect(findDelimiter(text)).toBe(delimiter)
  expect([...splitFields(text, delimiter)]).toEqual(rows)
})

it.each([
  ['a total with fewer fields', 'Pen;3;1,50\nBook;1;12,90\nTotal;14,40', ';'],
  ['a longer line', 'Day;Text;Sum\n4.3.;Food; drink;-12,30\n5.3.;Pay;2,50', ';'],
  ['no headings', '8:00;21,5;45,2\n8:10;21,6;45,1', ';'],
  ['a comma in the headings', 'Day;Sum, EUR\n5.3.;-850,00\n6.3.;2345,67', ';'],
  ['names with commas', 'Roe, Ann;Ulm\nPoe, Bob;Bonn', ';'],
  ['large amounts', 'Ann|1,234.56\nBob|7,890.12', '|'],
  ['tabs', 'Ann\tUlm\t1,50\nTotal\t1,50', '\t'],
  ['lists in its last field', 'id,tags\n1,2;3;4\n2,a;b;c\n3,d;e;f', ','],
  ['numbers alone', '1,234,5\n2,345,6', ','],
  ['letters in quotes', 'a;"Hi,\n\nyes, no\n\nBye, Ann"\n2;"x, y"', ';'],
  ['its delimiter in quotes', '"sep=;"\r\na,b;1\nc,d;2', ';'],
  ['a single column', 'Price\n1,50\n1.234,75\n', '\t'],
])('finds the delimiter of a table with %s', (_, text, delimiter) => {
  // For a single column the answer is a tab: the text has none, so each line stays one field.
  expect(findDelimiter(text)).toBe(delimiter)
})

// Pairs of cases mark the border: "Roe, Ann" and "Poe, Bob" are one column below the heading
// "Name", but two columns without it.
it.each([
  ['Name\r\nRoe, Ann\r\nPoe, Bob', true],
  ['Address\n5 Main St, Ulm\nRing 3, 89073 Ulm', true],
  ['Price\n1,234.50\n20.00', true],
  ['Preis\n12,50 €\n3,00 €', true],
  ['Gewicht\n3,5 kg\n12,25 kg', true],
  ['Wert\n3,5\n12\n7,25', true],
  ['Preis\n10,50\n3,75', true],
  ['-1.234,50\n3,75', true],
  ['Visitors\n1,234,567\n900', true],
  ['Customers\n\nName, City\nAnn, Ulm', false],
  ['Prices\n\n1,50 €\n12,75 €', true],
  ['Data\n1,2\n3,4', false],
  ['Data\n1,2\n3,14', false],
  ['Report\nAnn, 5\nBob, 7', false],
  ['2024,01\n2024,02', false],
  ['Roe, Ann\nPoe, Bob', false],
])('reads %j as one column: %s', (text, isOne) => {
  expect(findDelimiter(text)).toBe(isOne ? '\t' : ',')
})

it('reads pairs of digits as decimals where its reader writes them so', () => {
  // The second argument is the decimal mark of the reader's locale, which convertCsv passes on.
  // Without it, the similar "1,2" and "3,4" below "Data" are cut at their commas.
  expect(findDelimiter('Temperatur\n21,5\n9,8', ',')).toBe('\t')
})

it.each([
  [
    'a, b\n1 ,  "x, y"\n2, ',
    [
      ['a', 'b'],
      ['1', 'x, y'],
      ['2', ''],
    ],
  ],
  [
    'a,b\n  1, "x" y',
    [
      ['a', 'b'],
      ['  1', ' "x" y'],
    ],
  ],
])('leaves out the blanks of %j only where all fields have one', (text, rows) => {
  // Dropping the blank lets the quotes behind it open a field, so the comma in "x, y" doesn't cut.
  // In the second text "a,b" has no blank, so blanks and quotes stay as letters.
  expect([...readRows(text, ',')]).toEqual(rows)
})

// In the first line a letter follows \", so these quotes belong to the field. In the second a
// comma follows, so the backslash ends a path and the quotes end the field.
it.each([
  ['"a \\"b\\", c","d"', ['a "b", c', 'd']],
  ['"C:\\dir\\","d"', ['C:\\dir\\', 'd']],
])('reads the backslashes of %s', (line, fields) => {
  const { sh_1 } = convertCsv(line, 'en-US') as unknown as { sh_1: SheetSnapshot }
  expect(Object.values(sh_1.cells![0]!).map(cell => cell!.v)).toEqual(fields)
})

it('makes columns as wide as their texts, also further down', () => {
  // The wide fields stand in row 301, so a width taken from the first rows alone would fail.
  const lines = [...Array.from({ length: 300 }, () => 'a,1'), 'b,1234567890.12,WWWWWWWWWWWW,1e-08']
  const { sh_1 } = convertCsv(lines.join('\n'), 'en-US') as unknown as { sh_1: SheetSnapshot }
  const widths = sh_1.colSpans!.map(({ w }) => w!)
  expect(widths).toHaveLength(4)
  expect(widths[1]).toBeGreaterThan(100)
  expect(widths[2]).toBeGreaterThan(150)
  // It is shown as 0.00000001.
  expect(widths[3]).toBeGreaterThan(80)
})

it('lets titles and notes run over the columns of their table', () => {
  const title = 'Payments of the whole year 2026 to all towns'
  const widthOf = (text: string) => {
    const { sh_1 } = convertCsv(text, 'en-US') as unknown as { sh_1: SheetSnapshot }
    return sh_1.colSpans![0]!.w!
  }
  // With two columns the title is left out of the first one's width, which falls to the least
  // width, 64. Below, the only column has to hold the title itself.
  expect(widthOf(`${title}\nDay,Town\n1,Ulm`)).toBe(64)
  expect(widthOf(`${title}\nUlm\nBonn`)).toBeGreaterThan(200)
})

it('wraps long texts, and has all of their rows begin at the top', () => {
  // These are 440 letters: enough to be wider than the widest column, and fewer than the 1000
  // beyond which a text isn't wrapped for its length.
  const long = 'The parcel came late. '.repeat(20)
  const book = convertCsv(`1,"${long}",x\n2,short,y`, 'en-US') as unknown as {
    sh_1: SheetSnapshot
    style: { alignments: object[] }
  }
  const [first, second] = [book.sh_1.cells![0]!, book.sh_1.cells![1]!]
  expect(book.style.alignments).toEqual(
    expect.arrayContaining([{ v: 'top' }, { v: 'top', w: 'wrap' }]),
  )
  // Fields of equal look and format share one style number. The long field differs by its
  // wrapping, and the second row has no high field, so it needs no style.
  expect(first[0]!.s).toBe(first[2]!.s)
  expect(first[1]!.s).not.toBe(first[0]!.s)
  expect(second[1]!.s).toBeUndefined()
})

// One field can decide for its column: "01067" makes "10115" a text, too. Beside "007", however,
// "1.5" can't be such a code, so 12 stays a number.
it.each([
  ['01067\n10115', ['01067', '10115']],
  ['0221 12345\n22112345', ['0221 12345', '22112345']],
  ['212.555.0199\n(212) 555-0100', ['212.555.0199', '(212) 555-0100']],
  ['060  \n100  ', ['060  ', '100  ']],
  ['2.0.1\n1.10\n2', ['2.0.1', '1.10', '2']],
  ['20-45-67\n20-12-30', ['20-45-67', '20-12-30']],
  ['007\n12\n1.5', ['007', 12, 1.5]],
  ['12\n2.0000000003439408e-18\n1E5', [12, 2.0000000003439408e-18, '1E5']],
])('reads the codes of the column %j alike', (text, values) => {
  const { sh_1 } = convertCsv(text, 'en-GB') as unknown as { sh_1: SheetSnapshot }
  expect(Object.values(sh_1.cells!).map(row => row![0]!.v)).toEqual(values)
})

// In the first table "1999.0" loses its zero, as its column has no other decimals. "1.0" keeps it
// beside "2.5": both have one decimal, and one of them isn't zero.
it.each([
  ['year,2025,b,c\n1999.0,2.50,1.0,5.00\n,3.75,2.5,7.00', ['1999', '2.50', '1.0', '5.00']],
  ['price,version\n2.50,3.10\n3,3.0\n5,3.9', ['2.50', '3.10']],
  ['price,version\n3,3.0\n2.50,3.10\n5,3.9', ['3', '3.0']],
  ['2.0000000003439408e-18,52.520008', ['2E-18', '52.520008']],
  ['01.10,08.00\n01.20,09.30', ['01.20', '09.30']],
])('keeps the zeros of %j where its columns have amounts, measures or versions', (text, shown) => {
  const columns = new ColumnReader(text, ',', new FieldReader('en-US'))
  // A text of one row has no headings, so that row is read itself.
  const line = text.split('\n')[1] ?? text
  const texts = line.split(',').map((field, col) => {
    const { value, format = 'General' } = columns.read(field, col)
    // Compares what a cell shows, since 2.5 and 2.50 are the same value and differ only by format.
    return new NumberFormatter().format(format, value).v
  })
  expect(texts).toEqual(shown)
})

it('takes no time for a code where the sample ends within it', () => {
  const times = '12:30,a\n'.repeat(3000)
  // Each line has eight characters, so eight paddings move the end of the sample through every
  // place in a line, also to "12:3", which would pass for a code.
  const looks = Array.from({ length: 8 }, (_, pad) => {
    const { sh_1 } = convertCsv(`${'x'.repeat(pad)},y\n${times}`, 'en-GB') as unknown as {
      sh_1: SheetSnapshot
    }
    // A code would be plain text without a style, and this would be undefined.
    return sh_1.cells![1]![0]!.s
  })
  expect(looks).toEqual(looks.map(() => 1))
})

// 45323 is the 1st of February 2024, and 06:00 adds a quarter of a day. "13/13/2024" stays text
// because its month would roll over into the next year, and "1/1/0001" because its year comes
// before 1900.
it.each([
  ['en-US', '1,234.5', 1234.5],
  ['en-US', '12.5%', 0.125],
  ['en-US', '2/1/2024', 45323],
  ['en-US', '1/1/0001', '1/1/0001'],
  ['en-US', '2024-02-01 06:00', 45323.25],
  ['en-US', '2024-02-01 25:00', '2024-02-01 25:00'],
  ['de-DE', '1.234,5', 1234.5],
  ['de-DE', '1.2.2024', 45323],
  ['fa-IR', '1,234.5', 1234.5],
  ['en-US', '007', '007'],
  ['en-US', '1234567890123456', '1234567890123456'],
  ['en-US', '+49 30 123', '+49 30 123'],
  ['en-US', '13/13/2024', '13/13/2024'],
  ['en-US', '1.2.3', '1.2.3'],
  ['en-US', '-', '-'],
  ['en-US', '="00123"', '00123'],
  ['en-US', '\t00123', '00123'],
  ['en-US', '123\t', '123'],
  ['en-US', '  12.5 ', 12.5],
  ['en-US', '1767225599.123456', '1767225599.123456'],
  ['en-US', '=1+2', '=1+2'],
])('reads in %s %s as %s', (locale, text, value) => {
  expect(new FieldReader(locale).read(text).value).toBe(value)
})

it.each([
  '7/4/2024',
  '07/04/24',
  '2024-07-04',
  '2024-07-04 06:05',
  '2024-07-04T06:05:09',
  '12.50%',
  '12.50',
  '-1,234.5',
  '4006381333931',
])('shows %s as it was written', text => {
  const { value, format = '' } = new FieldReader('en-US').read(text)
  // Needed before the next check, which a field left as text could pass without any format.
  expect(value).toBeTypeOf('number')
  expect(new NumberFormatter().format(format, value).v).toBe(text)
})

it.each([
  ['1/2/2024,13/2/2024', 45323],
  ['1/2/2024,1/13/2024', 45293],
  ['2.1.2024,1/2/2024', 45293],
  ['10.0.30.12,13/2/2024', 45323],
])('reads the last date of %s as its file means it', (line, value) => {
  const reader = new FieldReader('en-US', line)
  expect(reader.read('1/2/2024').value).toBe(value)
})

it('has the numbers of other countries among the others, as they are', () => {
  const reader = new FieldReader('en-US')
  const amounts = ['-1.200,00', '3,50', '1 234,5', "1'000", '0,5 %', '1.234,50-', '12,34,567.80']
  amounts.push('($1,200.00)', '-R$ 89,90', '12,50 PLN', '1.234,50 €')
  amounts.push('१,२३,४५६.००', '০৫/০৩/২০২৬', '９８０円', '١٢')
  amounts.push('-R 25 000.00', 'RM3,250.00', '1,250.00 Cr', '5.3.2026.')
  amounts.push('20 %', '%18', '-12 Ft', '\u2212125,50', '9:05 PM', '27:10', '31.12.2026 18:05')
  const others = [
    'TOP 10',
    '1E5',
    '3:1',
    '01,5',
    '10.0.0.1',
    '1-2',
    'A4 1,5',
    '212.555.0199',
    '3,5 kg',
    'ISO 9.001',
    '۰۹۱۲',
    'क १२',
    'R 5',
  ]
  const foreign = [...amounts, ...others].filter(field => reader.read(field).isForeign)
  // Filtering keeps the order, so this fails both for an amount that is missed and for another
  // text that is taken for one.
  expect(foreign).toEqual(amounts)
  // Such a number keeps its text as value; the mark only has it aligned to the right.
  expect(reader.read('3,50').value).toBe('3,50')
})

it('takes the row below a named delimiter for that of headings, which may be years', () => {
  // If 2019 counted as a number of its column, "1.5" and "2.0" would no longer have equally many
  // decimals, and "2.0" would lose its zero. That would happen if the "sep=;" line were still the
  // first row when columns are judged.
  const rows = '2019;a\n1.5;b\n2.0;c'
  const cellsOf = (text: string) => (convertCsv(text, 'en').sh_1 as SheetSnapshot).cells
  expect(cellsOf(`sep=;\n${rows}`)).toEqual(cellsOf(rows))
})
