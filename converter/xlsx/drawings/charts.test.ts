/*
 * Builds small Office packages in memory, reads their drawings, and checks the chart settings,
 * data and positions that come out. Most tests pass XML for a plot to `readChartObj`, which wraps
 * it in a chart space and hands it to `readWith`; that links sheet, drawing and chart by
 * relationships and calls `readDrawings`. The cells don't come from the package but from the
 * shared `cells` map, so a reference in a chart is answered from there. Expected numbers
 * throughout the tests depend on that map and on `codes`, so a changed cell or format shows up in
 * many of them.
 */
import { expect, it } from 'vitest'
import type { OfficePackage } from '../../container/office-package.ts'
import { readTheme } from '../../drawing/read-theme.ts'
import { FileImages } from '../../images/file-images.ts'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { NumberFormatCodes } from '../styles/number-format-codes.ts'
import type { SheetDrawingSource } from './anchored-source.ts'
import type { CellsOfSheets } from './chart-cells.ts'
import { readDrawings } from './read-drawings.ts'

/**
 * Rows and columns count from 0, so `1: { 0: … }` is A2. The odd cells are there on purpose: C1 is
 * rich text that joins to "Pears", C2 is a formula and so has no text, A4 is the day number of
 * 06.01.2025, and A5 has a style but no value.
 */
const cells: CellsOfSheets = new Map([
  [
    'My data',
    {
      0: { 1: { v: 'Apples' }, 2: { v: { t: 'r', v: [{ tx: 'Pe' }, { tx: 'ars' }] } } },
      1: { 0: { v: 'May' }, 1: { v: 12 }, 2: { v: '=B2*2' } },
      2: { 0: { v: 'June' }, 1: { v: 47 }, 2: { v: 3 } },
      3: { 0: { v: 45663, s: 1 }, 1: { v: 0.214, s: 2 } },
      4: { 0: { s: 1 }, 1: { v: 5 } },
    },
  ],
])
/**
 * The index is the style of a cell: A4 has style 1 and shows 06.01.2025, B4 has style 2 and shows
 * 21.4%.
 */
const codes: readonly string[] = ['General', 'dd.mm.yyyy', '0.0%']

/** Of a German workbook that somebody reads in France. */
const sourceOf = (file: OfficePackage): SheetDrawingSource => ({
  file,
  images: new FileImages(file),
  theme: readTheme(undefined),
  cells,
  // A cell without a style falls back to 0, which is General.
  codeOf: (style = 0) => codes[style],
  // Compares by identity, so it holds for A5 alone, and just as long as the reader passes on the
  // very objects of `cells` and not copies.
  lacksResult: cell => cell === cells.get('My data')![4]![0],
  numberFormats: new NumberFormatCodes(undefined, { language: 'fr', home: 'de' }),
})

/**
 * It is a `c:numRef` even where the cells hold words, such as a series name in B1. The sheet's
 * name stands in quotes because it has a space.
 */
const reference = (kind: string, label: string) =>
  `<c:${kind}><c:numRef><c:f>'My data'!${label}</c:f></c:numRef></c:${kind}>`

/**
 * Name in row 1 of the column, values in its rows 2 and 3, and categories from A2:A3 whatever the
 * column is. There is no cache, so what a test finds in `ownData` must come from the cells.
 */
const series = (order: number, col: string) =>
  `<c:ser><c:order val="${order}"/>${reference('tx', `$${col}$1`)}${reference('cat', '$A$2:$A$3')}${reference('val', `$${col}$2:$${col}$3`)}</c:ser>`

/**
 * 9525 EMU make one px, so the frame begins 100 px from the left and is 100 px wide and high. The
 * test of grouped charts relies on these numbers.
 */
const graphic = (content: string) =>
  `<xdr:graphicFrame><xdr:xfrm><a:off x="952500" y="0"/><a:ext cx="952500" cy="952500"/></xdr:xfrm>
  <a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></xdr:graphicFrame>`

/**
 * `more` lands after the plot area inside `c:chart`, `source` before `c:chart`. The result is that
 * of the first drawing, so this doesn't suit a chart with a picture behind it: the picture would
 * come first.
 */
function readChartObj(plot: string, more = '', source = '') {
  const space = `<c:chartSpace>${source}<c:chart><c:plotArea>${plot}</c:plotArea>${more}</c:chart></c:chartSpace>`
  return readWith(graphic('<c:chart r:id="c"/>'), space)[0]!.chartObj
}

/** The drawings that are made of one, and of the chart that it refers to. */
function readWith(drawing: string, chart: string, names = '') {
  // There is no part for the sheet itself: reading starts from the relationships of its path, goes
  // on to the drawing, and from there by the id `c` to the chart. The anchor is 200 px wide and
  // 100 px high.
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml': `<s:workbook><s:definedNames>${names}</s:definedNames></s:workbook>`,
    'xl/_rels/one.xml.rels': relationshipsXml({ d: ['drawing', 'drawing.xml'] }),
    'xl/drawing.xml': `<xdr:wsDr><xdr:absoluteAnchor><xdr:pos x="0" y="0"/><xdr:ext cx="1905000" cy="952500"/>
      ${drawing}</xdr:absoluteAnchor></xdr:wsDr>`,
    'xl/_rels/drawing.xml.rels': relationshipsXml({ c: ['chart', 'chart.xml'] }),
    'xl/chart.xml': chart,
  })
  return readDrawings('xl/one.xml', {}, sourceOf(file))
}

// The last row in `cells` has the index 4, so five points are read of each column instead of one
// for every row a sheet may have. B1 holds a word, which is no value: hence the null before 12.
it('ends a chart of whole columns with the last of their cells', () => {
  const columns = `<c:ser>${reference('cat', '$A:$A')}${reference('val', '$B:$B')}</c:ser>`
  const chart = readChartObj(`<c:lineChart>${columns}</c:lineChart>`)
  expect(chart).toMatchObject({ ownData: [{}, ['Series1', null, 12, 47, 0.214, 5]] })
})

// C2 is a formula without a known result, so Pears begins with null. The references have to be
// turned round together with the data, or each series would follow the other one's cells later.
it('reads from the cells what a chart kept no copy of', () => {
  const chart = readChartObj(
    `<c:barChart><c:barDir val="bar"/>${series(0, 'B')}${series(1, 'C')}</c:barChart>`,
  )
  // Bars lie upwards, so the last series comes first, with its own cells.
  expect(chart).toMatchObject({
    ownData: [
      ['', 'May', 'June'],
      ['Pears', null, 3],
      ['Apples', 12, 47],
    ],
    plotArea: {
      series: [{ val: "'My data'!$C$2:$C$3" }, { tx: "'My data'!$B$1" }],
    },
  })
})

// Each row of A2:B4 makes one name, with the column nearest to the values first: B2 and A2 give
// "12" above "May". Numbers among the names are written in their cells' formats. The values cover
// two rows and the names three, so the last value is null.
it('reads the cells behind an empty copy, and names of several columns as levels', () => {
  const values = reference('val', '$C$2:$C$3').replace('</c:f>', '</c:f><c:numCache/>')
  const names = reference('cat', '$A$2:$B$4')
  // The pattern changes opening and closing tags alike, so the second round has the same ranges in
  // a reference of another kind.
  for (const one of [names, names.replace(/c:\w+Ref/g, 'c:multiLvlStrRef')]) {
    const chart = readChartObj(`<c:barChart><c:ser>${one}${values}</c:ser></c:barChart>`)
    expect(chart).toMatchObject({
      ownData: [
        ['', '12\nMay', '47\nJune', '21.4%\n06.01.2025'],
        ['Series1', null, 3, null],
      ],
    })
  }
})

it('reads values that stand in several places', () => {
  const [names, values] = [reference('cat', '$A$2'), reference('val', '$B$2')]
  const empty = '<c:numCache><c:ptCount val="0"/></c:numCache>'
  // Makes "(first,second)" of one range, followed by an empty copy. The added label goes without
  // dollar signs, as "$1" in a replacement text stands for the captured range.
  const joined = (one: string, label: string) =>
    one.replace(/<c:f>(.*)<\/c:f>/, `<c:f>($1,'My data'!${label})</c:f>${empty}`)
  const chart = readChartObj(
    `<c:barChart><c:ser>${joined(names, 'B1')}${joined(values, 'C3')}</c:ser></c:barChart>`,
  )
  expect(chart).toMatchObject({
    ownData: [
      ['', 'May', 'Apples'],
      ['Series1', 12, 3],
    ],
  })
})

// The copy holds the text 06.01.2025, which can't be written in another format. A4 has the number
// 45663, and the axis's own format `yyyy` makes 2025 of it.
it('asks the cells for dates that a chart has as texts', () => {
  const cache =
    '<c:numCache><c:ptCount val="1"/><c:pt idx="0"><c:v>06.01.2025</c:v></c:pt></c:numCache>'
  const dates = reference('cat', '$A$4').replace('</c:f>', `</c:f>${cache}`)
  const chart = readChartObj(
    `<c:lineChart><c:ser>${dates}${reference('val', '$B$4')}</c:ser><c:axId val="1"/></c:lineChart>
    <c:dateAx><c:axId val="1"/><c:numFmt formatCode="yyyy" sourceLinked="0"/></c:dateAx>`,
  )
  expect(chart).toMatchObject({
    ownData: [
      ['', '2025'],
      ['Series1', 0.214],
    ],
  })
})

// Before they are turned round, the series are the bars and then their trend, with references for
// the first alone. The trend has to get an empty entry before the reversal, or the references of
// column B would move to the line.
it('knows the cells of lying bars also where their trend comes first, which has none', () => {
  const bars = series(0, 'B').replace('<c:cat>', '<c:trendline/><c:cat>')
  const chart = readChartObj(`<c:barChart><c:barDir val="bar"/>${bars}</c:barChart>`)
  const { series: shown } = (chart as { plotArea: { series: object[] } }).plotArea
  expect(shown).toMatchObject([{ type: 'line' }, { type: 'bar', val: "'My data'!$B$2:$B$3" }])
  expect(shown[0]).not.toHaveProperty('val')
})

// A4 and B4 have the formats dd.mm.yyyy and 0.0%, and these win over General and 0.00% in the
// copy. The value itself stays the number 0.214; its format goes to the label.
it('writes days and shares as their cells do, also where the copy in the chart has an older format', () => {
  const cacheOf = (kind: string, label: string, value: number, format: string) =>
    `<c:${kind}><c:numRef><c:f>'My data'!${label}</c:f><c:numCache><c:formatCode>${format}</c:formatCode>
    <c:ptCount val="1"/><c:pt idx="0"><c:v>${value}</c:v></c:pt></c:numCache></c:numRef></c:${kind}>`
  const chartOf = (format: string) =>
    readChartObj(`<c:barChart><c:ser><c:dLbls><c:showVal val="1"/></c:dLbls>
      ${cacheOf('cat', '$A$4', 45663, format)}${cacheOf('val', '$B$4', 0.214, format)}</c:ser></c:barChart>`)
  expect(chartOf('General')).toMatchObject({
    ownData: [
      ['', '06.01.2025'],
      ['Series1', 0.214],
    ],
    plotArea: { series: [{ label: { numbers: { format: '0.0%' } } }] },
  })
  expect(chartOf('0.00%')).toMatchObject({
    plotArea: { series: [{ label: { numbers: { format: '0.0%' } } }] },
  })
})

// Axis 1 is linked to its source and so gets no format of its own, though the file names one; axis
// 2 isn't linked and keeps 0.0.
it('gives an axis its own number format, but not that of the cells it is linked to', () => {
  const axis = (id: number, linked: 0 | 1) =>
    `<c:valAx><c:axId val="${id}"/><c:numFmt formatCode="0.0" sourceLinked="${linked}"/></c:valAx>`
  const chart = readChartObj(
    `<c:scatterChart>${series(0, 'B')}<c:axId val="1"/><c:axId val="2"/></c:scatterChart>${axis(1, 1)}${axis(2, 0)}`,
  )
  const { xAxis, yAxis } = chart!.plotArea
  expect([xAxis?.numberFormat, yAxis?.numberFormat]).toEqual([undefined, '0.0'])
})

// An element without `val` means true, so hidden cells stay out, whereas a missing element counts
// like `val="0"`.
it.each([
  ['', true],
  ['<c:plotVisOnly/>', undefined],
  ['<c:plotVisOnly val="0"/>', true],
])('tells whether a chart shows hidden cells: %s', (setting, expected) => {
  const chart = readChartObj(`<c:barChart>${series(0, 'B')}</c:barChart>`, setting)
  expect((chart as { showsHidden?: boolean }).showsHidden).toBe(expected)
})

// The order is that of painting: the ground picture, the chart, the shape over it, then the
// diagram. The shape's corners are shares of the chart's 100 px, so 0.5 to 0.75 gives 25 px from
// 50 on. The diagram's box of 95250 EMU is 10 px.
it('shows the picture behind a chart, what is drawn over it, and diagrams at their size', () => {
  const box = `<a:xfrm><a:off x="0" y="0"/><a:ext cx="95250" cy="95250"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill><a:srgbClr val="00FF00"/></a:solidFill>`
  const corner = (name: string, at: number) =>
    `<cdr:${name}><cdr:x>${at}</cdr:x><cdr:y>${at}</cdr:y></cdr:${name}>`
  const frame = (content: string) =>
    `<xdr:absoluteAnchor><xdr:pos x="0" y="0"/><xdr:ext cx="952500" cy="952500"/><xdr:graphicFrame><a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></xdr:graphicFrame></xdr:absoluteAnchor>`
  // The diagram's frame names its data part alone; the shapes to draw are in the part of the
  // relationship `s`, which nothing in the frame refers to.
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml': '<s:workbook/>',
    'xl/_rels/one.xml.rels': relationshipsXml({ d: ['drawing', 'drawing.xml'] }),
    'xl/drawing.xml': `<xdr:wsDr>${frame('<c:chart r:id="c"/>')}${frame('<dgm:relIds r:dm="m"/>')}</xdr:wsDr>`,
    'xl/_rels/drawing.xml.rels': relationshipsXml({
      c: ['chart', 'chart.xml'],
      m: ['diagramData', 'data.xml'],
      s: ['diagramDrawing', 'diagram.xml'],
    }),
    'xl/chart.xml': `<c:chartSpace><c:chart><c:plotArea><c:barChart>${series(0, 'B')}</c:barChart></c:plotArea></c:chart><c:spPr><a:blipFill><a:blip r:embed="i"/></a:blipFill></c:spPr><c:userShapes r:id="u"/></c:chartSpace>`,
    'xl/_rels/chart.xml.rels': relationshipsXml({
      u: ['chartUserShapes', 'over.xml'],
      i: ['image', 'ground.png'],
    }),
    'xl/ground.png': 'a picture',
    'xl/over.xml': `<c:userShapes><cdr:relSizeAnchor>${corner('from', 0.5)}${corner('to', 0.75)}<cdr:sp><cdr:spPr>${box}</cdr:spPr></cdr:sp></cdr:relSizeAnchor></c:userShapes>`,
    'xl/data.xml': '<dgm:dataModel/>',
    'xl/diagram.xml': `<dsp:drawing><dsp:spTree><dsp:sp><dsp:spPr>${box}</dsp:spPr></dsp:sp></dsp:spTree></dsp:drawing>`,
  })
  const drawings = readDrawings('xl/one.xml', {}, sourceOf(file))
  expect(drawings.map(({ type }) => type)).toEqual(['img', 'chart', 'img', 'img'])
  expect(drawings.slice(2).map(({ pos }) => pos)).toMatchObject([
    { left: 50, top: 50, width: 25, height: 25 },
    { left: 0, top: 0, width: 10, height: 10 },
  ])
})

// The values are shown, but the series has no reference to cells that could replace them later.
it('keeps what a pivot chart shows, as the totals among its cells are none of the values', () => {
  const chart = readChartObj(`<c:pieChart>${series(0, 'B')}</c:pieChart>`, '', '<c:pivotSource/>')
  expect(chart).toMatchObject({
    ownData: [
      ['', 'May', 'June'],
      ['Apples', 12, 47],
    ],
  })
  const { series: shown } = (chart as { plotArea: { series: object[] } }).plotArea
  expect(shown[0]).not.toHaveProperty('cat')
})

it('shows the charts of a group in their places, between the shapes around them', () => {
  const shape = (x: number) =>
    `<xdr:sp><xdr:spPr><a:xfrm><a:off x="${x}" y="0"/><a:ext cx="95250" cy="95250"/></a:xfrm><a:prstGeom prst="rect"/><a:solidFill><a:srgbClr val="ff0000"/></a:solidFill></xdr:spPr></xdr:sp>`
  const size = '<a:off x="0" y="0"/><a:ext cx="1905000" cy="952500"/>'
  // The inner coordinates equal the outer ones, so nothing in the group is scaled or moved: the
  // chart's offset of 952500 EMU stays 100 px.
  const inside = size.replace('off', 'chOff').replace('ext', 'chExt')
  const group = `<xdr:grpSp><xdr:grpSpPr><a:xfrm>${size}${inside}</a:xfrm></xdr:grpSpPr>${shape(0)}${graphic('<c:chart r:id="c"/>')}${shape(952500)}</xdr:grpSp>`
  const chart = `<c:chartSpace><c:chart><c:plotArea><c:barChart>${series(0, 'B')}</c:barChart></c:plotArea></c:chart></c:chartSpace>`
  const drawings = readWith(group, chart)
  expect(drawings.map(({ type }) => type)).toEqual(['img', 'chart', 'img'])
  expect(drawings[1]?.pos).toEqual({ type: 0, left: 100, top: 0, width: 100, height: 100 })
})

// The steps 12 and 47 stand on each other: the first series is the base below each step, none for
// May and 12 for June. The chart finds its cells through defined names, which is why `readWith`
// takes them.
it('shows a waterfall of newer programs as stacks, not the words that others write instead', () => {
  const words =
    '<xdr:sp><xdr:txBody><a:p><a:r><a:t>Not available</a:t></a:r></a:p></xdr:txBody></xdr:sp>'
  const drawing = `<mc:AlternateContent><mc:Choice Requires="cx1">${graphic('<cx:chart r:id="c"/>')}</mc:Choice><mc:Fallback>${words}</mc:Fallback></mc:AlternateContent>`
  const name = (at: number, cells: string) =>
    `<s:definedName name="_xlchart.v1.${at}">'My data'!${cells}</s:definedName>`
  const chart = `<cx:chartSpace><cx:chartData><cx:data id="0"><cx:strDim type="cat"><cx:f>_xlchart.v1.0</cx:f></cx:strDim>
    <cx:numDim type="val"><cx:f>_xlchart.v1.1</cx:f></cx:numDim></cx:data></cx:chartData><cx:chart><cx:plotArea><cx:plotAreaRegion>
    <cx:series layoutId="waterfall"><cx:dataId val="0"/></cx:series></cx:plotAreaRegion></cx:plotArea></cx:chart></cx:chartSpace>`
  const names = name(0, '$A$2:$A$3') + name(1, '$B$2:$B$3')
  expect(readWith(drawing, chart, names)[0]?.chartObj).toMatchObject({
    grouping: 'stacked',
    ownData: [
      ['', 'May', 'June'],
      ['Series1', null, 12],
      ['Increase', 12, 47],
      ['Decrease', null, null],
    ],
  })
  // A chart with nothing to show leaves no drawing at all, and the words of the fallback don't
  // take its place.
  expect(readWith(drawing, '<cx:chartSpace/>')).toEqual([])
  // The first programs that had such charts
  expect(readWith(drawing.replace('cx:chart ', 'c:chart '), chart, names)).toHaveLength(1)

  const white = '<a:rPr><a:solidFill><a:srgbClr val="FFFFFF"/></a:solidFill></a:rPr>'
  const texts = `<cx:txPr><a:p><a:r>${white}</a:r></a:p></cx:txPr></cx:chartSpace>`
  const dark = readWith(drawing, chart.replace('</cx:chartSpace>', texts), names)
  expect(dark[0]?.chartObj?.textStyle?.color).toBe('#ffffff')

  const falling = chart.replace('</cx:series>', '<cx:dataLabels/></cx:series>')
  // Hides the outer `cells` in this test: these values stand in the chart itself and take the
  // place of its reference to B2:B3.
  const cells = (...values: number[]) =>
    `<cx:numDim type="val"><cx:lvl>${values.map((one, at) => `<cx:pt idx="${at}">${one}</cx:pt>`).join('')}</cx:lvl></cx:numDim>`
  const inFile = (values: string, kind = 'waterfall') =>
    falling
      .replace(/<cx:numDim.*<\/cx:numDim>/s, values)
      .replace('layoutId="waterfall"', `layoutId="${kind}"`)
  // The sum goes from 10 down to -20, so the second step crosses zero and is split: 10 above and
  // -20 below. Three series serve each side, since parts above and below zero stack separately.
  const below = readWith(drawing, inFile(cells(10, -30)), names)[0]?.chartObj
  expect(below?.ownData).toEqual([
    ['', 'May', 'June'],
    ['Series1', null, null],
    ['Increase', 10, null],
    ['Decrease', null, 10],
    ['Series4', null, null],
    ['Increase', null, null],
    ['Decrease', null, -20],
  ])
  // The label stands at the larger part, and tells of the whole step.
  expect(below?.plotArea.series.map(({ label }) => label.texts)).toMatchObject([
    undefined,
    ['10', ''],
    undefined,
    undefined,
    undefined,
    ['', '-30'],
  ])

  // Each bar is centred under the widest: 40 of 100 leaves 60, so its base is 30.
  const funnel = readWith(drawing, inFile(cells(100, 40), 'funnel'), names)[0]?.chartObj
  expect(funnel).toMatchObject({ barDir: 'bar', grouping: 'stacked', legend: { hidden: true } })
  expect(funnel?.ownData?.slice(1)).toEqual([
    ['Series1', 0, 30],
    ['Series2', 100, 40],
  ])

  // The columns are sorted from the largest, with their names: June 3, then May 1. The line adds
  // up their shares of 4, so 0.75 and then 1, on an axis of its own.
  const line = '</cx:series><cx:series layoutId="paretoLine"/>'
  const pareto = inFile(cells(1, 3), 'clusteredColumn').replace('</cx:series>', line)
  expect(readWith(drawing, pareto, names)[0]?.chartObj).toMatchObject({
    chartType: 'hybrid',
    ownData: [
      ['', 'June', 'May'],
      ['Series1', 3, 1],
      ['Pareto', 0.75, 1],
    ],
    plotArea: { series: [{ type: 'bar' }, { type: 'line', axis2: true }] },
  })

  // The values are 12 and 47 from the cells. Bins of 20 start at the least value, and the first
  // includes both its ends, or 12 itself would fall outside.
  const binning = '<cx:layoutPr><cx:binning><cx:binSize val="20"/></cx:binning></cx:layoutPr>'
  const histogram = chart.replace('layoutId="waterfall">', `layoutId="clusteredColumn">${binning}`)
  expect(readWith(drawing, histogram, names)[0]?.chartObj).toMatchObject({
    gapWidth: 0,
    ownData: [
      ['', '[12, 32]', '(32, 52]'],
      ['Series1', 1, 1],
    ],
  })
})

// The workbook's home is Germany, so d/m/yy gets dots, escaped to stand as they are. The code
// m/d/yyyy instead becomes the reader's own short date, here the French one.
it.each([
  ['d/m/yy', 'd\\.m\\.yy'],
  ['m/d/yyyy', 'dd/mm/yyyy'],
  ['0.0', '0.0'],
])('writes numbers on an axis, %s, as cells with the same format do', (code, format) => {
  // Closes the `c:barChart` that the next line opens, as the axes stand beside it in the plot
  // area.
  const axes = `<c:axId val="1"/><c:axId val="2"/></c:barChart><c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/><c:numFmt formatCode="${code}" sourceLinked="0"/></c:valAx>`
  const chart = readChartObj(`<c:barChart>${series(0, 'B')}${axes}`)
  expect(chart).toMatchObject({ plotArea: { yAxis: { label: { numbers: { format } } } } })
})

// Without a copy, A5 is read as 0 because `lacksResult` knows it; the second case has the same 0
// in its copy. That 0 is no day to show, so the chart gets no `ownColumns` and keeps the reference
// to its names. The title has the number of the case, not its XML.
it.each([
  '',
  '<c:numCache><c:pt idx="0"><c:v>45663</c:v></c:pt><c:pt idx="1"><c:v>0</c:v></c:pt></c:numCache>',
])('takes no date for one that is still to be computed %#', cache => {
  const f = "<c:f>'My data'!$A$4:$A$5</c:f>"
  const ser = `<c:ser><c:cat><c:numRef>${f}${cache}</c:numRef></c:cat>${reference('val', '$B$4:$B$5')}</c:ser>`
  const plot = `<c:lineChart>${ser}<c:axId val="1"/></c:lineChart><c:dateAx><c:axId val="1"/></c:dateAx>`
  const { ownColumns, plotArea, ownData } = readChartObj(plot)!
  expect([ownColumns, plotArea.series[0]!.cat, ownData![1]]).toEqual([
    undefined,
    "'My data'!$A$4:$A$5",
    ['Series1', 0.214, 5],
  ])
})
