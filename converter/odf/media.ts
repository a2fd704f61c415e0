import type { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { imageSize } from '../images/image-size.ts'
import { plainColor } from '../images/plain-color.ts'
import { makeChartPart } from './chart/chart-part.ts'
import type { DrawingParts, EmbeddedDrawing } from './drawing/drawing-parts.ts'
import { EmbeddedObjects } from './embedded-objects.ts'
import { FilePictures } from './file-pictures.ts'

/** Brings the pictures and objects of a file into the new one, each once. */
export class Media {
  readonly #file: BuiltPackage
  readonly #pictures: FilePictures
  readonly #objects: EmbeddedObjects

  constructor(source: OfficePackage, file: BuiltPackage) {
    this.#file = file
    this.#pictures = new FilePictures(source, file)
    this.#objects = new EmbeddedObjects(source, file.budget)
  }

  /** What the drawings of a part refer to. `addPlace` finds places in the document by their names. */
  partsOf(
    part: string,
    addPlace: (name: string) => string | undefined = () => undefined,
  ): DrawingParts {
    const ids = new Map<string, string | undefined>()
    const once = (path: string, add: () => string | undefined) => {
      if (!ids.has(path)) ids.set(path, add())
      return ids.get(path)
    }
    const relate = (type: string, target: string) =>
      this.#file.relate(part, { type, target, external: false })
    return {
      budget: this.#file.budget,
      addPicture: path => {
        const target = partName(path)
        return once(target, () =>
          this.#pictures.add(target) ? relate('image', target) : undefined,
        )
      },
      addChart: path => {
        const folder = partName(path)
        // With a slash, as an object may be called like a picture.
        return once(`${folder}/`, () => {
          const target = `charts/${folder}.xml`
          // Another part may have shown it already.
          const isThere = this.#file.has(target) || this.addChartPart(folder, target)
          return isThere ? relate('chart', target) : undefined
        })
      },
      addLink: address => {
        if (address.startsWith('#')) return addPlace(address.slice(1))
        if (address === '') return undefined
        return this.#file.relate(part, { type: 'hyperlink', target: address, external: true })
      },
      readFormula: path => this.#objects.readFormula(partName(path)),
      readSheet: path => this.#objects.readSheet(partName(path)),
      readDrawing: path => this.#readDrawing(partName(path), part),
      readText: path => this.#objects.readText(partName(path)),
      sizeOfPicture: path => {
        const bytes = this.#pictures.bytesOf(partName(path))
        return bytes && imageSize(bytes)
      },
    }
  }

  /** Undefined for a picture with more than one colour. */
  plainColorOf(path: string): string | undefined {
    const bytes = this.#pictures.bytesOf(partName(path))
    return bytes && plainColor(bytes)
  }

  /** Writes the chart in this folder as the part `target`; false for an object of another kind. */
  addChartPart(folder: string, target: string): boolean {
    const found = this.#objects.readChart(folder)
    if (!found) return false
    const { chart, styles } = found
    this.#file.add(target, makeChartPart(chart, styles, this.#partsIn(folder, target)))
    return true
  }

  #readDrawing(folder: string, part: string): EmbeddedDrawing | undefined {
    const drawing = this.#objects.readDrawing(folder)
    // Without the objects in it: one of them may be the drawing itself.
    return drawing && { ...drawing, parts: { ...this.#partsIn(folder, part), ...noObjects } }
  }

  /** An object's pictures are in its own folder, or else in that of the document. */
  #partsIn(folder: string, part: string): DrawingParts {
    const parts = this.partsOf(part)
    const inside = (path: string) => `${folder}/${partName(path)}`
    return {
      ...parts,
      addPicture: path => parts.addPicture(inside(path)) ?? parts.addPicture(path),
      sizeOfPicture: path => parts.sizeOfPicture(inside(path)) ?? parts.sizeOfPicture(path),
    }
  }
}

const noObjects = {
  addChart: () => undefined,
  readFormula: () => undefined,
  readSheet: () => undefined,
  readDrawing: () => undefined,
  readText: () => undefined,
}

/** "./Object 1/" is the folder "Object 1". */
function partName(path: string): string {
  return path.replace(/^\.\//, '').replace(/\/$/, '')
}
