import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { FloatingPlugin } from '../floating-plugin.ts'
import { plainText } from './plain-text.ts'
import { selectedContent } from './selected-content.ts'
import { findSelectedRange } from './selected-range.ts'

/** Drawing more would freeze the page for seconds: the clipboard then gets the text alone. */
const mostDrawnNodes = 30_000

/**
 * Copies what the document says, not how its pages show it: there, every line is an element of its own and
 * its spaces are stretched.
 */
export class CopyPlugin extends EditorPlugin {
  static override readonly pluginName = 'copy'
  static override readonly pluginDependency = ['draw', 'floating']

  readonly draw = this.pm.getPlugin<DrawPlugin>('draw')!
  readonly floating = this.pm.getPlugin<FloatingPlugin>('floating')!

  /** To the whole page: a selection may begin outside the document. */
  override bindEvents(): void {
    this.bindEvent(this.pm.root, 'copy', this.onCopy, this)
  }

  /** Whoever forbids a copy has cancelled it by now. */
  onCopy(event: ClipboardEvent): void {
    const selection = this.pm.root.getSelection()
    if (event.defaultPrevented || !event.clipboardData || !selection?.rangeCount) return
    if (selection.isCollapsed || isField(event.target)) return
    const parts = this.#selectedParts(selection.getRangeAt(0))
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
    return box.innerHTML
  }

  /** The text, then that of the boxes which stand on the pages beside it. */
  #selectedParts(range: Range): Fragment[] {
    const selected = findSelectedRange(range, this.pm.content)
    const parts = selected ? [selectedContent(this.pm.doc, selected)] : []
    this.floating.forEachFloatingNode(drawing => {
      const copy = this.floating.getFloatingDom(drawing.getAttrValue<string>('id') ?? '')
      if (copy && range.intersectsNode(copy) && !copy.contains(range.startContainer)) {
        parts.push(Fragment.from(blocksIn(drawing)))
      }
    })
    return parts.filter(part => part.containTextDescendants())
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

function blocksIn(drawing: Node): readonly Node[] {
  return drawing.is('TextBox') ? drawing.getContent() : drawing.getContent().flatMap(blocksIn)
}

function isField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea')
}
