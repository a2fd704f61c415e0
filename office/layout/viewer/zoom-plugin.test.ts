/*
 * Runs the zoom plugin in a test view and checks the level people see, the factor to draw by and
 * the events that tell of changes to either.
 */
import { expect, it } from 'vitest'
import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { ZoomPlugin, type ZoomPluginOptions } from './zoom-plugin.ts'

function openZoom(options: ZoomPluginOptions = {}) {
  const view = openView({ plugins: [new PluginSpec(ZoomPlugin, options)] })
  const log: string[] = []
  view.addEventListener('zoomLevelChange', (level, old) => log.push(`${old} -> ${level}`))
  view.addEventListener('zoomValueChange', (value, old) => log.push(`${old} -> ${value}`))
  return { zoom: view.getPlugin('zoom')!, log }
}

// Level and value are rounded apart: 1.0005 becomes the value 1.001, whose 100.1 percent shows as
// 100. Input that isn't a number leaves the initial level and value.
it.each<[string | number, ZoomPluginOptions, string, number]>([
  [0.01, {}, '10', 0.1],
  [10, {}, '500', 5],
  ['33', {}, '33', 0.33],
  ['150%', {}, '150', 1.5],
  [1 / 3, {}, '33', 0.333],
  [1 / 3, { valuePrecision: false }, '33', 1 / 3],
  [1.0005, {}, '100', 1.001],
  ['abc', {}, '100', 1],
  [Number.NaN, {}, '100', 1],
])('takes %s (%o) as the level %s, the value %s', (level, options, shown, value) => {
  const { zoom } = openZoom(options)
  zoom.setZoomLevel(level)
  expect([zoom.getZoomLevel(), zoom.getZoomValue()]).toEqual([shown, value])
})

it('tells of a change once', () => {
  const { zoom, log } = openZoom()
  zoom.setZoomLevel(2)
  zoom.setZoomLevel('200')
  expect(log).toEqual(['100 -> 200', '1 -> 2'])
})

// A fit of 7 is cut to the maximum of 5. Once the level is 80, the new fit of 2 is stored but
// changes neither level nor value, so nothing more is logged.
it('follows the fitting value for as long as it fits the page', () => {
  let fit = 7
  const { zoom, log } = openZoom({ defaultLevel: 'fit', computeFitZoomValue: () => fit })
  zoom.updateFitZoomValue()
  expect([zoom.getZoomLevel(), zoom.getZoomValue()]).toEqual(['fit', 5])
  zoom.setZoomLevel(0.8)
  fit = 2
  zoom.updateFitZoomValue()
  expect(log).toEqual(['1 -> 5', 'fit -> 80', '5 -> 0.8'])
})
