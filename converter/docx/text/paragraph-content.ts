import type { MarkJson, NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import type { TabStop } from '../styles/paragraph-properties.ts'
import type { RunFormat } from './run-formats.ts'

/** Stands where a header or footer shows the page's number, until the paragraph is complete. */
export const pageNumberPlace: NodeJson = { type: 'page_num_text' }

const eastAsian = /[\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/

/** What one paragraph holds, gathered run by run. */
export class ParagraphContent {
  /** Page breaks stand between them. */
  readonly parts: NodeJson[][] = [[]]
  readonly bookmarks: string[] = []
  /** Drawings that the text doesn't flow around in its own lines. */
  readonly aside: PlacedDrawing[] = []
  /** Stops that tabs themselves ask for. */
  readonly tabStops: TabStop[] = []
  /** px of the highest line at single spacing, and its font size in pt */
  lineHeight = 0
  size = 0
  hasTabs = false
  hasPageNumber = false

  get last(): NodeJson[] {
    return this.parts[this.parts.length - 1]!
  }

  get isEmpty(): boolean {
    return this.parts.length === 1 && this.last.length === 0
  }

  addText(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    if (text === '') return
    const height = eastAsian.test(text) ? format.eastAsianLineHeight : format.lineHeight
    if (height > this.lineHeight) this.lineHeight = height
    if (format.size > this.size) this.size = format.size
    const nodes = this.last
    const before = nodes[nodes.length - 1]
    // Editing histories cut texts into many runs that look the same.
    if (before?.type === 'text' && before.marks === marks) {
      before.text += text
      return
    }
    nodes.push({ type: 'text', marks: marks as MarkJson[], text })
  }

  addNode(node: NodeJson): void {
    this.last.push(node)
  }

  addTab(marks: readonly MarkJson[], stop?: TabStop): void {
    this.hasTabs = true
    if (stop) this.tabStops.push(stop)
    this.last.push(marks.length > 0 ? { type: 'tab', marks: marks as MarkJson[] } : { type: 'tab' })
  }

  breakPage(): void {
    this.parts.push([])
  }
}
