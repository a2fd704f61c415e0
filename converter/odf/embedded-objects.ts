import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { descendant, elements, type XmlElement } from '../xml/xml-element.ts'
import type {
  EmbeddedDrawing,
  EmbeddedFormula,
  EmbeddedSheet,
  EmbeddedText,
  SeenArea,
} from './drawing/drawing-parts.ts'
import { makeEquation } from './formula/equation.ts'
import { emuPerHundredthMm, usualFontSize } from './lengths.ts'
import { OdfStyles } from './odf-styles.ts'
import { plainText } from './plain-text.ts'
import { readSettings } from './read-settings.ts'

interface EmbeddedChart {
  /** `chart:chart` */
  readonly chart: XmlElement
  readonly styles: OdfStyles
}

/**
 * What other programs put into a file: each object is a file of its own in a folder there. Whoever shows one asks for each kind
 * in turn, and gets undefined for an object of another kind.
 */
export class EmbeddedObjects {
  readonly #source: OfficePackage
  readonly #budget: ReadingBudget
  /** the object that was asked for last, as the next question is mostly about it, too */
  #last: { readonly folder: string; readonly content: XmlElement | undefined } | undefined

  constructor(source: OfficePackage, budget: ReadingBudget) {
    this.#source = source
    this.#budget = budget
  }

  readChart(folder: string): EmbeddedChart | undefined {
    const content = this.#contentOf(folder)
    const chart = descendant(content, 'office:body', 'office:chart', 'chart:chart')
    if (!chart) return undefined
    this.#payFor(folder)
    return { chart, styles: this.#stylesOf(folder, content) }
  }

  readFormula(folder: string): EmbeddedFormula | undefined {
    const content = this.#contentOf(folder)
    if (content?.name !== 'math:math') return undefined
    const size = Number(this.#settingsOf(folder).get('BaseFontHeight')) || usualFontSize
    return { equation: makeEquation(content), size }
  }

  /** A text that is mostly a table (`mainTable`) counts as a sheet, too. */
  readSheet(folder: string): EmbeddedSheet | undefined {
    const content = this.#contentOf(folder)
    const text = descendant(content, 'office:body', 'office:text')
    const table = text
      ? mainTable(text)
      : descendant(content, 'office:body', 'office:spreadsheet', 'table:table')
    if (!table) return undefined
    // Sheets may be long, but no more of them is written than their frame shows.
    if (text) this.#payFor(folder)
    const area = this.#readSeen(folder, text ? 'ViewArea' : 'VisibleArea')
    // That of a text counts from the edge of its page.
    const corner = text
      ? { left: 0, top: 0 }
      : { left: Math.max(0, area.left), top: Math.max(0, area.top) }
    return { table, styles: this.#stylesOf(folder, content), seen: { ...area, ...corner } }
  }

  readDrawing(folder: string): Omit<EmbeddedDrawing, 'parts'> | undefined {
    const content = this.#contentOf(folder)
    const page = descendant(content, 'office:body', 'office:drawing', 'draw:page')
    if (!page) return undefined
    this.#payFor(folder)
    const seen = this.#readSeen(folder, 'VisibleArea')
    return { page, styles: this.#stylesOf(folder, content), seen }
  }

  readText(folder: string): EmbeddedText | undefined {
    const content = this.#contentOf(folder)
    const text = descendant(content, 'office:body', 'office:text')
    if (!text) return undefined
    this.#payFor(folder)
    return { text, styles: this.#stylesOf(folder, content) }
  }

  #contentOf(folder: string): XmlElement | undefined {
    if (this.#last?.folder !== folder) {
      this.#last = { folder, content: this.#source.readXml(`${folder}/content.xml`) }
    }
    return this.#last.content
  }

  /** Every frame that names an object has all of it written anew. */
  #payFor(folder: string): void {
    this.#budget.readText(this.#source.sizeOf(`${folder}/content.xml`))
  }

  #stylesOf(folder: string, content: XmlElement | undefined): OdfStyles {
    return new OdfStyles([this.#source.readXml(`${folder}/styles.xml`), content])
  }

  #settingsOf(folder: string): ReturnType<typeof readSettings> {
    return readSettings(this.#source.readXml(`${folder}/settings.xml`))
  }

  /** `area` begins the names of the settings for it. */
  #readSeen(folder: string, area: string): SeenArea {
    const settings = this.#settingsOf(folder)
    const length = (side: string) =>
      (Number(settings.get(`${area}${side}`)) || 0) * emuPerHundredthMm
    return {
      left: length('Left'),
      top: length('Top'),
      width: Math.max(0, length('Width')),
      height: Math.max(0, length('Height')),
    }
  }
}

/**
 * The table of a text that has no other one, nor a section with words. Paragraphs beside it are left out: a frame shows either,
 * and the table says more.
 */
function mainTable(text: XmlElement): XmlElement | undefined {
  const [table, ...others] = elements(text).filter(
    part => part.name === 'table:table' || plainText(part).trim() !== '',
  )
  return others.length === 0 && table?.name === 'table:table' ? table : undefined
}
