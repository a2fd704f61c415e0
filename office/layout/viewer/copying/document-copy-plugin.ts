import { partition } from 'es-toolkit'
import { domChildCount, elementOf } from '#office/model/dom/tree.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { firstSegment } from '#office/view/core/pm-element/segments.ts'
import { footClass } from '../../pagination/footnotes/footnotes.ts'
import { findParagraph } from '../select-paragraphs.ts'
import { CopyPlugin } from './copy-plugin.ts'
import { findClone } from './originals.ts'
import type { TextFlow } from './selected-range.ts'
import { withShapeTexts } from './shape-texts.ts'
import { withShownFields } from './shown-fields.ts'

/** On the header or footer, as its page shows it, that the whole selection is in. Style sheets hide selections in all others. */
const selectedAloneClass = 'orli-o-doc-selected-alone'

export class DocumentCopyPlugin extends CopyPlugin {
  static override readonly pluginDependency: readonly PluginName[] = [
    ...CopyPlugin.pluginDependency,
    'floating',
  ]

  protected override readonly pictureClasses = ['orli-o-doc-pm-picture']
  readonly floating = this.pm.getPlugin('floating')!
  #selectedAlone: Element | null = null

  override bindEvents(): void {
    super.bindEvents()
    this.bindEvent(this.pm.root, 'selectionchange', this.#markSelectedAlone, this)
  }

  #markSelectedAlone(): void {
    const { anchorNode = null, focusNode = null } = this.pm.root.getSelection() ?? {}
    const clone = anchorNode && findClone(anchorNode)
    const selected = clone?.contains(focusNode) ? clone : null
    if (selected === this.#selectedAlone) return
    this.#selectedAlone?.classList.remove(selectedAloneClass)
    selected?.classList.add(selectedAloneClass)
    this.#selectedAlone = selected
  }

  /** The text goes on from page to page. */
  protected override getTextFlows(): readonly TextFlow[] {
    return [[...this.pm.content.querySelectorAll('.orli-o-doc-pm-page-content-container')]]
  }

  /** More pages come behind the last one. */
  protected override isAmongPages({ endContainer }: Range): boolean {
    return this.pm.content.contains(endContainer)
  }

  /** The text, then that of the boxes which stand on the pages beside it. */
  protected override getSelectedParts(range: Range): Fragment[] {
    const clone = findClone(range.startContainer)
    // In the text, fields for the number of their own page differ from place to place, so they keep what the document says.
    const fields = clone
      ? clone.querySelectorAll<HTMLElement>('[data-page-field]')
      : this.pm.content.querySelectorAll<HTMLElement>('[data-page-target]')
    const parts = this.#findSelected(range)
      .map(withFootnotesBelow)
      .map(part => withShownFields(part, fields))
    this.floating.forEachFloatingNode(drawing => {
      const shown = this.floating.getFloatingDom(drawing.getAttrValue<string>('id') ?? '')
      if (shown && range.intersectsNode(shown) && !shown.contains(range.startContainer)) {
        parts.push(Fragment.from(blocksIn(drawing)))
      }
    })
    return parts.flatMap(withShapeTexts)
  }

  /** A selection that begins in the footnotes of a page may go on in the text of the next one. */
  #findSelected(range: Range): Fragment[] {
    const first = findFoot(range.startContainer)
    const last = findFoot(range.endContainer)
    if (!first) return super.getSelectedParts(range)
    if (last && (first === last || isInOneBlock(range))) {
      return this.getPartsOf([[first, last]], range)
    }
    const notes = this.getPartsOf([[first]], upToEndOf(first, range))
    return [...notes, ...super.getSelectedParts(range)]
  }
}

/** The footnotes of a page, if the place is among them. */
function findFoot(place: globalThis.Node): Element | null {
  return elementOf(place)?.closest(`.${footClass}`) ?? null
}

/** Within one paragraph, which may go on on the next page. */
function isInOneBlock({ startContainer, endContainer }: Range): boolean {
  const [first, last] = [startContainer, endContainer].map(place => {
    const block = findParagraph(place)
    return block && firstSegment(block)
  })
  return Boolean(first) && first === last
}

function upToEndOf(foot: Element, range: Range): Range {
  let last: globalThis.Node = foot
  while (last.lastChild) last = last.lastChild
  const part = range.cloneRange()
  part.setEnd(last, domChildCount(last))
  return part
}

/** In the document, they follow the blocks that refer to them. */
function withFootnotesBelow(part: Fragment): Fragment {
  const [notes, text] = partition(part.getContent(), ({ attrs }) => attrs.footnote !== undefined)
  return notes.length > 0 && text.length > 0 ? Fragment.create([...text, ...notes]) : part
}

function blocksIn(drawing: Node): readonly Node[] {
  return drawing.is('TextBox') ? drawing.getContent() : drawing.getContent().flatMap(blocksIn)
}
