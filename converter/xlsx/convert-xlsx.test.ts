import { expect, it } from 'vitest'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { FileImages } from '../images/file-images.ts'
import { makePackage, type Parts, relationshipsXml } from '../testing/make-package.ts'
import { convertEditableXlsx } from './convert-editable-xlsx.ts'
import { convertTopFirst } from './convert-xlsx.ts'
import type { WorkbookPayload } from './workbook-payload.ts'

interface TestContent {
  readonly index: { readonly needsFormulas: boolean; readonly fileFormulas?: object }
  readonly sh_1: SheetSnapshot & {
    cells: Record<number, Record<number, { s: number; v?: unknown; r?: unknown; k?: boolean }>>
  }
  readonly style: Record<'fills' | 'numberFormats', { bg?: string; fc?: string }[]> & {
    alignments: { t?: unknown; f?: true }[]
    fonts: { n?: string }[]
    styles: number[][]
  }
}

type ShowTop = ((top: WorkbookPayload) => void) | undefined

/** The first sheet of a workbook that has these rows and, behind them, these other elements. */
function convert(
  rows: string,
  {
    after = '',
    before = '',
    parts = {} as Parts,
    links = {},
    showTop = undefined as ShowTop,
    isEditable = false,
  } = {},
) {
  const sheet = `<s:worksheet>${before}<s:sheetData>${rows}</s:sheetData>${after}</s:worksheet>`
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml':
      '<s:workbook><s:sheets><s:sheet name="One" r:id="s"/></s:sheets></s:workbook>',
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      s: ['worksheet', 'one.xml'],
      t: ['styles', 'styles.xml'],
      u: ['sharedStrings', 'strings.xml'],
    }),
    'xl/one.xml': sheet,
    'xl/_rels/one.xml.rels': relationshipsXml(links),
    'xl/styles.xml': `<s:styleSheet>
      <s:fonts><s:font><s:name val="Calibri"/><s:sz val="11"/></s:font></s:fonts>
      <s:fills><s:fill><s:patternFill patternType="solid"/></s:fill><s:fill/><s:fill><s:patternFill patternType="solid"><s:fgColor theme="4" tint="0.6"/></s:patternFill></s:fill></s:fills>
      <s:borders><s:border/></s:borders>
      <s:cellXfs><s:xf fontId="0" fillId="0" borderId="0" numFmtId="0"/><s:xf fontId="0" fillId="2" borderId="0" numFmtId="14"/></s:cellXfs>
      <s:dxfs><s:dxf><s:font><s:color rgb="FFFF0000"/></s:font></s:dxf></s:dxfs>
    </s:styleSheet>`,
    'xl/strings.xml':
      '<s:sst><s:si><s:t>plain</s:t></s:si><s:si><s:t>a</s:t><s:r><s:rPr><s:b/></s:rPr><s:t>b</s:t></s:r></s:si></s:sst>',
    ...parts,
  })
  const images = new FileImages(file)
  const read = () => {
    const steps = convertTopFirst(file, images, showTop && { findInView: () => undefined })
    for (;;) {
      const { done, value } = steps.next()
      if (done) return value
      showTop?.(value)
    }
  }
  const { content } = (isEditable ? convertEditableXlsx(file, images) : read()) as unknown as {
    content: TestContent
  }
  const { cells } = content.sh_1
  const valueAt = (row: number, col: number) => cells[row]?.[col]?.v
  return { ...content.sh_1, style: content.style, index: content.index, valueAt, images }
}

it('reads what cells hold', () => {
  const { valueAt, cells, style } = convert(`
    <s:row r="1"><s:c r="A1" t="s"><s:v>0</s:v></s:c><s:c r="B1" t="s"><s:v>1</s:v></s:c><s:c t="b"><s:v>1</s:v></s:c><s:c t="e"><s:v>#N/A</s:v></s:c></s:row>
    <s:row><s:c t="inlineStr"><s:is><s:t>a &amp; b</s:t></s:is></s:c><s:c r="C2" t="str"><s:v>=x</s:v></s:c><s:c r="D2" s="1"><s:v>45323</s:v></s:c></s:row>`)
  expect([0, 1, 2, 3].map(col => valueAt(0, col))).toEqual([
    'plain',
    { t: 'r', v: [{ tx: 'a' }, { tx: 'b', s: { b: true } }] },
    true,
    '=#N/A',
  ])
  expect([0, 2, 3].map(col => valueAt(1, col))).toEqual(['a & b', '=x', 45323])
  const styleAt = (row: number, col: number) => style.styles[cells[row]![col]!.s - 1]!
  expect(styleAt(1, 2).at(-1)).toBe(1)
  expect(style.fills[styleAt(1, 3)[2]! - 1]).toEqual({ bg: 'b9cde5' })
  expect(style.numberFormats[styleAt(1, 3)[5]! - 1]).toEqual({ fc: 'm/d/yyyy' })
})

it.each([
  ['have no drawing', {}],
  ['have lost their drawing, too', { d: ['drawing', 'drawing.xml'] }],
])("doesn't take a workbook for empty whose sheets can't be read and %s", (_, links) => {
  const parts = { 'xl/one.xml': '', 'xl/drawing.xml': '' }
  expect(() => convert('', { links, parts })).toThrow('None of the sheets')
})

const cutSheet = '<s:worksheet><s:sheetData><s:row><s:c><s:v>3</s:v></s:c></s:row>'

it.each([
  ['with their own values when the sheet has lost its cells', '', [3, 4], 4],
  ['with their own values when the sheet is cut off', cutSheet, [3, 4], 4],
  ['with the cells that are left when they have no values', cutSheet, [], null],
])('shows charts %s', (_, sheet, own, last) => {
  const points = own.map((value, at) => `<c:pt idx="${at}"><c:v>${value}</c:v></c:pt>`)
  const cache = own.length > 0 ? `<c:numCache>${points.join('')}</c:numCache>` : ''
  const values = `<c:val><c:numRef><c:f>One!$A$1:$A$2</c:f>${cache}</c:numRef></c:val>`
  const { drawing } = convert('', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/one.xml': sheet,
      'xl/drawing.xml': `<xdr:wsDr><xdr:absoluteAnchor><xdr:pos x="0" y="0"/><xdr:ext cx="1905000" cy="952500"/>
        <xdr:graphicFrame><a:graphic><a:graphicData><c:chart r:id="c"/></a:graphicData></a:graphic></xdr:graphicFrame>
        </xdr:absoluteAnchor></xdr:wsDr>`,
      'xl/_rels/drawing.xml.rels': relationshipsXml({ c: ['chart', 'chart.xml'] }),
      'xl/chart.xml': `<c:chartSpace><c:chart><c:plotArea><c:barChart><c:ser>${values}</c:ser></c:barChart></c:plotArea></c:chart></c:chartSpace>`,
    },
  })
  expect(drawing).toMatchObject([
    {
      chartObj: {
        ownData: [expect.anything(), ['Series1', 3, last]],
        plotArea: { series: [{ val: '#REF!' }] },
      },
    },
  ])
})

it('shows sheets whose list is damaged', () => {
  const { valueAt, index } = convert('<s:row><s:c><s:v>5</s:v></s:c></s:row>', {
    parts: { 'xl/workbook.xml': '<workbook xmlns="damaged"/>' },
  })
  expect(valueAt(0, 0)).toBe(5)
  expect(JSON.stringify(index)).toContain('"Sheet1"')
})

it('shows its sheets when another one is damaged', () => {
  const parts = {
    'xl/workbook.xml':
      '<s:workbook><s:sheets><s:sheet name="One" r:id="s"/><s:sheet name="Two" r:id="d"/></s:sheets></s:workbook>',
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      s: ['worksheet', 'one.xml'],
      d: ['worksheet', 'damaged.xml'],
    }),
    'xl/damaged.xml': '\u0000\u0001',
  }
  const { valueAt } = convert('<s:row><s:c><s:v>7</s:v></s:c></s:row>', { parts })
  expect(valueAt(0, 0)).toBe(7)
})

it('computes what the engine can in a workbook to edit, and keeps stored results for the rest', () => {
  const { valueAt } = convert(
    `
    <s:row r="1"><s:c r="A1"><s:f t="shared" ref="A1:A2" si="0">B1*2</s:f><s:v>2</s:v></s:c><s:c r="C1"><s:f>CUBEVALUE(1)</s:f><s:v>7</s:v></s:c></s:row>
    <s:row r="2"><s:c r="A2"><s:f t="shared" si="0"/><s:v>4</s:v></s:c><s:c r="D2"><s:f t="array" ref="D2:D3">B1:B2+1</s:f><s:v>1</s:v></s:c></s:row>
    <s:row r="3"><s:c r="D3"><s:v>2</s:v></s:c></s:row>`,
    { isEditable: true },
  )
  expect([valueAt(0, 0), valueAt(1, 0), valueAt(0, 2)]).toEqual(['=B1*2', '=B2*2', 7])
  expect([valueAt(1, 3), valueAt(2, 3)]).toEqual(['=B1:B2+1', undefined])
})

it('fills a whole block with a formula of one value', () => {
  const { valueAt } = convert(
    `
    <s:row r="1"><s:c r="A1"><s:f t="array" ref="A1:A2">SUM(C1:C9)</s:f><s:v>6</s:v></s:c></s:row>
    <s:row r="2"><s:c r="A2"><s:v>6</s:v></s:c></s:row>`,
    { isEditable: true },
  )
  expect([valueAt(0, 0), valueAt(1, 0)]).toEqual(['=IF(SEQUENCE(2,1),SUM(C1:C9))', undefined])
})

it('shows the signs of fonts that others lack, and keeps the letters for formulas', () => {
  const text = (label: string, item: string) =>
    `<s:c r="${label}" t="inlineStr"><s:is>${item}</s:is></s:c>`
  const { cells, style } = convert(
    `<s:row r="1">${text('A1', '<s:t>ü J</s:t>')}<s:c r="B1" t="str"><s:f>IF(NOW(),"J")</s:f><s:v>J</s:v></s:c>
      ${text('C1', '<s:r><s:t>ü</s:t></s:r><s:r><s:rPr><s:rFont val="Arial"/></s:rPr><s:t>ü</s:t></s:r>')}</s:row>`,
    {
      parts: {
        'xl/styles.xml':
          '<s:styleSheet><s:fonts><s:font><s:name val="Wingdings"/></s:font></s:fonts><s:cellXfs><s:xf fontId="0"/></s:cellXfs></s:styleSheet>',
      },
    },
  )
  const [signs, computed, mixed] = [0, 1, 2].map(col => cells[0]![col]!)
  const lookOf = (cell: typeof signs) => {
    const [, font, , , , format] = style.styles[cell!.s - 1]!
    return [style.fonts[font! - 1]?.n, style.numberFormats[format! - 1]?.fc]
  }
  expect(signs!.v).toBe('ü J')
  const code = lookOf(signs)[1]!
  expect(new NumberFormatter().format(code, signs!.v).v).toBe('✓ ☺')
  expect([lookOf(signs)[0], lookOf(computed)[0], lookOf(mixed)[0]]).toEqual([
    undefined,
    'Wingdings',
    undefined,
  ])
  expect(mixed!.v).toEqual({ t: 'r', v: [{ tx: '✓' }, { tx: 'ü', s: { n: 'Arial' } }] })
})

it('hides zeros where the sheet does', () => {
  const before = '<s:sheetViews><s:sheetView showZeros="0"/></s:sheetViews>'
  const row =
    '<s:row r="1"><s:c r="A1"><s:v>0</s:v></s:c><s:c r="B1"><s:v>5</s:v></s:c><s:c r="C1"><s:f>B1-5</s:f></s:c></s:row>'
  const { cells, style } = convert(row, { before })
  const { styles, numberFormats } = style
  const codeOf = (col: number) => numberFormats[styles[cells[0]![col]!.s - 1]![5]! - 1]?.fc
  for (const col of [0, 2]) expect(new NumberFormatter().format(codeOf(col)!, 0).v).toBe('')
  expect(codeOf(1)).toBeUndefined()
})

it('shows boxes with and without a tick, lines of the colour behind cells, and no rows without height', () => {
  const box = '<s:extLst><s:ext><x:xfComplement i="0"/></s:ext></s:extLst>'
  const { cells, style, rows } = convert(
    `<s:row r="1" ht="0"><s:c t="b"><s:v>1</s:v></s:c><s:c t="b"><s:v>0</s:v></s:c></s:row>`,
    {
      parts: {
        'xl/styles.xml': `<s:styleSheet><s:borders><s:border><s:top style="thin"><s:color indexed="65"/></s:top></s:border></s:borders>
          <s:cellXfs><s:xf borderId="0">${box}</s:xf></s:cellXfs></s:styleSheet>`,
      },
    },
  )
  const shown = [true, false].map((value, col) => {
    const [, , , , border, format] = style.styles[cells[0]![col]!.s - 1]!
    expect(JSON.stringify(style)).toContain('#ffffff')
    expect(border).toBeGreaterThan(0)
    return new NumberFormatter().format(style.numberFormats[format! - 1]!.fc!, value).v
  })
  expect(shown).toEqual(['☑', '☐'])
  expect(rows).toMatchObject({ 0: { hidden: true } })
})

itInTestFonts('lays the picture over a cell that has one as its value', () => {
  const value = (inner: string) => `<s:bk>${inner}</s:bk>`
  const { cells, drawing } = convert(
    '<s:row r="2"><s:c r="B2" t="e" vm="1"><s:v>#VALUE!</s:v></s:c></s:row>',
    {
      parts: {
        'xl/_rels/workbook.xml.rels': relationshipsXml({
          s: ['worksheet', 'one.xml'],
          t: ['styles', 'styles.xml'],
          v: ['sheetMetadata', 'metadata.xml'],
          w: ['rdRichValue', 'values.xml'],
          x: ['rdRichValueStructure', 'structures.xml'],
          y: ['richValueRel', 'pictures.xml'],
        }),
        'xl/metadata.xml': `<s:metadata><s:futureMetadata name="XLRICHVALUE">
          ${value('<s:extLst><s:ext><s:rvb i="1"/></s:ext></s:extLst>')}</s:futureMetadata>
          <s:valueMetadata>${value('<s:rc t="1" v="0"/>')}</s:valueMetadata></s:metadata>`,
        'xl/values.xml':
          '<s:rvData><s:rv s="0"><s:v>9</s:v></s:rv><s:rv s="1"><s:v>5</s:v><s:v>0</s:v></s:rv></s:rvData>',
        'xl/structures.xml': `<s:rvStructures><s:s t="other"><s:k n="a"/></s:s><s:s t="_localImage">
          <s:k n="CalcOrigin"/><s:k n="_rvRel:LocalImageIdentifier"/></s:s></s:rvStructures>`,
        'xl/pictures.xml':
          '<richValueRels xmlns="http://of.no/usual/prefix"><rel r:id="p"/></richValueRels>',
        'xl/_rels/pictures.xml.rels': relationshipsXml({ p: ['image', 'media/a.png'] }),
        'xl/media/a.png': 'no picture that tells its size',
      },
    },
  )
  expect(cells[1]![1]!.v).toBeUndefined()
  expect(drawing).toMatchObject([
    { type: 'img', pos: { type: 1, from: { row: 1, col: 1 }, width: 60, height: 17 } },
  ])
})

it('gives the top of a large sheet first, as its author saw it', () => {
  const space = ' '.repeat(10_000)
  const rows = Array.from({ length: 500 }, (_, at) => {
    const cell = `<s:c r="A${at + 1}"><s:f>SUM(B:B)</s:f><s:v>7</s:v></s:c>`
    return `<s:row r="${at + 1}">${cell}</s:row>${space}`
  })
  const tops: WorkbookPayload[] = []
  const showTop = (top: WorkbookPayload) => void tops.push(top)
  const after = '<s:mergeCells><s:mergeCell ref="D1:E2"/></s:mergeCells>'
  const { cells, valueAt } = convert(rows.join(''), { after, showTop })
  const top = tops[0]!.content.sh_1 as TestContent['sh_1']
  expect(top).toMatchObject({ rowCount: 500, mergeCells: [[0, 3, 1, 4]] })
  expect([top.cells[99]![0]!.v, valueAt(99, 0)]).toEqual([7, 7])
  expect(Object.keys(top.cells).length).toBeLessThan(200)
  expect(Object.keys(cells).length).toBe(500)

  convert(rows.slice(0, 100).join(''), { showTop })
  expect(tops.length).toBe(1)
})

it('goes on to the end of a large screen, unless the rest is hidden', () => {
  const rows = Array.from({ length: 1000 }, (_, at) => {
    return `<s:row r="${at + 1}"${at > 0 ? ' hidden="1"' : ''}><s:c><s:v>1</s:v></s:c></s:row>`
  })
  expect(convert(rows.join('')).rowCount).toBe(1099)
  const narrow = '<s:cols><s:col min="1" max="16384" width="2"/></s:cols>'
  expect(convert('', { before: narrow }).colCount).toBeGreaterThan(90)
  const hidden = '<s:sheetFormatPr zeroHeight="1"/>'
  expect(convert('<s:row r="1"/><s:row r="9"/>', { before: hidden }).rowCount).toBe(9)
})

it('has a formula show what its file did', () => {
  const { valueAt, cells, style } = convert(
    '<s:row r="1"><s:c r="A1"><s:f>B1</s:f><s:v>0</s:v></s:c><s:c r="C1" s="1"><s:f>C2</s:f><s:v>5</s:v></s:c></s:row>',
    { isEditable: true },
  )
  const formatAt = (col: number) =>
    style.numberFormats[style.styles[cells[0]![col]!.s - 1]![5]! - 1]?.fc
  // An empty cell would lend its format.
  expect([valueAt(0, 0), formatAt(0)]).toEqual(['=B1', 'General;-General'])
  expect([valueAt(0, 2), formatAt(2)]).toEqual(['=C2', 'm/d/yyyy'])
})

it('keeps the lines of texts in a workbook to be changed, also where its formulas need their own results', () => {
  const row = '<s:row><s:c t="inlineStr"><s:is><s:t>a\nb</s:t></s:is></s:c></s:row>'
  const workbook =
    '<s:workbook><s:sheets><s:sheet name="One" r:id="s"/></s:sheets><s:calcPr iterate="1"/></s:workbook>'
  const parts = { 'xl/workbook.xml': workbook }
  expect(convert(row, { parts }).valueAt(0, 0)).toBe('a b')
  expect(convert(row, { parts, isEditable: true }).valueAt(0, 0)).toBe('a\nb')
})

it("doesn't take the name of a sheet that can't be read for one of the whole workbook", () => {
  const sheets = '<s:sheet name="One" r:id="s"/><s:sheet name="Macros"/>'
  const names =
    '<s:definedName name="Rate">One!$B$1</s:definedName><s:definedName name="Rate" localSheetId="1">One!$C$1</s:definedName>'
  const workbook = `<s:workbook><s:sheets>${sheets}</s:sheets><s:definedNames>${names}</s:definedNames></s:workbook>`
  const { valueAt } = convert('<s:row><s:c><s:f>Rate</s:f></s:c></s:row>', {
    parts: { 'xl/workbook.xml': workbook },
    isEditable: true,
  })
  expect(valueAt(0, 0)).toBe('=One!$B$1')
})

it('counts the days of dates from 1904 on where the workbook does, but no mere times', () => {
  const formats = [14, 22, 21, 0].map(id => `<s:xf numFmtId="${id}"/>`).join('')
  const cells = [0, 1, 2, 3].map(s => `<s:c s="${s}"><s:v>100.5</s:v></s:c>`).join('')
  const { valueAt } = convert(
    `<s:row>${cells}<s:c t="d" s="1"><s:v>1904-01-01</s:v></s:c></s:row>`,
    {
      parts: {
        'xl/workbook.xml':
          '<s:workbook><s:workbookPr date1904="1"/><s:sheets><s:sheet name="One" r:id="s"/></s:sheets></s:workbook>',
        'xl/styles.xml': `<s:styleSheet><s:cellXfs>${formats}</s:cellXfs></s:styleSheet>`,
      },
    },
  )
  expect([0, 1, 2, 3, 4].map(col => valueAt(0, col))).toEqual([1562.5, 1562.5, 100.5, 100.5, 1462])
})

it('reads values whole around comments, and takes no text for a date', () => {
  const { valueAt } = convert(
    '<s:row><s:c><s:v>1<!-- x -->2</s:v></s:c><s:c t="str"><s:v>a<![CDATA[&]]>b</s:v></s:c><s:c t="d"><s:v>TOTAL 5</s:v></s:c></s:row>',
  )
  expect([0, 1, 2].map(col => valueAt(0, col))).toEqual([12, 'a&b', 'TOTAL 5'])
})

it('writes dates as dates where a service stored no style', () => {
  const dates = ['2026-12-01', '2026-12-01T00:00:00Z', '2026-12-01T10:30:00']
  const { cells, style } = convert(
    `<s:row>${dates.map(date => `<s:c t="d"><s:v>${date}</s:v></s:c>`).join('')}</s:row>`,
  )
  const formats = [0, 1, 2].map(
    col => style.numberFormats[style.styles[cells[0]![col]!.s - 1]![5]! - 1]?.fc,
  )
  expect(formats).toEqual(['yyyy-mm-dd', 'yyyy-mm-dd', 'yyyy-mm-dd hh:mm'])
})

it('takes the apostrophe before texts from formulas and errors', () => {
  const { cells, style } = convert(
    '<s:row><s:c s="1"><s:f>B1</s:f><s:v>5</s:v></s:c><s:c s="1" t="e"><s:v>#N/A</s:v></s:c><s:c s="1" t="s"><s:v>0</s:v></s:c></s:row>',
    {
      isEditable: true,
      parts: {
        'xl/styles.xml':
          '<s:styleSheet><s:cellXfs><s:xf/><s:xf quotePrefix="1"/></s:cellXfs></s:styleSheet>',
      },
    },
  )
  const marks = [0, 1, 2].map(col => style.styles[cells[0]![col]!.s - 1]?.at(-1) ?? 0)
  expect(marks).toEqual([0, 0, 1])
})

/** One cell a row, each a formula with what it gave. */
function convertResults(cells: readonly (readonly [formula: string, rest: string])[], calc = '') {
  const rows = cells.map(([formula, rest]) => {
    const type = /^[a-z]+ /.exec(rest)?.[0]
    const value = rest.slice(type?.length ?? 0)
    const t = type ? ` t="${type.trim()}"` : ''
    return `<s:row><s:c${t}><s:f>${formula}</s:f>${value && `<s:v>${value}</s:v>`}</s:c></s:row>`
  })
  const names =
    '<s:definedName name="now">TODAY()</s:definedName><s:definedName name="first">One!$A$1</s:definedName>'
  const workbook = `<s:workbook><s:sheets><s:sheet name="One" r:id="s"/></s:sheets><s:definedNames>${names}</s:definedNames><s:calcPr ${calc}/></s:workbook>`
  const { index, cells: read } = convert(rows.join(''), { parts: { 'xl/workbook.xml': workbook } })
  return {
    needsFormulas: index.needsFormulas,
    cells: cells.map((_, row) => {
      const { v, r, k } = read[row]?.[0] ?? {}
      return [v, r, k].filter(part => part !== undefined)
    }),
  }
}

it('leaves to the engine what depends on today, and nothing else', () => {
  const { needsFormulas, cells } = convertResults([
    ['TODAY()', '45000'],
    ['A1+1', '45001'],
    ['SUM(A2:A2)', '45001'],
    ['first', '45000'],
    ['now', '45000'],
    ['B1+RAND()', '0.5'],
    ['1/B1', 'e #DIV/0!'],
    ['OFFSET(B1,1,0)', '7'],
    ['HYPERLINK(B1,"x")', 'str x'],
  ])
  expect(needsFormulas).toBe(true)
  expect(cells).toEqual([
    ['=TODAY()', 45000],
    ['=A1+1', 45001, true],
    ['=SUM(A2:A2)', 45001, true],
    ['=One!$A$1', 45000, true],
    ['=now', 45000],
    [0.5],
    ['=#DIV/0!'],
    ['=OFFSET(B1,1,0)', 7, true],
    ['=HYPERLINK(B1,"x")', 'x', true],
  ])
})

it.each([
  // An empty text keeps those beside it from running over its cell.
  [
    'shows results',
    [
      ['B1&amp;""', 'str '],
      ['B1', '0'],
      ['B1', '5'],
    ],
    '',
    ['=""', '', 0, 5],
    false,
  ],
  [
    'computes what has no result',
    [
      ['B1+1', ''],
      ['B2', '5'],
    ],
    '',
    ['=B1+1', 5],
    true,
  ],
  [
    'closes the list at the end of a formula',
    [
      ['B1+{7', ''],
      ['B1&amp;{"("', ''],
      ['"{"&amp;B1', ''],
    ],
    '',
    ['=B1+{7}', '=B1&{"("}', '="{"&B1'],
    true,
  ],
  [
    'has the engine find out the kind of an error, and no other result',
    [
      ['B1+1', 'e '],
      ['CUBEVALUE(1)', 'e '],
      ['B2', '5'],
    ],
    '',
    ['=LET(found_,B1+1,IF(ISERROR(found_),found_,#VALUE!))', '=#VALUE!', 5],
    true,
  ],
  [
    'says where nothing can be computed, and nothing useful is stored',
    [
      ['ODDFPRICE(B1,B2)', '0'],
      ['B1:B2*2', ''],
      ['B1:B9*2', ''],
      ['=B2', 'str '],
    ],
    '',
    ['=#NAME?', '=B2*2', '=B3*2', '=B2'],
    true,
  ],
  [
    'leaves dates in words and letters of other languages as they are',
    [
      ['TEXT(TODAY(),"TT.MM.JJJJ")', 'str 30.12.2026'],
      ['TEXT(TODAY(),"mmmm")', 'str Dezember'],
      ['TEXT(TODAY(),"mmmm")', 'str December'],
    ],
    '',
    ['30.12.2026', 'Dezember', '=TEXT(TODAY(),"mmmm")', 'December'],
    true,
  ],
  [
    'takes nothing but zeros for no results',
    [
      ['B1+1', '0'],
      ['B2+1', '0'],
    ],
    '',
    ['=B1+1', '=B2+1'],
    true,
  ],
  [
    'computes all where the file asks for it',
    [['B1+1', '5']],
    'fullCalcOnLoad="1"',
    ['=B1+1', 5],
    true,
  ],
  [
    'keeps random numbers even then, if no cell is part of them',
    [
      ['RAND()', '0.5'],
      ['RANDBETWEEN(1,B1)', '5'],
    ],
    'fullCalcOnLoad="1"',
    [0.5, '=RANDBETWEEN(1,B1)', 5],
    true,
  ],
] as const)('%s', (_, formulas, calc, expected, needed) => {
  const { needsFormulas, cells } = convertResults(formulas, calc)
  expect([cells.flat(), needsFormulas]).toEqual([expected, needed])
})

it('has a block of cells show its stored results until its formula, which depends on today, is worked out', () => {
  const { valueAt, cells } = convert(
    `<s:row r="1"><s:c r="A1"><s:f t="array" ref="A1:A2">TODAY()+B1:B2</s:f><s:v>1</s:v></s:c></s:row>
    <s:row r="2"><s:c r="A2"><s:v>2</s:v></s:c></s:row>`,
  )
  const block = { height: 2, width: 1 }
  expect(cells[0]![0]).toMatchObject({ v: '=TODAY()+B1:B2', r: 1, b: block })
  expect(valueAt(1, 0)).toBe(2)
})

it('lets a formula fill as many cells as it gives values', () => {
  const { cells, colSpans } = convert(
    `<s:row r="1"><s:c r="A1" cm="1"><s:f t="array" ref="A1:A2">SEQUENCE(DAY(TODAY()))</s:f><s:v>1</s:v></s:c><s:c r="B1" cm="1"><s:f t="array" ref="B1">_xlfn._xlws.SORT(C1:C9)</s:f></s:c></s:row>
    <s:row r="2"><s:c r="A2"><s:v>2</s:v></s:c></s:row>`,
  )
  expect(cells[0]![0]).toMatchObject({ r: 1, b: { height: 2, width: 1, isOpen: true } })
  expect(cells[0]![1]).toEqual({ s: expect.any(Number), v: '=SORT(C1:C9)' })
  // The other cells look as those do that have no style.
  expect(colSpans).toEqual([{ start: 1, end: 16384, s: 1 }])
  const plain = convert('<s:row r="1"><s:c r="A1"><s:f>SEQUENCE(3)</s:f></s:c></s:row>')
  expect(plain.colSpans).toEqual(colSpans)
})

it('keeps the stored results of formulas that need their own', () => {
  const workbook =
    '<s:workbook><s:sheets><s:sheet name="One" r:id="s"/></s:sheets><s:calcPr iterate="1"/></s:workbook>'
  const row = '<s:row r="1"><s:c r="A1"><s:f>A1+1</s:f><s:v>100</s:v></s:c></s:row>'
  const parts = { 'xl/workbook.xml': workbook }
  expect(convert(row, { parts }).valueAt(0, 0)).toBe(100)
  // People may type others beside them.
  const { valueAt, index } = convert(row, { parts, isEditable: true })
  expect([valueAt(0, 0), index.fileFormulas]).toEqual([100, { isDayFirst: false }])
  const others = '<s:row r="2"><s:c r="A2"><s:f>A1+TODAY()</s:f></s:c></s:row>'
  const { cells } = convert(row + others, { parts })
  expect([cells[0]![0]!.v, cells[1]![0]!.v]).toEqual([100, '=A1+TODAY()'])
})

it('says that formulas come from a file, also where those of rules alone are computed', () => {
  const row = '<s:row r="1"><s:c r="A1"><s:f>B1+1</s:f><s:v>1</s:v></s:c></s:row>'
  const after =
    '<s:conditionalFormatting sqref="A1"><s:cfRule type="expression" dxfId="0"><s:formula>A1=1</s:formula></s:cfRule></s:conditionalFormatting>'
  const { needsFormulas, fileFormulas } = convert(row, { after }).index
  expect([needsFormulas, fileFormulas]).toEqual([false, { isDayFirst: false }])
  expect(convert(row).index.fileFormulas).toBeUndefined()
})

it('has a range without a cell in the row of a formula be an error, which some functions leave out', () => {
  const formula = '<s:f>COUNT(IF(B3:B9=1,1))</s:f>'
  const row = `<s:row r="1"><s:c r="A1">${formula}</s:c><s:c r="C1">${formula}<s:v>2</s:v></s:c></s:row>`
  const { valueAt } = convert(row)
  expect([valueAt(0, 0), valueAt(0, 2)]).toEqual(['=COUNT(IF(#VALUE!=1,1))', 2])
})

it('keeps formulas with their results where rules ask which cells have one', () => {
  const row = '<s:row r="1"><s:c r="A1"><s:f>B1+1</s:f><s:v>1</s:v></s:c></s:row>'
  const after =
    '<s:conditionalFormatting sqref="A1"><s:cfRule type="expression" dxfId="0"><s:formula>NOT(_xlfn.ISFORMULA(A1))</s:formula></s:cfRule></s:conditionalFormatting>'
  expect(convert(row, { after }).cells[0]![0]).toMatchObject({ v: '=B1+1', r: 1, k: true })
})

it('gives rows the height that their texts had, unless these have several lines, as few numbers do', () => {
  const format = '<s:xf fontId="0" fillId="0" borderId="0" numFmtId="0">'
  const wraps = '<s:alignment wrapText="1"/>'
  const twoLines = '<s:c t="inlineStr"><s:is><s:t>one\ntwo</s:t></s:is></s:c>'
  const { rows, global, valueAt } = convert(
    `<s:row r="1" ht="30"><s:c><s:v>1</s:v></s:c></s:row>
    <s:row r="2"><s:c><s:v>1</s:v></s:c></s:row>
    <s:row r="3" ht="30"><s:c s="1" t="s"><s:v>0</s:v></s:c></s:row>
    <s:row r="4" ht="45" customHeight="1"><s:c s="1" t="s"><s:v>0</s:v></s:c></s:row>
    <s:row r="5"><s:c s="1"><s:v>1</s:v></s:c></s:row>
    <s:row r="6">${twoLines}</s:row><s:row r="7" ht="30">${twoLines}</s:row><s:row r="8" ht="15">${twoLines}</s:row>
    <s:row r="9"><s:c s="2"><s:v>1</s:v></s:c></s:row>`,
    {
      before:
        '<s:sheetViews><s:sheetView showGridLines="0"/></s:sheetViews><s:sheetFormatPr defaultRowHeight="15"/>',
      parts: {
        'xl/styles.xml': `<s:styleSheet><s:numFmts><s:numFmt numFmtId="170" formatCode="ddd&#10;d"/></s:numFmts>
          <s:cellXfs>${format}</s:xf>${format}${wraps}</s:xf><s:xf numFmtId="170">${wraps}</s:xf></s:cellXfs></s:styleSheet>`,
      },
    },
  )
  expect(rows).toEqual({
    ...{ 0: { h: 40 }, 1: { h: 20 }, 3: { h: 60 }, 4: { h: 20 }, 5: { h: 20 }, 7: { h: 20 } },
  })
  // Where lines have no room, most programs don't part them.
  expect([5, 6, 7].map(row => valueAt(row, 0))).toEqual(['one two', 'one\ntwo', 'one two'])
  expect(global).toMatchObject({ h: 20, hidesGrid: true })
})

it.each([
  ['measures rows whose usual height is too low for the first font', '', undefined],
  ['leaves rows as low as somebody has made them all', 'customHeight="1"', { 0: { h: 20 } }],
])('%s', (_, attributes, expected) => {
  const { rows } = convert('<s:row r="1"><s:c><s:v>1</s:v></s:c></s:row>', {
    before: `<s:sheetFormatPr defaultRowHeight="15" ${attributes}/>`,
    parts: {
      'xl/styles.xml':
        '<s:styleSheet><s:fonts><s:font><s:sz val="16"/></s:font></s:fonts><s:cellXfs><s:xf/></s:cellXfs></s:styleSheet>',
    },
  })
  expect(rows).toEqual(expected ?? {})
})

it('shows no grid behind a chart that has a tab to itself', () => {
  const parts = { 'xl/one.xml': '<s:chartsheet><s:drawing r:id="d"/></s:chartsheet>' }
  expect(convert('', { parts }).global).toMatchObject({ hidesGrid: true })
})

it('raises the figures of "m²"', () => {
  const { valueAt } = convert(
    `<s:row r="1"><s:c t="inlineStr"><s:is><s:r><s:t>m</s:t></s:r><s:r><s:rPr><s:vertAlign val="superscript"/><s:sz val="10"/></s:rPr><s:t>2</s:t></s:r></s:is></s:c></s:row>`,
  )
  expect(valueAt(0, 0)).toEqual({ t: 'r', v: [{ tx: 'm' }, { tx: '2', s: { sz: 6.5, r: 3.5 } }] })
})

it('turns texts, and merges the cells across which one is centred', () => {
  const format = (alignment: string) =>
    `<s:xf fontId="0" fillId="0" borderId="0" numFmtId="0"><s:alignment ${alignment}/></s:xf>`
  const formats = ['', 'textRotation="120"', 'textRotation="255"', 'horizontal="centerContinuous"']
  const text = (s: number) => `<s:c s="${s}" t="s"><s:v>0</s:v></s:c>`
  const empty = '<s:c s="3"/>'
  const { style, mergeCells } = convert(
    `<s:row r="1">${text(1)}${text(2)}${empty}${text(3)}${empty}${empty}${text(3)}${text(0)}</s:row>
    <s:row r="2">${text(3)}${empty}${empty}</s:row>`,
    {
      after: '<s:mergeCells><s:mergeCell ref="A2:B3"/></s:mergeCells>',
      parts: {
        'xl/styles.xml': `<s:styleSheet><s:cellXfs>${formats.map(format).join('')}</s:cellXfs></s:styleSheet>`,
      },
    },
  )
  expect(style.alignments.map(({ t }) => t)).toEqual([-30, 'stacked', undefined, undefined])
  expect(mergeCells).toEqual([
    [1, 0, 2, 1],
    [0, 3, 0, 5],
  ])
})

it('shows shapes as pictures, with what reaches beyond their frame', () => {
  const corner = (name: string, row: number, col: number) =>
    `<xdr:${name}><xdr:col>${col}</xdr:col><xdr:colOff>0</xdr:colOff><xdr:row>${row}</xdr:row><xdr:rowOff>0</xdr:rowOff></xdr:${name}>`
  const shape = `<xdr:sp><xdr:spPr><a:xfrm><a:off x="952500" y="0"/><a:ext cx="952500" cy="476250"/></a:xfrm><a:prstGeom prst="rect"/><a:ln w="38100"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></a:ln></xdr:spPr></xdr:sp>`
  const { drawing } = convert('', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:twoCellAnchor>${corner('from', 1, 1)}${corner('to', 3, 2)}${shape}<xdr:clientData/></xdr:twoCellAnchor></xdr:wsDr>`,
    },
  })
  expect(drawing).toMatchObject([
    {
      type: 'img',
      path: 'image1',
      pos: {
        from: { row: 1, col: 1, rowOffset: -2, colOffset: -2 },
        to: { row: 3, col: 2, rowOffset: 2, colOffset: 2 },
      },
    },
  ])
})

it('lays a drawing into the sheet as small as it was made there, with its texts', async () => {
  const place = (name: string) => `<xdr:${name}>0</xdr:${name}>`
  const corner = ['col', 'colOff', 'row', 'rowOff'].map(place).join('')
  const shape = `<xdr:sp><xdr:spPr><a:xfrm><a:ext cx="1905000" cy="952500"/></a:xfrm><a:prstGeom prst="rect"/></xdr:spPr>
    <xdr:style><a:lnRef idx="3"><a:srgbClr val="FF0000"/></a:lnRef></xdr:style>
    <xdr:txBody><a:bodyPr/><a:p><a:r><a:t>Add</a:t></a:r></a:p></xdr:txBody></xdr:sp>`
  const { drawing, images } = convert('', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:oneCellAnchor><xdr:from>${corner}</xdr:from><xdr:ext cx="952500" cy="476250"/>${shape}</xdr:oneCellAnchor></xdr:wsDr>`,
    },
  })
  // The line is 4 px wide, also in a file without a theme, and half as wide here.
  expect(drawing).toMatchObject([{ pos: { type: 1, width: 102, height: 52 } }])
  const url = await images.urlOf('image1')
  expect(atob(url!.split(',')[1]!)).toMatch(/^<svg [^>]*viewBox="0 0 204 104"/)
})

it('shows check boxes as they were drawn last, and nothing of notes', () => {
  const shape = (image: string, place: string) =>
    `<v:shape>${image}<x:ClientData><x:Anchor> ${place}</x:Anchor></x:ClientData></v:shape>`
  const { drawing } = convert('', {
    links: { v: ['vmlDrawing', 'shapes.vml'] },
    parts: {
      'xl/shapes.vml': `<xml>${shape('<v:imagedata o:relid="i"/>', '5, 3, 7, 9, 5, 24, 8, 6')}${shape('', '1, 0, 1, 0, 2, 0, 2, 0')}</xml>`,
      'xl/_rels/shapes.vml.rels': relationshipsXml({ i: ['image', 'box.emf'] }),
      'xl/box.emf': 'a',
    },
  })
  expect(drawing).toEqual([
    {
      id: 'd1',
      type: 'img',
      path: 'image1',
      pos: {
        type: 2,
        from: { col: 5, colOffset: 3, row: 7, rowOffset: 9 },
        to: { col: 5, colOffset: 24, row: 8, rowOffset: 6 },
      },
    },
  ])
})

it('draws controls that have no picture plainly, and only those that can be seen', async () => {
  const shape = (kind: string, label: string, { style = '', more = '' } = {}) =>
    `<v:shape style="${style}"><v:textbox><div><font face="Arial" size="160">${label}</font></div></v:textbox><x:ClientData ObjectType="${kind}"><x:Anchor>1, 0, 1, 0, 2, 0, 2, 0</x:Anchor>${more}</x:ClientData></v:shape>`
  const shapes = [
    shape('Checkbox', 'a &lt; b', { more: '<x:Checked>1</x:Checked>' }),
    shape('Radio', 'One'),
    shape('GBox', 'Group'),
    shape('Spin', ''),
    shape('Scroll', '', { more: '<x:Val>50</x:Val><x:Horiz/>' }),
    shape('Note', 'note'),
    shape('Button', 'hidden', { style: 'visibility:hidden' }),
  ]
  const { drawing, images } = convert('', {
    links: { v: ['vmlDrawing', 'shapes.vml'] },
    parts: { 'xl/shapes.vml': `<xml>${shapes.join('')}</xml>` },
  })
  const urls = await Promise.all(drawing!.map(one => images.urlOf(String(one.path))))
  const drawings = urls.map(url =>
    new DOMParser().parseFromString(atob(url!.split(',')[1]!), 'image/svg+xml'),
  )
  expect(drawings.map(one => one.documentElement.textContent)).toEqual([
    'a < b',
    'One',
    'Group',
    '',
    '',
  ])
  // A box and its tick, a ring without a dot, and arrows
  expect(drawings.map(one => one.querySelectorAll('path, circle').length)).toEqual([2, 1, 0, 2, 2])
})

it.each([
  ['upright', '', '', 100],
  ['turned on its side', 'rot="5400000"', '', 100],
  ['leaning', 'rot="2700000"', '', 100],
  ['whose text runs up', '', 'vert="vert270"', 100],
  ['without a size of its own', '', '', 0],
])('stretches a shape with its cells, but not its letters: one %s', async (_, turn, vert, size) => {
  const corner = (name: string, row: number, col: number) =>
    `<xdr:${name}><xdr:col>${col}</xdr:col><xdr:colOff>0</xdr:colOff><xdr:row>${row}</xdr:row><xdr:rowOff>0</xdr:rowOff></xdr:${name}>`
  const shape = `<xdr:sp><xdr:spPr><a:xfrm ${turn}><a:off x="0" y="0"/><a:ext cx="${size * 9525}" cy="${size * 9525}"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill><a:srgbClr val="00FF00"/></a:solidFill></xdr:spPr>
    <xdr:txBody><a:bodyPr ${vert}/><a:p><a:r><a:rPr sz="3000"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></a:rPr><a:t>\u2588</a:t></a:r></a:p></xdr:txBody></xdr:sp>`
  const { drawing, images } = convert('', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:twoCellAnchor>${corner('from', 0, 0)}${corner('to', 5, 1)}${shape}<xdr:clientData/></xdr:twoCellAnchor></xdr:wsDr>`,
    },
  })
  const image = new Image()
  image.src = (await images.urlOf(String(drawing![0]!.path)))!
  await image.decode()
  const context = new OffscreenCanvas(100, 400).getContext('2d')!
  context.drawImage(image, 0, 0, 100, 400)
  const { data } = context.getImageData(0, 0, 100, 400)
  const isOf = (channel: number) => (_: unknown, row: number) =>
    data.subarray(row * 400, row * 400 + 400).some((part, at) => at % 4 === channel && part > 200)
  const rows = Array.from({ length: 400 })
  expect(rows.filter(isOf(1)).length).toBeGreaterThan(395)
  // Stretched like its shape, the letter would be four times as high.
  expect(rows.filter(isOf(0)).length).toBeGreaterThan(15)
  expect(rows.filter(isOf(0)).length).toBeLessThan(65)
})

it.each([
  ['as it is', '', '0%'],
  ['mirrored', 'flipH="1"', '12.5%'],
])('keeps the text of an arrow off its head: %s', async (_, flips, start) => {
  const shape = `<xdr:sp><xdr:spPr><a:xfrm ${flips}><a:ext cx="0" cy="0"/></a:xfrm><a:prstGeom prst="homePlate"/></xdr:spPr><xdr:txBody><a:p><a:r><a:t>On</a:t></a:r></a:p></xdr:txBody></xdr:sp>`
  const { drawing, images } = convert('', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:absoluteAnchor><xdr:pos x="0" y="0"/><xdr:ext cx="1905000" cy="952500"/>${shape}</xdr:absoluteAnchor></xdr:wsDr>`,
    },
  })
  const url = (await images.urlOf(String(drawing![0]!.path)))!
  const svg = new DOMParser().parseFromString(atob(url.split(',')[1]!), 'image/svg+xml')
  expect(svg.querySelector('foreignObject')!.getAttribute('x')).toBe(start)
})

it('hides the edge of a shape whose rows are hidden', () => {
  const corner = (name: string, at: number) =>
    `<xdr:${name}><xdr:col>${at}</xdr:col><xdr:colOff>0</xdr:colOff><xdr:row>${at}</xdr:row><xdr:rowOff>0</xdr:rowOff></xdr:${name}>`
  const shape = `<xdr:sp><xdr:spPr><a:xfrm><a:ext cx="952500" cy="952500"/></a:xfrm><a:prstGeom prst="rect"/><a:ln w="19050"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></a:ln></xdr:spPr></xdr:sp>`
  const { drawing } = convert('<s:row r="1" hidden="1"/>', {
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:twoCellAnchor>${corner('from', 0)}${corner('to', 1)}${shape}<xdr:clientData/></xdr:twoCellAnchor></xdr:wsDr>`,
    },
  })
  expect(drawing).toMatchObject([{ pos: { from: { rowOffset: 0 }, to: { row: 1, rowOffset: 0 } } }])
})

it('keeps the place of drawings in rows that are shown higher than stored, and what reaches beyond a cell', () => {
  const corner = (name: string, row: number, px: number) =>
    `<xdr:${name}><xdr:col>1</xdr:col><xdr:colOff>0</xdr:colOff><xdr:row>${row}</xdr:row><xdr:rowOff>${px * 9525}</xdr:rowOff></xdr:${name}>`
  const line = `<xdr:cxnSp><xdr:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="0"/></a:xfrm><a:prstGeom prst="line"/><a:ln w="190500"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></a:ln></xdr:spPr></xdr:cxnSp>`
  const { drawing } = convert('', {
    before: '<s:sheetFormatPr defaultRowHeight="10.5"/>',
    links: { d: ['drawing', 'drawing.xml'] },
    parts: {
      'xl/drawing.xml': `<xdr:wsDr><xdr:twoCellAnchor>${corner('from', 2, 12)}${corner('to', 2, 12)}${line}<xdr:clientData/></xdr:twoCellAnchor></xdr:wsDr>`,
    },
  })
  // Rows of 14 px become 21 px high. The line stays 20 px thick.
  expect(drawing).toMatchObject([
    { pos: { from: { row: 2, rowOffset: 8 }, to: { row: 3, rowOffset: 7 } } },
  ])
})

it('gives tables their look, and rules their cells', () => {
  const { cells, style, cfs, validation, mergeCells, hyperlinks } = convert(
    '<s:row r="1"><s:c r="A1" t="s"><s:v>0</s:v></s:c></s:row>',
    {
      after: `<s:mergeCells><s:mergeCell ref="D1:E2"/></s:mergeCells>
        <s:conditionalFormatting sqref="A2:A3"><s:cfRule type="cellIs" dxfId="0" priority="1" operator="greaterThan"><s:formula>B2</s:formula></s:cfRule></s:conditionalFormatting>
        <s:dataValidations><s:dataValidation type="list" sqref="A2"><s:formula1>"a,b"</s:formula1></s:dataValidation></s:dataValidations>
        <s:hyperlinks><s:hyperlink ref="A1" r:id="h"/></s:hyperlinks>`,
      links: { t: ['table', 'table.xml'], h: ['hyperlink', 'https://example.com/'] },
      parts: {
        'xl/table.xml':
          '<s:table name="T" ref="A1:A3"><s:tableColumns><s:tableColumn name="plain"/></s:tableColumns><s:tableStyleInfo name="TableStyleMedium2" showRowStripes="1"/></s:table>',
      },
    },
  )
  const fillAt = (row: number) => style.fills[style.styles[cells[row]![0]!.s - 1]![2]! - 1]?.bg
  expect([0, 1, 2].map(fillAt)).toEqual(['4f81bd', 'dce6f2', undefined])
  expect(cfs).toEqual([
    {
      cfId: '1',
      type: 'cellIs',
      op: 'greaterThan',
      f1: 'B2',
      style: { color: 'ff0000' },
      ranges: ['A2:A3'],
    },
  ])
  expect(validation?.v1).toMatchObject({ type: 'list', list: 'a,b', message: '', ranges: ['A2'] })
  expect(mergeCells).toEqual([[0, 3, 1, 4]])
  expect(hyperlinks).toMatchObject([{ row: 0, col: 0, location: 'https://example.com/' }])
})

it('takes of large tables that lie over each other the first', () => {
  const table = (number: number) =>
    `<s:table name="T${number}" ref="A1:B${9000 + number}"><s:tableStyleInfo name="TableStyleMedium${number}" showRowStripes="1"/></s:table>`
  const { cells, style } = convert('<s:row r="1"/>', {
    links: { a: ['table', 'a.xml'], b: ['table', 'b.xml'] },
    parts: { 'xl/a.xml': table(2), 'xl/b.xml': table(3) },
  })
  const fillOf = (row: number) => style.fills[style.styles[cells[row]![0]!.s - 1]![2]! - 1]?.bg
  expect([fillOf(0), fillOf(1), cells[9002]]).toEqual(['4f81bd', 'dce6f2', undefined])
})

/** One rule after the other, the first one more important. */
function convertRules(...rules: string[]) {
  const numbered = rules.map((rule, at) =>
    rule.replace('<s:cfRule', `<s:cfRule priority="${at + 1}"`),
  )
  const after = `<s:conditionalFormatting sqref="A1:A3">${numbered.join('')}</s:conditionalFormatting>`
  const numbers = [0, 10, 5].map(
    (value, row) =>
      `<s:row r="${row + 1}"><s:c r="A${row + 1}"><s:f>B1</s:f><s:v>${value}</s:v></s:c></s:row>`,
  )
  return convert(numbers.join(''), { after })
}

it('lets a rule keep others from its cells', () => {
  const { cfs } = convertRules(
    '<s:cfRule type="cellIs" operator="equal" stopIfTrue="1"><s:formula>5</s:formula></s:cfRule>',
    '<s:cfRule type="expression" dxfId="0"><s:formula/><s:formula>1</s:formula></s:cfRule>',
  )
  expect(cfs).toMatchObject([{ cfId: '2', f1: 'AND(NOT(OR(IFERROR((A1)=(5),FALSE))),1)' }])
})

it('lets a rule keep others from the cells that both are for', () => {
  const { cfs } = convert('', {
    after: `<s:conditionalFormatting sqref="A1:B4"><s:cfRule type="expression" priority="1" stopIfTrue="1"><s:formula>ISBLANK(A1)</s:formula></s:cfRule></s:conditionalFormatting>
      <s:conditionalFormatting sqref="B2:C5"><s:cfRule type="cellIs" dxfId="0" priority="2" operator="lessThan"><s:formula>5</s:formula></s:cfRule></s:conditionalFormatting>`,
  })
  expect(cfs).toMatchObject([
    { ranges: ['B2:B4'], f1: 'AND(NOT(OR(IFERROR(ISBLANK(B2),FALSE))),(B2)<(5))' },
    { ranges: ['C2:C4', 'B5:C5'], op: 'lessThan', f1: 5 },
  ])
})

it('takes a rule without a value in some cells for one that does not hold there', () => {
  const single = '<s:formula>_xlfn.SINGLE($A$1:$A$3)=1</s:formula>'
  const { cfs } = convert('', {
    after: `<s:conditionalFormatting sqref="A1:A9"><s:cfRule type="expression" priority="1" stopIfTrue="1">${single}</s:cfRule></s:conditionalFormatting>
      <s:conditionalFormatting sqref="A5:A9"><s:cfRule type="cellIs" dxfId="0" priority="2" operator="lessThan"><s:formula>5</s:formula></s:cfRule></s:conditionalFormatting>`,
  })
  expect(cfs).toMatchObject([{ ranges: ['A5:A9'], op: 'lessThan', f1: 5 }])
})

it('finds the highest numbers of several areas together', () => {
  const { cfs } = convert('', {
    after:
      '<s:conditionalFormatting sqref="A1:A5 C1"><s:cfRule type="top10" rank="3" dxfId="0"/></s:conditionalFormatting>',
  })
  const higher = 'COUNTIF($A$1:$A$5,">"&A1)+COUNTIF($C$1,">"&A1)'
  expect(cfs).toMatchObject([
    { f1: `AND(ISNUMBER(A1),${higher}<MIN(COUNT($A$1:$A$5,$C$1),3))`, ranges: ['A1:A5', 'C1'] },
  ])
})

it('freezes the lines in view, and hides those before them', () => {
  const { rows, colSpans, fixedRowTop, fixedColumnLeft } = convert('<s:row r="1" ht="30"/>', {
    before:
      '<s:sheetViews><s:sheetView topLeftCell="C2"><s:pane xSplit="1" ySplit="2" state="frozen"/></s:sheetView></s:sheetViews>',
  })
  expect([fixedRowTop, fixedColumnLeft]).toEqual([3, 3])
  expect(rows).toMatchObject({ 0: { hidden: true } })
  expect(colSpans).toMatchObject([{ start: 1, end: 2, hidden: true }])
})

it('leaves out the arrow of a list where its author did', () => {
  const list = (more: string) =>
    `<s:dataValidation type="list" sqref="A1" ${more}><s:formula1>"a,b"</s:formula1></s:dataValidation>`
  const { validation } = convert('', {
    after: `<s:dataValidations>${list('showDropDown="1"')}${list('')}</s:dataValidations>`,
  })
  expect(Object.values(validation!).map(({ hidesArrow }) => hidesArrow)).toEqual([true, undefined])
})

it('reads the rules of several areas from the upper left corner of all', () => {
  const { cfs, validation } = convert('', {
    after: `<s:conditionalFormatting sqref="D2:D3 B5"><s:cfRule type="expression" dxfId="0"><s:formula>B2=$A1</s:formula></s:cfRule></s:conditionalFormatting>
      <s:dataValidations><s:dataValidation type="custom" sqref="D2:D3 B5"><s:formula1>B2>1</s:formula1></s:dataValidation></s:dataValidations>`,
  })
  // The engine counts the first from D2, the second from B2.
  expect(cfs).toMatchObject([{ f1: 'D2=$A1' }])
  expect(validation).toMatchObject({ v1: { f1: 'B2>1' } })
})

it('colours texts that have a pattern in them', () => {
  const search = 'SEARCH("a?c",A1)'
  const { cfs } = convertRules(
    `<s:cfRule type="containsText" dxfId="0" text="a?c"><s:formula>NOT(ISERROR(${search}))</s:formula></s:cfRule>`,
    `<s:cfRule type="notContainsText" dxfId="0" text="a?c"><s:formula>ISERROR(${search})</s:formula></s:cfRule>`,
  )
  expect(cfs).toMatchObject([{ f1: 'COUNTIF(A1,"*a?c*")>0' }, { f1: 'COUNTIF(A1,"*a?c*")=0' }])
})

it('knows the periods of time that rules name', () => {
  const { cfs } = convertRules(
    '<s:cfRule type="timePeriod" dxfId="0" timePeriod="lastMonth"><s:formula>MONTH(A1)=MONTH(TODAY())-1</s:formula></s:cfRule>',
    '<s:cfRule type="timePeriod" dxfId="0" timePeriod="tomorrow"/>',
  )
  const month = (day: string) => `(YEAR(${day})*12+MONTH(${day}))`
  expect(cfs).toMatchObject([
    { f1: `AND(ISNUMBER(A1),${month('A1')}-${month('TODAY()')}=-1)` },
    { f1: 'AND(ISNUMBER(A1),INT(A1)-INT(TODAY())=1)' },
  ])
})

it('leaves numbers without the colour of a scale where another rule stops it', () => {
  const { cells, style } = convertRules(
    '<s:cfRule type="cellIs" operator="equal" stopIfTrue="1"><s:formula>0</s:formula></s:cfRule>',
    `<s:cfRule type="colorScale"><s:colorScale><s:cfvo type="min"/><s:cfvo type="max"/>
      <s:color rgb="FFFF0000"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule>`,
  )
  const fills = [0, 1].map(row => style.fills[style.styles[cells[row]![0]!.s - 1]![2]! - 1]?.bg)
  expect(fills).toEqual([undefined, '0000ff'])
})

it('fills cells with the colours of a scale', () => {
  const { cells, style } = convertRules(
    `<s:cfRule type="colorScale"><s:colorScale><s:cfvo type="min"/><s:cfvo type="percentile" val="50"/><s:cfvo type="max"/>
      <s:color rgb="FFFF0000"/><s:color rgb="FFFFFFFF"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule>`,
  )
  const fills = [0, 1, 2].map(row => style.fills[style.styles[cells[row]![0]!.s - 1]![2]! - 1]?.bg)
  expect(fills).toEqual(['ff0000', '0000ff', 'ffffff'])
})

it('leaves the colour of a scale to numbers that a less important rule would fill', () => {
  const parts = {
    'xl/styles.xml': `<s:styleSheet><s:dxfs><s:dxf><s:font><s:b/></s:font>
      <s:fill><s:patternFill><s:bgColor rgb="FF99FF99"/></s:patternFill></s:fill></s:dxf></s:dxfs></s:styleSheet>`,
  }
  const after = `<s:conditionalFormatting sqref="A1:A9"><s:cfRule type="colorScale" priority="1"><s:colorScale>
      <s:cfvo type="min"/><s:cfvo type="max"/><s:color rgb="FFFF0000"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule></s:conditionalFormatting>
    <s:conditionalFormatting sqref="A1:B9"><s:cfRule type="cellIs" dxfId="0" priority="2" operator="greaterThan"><s:formula>5</s:formula></s:cfRule></s:conditionalFormatting>`
  const { cfs } = convert('', { after, parts })
  const green = { bgColor: '99ff99' }
  expect(cfs).toMatchObject([
    { type: 'cellIs', style: { bold: true }, ranges: ['A1:A9'] },
    { f1: 'AND(NOT(OR(IFERROR(ISNUMBER(A1),FALSE))),(A1)>(5))', style: green, ranges: ['A1:A9'] },
    { type: 'cellIs', style: { ...green, bold: true }, ranges: ['B1:B9'] },
  ])
})

it('leaves out scales with formulas once the areas that these name would hold the page up', () => {
  const areas = Array.from({ length: 500 }, (_, at) => `A${2 * at + 1}`).join(' ')
  const scale = `<s:cfRule type="colorScale"><s:colorScale><s:cfvo type="min"/><s:cfvo type="max"/>
    <s:color rgb="FFFF0000"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule>`
  const { cfs } = convert('<s:row r="1"><s:c r="A1"><s:f>1+1</s:f></s:c></s:row>', {
    after: `<s:conditionalFormatting sqref="${areas}">${scale.repeat(300)}</s:conditionalFormatting>`,
  })
  const letters = cfs!.reduce((sum, { f1 }) => sum + String(f1).length, 0)
  expect(letters).toBeGreaterThan(10_000)
  expect(letters).toBeLessThan(300_000)
})

it('keeps a text that is stored as a number out of a scale', () => {
  const scale = `<s:conditionalFormatting sqref="A1:A3"><s:cfRule type="colorScale"><s:colorScale><s:cfvo type="min"/>
    <s:cfvo type="max"/><s:color rgb="FFFF0000"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule></s:conditionalFormatting>`
  const rows = ['1', 'n/a', '3'].map(value => `<s:row><s:c><s:v>${value}</s:v></s:c></s:row>`)
  const { cells, style } = convert(rows.join(''), { after: scale })
  const fills = [0, 1, 2].map(row => style.fills[style.styles[cells[row]![0]!.s - 1]![2]! - 1]?.bg)
  expect(fills).toEqual(['ff0000', undefined, '0000ff'])
})

it('has a rule for each shade of a scale while formulas are still to give its numbers', () => {
  const scale = `<s:conditionalFormatting sqref="A1:A2"><s:cfRule type="colorScale"><s:colorScale><s:cfvo type="min"/>
    <s:cfvo type="num" val="9"/><s:color rgb="FFFF0000"/><s:color rgb="FF0000FF"/></s:colorScale></s:cfRule></s:conditionalFormatting>`
  const cells =
    '<s:row r="1"><s:c r="A1"><s:f>1+1</s:f></s:c></s:row><s:row r="2"><s:c r="A2"><s:v>5</s:v></s:c></s:row>'
  const cfs = convert(cells, { after: scale }).cfs!
  const least = 'MIN($A$1:$A$2)'
  expect([cfs[0], cfs.at(-1)]).toMatchObject([
    {
      f1: `AND(ISNUMBER(A1),A1>${least}+((9)-${least})*0.9375)`,
      style: { bgColor: '0000ff' },
      ranges: ['A1:A2'],
    },
    { f1: 'ISNUMBER(A1)', style: { bgColor: 'ff0000' } },
  ])
})

it.each([
  ['the most important of its scales', ['2', '1', '3'], '00ff00'],
  ['the first of its scales where none has a priority', ['', '', ''], 'ff0000'],
])('fills a cell with the colour of %s', (_, priorities, fill) => {
  const scales = ['FFFF0000', 'FF00FF00', 'FF0000FF'].map(
    (color, at) =>
      `<s:cfRule type="colorScale" priority="${priorities[at]}"><s:colorScale><s:cfvo type="min"/><s:cfvo type="max"/>
      <s:color rgb="${color}"/><s:color rgb="${color}"/></s:colorScale></s:cfRule>`,
  )
  const after = `<s:conditionalFormatting sqref="A1">${scales.join('')}</s:conditionalFormatting>`
  const { cells, style } = convert('<s:row r="1"><s:c r="A1"><s:v>1</s:v></s:c></s:row>', { after })
  const look = style.styles[cells[0]![0]!.s - 1]!
  expect(style.fills[look[2]! - 1]?.bg).toBe(fill)
})

it.each([
  [
    '<s:filters><s:dateGroupItem year="2018" month="1" dateTimeGrouping="month"/></s:filters>',
    { operator: ['greaterThanOrEqual', 'lessThan'], value: [43101, 43132], and: true },
  ],
  [
    '<s:filters><s:dateGroupItem year="2018" month="1" day="4"/><s:dateGroupItem year="2018" month="1" day="6"/></s:filters>',
    { operator: ['equal', 'equal'], value: [43104, 43106] },
  ],
  [
    '<s:customFilters><s:customFilter val="*abc*"/></s:customFilters>',
    { type: 'text', operator: ['containsText'], value: ['abc'] },
  ],
  ['<s:iconFilter iconId="1"/>', { type: 'custom', value: [] }],
  ['<s:top10 val="3" filterVal="28"/>', { operator: ['greaterThanOrEqual'], value: [28] }],
])('reads the filter %s', (condition, expected) => {
  const column = `<s:filterColumn colId="0">${condition}</s:filterColumn>`
  const { filter } = convert('', { after: `<s:autoFilter ref="A1:B5">${column}</s:autoFilter>` })
  expect(filter?.filters).toMatchObject([expected])
})

it('writes out only so much of what a small file has cells repeat', () => {
  const cell = '<s:c t="s"><s:v>0</s:v></s:c>'
  const link = '<s:hyperlink ref="A1:Z100" location="One!A1"/>'
  const { valueAt, hyperlinks } = convert(`<s:row>${cell.repeat(5000)}</s:row>`, {
    after: `<s:hyperlinks>${link.repeat(1000)}</s:hyperlinks>`,
    parts: { 'xl/strings.xml': `<s:sst><s:si><s:t>${'x'.repeat(32_000)}</s:t></s:si></s:sst>` },
  })
  expect(valueAt(0, 500)).toHaveLength(32_000)
  expect(valueAt(0, 4999)).toHaveLength(256)
  expect(hyperlinks).toHaveLength(100_900)
})

it('repeats texts from side to side, also across empty cells that say the same', () => {
  const styles = `<s:styleSheet><s:numFmts><s:numFmt numFmtId="164" formatCode="@*."/></s:numFmts>
    <s:cellXfs><s:xf/><s:xf><s:alignment horizontal="fill"/></s:xf><s:xf numFmtId="164"/></s:cellXfs></s:styleSheet>`
  const text = (s: number) => `<s:c s="${s}" t="str"><s:v>=-</s:v></s:c>`
  const { style, mergeCells } = convert(
    `<s:row>${text(1)}<s:c s="1"/>${text(2)}<s:c s="1"/></s:row>`,
    { parts: { 'xl/styles.xml': styles } },
  )
  expect([style.alignments.some(({ f }) => f), mergeCells]).toEqual([true, [[0, 0, 0, 1]]])
  const fc = style.numberFormats[0]!.fc!
  expect(new NumberFormatter().format(fc, 'Page').fill?.char).toBe('\u2024')
})

it('has columns of Google Sheets as wide as there', () => {
  const before =
    '<s:sheetFormatPr defaultColWidth="12.63"/><s:cols><s:col min="2" max="2" width="25.13"/></s:cols>'
  const { global, colSpans } = convert('', { before })
  expect([global?.w, colSpans]).toEqual([100, [{ start: 2, end: 2, w: 200 }]])
})

itInTestFonts.each([
  ['ＭＳ Ｐゴシック', 72],
  ['Arial', 72],
  ['Times New Roman', 63],
  ['Aptos Narrow', 63],
])('has columns as wide as digits in %s are on the screen', (font, width) => {
  const parts = {
    'xl/styles.xml': `<s:styleSheet><s:fonts><s:font><s:sz val="11"/><s:name val="${font}"/></s:font></s:fonts></s:styleSheet>`,
  }
  const before = '<s:cols><s:col min="1" max="1" width="9"/></s:cols>'
  expect(convert('', { before, parts }).colSpans).toEqual([{ start: 1, end: 1, w: width }])
})

itInTestFonts(
  'has columns as wide as digits in Calibri are, also on phones, where a font with wider ones stands in',
  async () => {
    const standIn = new FontFace('Calibri', 'local("Liberation Sans")')
    document.fonts.add(await standIn.load())
    const { colSpans } = convert('', {
      before: '<s:cols><s:col min="1" max="1" width="9"/></s:cols>',
    })
    document.fonts.delete(standIn)
    expect(colSpans).toEqual([{ start: 1, end: 1, w: 63 }])
  },
)

itInTestFonts(
  'has columns as wide as on the screen of their author, which may have had five dots for four px',
  () => {
    const widthsOf = (...widths: number[]) => {
      const cols = widths.map(
        (width, at) => `<s:col min="${at + 1}" max="${at + 1}" width="${width}"/>`,
      )
      return convert('', { before: `<s:cols>${cols.join('')}</s:cols>` }).colSpans!.map(
        ({ w }) => w,
      )
    }
    expect(widthsOf(14.77734375, 10.6640625)).toEqual([106, 77])
    expect(widthsOf(14.7109375, 10.7109375, 20)).toEqual([103, 75, 140])
  },
)

itInTestFonts(
  'has columns of Excel for Mac as wide as there, where a digit of this font is 6 of 11 points',
  () => {
    const before = '<s:sheetFormatPr defaultColWidth="8.83203125"/>'
    const parts = {
      '_rels/.rels': relationshipsXml({
        a: ['officeDocument', 'xl/workbook.xml'],
        b: ['extended-properties', 'app.xml'],
      }),
      'app.xml': '<Properties><Application>Microsoft Macintosh Excel</Application></Properties>',
    }
    expect(convert('', { before }).global?.w).toBe(62)
    expect(convert('', { before, parts }).global?.w).toBe(71)
  },
)

it.each([
  ['Standard', 'en-US', '07.05.24'],
  ['Normal', 'de-DE', '07.05.24'],
  ['Normal', 'fr-FR', '07/05/24'],
])('has "/" in dates as in the country of a file: %s, %s', (usual, language, text) => {
  const parts = {
    '_rels/.rels': relationshipsXml({
      a: ['officeDocument', 'xl/workbook.xml'],
      b: ['core-properties', 'core.xml'],
    }),
    'core.xml': `<cp:coreProperties xmlns:dc="http://purl.org/dc/elements/1.1/"><dc:language>${language}</dc:language></cp:coreProperties>`,
    'xl/styles.xml': `<s:styleSheet><s:numFmts><s:numFmt numFmtId="164" formatCode="dd/mm/yy"/></s:numFmts>
      <s:cellXfs><s:xf numFmtId="164"/></s:cellXfs>
      <s:cellStyles><s:cellStyle name="${usual}" builtinId="0"/></s:cellStyles></s:styleSheet>`,
  }
  const { style } = convert('<s:row><s:c><s:v>45419</s:v></s:c></s:row>', { parts })
  expect(new NumberFormatter().format(style.numberFormats[0]!.fc!, 45419).v).toBe(text)
})

it('makes room for dates where a script stored no width', () => {
  const date = (ref: string) => `<s:c r="${ref}" s="1"><s:v>2958465</s:v></s:c>`
  const number = '<s:c r="D1"><s:v>1234567.891234</s:v></s:c>'
  const before =
    '<s:cols><s:col min="3" max="3" width="3"/><s:col min="7" max="9" outlineLevel="1"/></s:cols>'
  const after = '<s:mergeCells><s:mergeCell ref="E1:F1"/></s:mergeCells>'
  const row = `<s:row r="1">${['A1', 'C1'].map(date).join('')}${number}${date('E1')}${date('H1')}</s:row>`
  const { global, colSpans } = convert(row, { before, after })
  expect(colSpans!.map(({ start, end }) => [start, end])).toEqual([
    [3, 3],
    [1, 1],
    [7, 7],
    [8, 8],
    [9, 9],
  ])
  expect(colSpans![3]!.outlineLevel).toBe(1)
  expect(colSpans![3]!.w).toBeGreaterThan(global!.w!)
})

it('makes room for dates where a script fitted a column to its texts alone', () => {
  const before = `<s:cols><s:col min="1" max="2" width="6" bestFit="1"/>
    <s:col min="3" max="3" width="11.7" bestFit="1"/><s:col min="4" max="4" width="4"/></s:cols>`
  const dates = ['A1', 'C1', 'D1'].map(ref => `<s:c r="${ref}" s="1"><s:v>2958465</s:v></s:c>`)
  const { colSpans } = convert(`<s:row r="1">${dates.join('')}</s:row>`, { before })
  const widths = colSpans!.map(({ start, end, w }) => [start, end, w! > 68])
  expect(widths).toEqual([
    [4, 4, false],
    [1, 1, true],
    [2, 2, false],
    [3, 3, true],
  ])
})

it('keeps columns narrow whose dates run upwards or shrink, as those of time tables', () => {
  const look = (alignment: string) =>
    `<s:xf numFmtId="14" applyAlignment="1"><s:alignment ${alignment}/></s:xf>`
  const styles = `<s:styleSheet><s:cellXfs><s:xf numFmtId="14"/>${look('textRotation="90"')}${look('shrinkToFit="1"')}</s:cellXfs></s:styleSheet>`
  const cells = ['A1', 'B1', 'C1'].map(
    (ref, s) => `<s:c r="${ref}" s="${s}"><s:v>45560</s:v></s:c>`,
  )
  const { colSpans } = convert(`<s:row r="1">${cells.join('')}</s:row>`, {
    before: '<s:cols><s:col min="1" max="3" width="3" bestFit="1"/></s:cols>',
    parts: { 'xl/styles.xml': styles },
  })
  expect(colSpans!.map(({ start, end, w }) => [start, end, w! > 40])).toEqual([
    [1, 1, true],
    [2, 3, false],
  ])
})

it('makes room for dates that are still to be computed', () => {
  const styles = `<s:styleSheet><s:numFmts><s:numFmt numFmtId="164" formatCode="mmmm d, yyyy"/></s:numFmts>
    <s:cellXfs><s:xf numFmtId="164"/></s:cellXfs></s:styleSheet>`
  const { global, colSpans } = convert(
    '<s:row r="1"><s:c r="A1"><s:f>TODAY()</s:f></s:c><s:c r="C1"/></s:row>',
    { parts: { 'xl/styles.xml': styles } },
  )
  const own = colSpans!.filter(({ w }) => w !== undefined)
  expect(own).toMatchObject([{ start: 1, end: 1 }])
  expect(own[0]!.w).toBeGreaterThan(global!.w!)
})

const between = '</s:t></s:si><s:si><s:t>'
const joined = `a${between}b</s\x01\x02<s:t>c`
const overwritten = `a${'\0'.repeat(`${between}b${between}`.length)}c`
const careless = `a\x01${between}b & c`

it.each([
  ['uniqueCount="5"', ['a', undefined, undefined, 'd', 'e'], joined],
  ['uniqueCount="5"', [undefined, undefined, undefined, 'd', 'e'], overwritten],
  ['count="5"', ['a'], joined],
  ['count="5"', ['a\x01', 'b & c', 'd', 'e'], careless],
])('gives cells no texts of others where damage has joined some: %s, %j', (count, known, start) => {
  const expected = Array.from({ length: 5 }, (_, at) => known[at])
  const strings = `<s:sst ${count}><s:si><s:t>${start}${between}d${between}e</s:t></s:si></s:sst>`
  const cells = expected.map((_, at) => `<s:c t="s"><s:v>${at}</s:v></s:c>`)
  const { valueAt } = convert(`<s:row>${cells.join('')}</s:row>`, {
    parts: { 'xl/strings.xml': strings },
  })
  expect(expected.map((_, at) => valueAt(0, at))).toEqual(expected)
})
