/*
 * Prints how long each stage of showing a line chart over 100,000 rows takes, from filling its
 * data to drawing it. One info object passes through all stages in turn, so a lap counts only the
 * work that is left after the earlier ones. There are no assertions: only an error or the time
 * limit makes it fail.
 */
import { it } from 'vitest'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { ChartExpiryDrawingPlugin } from '../drawings/chart-expiry-drawing-plugin.ts'
import { RenderCachePlugin } from '../layout/render-cache.ts'
import { SheetChartPainter } from '../../grid/drawings/sheet-chart-painter.ts'

it('speed', async () => {
  await loadChartLibrary()
  const cells: Record<number, unknown> = {}
  // The third column runs from 0 to 76 and begins again: row 77 holds 0.
  for (let r = 0; r < 100_000; r++) cells[r] = { 0: { v: r }, 1: { v: Math.sin(r / 900) }, 2: { v: r % 77 }, 3: { v: 3 } }
  const chartObj = { chartType: 'line', displayRange: 'A1:D100000', plotArea: { switchRowColumn: true } }
  const drawing = [{ id: 'c', type: 'chart', pos: {}, chartObj }]
  const workbook = createWorkbook({ Sheet1: { cells, drawing, rowCount: 100_000 } as object }, { plugins: [FormulaPlugin, ChartExpiryDrawingPlugin, RenderCachePlugin] })
  const plugin = workbook.getSheetById('sh_1')!.getPlugin('orliDrawingController') as ChartExpiryDrawingPlugin
  const info = plugin.getChartById('c')!.infoHandler.getInfo()
  let t = performance.now()
  // Restarts the clock after printing, so that no lap includes its predecessor's log.
  const lap = (name: string) => { console.log(name, Math.round(performance.now() - t)); t = performance.now() }
  // The clock already runs, so "fill" includes this line too.
  console.log(info.data.length, info.data[0]?.across.length)
  info.init(); lap('fill')
  info.isDrawable(); lap('drawable')
  info.getDrawableData(); lap('data'); info.getSeriesCat(); lap('cat'); info.getChartOptions(500, 300); lap('options'); (info as any).getEmptyCategory(); lap('empty')
  const el = document.createElement('div'); document.body.append(el)
  const p = new SheetChartPainter(el, 1, { width: 500, height: 300 }); lap('init')
  p.draw(info); lap('draw')
}, 120_000)
