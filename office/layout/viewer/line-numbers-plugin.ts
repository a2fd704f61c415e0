import { sumBy } from 'es-toolkit'
import { cssFamilies } from '#common/fonts/css-families.ts'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { lineOverClass } from '../lines/line-over.ts'
import './line-numbers.css'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly line_numbers: LineNumbersPlugin
  }
}

/** Writes numbers beside the lines of documents that have them. Tables and boxes don't count. */
export class LineNumbersPlugin extends EditorPlugin {
  static override readonly pluginName = 'line_numbers'
  static override readonly pluginDependency: readonly PluginName[] = ['paginator']

  readonly #pages = this.pm.getPlugin('paginator')!.getPaginator()
  /** how many lines each page has, for the numbers on those behind it */
  readonly #counts: number[] = []

  override bindEvents(): void {
    this.bindEvent(this.pm, 'paginate', this.onPaginate, this)
  }

  onPaginate(pages: readonly number[]): void {
    if (!this.#step) return
    this.#setFont()
    this.#counts.splice(this.#pages.getPageCount())
    let isMoved = false
    for (const index of pages) {
      const count = sumBy(this.#paragraphsOn(index), countLines)
      isMoved ||= this.#counts[index] !== count && index + 1 < this.#counts.length
      this.#counts[index] = count
    }
    const changed = isMoved && this.#goesOn ? this.#counts.keys() : pages
    for (const index of changed) this.numberPage(index)
  }

  /** For pages whose text was drawn again. */
  numberPage(index: number): void {
    const step = this.#step
    if (!step) return
    let number = 0
    if (this.#goesOn) for (let page = 0; page < index; page++) number += this.#counts[page] ?? 0
    for (const line of this.#paragraphsOn(index).flatMap(linesOf)) {
      number++
      if (number % step === 0) line.dataset.lineNumber = String(number)
      else delete line.dataset.lineNumber
    }
  }

  /** All numbers are in the font of the normal paragraph style, whatever the lines beside them have. */
  #setFont(): void {
    const usual = this.pm.doc.queryChildNode('StyleEditor')?.firstChild
    const marks = (usual?.attrs.textMarks ?? []) as readonly MarkJson[]
    const marked = (name: string) => marks.find(({ _ }) => _ === name)?.value
    const [family, size] = [marked('font_family'), marked('font_size')]
    const { style } = this.pm.content
    if (family) style.setProperty('--orli-o-line-number-family', cssFamilies(String(family)))
    if (size) style.setProperty('--orli-o-line-number-size', `${size}pt`)
  }

  get #area() {
    return this.pm.doc.queryChildNode('EditArea')
  }

  get #step(): number {
    return Number(this.#area?.attrs.lineNumberStep ?? 0)
  }

  get #goesOn(): boolean {
    return this.#area?.attrs.lineNumbersGoOn === true
  }

  /** Those that have line numbers. */
  #paragraphsOn(index: number): Element[] {
    return [...this.#pages.getContainer(index).children].filter(block => {
      const node = peekRecord(block)?.node
      return node?.is('Paragraph') && !node.attrs.skipsLineNumbers
    })
  }
}

/** None for a paragraph at rest. */
function linesOf(paragraph: Element): HTMLElement[] {
  const lines = [...(findChildContainer(paragraph)?.children ?? [])] as HTMLElement[]
  return lines.filter(({ classList }) => !classList.contains(lineOverClass))
}

/** Only whole paragraphs without drawings are ever at rest, so all lines that they were broken into count. */
function countLines(paragraph: Element): number {
  const isAtRest = !findChildContainer(paragraph)?.firstElementChild
  return isAtRest ? (peekRecord(paragraph)?.data?.line_count ?? 0) : linesOf(paragraph).length
}
