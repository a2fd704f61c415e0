import { debounce } from 'es-toolkit'
import { beginCopy, SlowCopy } from '#common/copying/slow-copy.ts'
import { getSelectionRange } from '#office/model/dom/ranges.ts'
import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { markDirections } from './block-directions.ts'
import { makeLegible } from './legible-text.ts'
import { isLong } from './long-content.ts'
import { withoutJoiners, writePlainText } from './plain-text.ts'
import { selectedContent } from './selected-content.ts'
import { findSelectedRanges, type TextFlow } from './selected-range.ts'
import { hasText } from './shape-texts.ts'
import { tintPictures } from './tint-pictures.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly copy: CopyPlugin
  }
}

export interface CopyPluginOptions {
  /** A promise for the moment when all pages are there; null if they are. */
  readonly untilWhole?: () => Promise<void> | null
}

interface CopiedContent {
  readonly text: string
  readonly html: string | undefined
}

type CopySteps = Iterator<unknown, CopiedContent>

/** The content, or the steps that are left if it takes longer than the event; a promise if pages or pictures are missing. */
type BegunCopy = CopiedContent | CopySteps | Promise<CopySteps>

/** ms of rest after a selection before its pictures are got ready: people copy no sooner */
const preparingDelay = 150

/**
 * Copies what the document says, not how its pages show it: there, every line is an element of its own and
 * its spaces are stretched.
 */
export abstract class CopyPlugin extends EditorPlugin<CopyPluginOptions> {
  static override readonly pluginName = 'copy'
  static override readonly pluginDependency: readonly PluginName[] = [
    'draw',
    'image',
    'chart',
    'whole_selection',
  ]

  readonly draw = this.pm.getPlugin('draw')!
  readonly #images = this.pm.getPlugin('image')!
  readonly #charts = this.pm.getPlugin('chart')!
  readonly #wholeSelection = this.pm.getPlugin('whole_selection')!
  /** What takes longer than the event of a copy. */
  readonly #later = new SlowCopy<CopiedContent>()

  /** Where the pages show the document's text. */
  protected abstract getTextFlows(): readonly TextFlow[]

  /** of the pictures on the pages */
  protected abstract readonly pictureClasses: readonly string[]

  /** Whether the range ends on a page that is there, so that none that is still to come can be in it. */
  protected abstract isAmongPages(range: Range): boolean

  /** Listens to the whole page, as a selection may begin outside the document. */
  override bindEvents(): void {
    this.bindEvent(this.pm.root, 'copy', this.onCopy, this)
    this.bindEvent(this.pm.root, 'cut', () => this.#later.cancel())
    this.monStopper(() => this.#later.cancel())
    const prepare = debounce(() => this.#prepareSelection(), preparingDelay)
    this.bindEvent(this.pm.root, 'selectionchange', prepare)
    this.monStopper(() => prepare.cancel())
    this.bindEvent(this.pm.root, 'selectionchange', this.#tintPictures, this)
  }

  #tintPictures(): void {
    tintPictures(this.pm.content, this.pictureClasses, getSelectionRange(this.pm.root))
  }

  /** Gets pictures ready ahead, as some browsers only take them while the event of a copy lasts. */
  #prepareSelection(): void {
    const range = this.#getSelectedRange()
    if (!range || range.collapsed || this.#later.isRunning()) return
    void this.#prepareObjects(this.#findParts(range))
  }

  /** Null if all pictures and charts are ready to be copied, or else what to wait for. */
  #prepareObjects(parts: readonly Fragment[]): Promise<unknown> | null {
    if (isLong(parts)) return null
    const fileIds: string[] = []
    let hasCharts = false
    const note = (node: Node) => {
      node.type.collectFileIds(fileIds, node)
      if (node.is('Chart')) hasCharts = true
    }
    for (const part of parts) part.descendants(note)
    const images = this.#images.prepareCopies(fileIds)
    const charts = hasCharts ? this.#charts.prepareCopies() : null
    return images || charts ? Promise.all([images, charts]) : null
  }

  /** Does nothing if somebody else has forbidden the copy by cancelling the event. */
  onCopy(event: ClipboardEvent): void {
    this.#later.cancel()
    if (event.defaultPrevented || !event.clipboardData) return
    const content = this.#later.take() ?? this.#copySelection(event.target)
    if (!content) return
    event.preventDefault()
    if (!('text' in content)) {
      const hasMarkup = true
      void this.#later.finish(content, hasMarkup)
      return
    }
    if (content.html !== undefined) event.clipboardData.setData('text/html', content.html)
    event.clipboardData.setData('text/plain', content.text)
  }

  #getSelectedRange(): Range | null {
    return this.#wholeSelection.getRange() ?? getSelectionRange(this.pm.root)
  }

  #copySelection(target: EventTarget | null): BegunCopy | null {
    const range = this.#getSelectedRange()
    if (!range || range.collapsed || isField(target)) return null
    const whole = this.options.untilWhole?.()
    if (!whole || this.isAmongPages(range)) {
      const selected = this.getSelectedParts(range)
      if (selected.length === 0) return null
      const parts = selected.filter(hasContent)
      // Without a text, the browser would copy the page around the selection.
      if (parts.length === 0) return { text: '', html: undefined }
      const objects = this.#prepareObjects(parts)
      return objects ? objects.then(() => this.#write(parts)) : beginCopy(this.#write(parts))
    }
    // The clone grows with the document, but doesn't change when something else is selected.
    return this.#copyLater(whole, range.cloneRange())
  }

  async #copyLater(whole: Promise<void>, range: Range): Promise<CopySteps> {
    await whole
    const parts = this.#findParts(range)
    await this.#prepareObjects(parts)
    return this.#write(parts)
  }

  #findParts(range: Range): Fragment[] {
    return this.getSelectedParts(range).filter(hasContent)
  }

  *#write(parts: readonly Fragment[]): CopySteps {
    const texts: string[] = []
    for (const part of parts) {
      if (!hasText(part)) continue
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
      makeLegible(box)
      markDirections(box)
      html += withoutJoiners(box.innerHTML)
    }
    return { text, html }
  }

  protected getSelectedParts(range: Range): Fragment[] {
    return this.getPartsOf(this.getTextFlows(), range)
  }

  protected getPartsOf(flows: readonly TextFlow[], range: Range): Fragment[] {
    const selected = findSelectedRanges(range, flows)
    return selected.map(part => selectedContent(this.pm.doc, part))
  }
}

/** Whether there is something to copy: pictures, other objects and tables are, even without a text. */
function hasContent(part: Fragment): boolean {
  // Not false for other nodes, which would skip their content.
  const isObject = (node: Node) =>
    node.is('InlineObject') || node.is('AbstractImage') || node.is('BasicTableType') || undefined
  return hasText(part) || part.descendants(isObject) === true
}

function isField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea')
}
