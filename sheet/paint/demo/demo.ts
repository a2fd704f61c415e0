/*
 * Opens the sample workbook twice, once mirrored, and paints each sheet on two canvases of
 * different pixel ratios. Any input event reads the sliders again and repaints all canvases with
 * the same options.
 */
import { SheetRange } from '../../range/sheet-range.ts'
import { openWorkbook } from './open-workbook.ts'
import { paintView } from './paint-view.ts'
import { createSampleWorkbook } from './sample-workbook.ts'

/* Shows one sheet as screens of other densities do, and mirrored. */

const main = document.querySelector('main')!
/**
 * Top, left, bottom, right, counted from 0: the cells B4 to C5.
 */
const selections = [{ cellRange: new SheetRange(3, 1, 4, 2) }]

const [sheet, mirrored] = await Promise.all([
  openWorkbook(createSampleWorkbook()),
  openWorkbook(createSampleWorkbook(true)),
])

/**
 * Two views share one sheet, so `paintView` has to set the measured heights anew at each paint.
 */
const views = [
  { name: 'Ratio 1', sheet, ratio: 1 },
  { name: 'Ratio 2', sheet, ratio: 2 },
  { name: 'Right to left, ratio 1', sheet: mirrored, ratio: 1 },
  { name: 'Right to left, ratio 2.625', sheet: mirrored, ratio: 2.625 },
].map(view => {
  const title = document.createElement('h2')
  title.textContent = view.name
  const canvas = document.createElement('canvas')
  const section = document.createElement('section')
  section.append(title, canvas)
  main.append(section)
  return { ...view, canvas }
})

function readSlider(id: string): number {
  return document.querySelector<HTMLInputElement>(`#${id}`)!.valueAsNumber
}

function paintAll(): void {
  const options = {
    width: 600,
    height: 480,
    zoom: readSlider('zoom'),
    firstRow: readSlider('row'),
    firstCol: readSlider('col'),
    selections,
  }
  for (const { sheet, ratio, canvas } of views) {
    paintView(canvas, sheet, { ...options, ratio })
  }
}

// Input events bubble, so one listener serves all sliders.
document.addEventListener('input', paintAll)
paintAll()
