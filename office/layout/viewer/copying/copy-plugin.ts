import type { Fragment } from '#office/model/nodes/fragment.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { plainText, withoutJoiners } from './plain-text.ts'
import { selectedContent } from './selected-content.ts'
import { findSelectedRanges, type TextFlow } from './selected-range.ts'

/** Drawing more would freeze the page for seconds: the clipboard then gets the text alone. */
const mostDrawnNodes = 30_000

/**
 * Copies what the document says, not how its pages show it: there, every line is an element of its own and
 * its spaces are stretched.
 */
export abstract class CopyPlugin extends EditorPlugin {
  static override readonly pluginName = 'copy'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!

  /** Where the pages show the document's text. */
  protected abstract getTextFlows(): readonly TextFlow[]

  /** To the whole page: a selection may begin outside the document. */
  override bindEvents(): void {
    this.bindEvent(this.pm.root, 'copy', this.onCopy, this)
  }

  /** Whoever forbids a copy has cancelled it by now. */
  onCopy(event: ClipboardEvent): void {
    const selection = this.pm.root.getSelection()
    if (event.defaultPrevented || !event.clipboardData || !selection?.rangeCount) return
    if (selection.isCollapsed || isField(event.target)) return
    const parts = this.getSelectedParts(selection.getRangeAt(0)).filter(part =>
      part.containTextDescendants(),
    )
    if (parts.length === 0) return

    if (!isLong(parts)) event.clipboardData.setData('text/html', this.#drawAsHtml(parts))
    event.clipboardData.setData('text/plain', parts.map(plainText).join('\n'))
    event.preventDefault()
  }

  #drawAsHtml(parts: readonly Fragment[]): string {
    const box = this.pm.root.createElement('div')
    for (const part of parts) {
      box.append(this.draw.renderFragment(part, { target: 'clipboard' }))
    }
    return withoutJoiners(box.innerHTML)
  }

  protected getSelectedParts(range: Range): Fragment[] {
    const selected = findSelectedRanges(range, this.getTextFlows())
    return selected.map(part => selectedContent(this.pm.doc, part))
  }
}

function isLong(parts: readonly Fragment[]): boolean {
  let count = 0
  const isBeyond = () => {
    count += 1
    return count > mostDrawnNodes || undefined
  }
  return parts.some(part => part.descendants(isBeyond) === true)
}

function isField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea')
}
