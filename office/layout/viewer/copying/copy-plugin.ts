import { beginCopy, SlowCopy } from '#common/slow-copy.ts'
import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { withoutJoiners, writePlainText } from './plain-text.ts'
import { selectedContent } from './selected-content.ts'
import { findSelectedRanges, type TextFlow } from './selected-range.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly copy: CopyPlugin
  }
}

export interface CopyPluginOptions {
  /** Null once all pages stand, which is what the promise waits for. */
  readonly untilWhole?: () => Promise<void> | null
}

interface CopiedContent {
  readonly text: string
  readonly html: string | undefined
}

type CopySteps = Iterator<unknown, CopiedContent>

/** The steps that are left where there are too many for the event, or where pages are still to come. */
type BegunCopy = CopiedContent | CopySteps | Promise<CopySteps>

/** Drawing more takes longer than browsers let a page copy after a key: the clipboard then gets the text alone. */
const mostDrawnNodes = 30_000
/** All cells and settings of a chart are written out, which is quicker than drawing. */
const valuesPerNode = 10
/** Beside its values, a chart takes as long as so many nodes. */
const nodesOfChart = 400

/**
 * Copies what the document says, not how its pages show it: there, every line is an element of its own and
 * its spaces are stretched.
 */
export abstract class CopyPlugin extends EditorPlugin<CopyPluginOptions> {
  static override readonly pluginName = 'copy'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'whole_selection']

  readonly draw = this.pm.getPlugin('draw')!
  readonly #wholeSelection = this.pm.getPlugin('whole_selection')!
  /** What takes longer than the event of a copy. */
  readonly #later = new SlowCopy<CopiedContent>()

  /** Where the pages show the document's text. */
  protected abstract getTextFlows(): readonly TextFlow[]

  /** Whether no page that is still to come can be in it. */
  protected abstract isAmongPages(range: Range): boolean

  /** To the whole page: a selection may begin outside the document. */
  override bindEvents(): void {
    this.bindEvent(this.pm.root, 'copy', this.onCopy, this)
    this.bindEvent(this.pm.root, 'cut', () => this.#later.cancel())
    this.monStopper(() => this.#later.cancel())
  }

  /** Whoever forbids a copy has cancelled it by now. */
  onCopy(event: ClipboardEvent): void {
    this.#later.cancel()
    if (event.defaultPrevented || !event.clipboardData) return
    const content = this.#later.take() ?? this.#copySelection(event.target)
    if (!content) return
    event.preventDefault()
    if (!('text' in content)) {
      void this.#later.finish(content)
      return
    }
    if (content.html !== undefined) event.clipboardData.setData('text/html', content.html)
    event.clipboardData.setData('text/plain', content.text)
  }

  #getSelectedRange(): Range | null {
    const whole = this.#wholeSelection.getRange()
    if (whole) return whole
    const selection = this.pm.root.getSelection()
    return selection?.rangeCount ? selection.getRangeAt(0) : null
  }

  #copySelection(target: EventTarget | null): BegunCopy | null {
    const range = this.#getSelectedRange()
    if (!range || range.collapsed || isField(target)) return null
    const whole = this.options.untilWhole?.()
    if (!whole || this.isAmongPages(range)) {
      const parts = this.#findParts(range)
      return parts.length > 0 ? beginCopy(this.#write(parts)) : null
    }
    // It grows with the document, and stays when something else is selected.
    return this.#copyLater(whole, range.cloneRange())
  }

  async #copyLater(whole: Promise<void>, range: Range): Promise<CopySteps> {
    await whole
    return this.#write(this.#findParts(range))
  }

  #findParts(range: Range): Fragment[] {
    return this.getSelectedParts(range).filter(hasContent)
  }

  *#write(parts: readonly Fragment[]): CopySteps {
    const texts: string[] = []
    for (const part of parts) {
      for (const text of writePlainText(part)) {
        texts.push(text)
        yield
      }
    }
    const text = texts.join('\n')
    if (parts.length === 0 || isLong(parts)) return { text, html: undefined }
    let html = ''
    for (const part of parts) {
      const box = this.pm.root.createElement('div')
      box.append(yield* this.draw.renderInSteps(part, { target: 'clipboard' }))
      html += withoutJoiners(box.innerHTML)
    }
    return { text, html }
  }

  protected getSelectedParts(range: Range): Fragment[] {
    const selected = findSelectedRanges(range, this.getTextFlows())
    return selected.map(part => selectedContent(this.pm.doc, part))
  }
}

/** Drawings are copied without text, too: the browser would lay out and encode all of them at once. */
function hasContent(part: Fragment): boolean {
  const isObject = (node: Node) => node.is('InlineObject') || undefined
  return part.containTextDescendants() || part.descendants(isObject) === true
}

function isLong(parts: readonly Fragment[]): boolean {
  let count = 0
  const isBeyond = (node: Node) => {
    count += 1
    if (node.is('Chart')) count += nodesOfChart + countValues(node.attrs) / valuesPerNode
    return count > mostDrawnNodes || undefined
  }
  return parts.some(part => part.descendants(isBeyond) === true)
}

function countValues(value: unknown): number {
  if (typeof value !== 'object' || value === null) return 1
  return Object.values(value).reduce<number>((count, part) => count + countValues(part), 1)
}

function isField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea')
}
