/*
 * Pins down how a chart's JSON is read, defaulted, changed and built again. Each case makes its
 * own model from JSON, reaches items through the `ensure` methods, and compares the result of
 * `build` either by content or, with `toBe`, by identity. Identity matters because a chart that
 * nobody changed must give back the very object that came in. The later cases cover older JSON
 * forms and models with classes of their own.
 */
import { describe, expect, it } from 'vitest'
import { ChartModel } from '../model.ts'
import type { JsonRecord } from '../values.ts'
import { ChartConfig } from './chart.ts'
import { chartConfigClasses } from './chart-config-classes.ts'

const configOf = (json?: unknown) => new ChartModel(json).ensureChart()

describe('a chart configuration', () => {
  it('gives defaults where nothing is stored, and builds to nothing', () => {
    const chart = configOf()
    const axis = chart.ensurePlotArea().ensureXAxis()
    expect(axis.getTickNumber()).toBe(5)
    expect(axis.getTickNumber(true)).toBeNull()
    expect(chart.ensureLegend().ensureTextStyle().getFontSize()).toBe(12)
    expect(chart.ensureTitle().ensureTextStyle().getFontSize()).toBe(16)
    expect(chart.ensureTitle().ensureTextStyle().getBold()).toBe(true)
    expect(chart.ensureSubtitle().ensureTextStyle().getColor()).toBe('#7E8082')
    expect(axis.ensureTitle().ensureTextStyle().getBold()).toBe(true)
    // The items made above hold no JSON, so each builds to null and its parent adds no key for it.
    expect(chart.build()).toBeNull()
  })

  it('takes text defaults from the style of the whole chart', () => {
    const chart = configOf({ textStyle: { fontSize: 9, bold: true } })
    expect(chart.ensureLegend().ensureTextStyle().getFontSize()).toBe(9)
    expect(chart.ensureTitle().ensureTextStyle().getFontSize()).toBe(16)
    expect(chart.ensureSubtitle().ensureTextStyle().getBold()).toBe(true)
  })

  it('builds to the object that came in, until something changes', () => {
    // The trailing null is deliberate: the built list is trimmed to one entry, yet counts as the
    // same because a missing place equals null. Only after a real change does the shorter list
    // replace it.
    const json = { title: { text: 'T' }, plotArea: { series: [{ color: '#111111' }, null] } }
    const before = structuredClone(json)
    const chart = configOf(json)
    // Computing makes the missing items too, and these must not count as changes.
    chart.compute()
    expect(chart.build()).toBe(json)

    expect(chart.ensurePlotArea().ensureSeries(0).setColor('#222222')).toBe(true)
    const built = chart.build()
    expect(built).toEqual({ title: { text: 'T' }, plotArea: { series: [{ color: '#222222' }] } })
    expect(built?.title).toBe(json.title)
    expect(json).toEqual(before)
    expect(chart.ensurePlotArea().ensureSeries(0).setColor('#222222')).toBe(false)
  })

  it('drops what it does not know and what says nothing', () => {
    // Parsed text makes `__proto__` an own key; in an object literal it would set the prototype,
    // and `build` would never meet it.
    const json = JSON.parse('{"__proto__": {"a": 1}, "x": 1, "legend": {}, "title": {"text": "T"}}')
    expect(configOf(json).build()).toEqual({ title: { text: 'T' } })
    expect(configOf({ legend: {}, x: 1 }).build()).toBeNull()
  })

  it('keeps the places of series without settings', () => {
    const chart = configOf()
    // Places 0 and 1 become null, since only nulls at the end are trimmed. Otherwise the settings
    // would move to the first series.
    chart.ensurePlotArea().ensureSeries(2).setSmooth(true)
    expect(chart.build()).toEqual({ plotArea: { series: [null, null, { smooth: true }] } })
  })

  it('removes a key whose new value is missing, also where the default is true', () => {
    const plotArea = configOf({ plotArea: { useRowHeader: false } }).ensurePlotArea()
    plotArea.setUseRowHeader(null)
    expect(plotArea.getUseRowHeader()).toBe(true)
    expect(plotArea.build()).toBeNull()
  })

  it('stores only numbers where numbers are asked for', () => {
    const axis = configOf({ plotArea: { xAxis: { tickNumber: 9 } } })
      .ensurePlotArea()
      .ensureXAxis()
    // A text removes the stored 9 instead of leaving it, so the default 5 shows.
    axis.setValue('tickNumber', '7')
    expect(axis.getTickNumber()).toBe(5)
  })

  // Each row holds a name, the older JSON and what it builds to. In the second, index 0 puts the
  // line before the bar, and two types make the chart hybrid.
  it.each<[string, JsonRecord, JsonRecord]>([
    [
      'zero switches and axis titles of the plot area',
      { plotArea: { nonNumericAsZero: true, zeroStart: true, xAxisTitle: 'T' } },
      {
        plotArea: {
          blankAs: 'zero',
          xAxis: { title: { text: 'T' }, scaling: { min: 0 } },
          yAxis: { scaling: { min: 0 } },
          yAxis2: { scaling: { min: 0 } },
        },
      },
    ],
    [
      'series kept apart by type',
      {
        plotArea: {
          subCharts: [
            { type: 'bar', barDir: 'bar', series: [{ index: 1 }] },
            { type: 'line', series: [{ index: 0 }] },
          ],
        },
      },
      {
        chartType: 'hybrid',
        barDir: 'bar',
        plotArea: { series: [{ type: 'line' }, { type: 'bar' }] },
      },
    ],
    ['a title that is only its text', { title: 'T' }, { title: { text: 'T' } }],
    [
      'markers that are only switched',
      { plotArea: { series: [{ marker: false }, { marker: true, color: '#111111' }] } },
      { plotArea: { series: [{ marker: { symbol: 'none' } }, { color: '#111111' }] } },
    ],
  ])('reads %s of older charts', (_what, json, today) => {
    expect(configOf(json).build()).toEqual(today)
  })

  it('gives a series the type of the chart, and a bar in a mixed one', () => {
    const typeOf = (chartType: string) =>
      configOf({ chartType }).ensurePlotArea().ensureSeries(0).getType()
    expect([typeOf('line'), typeOf('hybrid')]).toEqual(['line', 'bar'])
  })

  it('fills slices without a colour from the palette once one is stored', () => {
    const series = configOf().ensurePlotArea().ensureSeries(0)
    expect(series.getPieColor(3)).toBeNull()
    series.setPieColor(0, '#111111')
    expect(series.getPieColor(3)).toBe('#AD70CC')
    // Removing the only colour leaves no empty list behind.
    series.setPieColor(0, null)
    expect(series.build()).toBeNull()
  })

  it('can be extended by a class with more keys', () => {
    class RangedChart extends ChartConfig {
      /**
       * The base names must stay: the inherited getters check them during construction and throw
       * when one is missing.
       */
      static override readonly configList = [...ChartConfig.configList!, 'displayRange']
    }
    class RangedModel extends ChartModel {
      override getConfigMap() {
        return { ...chartConfigClasses, chart: RangedChart }
      }
    }
    const json = { displayRange: 'A1:B2' }
    expect(configOf(json).build()).toBeNull()
    expect(new RangedModel(json).build()).toBe(json)
    // Asked again after the extended class was used, because the supported names are kept by class
    // and must not leak into the base.
    expect(configOf(json).build()).toBeNull()
  })

  it('names a part that has no class', () => {
    expect(() => configOf().createSubConfig('axes')).toThrow('Unknown sub-config name. (axes)')
  })
})
