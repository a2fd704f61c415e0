/*
 * Turns the shapes of a sheet's drawing into two parts: shapes, pictures, charts and groups go
 * into an `xdr:wsDr` part, top-level controls into a `vmlDrawing` part. Both passes go over the
 * same shapes, and `isNoDrawing` keeps out of the first what the second writes. The `ShapeSource`
 * made here connects `shapeElement` with the workbook's pictures, colours, charts and texts, and
 * is bound to the one part that gets the elements. For shapes over a chart, the elements are
 * handed back to the caller instead.
 */
import type { Media } from '../../art/media.ts'
import { option } from '../../art/option-numbers.ts'
import type { Shape } from '../../art/shape.ts'
import { readStoredPicture } from '../../art/stored-picture.ts'
import { attempt } from '../../attempt.ts'
import { nothing } from '../../container/binary-view.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { drawingPartOf } from '../../xlsx/sheet-xml.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { listColors } from '../colors.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { anchorElement, boxOfAnchor, readAnchor } from './anchor.ts'
import type { CellGrid } from './cell-grid.ts'
import { chartFrame } from './chart-frame.ts'
import { controlElement, isControl, storedControlElement } from './control-element.ts'
import { textElement } from './object-text.ts'
import { isHidden, type ShapeSource, shapeElement } from './shape-element.ts'
import { shapeOverChart } from './shape-over-chart.ts'
import type { SheetDrawing } from './sheet-drawing.ts'
import { objectKind } from './sheet-object.ts'
import { readStoredControl, type StoredControl } from './stored-control.ts'

/** Objects that aren't drawn as shapes, not even in groups: cells show what they say, or they only wait for a click. */
const undrawn: ReadonlySet<number> = new Set([
  objectKind.spinButtons,
  objectKind.scrollBar,
  objectKind.list,
  objectKind.dropDownList,
  objectKind.note,
])

/** bytes of an entry without a picture in the list of pictures */
const emptyPicture = 36

/**
 * Where results go. `addChart` gives the name of the chart's part, without a relation to it; where
 * it gives undefined, the shape is drawn like one without a chart.
 */
interface DrawingTarget {
  readonly file: BuiltPackage
  readonly media: Media
  /** Adds the part of a chart that begins there. */
  addChart(start: number): string | undefined
}

/** Writes the drawing of a sheet as modern workbooks have it, controls apart from the other shapes. */
export class DrawingWriter {
  readonly #drawing: SheetDrawing
  readonly #globals: WorkbookGlobals
  readonly #target: DrawingTarget

  constructor(drawing: SheetDrawing, globals: WorkbookGlobals, target: DrawingTarget) {
    this.#drawing = drawing
    this.#globals = globals
    this.#target = target
  }

  /** Adds the drawing to a sheet. */
  write(grid: CellGrid, sheetPart: string): void {
    const { file } = this.#target
    const part = drawingPartOf(sheetPart)
    // Making the elements already relates charts to `part`, so its name has to be settled before
    // the part itself is added.
    const source = this.#makeSource(part)
    const shapes = this.#drawing.listShapes()
    // One `attempt` for each shape, not for the list: an undefined result becomes an empty list,
    // which `flatMap` drops, and the others stay.
    const anchors = shapes.flatMap(shape => {
      return attempt('A drawing', () => writeAnchored(shape, grid, source)) ?? []
    })
    addPart(file, sheetPart, { part, type: 'drawing', name: 'xdr:wsDr', content: anchors })
    const controls = shapes.flatMap(shape => {
      return attempt('A control', () => this.#writeControl(shape, grid)) ?? []
    })
    const older = part.replace('/drawing', '/vmlDrawing')
    addPart(file, sheetPart, {
      part: older,
      type: 'vmlDrawing',
      name: 'xml',
      content: controls,
    })
  }

  /** Makes what lies over a chart, for the drawing's own `part`. */
  writeOverChart(part: string): XmlElement[] {
    // Ids of relations hold within one part, so a source made for the sheet's drawing wouldn't do
    // here.
    const source = this.#makeSource(part)
    const shapes = this.#drawing.listShapes()
    return shapes.flatMap(shape => {
      return attempt('A drawing', () => shapeOverChart(shape, source)) ?? []
    })
  }

  #writeControl(shape: Shape, grid: CellGrid): XmlElement | undefined {
    const object = this.#drawing.objectOf(shape)
    if (!shape.place || !object || isHidden(shape)) return undefined
    const anchor = readAnchor(shape.place, grid)
    // Asked before `isControl`, since a stored control may have a kind that isn't in `objectKind`.
    const stored = this.#storedControlOf(shape)
    if (stored) return storedControlElement(stored, anchor)
    return isControl(object)
      ? controlElement(object, anchor, this.#drawing.textOf(shape), this.#globals)
      : undefined
  }

  /** Undefined for a control with a picture, which is shown instead. */
  #storedControlOf(shape: Shape): StoredControl | undefined {
    // `#writeControl` and `isNoDrawing` both rely on this answer. If they judged differently, a
    // control would show up twice or not at all.
    const { controls, pictures } = this.#globals
    const place = this.#drawing.objectOf(shape)?.stored
    if (!place || !controls || !shape.place) return undefined
    // Pictures count from 1. Without the option, 0 - 1 gives index -1 and thus undefined, as for a
    // missing picture.
    const picture = pictures[(shape.options.number(option.picture) ?? 0) - 1]
    if (picture && picture.content.length > emptyPicture) return undefined
    return attempt('A control', () => readStoredControl(controls, place))
  }

  #makeSource(part: string): ShapeSource {
    const globals = this.#globals
    const { file, media } = this.#target
    const { budget } = file
    // Number 1 is `pictures[0]`. Nothing is read until one of the callbacks below runs it.
    const read = (number: number) =>
      readStoredPicture(globals.pictures[number - 1], nothing, budget)
    return {
      budget,
      paint: {
        colors: listColors(globals),
        pictureId: number => media.idOf(part, String(number), () => read(number)),
        pictureOf: number => attempt('A picture', () => read(number)),
      },
      // Keeps a shape out of the drawing if its kind is undrawn, or if `#writeControl` takes care
      // of it. A shape that no object belongs to is drawn.
      isNoDrawing: shape => {
        const object = this.#drawing.objectOf(shape)
        if (!object) return false
        // Other controls are written apart, but not those in a group: these are drawn as shapes with their texts.
        if (undrawn.has(object.kind) || this.#storedControlOf(shape)) return true
        return isControl(object) && shape.place !== undefined
      },
      // Adds the chart's part first, as the relation needs its name, and the frame then refers to
      // it by the relation's id.
      chartOf: (shape, box) => {
        const start = this.#drawing.chartOf(shape)
        const chart = start === undefined ? undefined : this.#target.addChart(start)
        if (!chart) return undefined
        const id = file.relate(part, { type: 'chart', target: chart, external: false })
        return chartFrame(id, box)
      },
      textOf: shape => {
        const words = this.#drawing.textOf(shape)
        return words && textElement(words, globals)
      },
    }
  }
}

/**
 * The same anchor gives the box in which the shape is laid out and the cells it is tied to, so the
 * two can't disagree.
 */
function writeAnchored(shape: Shape, grid: CellGrid, source: ShapeSource): XmlElement | undefined {
  if (!shape.place) return undefined
  const anchor = readAnchor(shape.place, grid)
  const element = shapeElement(shape, boxOfAnchor(anchor, grid), source)
  return element && anchorElement(anchor, element)
}

interface DrawingPart {
  readonly part: string
  /** of its relation to the sheet */
  readonly type: string
  readonly name: string
  readonly content: readonly XmlElement[]
}

/**
 * Without content, neither part nor relation is made: a sheet without controls gets no empty
 * `vmlDrawing`.
 */
function addPart(
  file: BuiltPackage,
  sheetPart: string,
  { part, type, name, content }: DrawingPart,
): void {
  if (content.length === 0) return
  file.add(part, makeElement(name, {}, [...content]))
  file.relate(sheetPart, { type, target: part, external: false })
}
