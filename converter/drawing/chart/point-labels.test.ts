/*
 * Checks what becomes of `c:dLbls`: the words, number format, position and look of a series'
 * labels. The cases write a short series as XML and look at the `label` of the first series that
 * is read from it. `texts` and `ownStyles` go by the index of the point, with null where a point
 * has nothing of its own, while what the points have in common stands on the label itself. In
 * `texts` a string is the whole label, and a pair holds words that go with a number still to be
 * formatted.
 */
import { expect, it } from 'vitest'
import { numbers, points, read, series } from '../testing/chart-fixtures.ts'

/**
 * `labels` goes before the values and `more` after them. The values 2 and 5 make two points, so a
 * point's own label can have the index 0 or 1.
 */
const labelOf = (group: string, labels: string, more = '') =>
  read(`<c:${group}>${series('North', `${labels}${numbers('val', [2, 5])}${more}`)}</c:${group}>`)!
    .config.plotArea.series[0]!.label

const point = (at: number, words: string) =>
  `<c:dLbl><c:idx val="${at}"/><c:tx>${words}</c:tx><c:showVal val="1"/></c:dLbl>`
/**
 * The text in brackets only holds the place: what a field shows has to come from its type, so
 * brackets in a result would mean that the type was not resolved.
 */
const field = (type: string) => `<a:fld type="${type}"><a:t>[${type}]</a:t></a:fld>`

it('writes in labels what stands in cells', () => {
  const cell = `<c:strRef><c:strCache>${points(['foo'])}</c:strCache></c:strRef>`
  const rich = `<c:rich><a:p>${field('SERIESNAME')}<a:r><a:t>: </a:t></a:r>${field('CELLRANGE')}</a:p></c:rich>`
  const range = `<c:extLst><c:ext><c15:datalabelsRange><c15:dlblRangeCache>${points(['a', 'b'])}</c15:dlblRangeCache></c15:datalabelsRange></c:ext></c:extLst>`
  const labels = `<c:dLbls>${point(0, cell)}${point(1, rich)}<c:showVal val="1"/></c:dLbls>`
  // The range has one entry for each point, so the field in the second label becomes "b", not "a".
  expect(labelOf('barChart', labels, range).texts).toEqual(['foo', 'North: b'])
  const shown = `<c:dLbls><c:showVal val="1"/><c:extLst><c:ext><c15:showDataLabelsRange val="1"/></c:ext></c:extLst></c:dLbls>`
  expect(labelOf('barChart', shown, range).texts).toEqual([
    ['a, ', null],
    ['b, ', null],
  ])
})

it('writes the shares of slices without decimals, and the name of the series before them', () => {
  const labels = '<c:dLbls><c:showSerName val="1"/><c:showPercent val="1"/></c:dLbls>'
  // These are 5/7 and 2/7, fractions long enough to show if their decimals were kept.
  const long = numbers('val', [0.714285714285714, 0.285714285714286])
  const chart = read(`<c:doughnutChart>${series('', labels + long)}</c:doughnutChart>`)!
  const { label } = chart.config.plotArea.series[0]!
  expect(label.numbers).toBeUndefined()
  expect(label.texts).toEqual([
    ['Series1, ', null],
    ['Series1, ', null],
  ])
})

it('gives labels the look of their own words, or else that of all labels', () => {
  const look = (size: number) => `<a:p><a:r><a:rPr sz="${size}"/><a:t>one</a:t></a:r></a:p>`
  const common = `<c:txPr><a:p><a:pPr><a:defRPr sz="750"/></a:pPr></a:p></c:txPr>`
  const sizeOf = (words: string) =>
    labelOf('pieChart', `<c:dLbls>${point(0, words)}${point(1, words)}${common}</c:dLbls>`)
      .textStyle?.fontSize
  // `sz` counts hundredths of a point: 1500 is 15 pt, or 15 × 96 / 72 = 20 px. Both points have
  // this size, so it becomes that of the whole label.
  expect(sizeOf(`<c:rich>${look(1500)}</c:rich>`)).toBe(20)
  // Words without a size fall back to the 750 in `c:txPr`, which is 7.5 pt or 10 px.
  expect(sizeOf('<c:rich><a:p><a:r><a:t>one</a:t></a:r></a:p></c:rich>')).toBe(10)
})

it('tells which single labels look otherwise, and writes the cells that they name', () => {
  const look = '<a:rPr sz="1500" b="1"><a:solidFill><a:srgbClr val="c00000"/></a:solidFill></a:rPr>'
  const words = `<c:rich><a:p><a:r>${look}<a:t>Sum: </a:t></a:r><a:fld id="{1}" type="CELLREF"><a:t>[CELLREF]</a:t></a:fld></a:p></c:rich>`
  // The field finds its cell by id: `{1}` leads to the entry with the same `c15:txfldGUID`, whose
  // cache says 70.
  const cell = `<c:extLst><c:ext><c15:dlblFieldTable><c15:dlblFTEntry><c15:txfldGUID>{1}</c15:txfldGUID>
    <c15:dlblFieldTableCache>${points(['70'])}</c15:dlblFieldTableCache></c15:dlblFTEntry></c15:dlblFieldTable></c:ext></c:extLst>`
  const own = point(1, words).replace('</c:dLbl>', `${cell}</c:dLbl>`)
  const common =
    '<c:txPr><a:p><a:pPr><a:defRPr sz="750"/></a:pPr></a:p></c:txPr><c:showVal val="1"/>'
  const label = labelOf('barChart', `<c:dLbls>${own}${common}</c:dLbls>`)
  // Only the second label differs, so its look stays out of `textStyle`, which keeps the common
  // size.
  expect(label.ownStyles).toEqual([null, { fontSize: 20, bold: true, color: '#c00000' }])
  expect([label.textStyle, label.texts?.[1]]).toEqual([{ fontSize: 10 }, 'Sum: 70'])
})

it('keeps the ground of a single label from others that are empty', () => {
  const fill = '<c:spPr><a:solidFill><a:srgbClr val="ffff00"/></a:solidFill></c:spPr>'
  const own = point(1, '<c:rich><a:p><a:r><a:t>one</a:t></a:r></a:p></c:rich>')
  // With `c:showVal` off for the rest, the first point has no label, and the yellow is that of the
  // second one alone.
  const labels = `<c:dLbls>${own.replace('</c:dLbl>', `${fill}</c:dLbl>`)}<c:showVal val="0"/></c:dLbls>`
  const label = labelOf('barChart', labels)
  expect(label.backgroundColor).toBeUndefined()
  expect(label.ownStyles).toEqual([null, { backgroundColor: '#ffff00' }])
})

it('lets a label that only changes its look say what the others do', () => {
  // No show flag is set here, so those in `rest` hold for this label too.
  const own = '<c:dLbl><c:idx val="0"/><c:txPr/></c:dLbl>'
  const rest = '<c:showVal val="1"/><c:showCatName val="1"/>'
  // Categories without names are counted.
  expect(labelOf('barChart', `<c:dLbls>${own}${rest}</c:dLbls>`).texts).toEqual([
    ['1, ', null],
    ['2, ', null],
  ])
  // A show flag of its own, even one that is off, ends that: the category name of the others is
  // not taken over either.
  const silent = '<c:dLbl><c:idx val="0"/><c:showVal val="0"/></c:dLbl>'
  expect(labelOf('barChart', `<c:dLbls>${silent}${rest}</c:dLbls>`).texts?.[0]).toBe('')
})

it('reads what stands behind labels, and keeps those of slices inside that are to be there', () => {
  const fill = '<a:solidFill><a:srgbClr val="ff0000"/></a:solidFill>'
  const labels = `<c:dLbls><c:spPr>${fill}</c:spPr><c:dLblPos val="inEnd"/><c:showVal val="1"/></c:dLbls>`
  expect(labelOf('pieChart', labels)).toMatchObject({
    backgroundColor: '#ff0000',
    position: 'inEnd',
  })
})

it('writes values as their own cells show them, where these differ', () => {
  const labelsOf = (...formats: string[]) => {
    // An empty format leaves the attribute out, and the cell then goes by the common `0.00%`.
    const cells = formats.map(
      (format, at) => `<c:pt idx="${at}"${format && ` formatCode="${format}"`}><c:v>4</c:v></c:pt>`,
    )
    const values = `<c:val><c:numLit><c:formatCode>0.00%</c:formatCode>${cells.join('')}</c:numLit></c:val>`
    const labels = '<c:dLbls><c:showVal val="1"/></c:dLbls>'
    const chart = read(`<c:pieChart>${series('a', labels + values)}</c:pieChart>`)!
    // Under its own name, the shape would hide the imported `numbers`.
    const { numbers: shape, texts } = chart.config.plotArea.series[0]!.label
    return [shape, texts]
  }
  // A format that all cells share replaces the common one, and no texts are needed. Where the
  // cells differ, the common one stays and the value that departs from it is written out, 4 as
  // "4.0".
  expect(labelsOf('0.0', '0.0')).toEqual([{ format: '0.0' }, undefined])
  expect(labelsOf('', '0.0')).toEqual([{ format: '0.00%' }, [null, '4.0']])
})
