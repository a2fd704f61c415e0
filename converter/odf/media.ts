import { attempt } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { imageSize } from '../images/image-size.ts'
import { plainColor } from '../images/plain-color.ts'
import { descendant, elements, type XmlElement } from '../xml/xml-element.ts'
import { makeChartPart } from './chart/chart-part.ts'
import type {
  DrawingParts,
  EmbeddedDrawing,
  EmbeddedFormula,
  EmbeddedSheet,
  EmbeddedText,
  SeenArea,
} from './drawing/drawing-parts.ts'
import { makeEquation } from './formula/equation.ts'
import { emuPerHundredthMm, usualFontSize } from './lengths.ts'
import { OdfStyles } from './odf-styles.ts'
import { bitmapOfDrawing, isOwnDrawing } from './own-drawing.ts'
import { plainText } from './plain-text.ts'
import { readSettings } from './read-settings.ts'

/** Brings the pictures and objects of a file into the new one, each once. */
export class Media {
  readonly #source: OfficePackage
  readonly #file: BuiltPackage
  /** the embedded object whose content was asked for last */
  #object: { readonly folder: string; readonly content: XmlElement | undefined } | undefined
  /** by path: the bytes, or null for a picture that can't be shown */
  readonly #pictures = new Map<string, Uint8Array | null>()
  readonly #added = new Set<string>()

  constructor(source: OfficePackage, file: BuiltPackage) {
    this.#source = source
    this.#file = file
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
        return once(target, () => (this.#addPicture(target) ? relate('image', target) : undefined))
      },
      addChart: path => {
        const folder = partName(path)
        // With a slash, as an object may be called like a picture.
        return once(`${folder}/`, () => {
          const target = `charts/${folder}.xml`
          return this.addChartPart(folder, target) ? relate('chart', target) : undefined
        })
      },
      addLink: address => {
        if (address.startsWith('#')) return addPlace(address.slice(1))
        if (address === '') return undefined
        return this.#file.relate(part, { type: 'hyperlink', target: address, external: true })
      },
      readFormula: path => this.#readFormula(partName(path)),
      readSheet: path => this.#readSheet(partName(path)),
      readDrawing: path => this.#readDrawing(partName(path), part),
      readText: path => this.#readText(partName(path)),
      sizeOfPicture: path => {
        const bytes = this.#bytesOf(partName(path))
        return bytes ? imageSize(bytes) : undefined
      },
    }
  }

  /** Undefined for a picture with more than one colour. */
  plainColorOf(path: string): string | undefined {
    const bytes = this.#bytesOf(partName(path))
    return bytes ? plainColor(bytes) : undefined
  }

  /** Only what is shown becomes part of the new file. False for a picture that can't be. */
  #addPicture(target: string): boolean {
    const bytes = this.#bytesOf(target)
    if (bytes && !this.#added.has(target)) this.#file.add(target, bytes)
    this.#added.add(target)
    return bytes !== null
  }

  #bytesOf(target: string): Uint8Array | null {
    const known = this.#pictures.get(target)
    if (known !== undefined) return known
    const bytes = target ? this.#source.readBytes(target) : undefined
    const shown = (bytes && this.#shownBytes(bytes)) ?? null
    this.#pictures.set(target, shown)
    return shown
  }

  /** Undefined for a picture that nobody else can draw. */
  #shownBytes(picture: Uint8Array): Uint8Array | undefined {
    if (/^%(?:PDF|!PS)/.test(String.fromCharCode(...picture.subarray(0, 4)))) return undefined
    if (!isOwnDrawing(picture)) return picture
    return attempt('The bitmap of a drawing', () => bitmapOfDrawing(picture, this.#file.budget))
  }

  /** Whoever shows an object asks for it more than once. */
  #objectAt(folder: string): XmlElement | undefined {
    if (this.#object?.folder !== folder) {
      this.#object = { folder, content: this.#source.readXml(`${folder}/content.xml`) }
    }
    return this.#object.content
  }

  #readFormula(folder: string): EmbeddedFormula | undefined {
    const content = this.#objectAt(folder)
    if (content?.name !== 'math:math') return undefined
    const settings = readSettings(this.#source.readXml(`${folder}/settings.xml`))
    const size = Number(settings.get('BaseFontHeight')) || usualFontSize
    return { equation: makeEquation(content), size }
  }

  /** A text that has nothing but a table to show counts as a sheet, too. */
  #readSheet(folder: string): EmbeddedSheet | undefined {
    const content = this.#objectAt(folder)
    const text = descendant(content, 'office:body', 'office:text')
    const table = text
      ? onlyTable(text)
      : descendant(content, 'office:body', 'office:spreadsheet', 'table:table')
    if (!table) return undefined
    if (text) this.#file.budget.readText(this.#source.sizeOf(`${folder}/content.xml`))
    const area = this.#readSeen(folder, text ? 'ViewArea' : 'VisibleArea')
    // That of a text counts from the edge of its page.
    const corner = text
      ? { left: 0, top: 0 }
      : { left: Math.max(0, area.left), top: Math.max(0, area.top) }
    return { table, styles: this.#stylesOf(folder, content), seen: { ...area, ...corner } }
  }

  #readSeen(folder: string, area: string): SeenArea {
    const settings = readSettings(this.#source.readXml(`${folder}/settings.xml`))
    const length = (side: string) =>
      (Number(settings.get(`${area}${side}`)) || 0) * emuPerHundredthMm
    return {
      left: length('Left'),
      top: length('Top'),
      width: Math.max(0, length('Width')),
      height: Math.max(0, length('Height')),
    }
  }

  #readDrawing(folder: string, part: string): EmbeddedDrawing | undefined {
    const content = this.#objectAt(folder)
    const page = descendant(content, 'office:body', 'office:drawing', 'draw:page')
    if (!page) return undefined
    this.#file.budget.readText(this.#source.sizeOf(`${folder}/content.xml`))
    return {
      page,
      styles: this.#stylesOf(folder, content),
      // Without the objects in it: one of them may be the drawing itself.
      parts: { ...this.#partsIn(folder, part), ...noObjects },
      seen: this.#readSeen(folder, 'VisibleArea'),
    }
  }

  #readText(folder: string): EmbeddedText | undefined {
    const content = this.#objectAt(folder)
    const text = descendant(content, 'office:body', 'office:text')
    if (!text) return undefined
    // Every frame that names the text has all of it written anew.
    this.#file.budget.readText(this.#source.sizeOf(`${folder}/content.xml`))
    return { text, styles: this.#stylesOf(folder, content) }
  }

  /** Writes the chart in this folder as the part `target`; false for an object of another kind. */
  addChartPart(folder: string, target: string): boolean {
    const content = this.#objectAt(folder)
    const chart = descendant(content, 'office:body', 'office:chart', 'chart:chart')
    if (!chart) return false
    const styles = this.#stylesOf(folder, content)
    this.#file.add(target, makeChartPart(chart, styles, this.#partsIn(folder, target)))
    return true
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

  #stylesOf(folder: string, content: XmlElement | undefined): OdfStyles {
    return new OdfStyles([this.#source.readXml(`${folder}/styles.xml`), content])
  }
}

const noObjects = {
  addChart: () => undefined,
  readFormula: () => undefined,
  readSheet: () => undefined,
  readDrawing: () => undefined,
  readText: () => undefined,
}

/** The table of a text that has nothing else to show. */
function onlyTable(text: XmlElement): XmlElement | undefined {
  const [table, ...others] = elements(text).filter(
    part => part.name === 'table:table' || plainText(part).trim() !== '',
  )
  return others.length === 0 && table?.name === 'table:table' ? table : undefined
}

/** "./Object 1/" is the folder "Object 1". */
function partName(path: string): string {
  return path.replace(/^\.\//, '').replace(/\/$/, '')
}
