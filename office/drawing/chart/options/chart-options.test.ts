/*
 * Checks whole charts from settings to library options. Each test hands a configuration, and often
 * a table, to a helper and reads single parts of what comes out. `ownOptionsOf` makes charts with
 * the habits of this program unless `isImported` is set, while the other helpers build charts from
 * office files. Formatters are called by hand, with the kind of object that the library would pass
 * them.
 */
import { describe, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import {
  type Deep,
  gappyTable,
  officeOptionsOf,
  ownOptionsOf,
  placedOptionsOf,
  smallTable,
} from '../testing/options-of.ts'
import type { SeriesOptions, ShownValue } from './library-options.ts'

describe('charts made here', () => {
  itInTestFonts('place the parts of the default chart', () => {
    const options = ownOptionsOf()
    expect(options.title).toMatchObject({
      top: 32,
      left: 'center',
      itemGap: 8,
      text: '',
      subtext: '',
    })
    expect(options.legend).toMatchObject({ left: 472, top: 44, orient: 'vertical' })
    expect(options.grid).toEqual({ containLabel: true, top: 44, left: 28, right: 100, bottom: 32 })
    expect(options.color).toEqual(['#509BE6', '#FFC100', '#F26166'])
    // Series names carry their position in three digits. The legend's formatter takes the digits
    // off again, so readers see only 'Category C'.
    expect(options.series.map(({ type, name }: SeriesOptions) => [type, name])).toEqual([
      ['bar', '000Category A'],
      ['bar', '001Category B'],
      ['bar', '002Category C'],
    ])
    expect(options.legend.formatter('002Category C')).toBe('Category C')
  })

  it('lay a ground behind a title that is shown', () => {
    const title = { text: 'T', backgroundColor: '#FF0000' }
    expect(ownOptionsOf({ title }).title).toMatchObject({
      backgroundColor: '#FF0000',
      padding: [0, 6],
    })
    // The key itself must be missing: a hidden title leaves no ground behind, not even an
    // undefined one.
    const hidden = ownOptionsOf({ title: { ...title, hidden: true } }).title
    expect(hidden).not.toHaveProperty('backgroundColor')
  })

  it('fill what stands behind them with gradients', () => {
    const stops = [
      { at: 0, color: '#ff0000' },
      { at: 1, color: '#0000ff' },
    ]
    const ground = { backgroundColor: '#800080', backgroundGradient: { deg: 90, stops } }
    const { backgroundColor, grid } = ownOptionsOf({ ...ground, plotArea: ground })
    // With 90 degrees the first stop lies at the top, so red runs down into blue. The plain colour
    // is set as well, and the gradient has to win over it.
    const downwards = { type: 'linear', y: 0, y2: 1 }
    expect(backgroundColor).toMatchObject(downwards)
    expect(grid.backgroundColor).toMatchObject(downwards)
  })

  it('leave out what is empty, and keep settings with their series', () => {
    const series = [{}, { color: '#111111' }, { color: '#222222', marker: { symbol: 'diamond' } }]
    const options = ownOptionsOf({ chartType: 'line', plotArea: { series } }, gappyTable)
    // The second series is empty and goes, and '#111111' goes with it. The third moves up to
    // position 1, is numbered '001' and still has its own colour and diamond. Category C stays
    // because the first series has a 3 there, which leaves a null in the other.
    expect(options.xAxis.data).toEqual(['A', 'C'])
    expect(options.series.map((one: SeriesOptions) => one.data)).toEqual([
      [1, 3],
      [-5, null],
    ])
    expect(options.color).toEqual(['#509BE6', '#222222'])
    expect(options.legend.data[1]).toEqual({ name: '001third', icon: 'diamond' })
    expect(options.series[1].symbol).toBe('diamond')
  })

  it('have the habits of office programs only for charts that come from them', () => {
    const plotArea = { yAxis: { scaling: { orientation: 'maxMin' } } }
    const [own, imported] = [{}, { isImported: true }].map(config =>
      ownOptionsOf({ ...config, title: 'T', plotArea }, gappyTable),
    )
    // The same reversed axis is ignored in a chart made here, where `inverse` stays undefined, and
    // obeyed in an imported one. The title's distance from the top differs likewise, 32 against
    // 16.
    expect([own?.yAxis[0].inverse, own?.title.top]).toEqual([undefined, 32])
    expect([imported?.yAxis[0].inverse, imported?.title.top]).toEqual([true, 16])
  })

  it('fill bars and slices with gradients', () => {
    const gradient = {
      deg: 90,
      stops: [
        { at: 0, color: '#ff0000' },
        { at: 1, color: 'url(x)' },
      ],
    }
    const filled = { type: 'linear', x: 0.5, y: 0, x2: 0.5, y2: 1 }
    // The second stop is dropped because 'url(x)' is no colour that can be read, and the gradient
    // goes on with the one that is left.
    const colorStops = [{ offset: 0, color: '#ff0000' }]
    expect(ownOptionsOf({ plotArea: { series: [{ gradient }] } }).color).toEqual([
      { ...filled, colorStops },
      '#FFC100',
      '#F26166',
    ])
    // In a pie the gradients belong to slices: the null skips the first slice, so the second
    // colour of the palette is the one that changes.
    const series = [{ pointGradients: [null, gradient] }]
    expect(ownOptionsOf({ chartType: 'pie', plotArea: { series } }).color[1]).toMatchObject(filled)
  })

  it('write numbers in the place of the values that are drawn, and words before them', () => {
    // Texts go by point. The number 1300 replaces the drawn 25 and is formatted in its place. In a
    // list, null marks where the drawn value goes, so 25 becomes 'North, 25.0'.
    const label = { texts: [1300, ['North, ', null]], numbers: { format: '0.0' } }
    const plotArea = { series: [{ label }] }
    const { formatter } = ownOptionsOf({ plotArea }).series[0].label
    expect(formatter({ value: 25, dataIndex: 0 })).toBe('1300.0')
    expect(formatter({ value: 25, dataIndex: 1 })).toBe('North, 25.0')
    const round = ownOptionsOf({ chartType: 'line', isRound: true, plotArea }).series[0].label
    // A round chart holds a whole series in one data item, so `dimensionIndex` picks the text here
    // although `dataIndex` is 0.
    expect(round.formatter({ value: 25, dataIndex: 0, dimensionIndex: 1 })).toBe('North, 25.0')
  })

  it('colour numbers as their format does', () => {
    const label = { numbers: { format: '0;[Red]-0' }, textStyle: { color: '#123456' } }
    const { series, yAxis } = ownOptionsOf({ plotArea: { yAxis: { label }, series: [{ label }] } })
    const { formatter, rich } = series[0].label
    // The second section of the format is for negative numbers. Its text is wrapped in a style
    // named after the colour, '#f00' giving 'cf00', and `rich` must define that same name.
    expect([3, -3].map(value => formatter({ value, dataIndex: 0 }))).toEqual(['3', '{cf00|-3}'])
    expect(rich).toEqual({ cf00: { color: '#f00' } })
    // An axis takes a function for its colour instead of styled text. Where the format gives no
    // colour, the colour of the label's text style stands in.
    expect([3, -3].map(yAxis[0].axisLabel.color)).toEqual(['#123456', '#f00'])
    const round = ownOptionsOf({
      chartType: 'line',
      isRound: true,
      plotArea: { series: [{ label }] },
    })
    const below = { value: -3, dataIndex: 0, dimensionIndex: 1 }
    expect(round.series[0].label.formatter(below)).toBe('{cf00|-3}')
  })

  it('colour numbers in thousands by what is written', () => {
    const label = { numbers: { format: '[Red][>=10]0;0', factor: 0.001 } }
    const { formatter } = ownOptionsOf({ plotArea: { series: [{ label }] } }).series[0].label
    const write = (value: number) => formatter({ value, dataIndex: 0 })
    // The condition is tested against the scaled number: 9000 is written as 9, which is below 10
    // and stays plain, while 11000 becomes 11 and turns red. Compared unscaled, both would be red.
    expect([9000, 11000].map(write)).toEqual(['9', '{cf00|11}'])
  })

  it('write numbers plainly that a format with colours fails at', () => {
    const label = { numbers: { format: '[Red]hhh' } }
    const { formatter } = ownOptionsOf({ plotArea: { series: [{ label }] } }).series[0].label
    expect(formatter({ value: 3, dataIndex: 0 })).toBe('3')
  })

  it('take the margins that a chart sets itself, in centimetres', () => {
    const { grid } = ownOptionsOf({ plotArea: { layout: { enabled: true, top: 1 } } })
    // One centimetre is 96 / 2.54 pixels, about 37.8. Sides that the layout doesn't name become 0
    // and don't keep the default margins.
    expect(grid).toMatchObject({ top: 37.79527559055118, left: 0, right: 0, bottom: 0 })
  })

  it('draw no more series than any office program', () => {
    const rows = Array.from({ length: 3000 }, (_, at) => [`${at}`, at])
    // Each of the 3000 rows would be a series of one value; the cut comes at 255.
    expect(ownOptionsOf({}, [['', 'A'], ...rows]).series).toHaveLength(255)
  })

  it('have no options where their kind is unknown', () => {
    // 'radar' is no type that `convertChart` knows. A radar chart comes from `isRound` together
    // with another type.
    expect(ownOptionsOf({ chartType: 'radar' })).toBeUndefined()
  })
})

describe('a chart from an office file', () => {
  it('writes single labels in a look of their own', () => {
    const series = [
      {
        label: {
          ownStyles: [null, { bold: true, color: '#C00000', fontFamily: 'Courier' }],
          texts: ['a', 'b'],
        },
      },
    ]
    const { label } = officeOptionsOf({ chartType: 'bar' }, { series }, smallTable).series[0]
    // The null leaves the first label in the common look, so its text needs no style around it.
    const [first, second] = [0, 1].map(dataIndex => label.formatter({ dataIndex, value: 1 }))
    expect(first).toBe('a')
    // The style's name is read from the text, so the test holds whatever the styles are called.
    const name = /^\{(\w+)\|b\}$/.exec(second)![1]!
    expect(label.rich[name]).toMatchObject({ fontWeight: 'bold', color: '#C00000' })
    expect(label.rich[name].fontFamily).toContain('Courier')
  })

  it('draws no labels that are too long to be read', () => {
    const hasLabels = (length: number) => {
      const label = { texts: ['x'.repeat(length), ''] }
      // A series without labels has no `label` key at all, so the key's presence is the answer.
      return 'label' in officeOptionsOf({ chartType: 'bar' }, { series: [{ label }, {}] }).series[0]
    }
    expect([100, 100_000].map(hasLabels)).toEqual([true, false])
  })

  it('underlines texts, and lets colours surround a point', () => {
    const label = { textStyle: { underline: true } }
    const focus = { x: 1, y: 1 }
    const stops = [
      { at: 0, color: '#ffffff' },
      { at: 1, color: '#000000' },
    ]
    const backgroundGradient = { deg: 0, stops, focus }
    const gradient = { deg: 0, stops, focus: { x: 0.5, y: 0.5 } }
    const options = placedOptionsOf(
      { backgroundGradient },
      { xAxis: { label }, series: [{ gradient }] },
    )
    // The underline is drawn as a gradient behind the text, and its last stop holds the line's
    // colour.
    expect(options.xAxis.axisLabel.backgroundColor.colorStops.at(-1).color).toBe('#000000')
    expect(options.backgroundColor).toMatchObject({ type: 'radial', x: 1, y: 1 })
    // In a narrow bar they run from its middle to both ends.
    const offsets = options.color[0].colorStops.map(({ offset }: Deep) => offset)
    // The stop at 0 sits in the middle, once for each half, and the stop at 1 moves out to both
    // ends.
    expect(offsets).toEqual([0, 0.5, 0.5, 1])
  })

  it('keeps the places of empty categories, except in a pie', () => {
    const data = [
      ['', 'a', null, 'c'],
      ['s', 1, null, 3],
    ]
    // The unnamed category keeps its place as an empty text, so 'c' stays third. A pie has no axis
    // to keep places on and draws just the slices for 1 and 3.
    expect(officeOptionsOf({ chartType: 'bar' }, {}, data).xAxis.data).toEqual(['a', '', 'c'])
    expect(officeOptionsOf({ chartType: 'pie' }, {}, data).series[0].data).toHaveLength(2)
  })
})

describe('texts and colours of a hostile file', () => {
  const shown: ShownValue = {
    name: '<b>',
    seriesName: '000"&',
    value: 5,
    color: 'red;position:fixed',
    dataIndex: 0,
  }

  it('stay plain text in a tooltip', () => {
    // Markup characters become entities and the '000' goes from the series name. The colour given
    // is more than a colour, so the second palette colour is written in its place.
    expect(ownOptionsOf().series[1].tooltip.formatter(shown)).toBe(
      '<span class="orli-o-chart-tooltip-category">&lt;b&gt;</span><br>' +
        '<span class="orli-o-chart-tooltip-icon" style="background-color:#FFC100"></span>' +
        '<span class="orli-o-chart-tooltip-series">&quot;&amp;: 5</span>',
    )
  })

  it('can not add to the style that the font is written into', () => {
    const { textStyle } = ownOptionsOf({
      textStyle: { fontFamily: 'A";position:fixed;x:"\n', fontSize: '1px A;position:fixed;x:' },
    })
    // Quotes and the line break are taken out and the rest is put in quotes as one name, which
    // keeps its semicolons from ending the declaration. A size that is no plain number becomes 0.
    expect(textStyle).toMatchObject({ fontFamily: '"A;position:fixed;x:"', fontSize: 0 })
  })

  it('stand in the first font of a list that there is', () => {
    const { textStyle } = ownOptionsOf({ textStyle: { fontFamily: '"My Font", serif' } })
    expect(textStyle.fontFamily).toBe('"My Font", serif')
  })

  it('are left out where a picture to load stands for a colour', () => {
    const color = { image: 'https://example.com/seen.png' }
    for (const chartType of ['bar', 'pie']) {
      const options = ownOptionsOf({
        chartType,
        backgroundColor: color,
        textStyle: { color },
        borderColor: color,
        borderWidth: 1,
        plotArea: {
          backgroundColor: color,
          xAxis: { majorGridLines: { color } },
          yAxis: { minorLineColor: color, lineColor: color },
          series: [
            {
              color,
              pieColors: [color],
              pieBorderColor: color,
              borderColor: color,
              borderWidth: 1,
            },
          ],
        },
      })
      // Searching the serialized options covers every nested place at once. The first series then
      // falls back to the first palette colour.
      expect(JSON.stringify(options)).not.toContain('example.com')
      expect(options.color[0]).toBe('#509BE6')
    }
  })
})
