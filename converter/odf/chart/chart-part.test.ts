/*
 * Checks how charts of OpenDocument files are converted, by writing small ones as text, handing
 * them to `makeChartPart` and looking up single elements in what comes back. Tests that need just
 * one series go through `plotOf`, which ties the style `Y` to the vertical axis and `S` to the
 * series. Those that need cells, a legend or a size write the whole chart themselves. Some pass
 * the result on to the readers of `drawing/chart`, so that they check what is finally shown and
 * not only how it is written.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { readLabels } from '../../drawing/chart/category-labels.ts'
import { readNumbers } from '../../drawing/chart/read-cache.ts'
import { readChart } from '../../drawing/chart/read-chart.ts'
import { readTheme } from '../../drawing/read-theme.ts'
import { xml } from '../../drawing/testing/drawing-fixtures.ts'
import { childElement, childrenNamed, descendant, ownText } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { makeChartPart } from './chart-part.ts'

const nothing = () => undefined
/**
 * Stands in for the file being written: whatever is asked of it gives undefined, so no chart here
 * can bring in pictures or links. The budget is a real one, shared by all tests below.
 */
const parts = {
  budget: new ReadingBudget(),
  addPicture: nothing,
  sizeOfPicture: nothing,
  addChart: nothing,
  readFormula: nothing,
  readSheet: nothing,
  readText: nothing,
  readDrawing: nothing,
  addLink: nothing,
}

/**
 * Gives the `c:plotArea` of a chart with one series. `axis` holds attributes for the style `Y`,
 * while `series` is the content of the series and `styles` holds further whole styles, among them
 * `S` if the series is to have one. `across` comes before the vertical axis, for tests that bring
 * an axis of their own. Without `S` in `styles`, the series names a style that doesn't exist.
 */
function plotOf(kind: string, axis: string, series = '', styles = '', across = '') {
  const list = `<office:automatic-styles><style:style style:name="Y" style:family="chart">
    <style:chart-properties ${axis}/></style:style>${styles}</office:automatic-styles>`
  // A ring is told by the class of the chart alone; its series say `circle`. The other kinds that
  // the tests pass stay as they are.
  const chart = `<chart:chart chart:class="chart:${kind}"><chart:plot-area>${across}
    <chart:axis chart:dimension="y" chart:name="primary-y" chart:style-name="Y"/>
    <chart:series chart:style-name="S" chart:class="chart:${kind.replace('ring', 'circle')}">${series}</chart:series></chart:plot-area></chart:chart>`
  const space = makeChartPart(xml(chart), new OdfStyles([xml(`<r>${list}</r>`)]), parts)
  return descendant(space, 'c:chart', 'c:plotArea')
}

// The direction of a pie is read from its vertical axis, which is why the attribute goes into the
// style `Y`.
it.each([
  ['against the clock', '', '0'],
  ['with it where the axis is turned round', 'chart:reverse-direction="true"', '1'],
])('lets the slices of a pie follow each other %s', (_, axis, expected) => {
  const pie = childElement(plotOf('circle', axis), 'c:pieChart')
  expect(childElement(pie, 'c:clockwise')?.attributes.val).toBe(expected)
})

it('draws a ring as one, though its series are those of a circle', () => {
  expect(childElement(plotOf('ring', ''), 'c:doughnutChart')).toBeDefined()
})

it.each([
  ['from end to end', '', 'midCat'],
  ['half a category from the ends', 'loext:major-origin="0.5"', 'between'],
])('draws lines %s', (_, start, expected) => {
  // `Y` is the style of both axes here, so `start` reaches the horizontal one, where `ChartAxes`
  // looks for it. The axis type has to be there too: without it, lines begin half a category from
  // the ends whatever the origin says.
  const axis = `<chart:axis xmlns:chartooo="http://openoffice.org/2010/chart" chart:dimension="x"
    chart:name="primary-x" chart:style-name="Y" chartooo:axis-type="auto"/>`
  // This is the vertical axis: the horizontal one of a line chart is a `c:catAx`, and the primary
  // axes are written before the secondary ones.
  const up = childElement(plotOf('line', start, '', '', axis), 'c:valAx')
  expect(childElement(up, 'c:crossBetween')?.attributes.val).toBe(expected)
})

// Angles are written in 60000ths of a degree and run clockwise, against the direction of
// OpenDocument: 90 becomes -90 × 60000 = -5400000. A title with a place but no angle needs an
// explicit 0, as leaving out `rot` would leave the turn to the reading program.
it.each([
  ['level', 'svg:x="1cm"', '', '0'],
  ['turned', 'svg:x="1cm"', 'style:rotation-angle="90"', '-5400000'],
  ['as is usual where the file has no place for it', '', '', undefined],
])('has the title of an axis %s', (_, place, turn, rot) => {
  // This axis has the same name as the one that `plotOf` adds, but stands before it, so the test
  // counts on the first of that name being taken.
  const title = `<chart:axis chart:name="primary-y"><chart:title chart:style-name="Y" ${place}>
    <text:p>m</text:p></chart:title></chart:axis>`
  const axis = childrenNamed(plotOf('bar', turn, '', '', title), 'c:valAx')[0]
  const text = descendant(axis, 'c:title', 'c:tx', 'c:rich', 'a:bodyPr')
  expect(text?.attributes.rot).toBe(rot)
})

it.each(['value', 'value-and-percentage'])(
  'writes the labels of a %s with as many digits as the format of values has',
  kind => {
    // One decimal place and at least one digit before it make `0.0`. The style `S` refers to this
    // format by `style:data-style-name`, and its bold text must reach the labels as well.
    const formats = `<number:number-style style:name="N"><number:number number:decimal-places="1"
    number:min-integer-digits="1"/></number:number-style>
    <style:style style:name="S" style:family="chart" style:data-style-name="N"><style:chart-properties
    chart:data-label-number="${kind}"/><style:text-properties fo:font-weight="bold"/></style:style>`
    const labels = descendant(plotOf('line', '', '', formats), 'c:lineChart', 'c:ser', 'c:dLbls')
    expect(childElement(labels, 'c:numFmt')?.attributes.formatCode).toBe('0.0')
    const look = descendant(labels, 'c:txPr', 'a:p', 'a:pPr', 'a:defRPr')
    expect(look?.attributes.b).toBe('1')
  },
)

it.each([
  ['chart:coordinate-region', 'svg'],
  ['chartooo:coordinate-region', 'chartooo'],
])(
  'keeps the places of the axes (%s) and of a legend that was moved, whose size is in %s',
  (region, sizes) => {
    // With a chart of 10 cm by 10 cm, each share is a tenth of the centimetres: 1, 2, 8 and 5
    // become 0.1, 0.2, 0.8 and 0.5. Both parts end at 0.9 across and 0.7 down, so neither is
    // dropped for reaching beyond the chart.
    const place = 'svg:x="1cm" svg:y="2cm" svg:width="8cm" svg:height="5cm"'
    // The legend is only given a layout because its expansion is `custom`. Its position is in
    // `svg` in both cases; only its size changes the prefix.
    const chart = `<chart:chart chart:class="chart:bar" svg:width="10cm" svg:height="10cm">
    <chart:legend style:legend-expansion="custom" svg:x="1cm" svg:y="2cm" ${sizes}:width="8cm" ${sizes}:height="5cm"/>
    <chart:plot-area><${region} ${place}/></chart:plot-area></chart:chart>`
    const space = makeChartPart(xml(chart), new OdfStyles([]), parts)
    for (const part of ['c:plotArea', 'c:legend']) {
      const layout = descendant(space, 'c:chart', part, 'c:layout', 'c:manualLayout')
      const shares = ['c:x', 'c:y', 'c:w', 'c:h'].map(
        name => childElement(layout, name)?.attributes.val,
      )
      expect(shares.map(Number)).toEqual([0.1, 0.2, 0.8, 0.5])
    }
  },
)

it('gives the marks of a line its colour, though the line itself is not seen', () => {
  // Hiding the line must not take its colour away, since the marks have no other source for theirs
  // in this style.
  const look = `<style:style style:name="S" style:family="chart"><style:chart-properties
    chart:symbol-type="automatic"/><style:graphic-properties draw:stroke="none"
    svg:stroke-color="#ff0000"/></style:style>`
  const marker = descendant(plotOf('line', '', '', look), 'c:lineChart', 'c:ser', 'c:marker')
  const color = descendant(marker, 'c:spPr', 'a:solidFill', 'a:srgbClr')
  expect(color?.attributes.val).toBe('ff0000')
})

// An empty `chart:symbol-image` is enough to count as a picture. The picture itself isn't carried
// over: a circle takes its place.
it.each([
  ['none that are to be pictures but have none', '', 'none'],
  ['those with a picture', '<chart:symbol-image/>', 'circle'],
])('gives a line marks: %s', (_, picture, symbol) => {
  const look = `<style:style style:name="S" style:family="chart"><style:chart-properties
    chart:symbol-type="image">${picture}</style:chart-properties></style:style>`
  const marker = descendant(plotOf('line', '', '', look), 'c:lineChart', 'c:ser', 'c:marker')
  expect(childElement(marker, 'c:symbol')?.attributes.val).toBe(symbol)
})

it('fills the areas of a net with their own colours', () => {
  // The line and the fill have different colours, so a mix-up of the two would show.
  const look = `<style:style style:name="S" style:family="chart"><style:graphic-properties
    svg:stroke-color="#00ff00" draw:fill-color="#ff0000"/></style:style>`
  // The path leads to the fill alone. The colour of a line stands deeper, within `a:ln`, and so an
  // open net gives undefined although its line is green.
  const fillOf = (kind: string) => {
    const series = descendant(plotOf(kind, '', '', look), 'c:radarChart', 'c:ser', 'c:spPr')
    return descendant(series, 'a:solidFill', 'a:srgbClr')?.attributes.val
  }
  expect(fillOf('filled-radar')).toBe('ff0000')
  expect(fillOf('radar')).toBeUndefined()
})

it('has the points of all series as far across as those of the first, which alone names the cells', () => {
  // Closes the series that `plotOf` has opened and begins a second one, which the closing tag in
  // `plotOf` then ends. Only the first has a domain, and only the second has values.
  const series = `</chart:series><chart:series chart:class="chart:scatter" chart:values-cell-range-address="A.C1:A.C2">`
  const domain = '<chart:domain table:cell-range-address="A.A1:A.A2"/>'
  const group = childElement(plotOf('scatter', '', domain + series), 'c:scatterChart')
  const cells = childrenNamed(group, 'c:ser').map(one =>
    ownText(descendant(one, 'c:xVal', 'c:numRef', 'c:f')!),
  )
  // The chart brings no table along, so there is no copy of the cells and the references stand
  // without a cache. The sheet is named once, though both ends of the range name it in the file.
  expect(cells).toEqual(["'A'!A1:A2", "'A'!A1:A2"])
})

it('keeps the line of an axis without labels', () => {
  const axis = childElement(plotOf('bar', 'chart:display-label="false"'), 'c:valAx')
  const textOf = (name: string) => childElement(axis, name)?.attributes.val
  // An axis is deleted for `chart:visible`, not for `chart:display-label`, which takes away just
  // the labels. Were the two confused, the line would go with them.
  expect([textOf('c:delete'), textOf('c:tickLblPos')]).toEqual(['0', 'none'])
})

it('reads how exact values are', () => {
  // Only the upper indicator is set, hence `plus`.
  const style = `<style:style style:name="E" style:family="chart"><style:chart-properties
    chart:error-category="percentage" chart:error-percentage="5" chart:error-upper-indicator="true"/></style:style>`
  const errors = '<chart:error-indicator chart:style-name="E"/>'
  const bars = descendant(plotOf('line', '', errors, style), 'c:lineChart', 'c:ser', 'c:errBars')
  const textOf = (name: string) => childElement(bars, name)?.attributes.val
  expect(['c:errBarType', 'c:errValType', 'c:val'].map(textOf)).toEqual(['plus', 'percentage', '5'])
})

// The same attributes occur with either prefix, and both have to give the same trend line.
it.each(['chart', 'loext'])('reads how far a trend line goes, and where it starts (%s)', prefix => {
  const say = (name: string, value: string) => `${prefix}:regression-${name}="${value}" `
  // Every number differs from the others, so that a value read from the wrong attribute would be
  // noticed. The intercept takes two attributes: one that asks for it and one that says where it
  // is.
  const look = [
    say('max-degree', '4'),
    say('extrapolate-forward', '2'),
    say('force-intercept', 'true'),
    say('intercept-value', '-1'),
  ]
  const style = `<style:style style:name="T" style:family="chart"><style:chart-properties chart:regression-type="polynomial" ${look.join('')}/></style:style>`
  const curve = '<chart:regression-curve chart:style-name="T"/>'
  const trend = descendant(plotOf('line', '', curve, style), 'c:lineChart', 'c:ser', 'c:trendline')
  const textOf = (name: string) => childElement(trend, name)?.attributes.val
  expect(['c:order', 'c:forward', 'c:intercept'].map(textOf)).toEqual(['4', '2', '-1'])
})

it('reads the labels of single points, and words of their own', () => {
  const label = (name: string, kind: string) =>
    `<style:style style:name="${name}" style:family="chart"><style:chart-properties chart:data-label-number="${kind}"/></style:style>`
  // A repeated point counts as often as it says. The first element stands for points 0 and 1, so
  // the one with the style `L` is 2 and the one with words of its own is 3.
  const points = `<chart:data-point chart:repeated="2"/><chart:data-point chart:style-name="L"/>
    <chart:data-point><chart:data-label><text:p>Peak</text:p></chart:data-label></chart:data-point>`
  const labels = descendant(
    plotOf('line', '', points, label('L', 'value')),
    ...['c:lineChart', 'c:ser', 'c:dLbls'],
  )
  // A label without words of its own has no `c:tx`. The text is then taken from the label element
  // itself, which holds only other elements and so gives an empty string.
  const single = childrenNamed(labels, 'c:dLbl').map(one => [
    childElement(one, 'c:idx')?.attributes.val,
    childElement(one, 'c:showVal')?.attributes.val,
    ownText(descendant(one, 'c:tx', 'c:rich', 'a:p', 'a:r', 'a:t') ?? one),
  ])
  // Points 0 and 1 have neither a style nor words, so no label is written for them. `Peak` takes
  // the place of the number, whose `c:showVal` is therefore 0.
  expect(single).toEqual([
    ['2', '1', ''],
    ['3', '0', 'Peak'],
  ])
})

it('reads where single points have their labels, and what stands between name and number', () => {
  // The separator stands within the properties as an element, and its line break has to arrive as
  // a newline character.
  const separator =
    '<chart:label-separator><text:p><text:line-break/></text:p></chart:label-separator>'
  const style = `<style:style style:name="L" style:family="chart">
    <style:chart-properties chart:label-position="outside">${separator}</style:chart-properties></style:style>`
  const label = descendant(
    plotOf('line', '', '<chart:data-point chart:style-name="L"/>', style),
    ...['c:lineChart', 'c:ser', 'c:dLbls', 'c:dLbl'],
  )
  expect(childElement(label, 'c:dLblPos')?.attributes.val).toBe('outEnd')
  expect(ownText(childElement(label, 'c:separator')!)).toBe('\n')
})

it('reads a ring as its writer leaves it: on white, unframed, named by one cell, with a trend', () => {
  const cell = (text: string, origin = '') =>
    `<table:table-row><table:table-cell><text:p>${text}</text:p>${origin}</table:table-cell></table:table-row>`
  // Both ends name the same cell, so only `Sales` may be the name. Without that rule in
  // `ChartCells`, the copy would go on down to the next start of a range, and as none follows, 12
  // would become a second point of the name.
  const origin = '<draw:g><svg:desc>Data.B1:Data.B1</svg:desc></draw:g>'
  const chart = `<chart:chart chart:class="chart:ring"><chart:plot-area>
    <chart:series chart:class="chart:circle" chart:label-cell-address="Data.B1:Data.B1">
      <chart:regression-curve/></chart:series></chart:plot-area>
    <table:table>${cell('Sales', origin)}${cell('12')}</table:table></chart:chart>`
  // There are no styles at all, so everything checked below is what holds where a file says
  // nothing: a white ground, no frame and a straight trend line.
  const space = makeChartPart(xml(chart), new OdfStyles([]), parts)
  const fill = descendant(space, 'c:spPr', 'a:solidFill', 'a:srgbClr')
  const series = descendant(space, 'c:chart', 'c:plotArea', 'c:doughnutChart', 'c:ser')
  const names = descendant(series!, 'c:tx', 'c:strRef', 'c:strCache')
  const trend = descendant(series!, 'c:trendline', 'c:trendlineType')
  expect(fill?.attributes.val).toBe('ffffff')
  expect(descendant(space, 'c:spPr', 'a:ln', 'a:noFill')).toBeDefined()
  expect(childrenNamed(names, 'c:pt')).toHaveLength(1)
  expect(trend?.attributes.val).toBe('linear')
})

const cells = ['Data.A1:A3', 'Data.B1:B3', 'Data.C1:C3']

// The first range only stands before the others in the table; no series asks for it. The names in
// the last case are no cell addresses, so the extent of a copy can't be told from them and must be
// found from where the next one starts.
it.each([
  ['rows', cells],
  ['columns', cells],
  ['columns that have names', ['PT@categories', 'PT@data 0', 'PT@data 1']],
])('reads series that stand in %s', (direction, ranges) => {
  const table = ranges.map((range, line) =>
    [1, 2, 3].map(at => {
      // Only the first cell of a range carries its name. In rows, the copy of the second range
      // starts at 11: downwards the next start comes after one cell, across there are three, and
      // the longer way wins.
      const origin = at === 1 ? `<draw:g><svg:desc>${range}</svg:desc></draw:g>` : ''
      // The tens tell the range and the ones the place in it: the second range has 11, 12 and 13,
      // the third 21, 22 and 23.
      return `<table:table-cell office:value="${10 * line + at}">${origin}</table:table-cell>`
    }),
  )
  // Turns rows into columns, so that the same cells stand below each other and the first row holds
  // all the names.
  const lines = direction === 'rows' ? table : table.map((_, at) => table.map(line => line[at]!))
  const rows = lines.map(cells => `<table:table-row>${cells.join('')}</table:table-row>`).join('')
  const series = ranges
    .slice(1)
    .map(range => `<chart:series chart:values-cell-range-address="${range}"/>`)
  const chart = `<chart:chart chart:class="chart:bar"><chart:plot-area>${series.join('')}</chart:plot-area>
    <table:table>${rows}</table:table></chart:chart>`
  const space = makeChartPart(xml(chart), new OdfStyles([]), parts)
  const bars = descendant(space, 'c:chart', 'c:plotArea', 'c:barChart')
  const values = childrenNamed(bars, 'c:ser').map(one => readNumbers(childElement(one, 'c:val')))
  expect(values).toEqual([
    [11, 12, 13],
    [21, 22, 23],
  ])
})

it('shows bare numbers below an axis as dates where that is its format', () => {
  const labelsOf = (text: string) => {
    const day = `<number:date-style style:name="D"><number:year number:style="long"/><number:text>-</number:text>
      <number:month number:style="long"/></number:date-style><style:style style:name="X" style:family="chart" style:data-style-name="D"/>`
    // The value stays the same in both cases and only the words change. `42856` is the bare
    // number, so the format of the axis applies and gives the year and month of that day. `May`
    // doesn't read as that number, so it counts as formatted already and is kept.
    const cell = `<table:table-cell office:value-type="float" office:value="42856"><text:p>${text}</text:p></table:table-cell>`
    // A range in `local-table` is found by its address in the table of the chart, so the cell
    // needs no `svg:desc` to name it.
    const chart = `<chart:chart chart:class="chart:line"><chart:plot-area>
      <chart:axis chart:dimension="x" chart:name="primary-x" chart:style-name="X">
      <chart:categories table:cell-range-address="local-table.$A$1:.$A$1"/></chart:axis><chart:series/></chart:plot-area>
      <table:table table:name="local-table"><table:table-row>${cell}</table:table-row></table:table></chart:chart>`
    const styles = new OdfStyles([
      xml(`<r><office:automatic-styles>${day}</office:automatic-styles></r>`),
    ])
    const plot = descendant(makeChartPart(xml(chart), styles, parts), 'c:chart', 'c:plotArea')
    return readLabels(descendant(plot, 'c:lineChart', 'c:ser', 'c:cat'))
  }
  expect(labelsOf('42856')).toEqual(['2017-05'])
  expect(labelsOf('May')).toEqual(['May'])
})

it('leaves out of the legend what the file hides there, and frames slices like their series', () => {
  // The points have a style that names a fill but says nothing of a line. Their frame must then
  // come from the series, which has none, and not from the usual black line.
  const styles = `<style:style style:name="S" style:family="chart"><style:graphic-properties draw:stroke="none"/></style:style>
    <style:style style:name="P" style:family="chart"><style:graphic-properties draw:fill-color="#ff0000"/></style:style>`
  const points = `<chart:data-point chart:style-name="P"/>
    <chart:data-point xmlns:loext="urn:org:documentfoundation:names:experimental:office:xmlns:loext:1.0" chart:style-name="P" loext:hide-legend="true"/>`
  const chart = `<chart:chart chart:class="chart:circle"><chart:legend/><chart:plot-area>
    <chart:series chart:style-name="S">${points}</chart:series></chart:plot-area></chart:chart>`
  const list = xml(`<r><office:automatic-styles>${styles}</office:automatic-styles></r>`)
  const made = childElement(makeChartPart(xml(chart), new OdfStyles([list]), parts), 'c:chart')
  const hidden = childrenNamed(childElement(made, 'c:legend'), 'c:legendEntry')
  // For a pie the number is that of the slice: the second point is hidden, so 1 is left out.
  expect(hidden.map(one => childElement(one, 'c:idx')?.attributes.val)).toEqual(['1'])
  const slice = descendant(made, 'c:plotArea', 'c:pieChart', 'c:ser', 'c:dPt')
  expect(descendant(slice, 'c:spPr', 'a:ln', 'a:noFill')).toBeDefined()
})

it('draws boxes between share prices only where the first of a day is among them', () => {
  // The marker for gains is there in both charts, so the number of series alone decides. Four are
  // opening, lowest, highest and closing prices; with three the opening price is missing and a box
  // would have no beginning.
  const stockOf = (count: number) => {
    const series = '<chart:series/>'.repeat(count)
    const chart = `<chart:chart chart:class="chart:stock"><chart:plot-area>${series}<chart:stock-gain-marker/></chart:plot-area></chart:chart>`
    const space = makeChartPart(xml(chart), new OdfStyles([]), parts)
    const stock = descendant(space, 'c:chart', 'c:plotArea', 'c:stockChart')
    // The second value tells whether the last series, the closing price, has a `c:marker` element:
    // it does only where there are no boxes.
    const last = childElement(childrenNamed(stock, 'c:ser').at(-1), 'c:marker')
    return [childElement(stock, 'c:upDownBars') !== undefined, last !== undefined]
  }
  expect([stockOf(4), stockOf(3)]).toEqual([
    [true, false],
    [false, true],
  ])
})

// The two formats ask opposite questions: OpenDocument whether hidden cells are included,
// `c:plotVisOnly` whether only visible ones are drawn. So `false` becomes 1, and a file that says
// nothing gets 0.
it.each([
  ['shows hidden cells', '', '0'],
  ['leaves them out where the file says so', 'chart:include-hidden-cells="false"', '1'],
])('%s', (_, look, expected) => {
  const styles = `<r><office:automatic-styles><style:style style:name="C" style:family="chart"><style:chart-properties ${look}/></style:style></office:automatic-styles></r>`
  const chart = xml('<chart:chart chart:class="chart:bar" chart:style-name="C"/>')
  const space = makeChartPart(chart, new OdfStyles([xml(styles)]), parts)
  expect(descendant(space, 'c:chart', 'c:plotVisOnly')?.attributes.val).toBe(expected)
})

// Areas that aren't stacked cover each other. OpenDocument has the first one in front, so it must
// be drawn last: the series with 11 comes first and the one with 1 after it. Stacked areas hide
// nothing and keep their order.
it.each([
  ['hides the others by the first of areas', 'false', ['11', '1']],
  ['stacks them in their order', 'true', ['1', '11']],
])('%s', (_, isStacked, expected) => {
  const cell = (value: number, range: string) =>
    `<table:table-cell office:value="${value}"><draw:g><svg:desc>${range}</svg:desc></draw:g></table:table-cell>`
  const styles = `<r><office:automatic-styles><style:style style:name="P" style:family="chart"><style:chart-properties chart:stacked="${isStacked}"/></style:style></office:automatic-styles></r>`
  const chart = `<chart:chart chart:class="chart:area"><chart:plot-area chart:style-name="P">
    <chart:series chart:values-cell-range-address="D.A1:A1"/><chart:series chart:values-cell-range-address="D.B1:B1"/></chart:plot-area>
    <table:table><table:table-row>${cell(1, 'D.A1:A1')}${cell(11, 'D.B1:B1')}</table:table-row></table:table></chart:chart>`
  const space = makeChartPart(xml(chart), new OdfStyles([xml(styles)]), parts)
  const { data, config } = readChart(space, { theme: readTheme(undefined), aliases: new Map() })!
  // The first row is skipped, as it belongs to no series. Each further one is a series, whose only
  // value stands at its end.
  expect(data.slice(1).map(row => String(row.at(-1)))).toEqual(expected)
  // The legend goes on to name the first one first.
  expect(config.legend.order).toEqual(isStacked === 'true' ? undefined : [1, 0])
})

it('reads no more of the cells that a chart brings along than anybody could see', () => {
  // Written out, a row has 500 × 200 = 100,000 cells and the table 200 times as many, which is
  // 20,000,000 and far beyond `mostCells`.
  const cells = '<table:table-cell table:number-columns-repeated="200" office:value="7"/>'.repeat(
    500,
  )
  // The range lies in the second and third rows. The first three rows have 300,000 cells together,
  // so the limit is not reached before them and the values must still be found.
  const chart = `<chart:chart chart:class="chart:bar"><chart:plot-area>
    <chart:series chart:values-cell-range-address="local-table.$B$2:.$B$3"/></chart:plot-area>
    <table:table><table:table-row table:number-rows-repeated="200">${cells}</table:table-row></table:table></chart:chart>`
  const space = makeChartPart(xml(chart), new OdfStyles([]), parts)
  const { data } = readChart(space, { theme: readTheme(undefined), aliases: new Map() })!
  expect(data.slice(1).map(row => String(row.at(-1)))).toEqual(['7'])
})
