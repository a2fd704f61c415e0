import { attempt } from '../../attempt.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { SheetXml } from '../../xlsx/sheet-xml.ts'
import { makeElement } from '../../xml/make-element.ts'
import { chartFrame } from '../drawings/chart-frame.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { makeChartPart } from './chart-part.ts'

/** EMU of a chart that has a sheet for itself */
const sheetSize = { cx: 8_800_000, cy: 5_800_000 }

/** The charts of a workbook, as parts of the modern file. */
export class ChartParts {
  readonly #stream: Uint8Array
  readonly #globals: WorkbookGlobals
  readonly #file: BuiltPackage
  #count = 0

  constructor(stream: Uint8Array, globals: WorkbookGlobals, file: BuiltPackage) {
    this.#stream = stream
    this.#globals = globals
    this.#file = file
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
    this.#file.add(part, chart)
    return part
  }

  /** Writes a sheet that shows nothing but the chart that begins there. */
  addSheet(start: number, sheetPart: string): void {
    const sheet = new SheetXml()
    sheet.view = ' showGridLines="0"'
    this.#file.add(sheetPart, sheet.write())
    const chart = this.#globals.isOld ? undefined : this.add(start)
    if (!chart) return
    const part = sheetPart.replace('worksheets/sheet', 'drawings/drawing')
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
