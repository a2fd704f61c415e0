import type { Media } from '../../art/media.ts'
import { attempt } from '../../attempt.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { drawingPartOf, SheetXml } from '../../xlsx/sheet-xml.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { chartFrame } from '../drawings/chart-frame.ts'
import { DrawingWriter } from '../drawings/drawing-writer.ts'
import { SheetDrawing } from '../drawings/sheet-drawing.ts'
import { listRecords, RecordType } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { makeChartPart } from './chart-part.ts'

/** EMU of a chart that has a sheet for itself: about a page of paper on its side, without its margins */
const sheetSize = { cx: 8_800_000, cy: 5_800_000 }

/** The charts of a workbook, as parts of the modern file. */
export class WorkbookCharts {
  readonly #stream: Uint8Array
  readonly #globals: WorkbookGlobals
  readonly #file: BuiltPackage
  readonly #media: Media
  #count = 0

  constructor(stream: Uint8Array, globals: WorkbookGlobals, file: BuiltPackage, media: Media) {
    this.#stream = stream
    this.#globals = globals
    this.#file = file
    this.#media = media
  }

  /** The part of the chart that begins there in the workbook. Undefined for one that can't be read. */
  add(start: number): string | undefined {
    const { budget } = this.#file
    const chart = attempt('A chart', () =>
      makeChartPart(this.#stream, start, this.#globals, budget),
    )
    if (!chart) return undefined
    this.#count++
    const part = `xl/charts/chart${this.#count}.xml`
    const shapes = attempt('What lies over a chart', () => this.#addShapes(start, part))
    this.#file.add(part, shapes ? { ...chart, children: [...chart.children, shapes] } : chart)
    return part
  }

  /** Writes the shapes that lie over a chart, if there are any. Gives the element by which the chart refers to them. */
  #addShapes(start: number, chartPart: string): XmlElement | undefined {
    const drawing = new SheetDrawing()
    for (const { type, open } of listRecords(
      this.#stream,
      start,
      this.#globals.text,
      this.#file.budget,
    )) {
      if (type === RecordType.drawing) drawing.readPiece(open())
      else if (type === RecordType.object) drawing.readObject(open())
      else if (type === RecordType.objectText) drawing.readText(open())
    }
    const part = `xl/drawings/over${this.#count}.xml`
    const target = { file: this.#file, media: this.#media, addChart: () => undefined }
    const shapes = new DrawingWriter(drawing, this.#globals, target).writeOverChart(part)
    if (!shapes.length) return undefined
    this.#file.add(part, makeElement('c:userShapes', {}, shapes))
    const id = this.#file.relate(chartPart, {
      type: 'chartUserShapes',
      target: part,
      external: false,
    })
    return makeElement('c:userShapes', { 'r:id': id })
  }

  /** Writes a sheet that shows nothing but the chart that begins there. */
  addSheet(start: number, sheetPart: string): void {
    const sheet = new SheetXml()
    sheet.view = ' showGridLines="0"'
    this.#file.add(sheetPart, sheet.write())
    const chart = this.#globals.isOld ? undefined : this.add(start)
    if (!chart) return
    const part = drawingPartOf(sheetPart)
    const id = this.#file.relate(part, { type: 'chart', target: chart, external: false })
    const anchor = makeElement('xdr:absoluteAnchor', {}, [
      makeElement('xdr:pos', { x: 0, y: 0 }),
      makeElement('xdr:ext', sheetSize),
      chartFrame(id),
    ])
    this.#file.add(part, makeElement('xdr:wsDr', {}, [anchor]))
    this.#file.relate(sheetPart, { type: 'drawing', target: part, external: false })
  }
}
