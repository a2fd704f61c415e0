import { getSelectionRange } from '#office/model/dom/ranges.ts'
import { elementOf } from '#office/model/dom/tree.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { LinkPlugin } from '#office/view/plugins/link.ts'
import { isAnchor, setLinkTarget } from '#office/view/plugins/link-anchor.ts'
import { localLinkPrefix } from '#office/view/plugins/link-values.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { slideClass } from './slide-class.ts'

/** What editors register as the action "slide". Viewers have none. */
interface SlideAction {
  selectJump(selection: unknown, word: string): unknown
  selectSlideId(selection: unknown, id: string): unknown
}

const jumpPrefix = '#jump='

/** By the word in a jump: the index of the slide that it leads to, from that of the slide it is on. */
const jumps = new Map<string, (index: number, count: number) => number>([
  ['firstslide', () => 0],
  ['lastslide', (_, count) => count - 1],
  ['nextslide', (index, count) => Math.min(index + 1, count - 1)],
  ['previousslide', index => Math.max(index - 1, 0)],
])

/** The word of a link that jumps, such as "nextslide"; undefined for other links. */
function jumpWordOf(value: string): string | undefined {
  return value.startsWith(jumpPrefix) ? value.slice(jumpPrefix.length) : undefined
}

function findJumpIndex(word: string, index: number, count: number): number | undefined {
  return count > 0 ? jumps.get(word)?.(index, count) : undefined
}

/** The slides on the page, and the index of the one that the place is on: −1 for none. */
function findShownSlide(place: globalThis.Node): {
  readonly index: number
  readonly slides: readonly Element[]
} {
  const slide = elementOf(place)?.closest(`.${slideClass}`)
  const slides = [...(slide?.parentElement?.children ?? [])]
  return { index: slide ? slides.indexOf(slide) : -1, slides }
}

/** On slides whole objects can be links, and links lead to slides: to a certain one, or to the next. */
export class SlideLinkPlugin extends LinkPlugin {
  override bindEvents(): void {
    super.bindEvents()
    this.bindEvent(this.draw, 'render', this.onBoxDrawRender, this, { checker: 'Box' })
    if (this.draw.getDrawTarget() !== 'viewer') return
    this.bindEvent(this.draw, 'render', this.onSlideDrawRender, this, { checker: 'Slide' })
  }

  onBoxDrawRender(element: Element, box: Node, pass: DomRenderPass): Element {
    const link = box.getAttrValue<string>('orlilink')
    if (!link || !pass.isTarget('major')) return element
    const { href, value } = this.parseLinkValue(link)
    // An unsafe address is left out.
    if (!href) return element
    element.setAttribute('data-orli-link', href)
    if (pass.isTarget('viewer') && isAnchor(element)) {
      setLinkTarget(element, href)
      // With this, a click on it or on a copy of it is followed as one on linked text.
      element.setAttribute('orlihref', value)
    }
    return element
  }

  onSlideDrawRender(element: Element, slide: Node, pass: DomRenderPass): Element {
    if (pass.isTarget('viewer')) element.id = slide.getAttrValue<string>('id') ?? ''
    return element
  }

  // Following

  override onViewerLinkClick(event: Event, value: string): void {
    const word = jumpWordOf(value)
    if (word === undefined) {
      super.onViewerLinkClick(event, value)
      return
    }
    const { index, slides } = findShownSlide(event.target as Element)
    const target = findJumpIndex(word, index, slides.length)
    const id = target === undefined ? undefined : slides[target]?.id
    if (id) this.openLocalLink(localLinkPrefix + id)
  }

  override openLocalLink(value: string): boolean {
    if (!value.startsWith(localLinkPrefix)) return super.openLocalLink(value)
    const navigate = this.pm.getPlugin('navigate')
    const word = jumpWordOf(value)
    const id = value.slice(localLinkPrefix.length)
    if (navigate) {
      if (word === undefined) navigate.navigateById(id)
      else navigate.jump(word)
      return true
    }
    return word === undefined && this.draw.getDrawTarget() === 'viewer' && this.showElement(id)
  }

  // Links for use outside the presentation

  /** From the slide that the selection is on. */
  getJumpSlideId(word: string): string | undefined {
    const root = this.pm.doc as PresentationRootNode
    const index = this.#findSelectedSlide()
    const target = index === -1 ? undefined : findJumpIndex(word, index, root.getSlideCount())
    const slide = target === undefined ? undefined : root.getSlideNode(target)
    return slide?.getAttrValue<string>('id') || undefined
  }

  /** −1 for none. In a viewer the selection is the browser's. */
  #findSelectedSlide(): number {
    const { root, content, currentSelection } = this.pm
    const range = this.draw.getDrawTarget() === 'viewer' ? getSelectionRange(root) : null
    const start = range?.startContainer
    return start && content.contains(start)
      ? findShownSlide(start).index
      : (currentSelection?.$from().findIndex('SlideContainer') ?? -1)
  }

  getAbsoluteLocalLinkByJump(word: string): string {
    const id = this.getJumpSlideId(word)
    return id ? this.getAbsoluteLocalLinkById(id) : this.getSourceOfficeUrl()
  }

  override getAbsoluteLocalLinkById(id: string): string {
    return `${this.getSourceOfficeUrl()}#slide_id=${id}`
  }

  override getAbsoluteLocalLink(value: string): string {
    const word = jumpWordOf(value)
    return word === undefined
      ? super.getAbsoluteLocalLink(value)
      : this.getAbsoluteLocalLinkByJump(word)
  }

  override checkLocalLinkValueValid(value: string): boolean {
    const action = this.pm.getAction('slide') as SlideAction | undefined
    const selection = this.pm.currentSelection
    if (!action || !value.startsWith(localLinkPrefix)) return false
    const word = jumpWordOf(value)
    const target =
      word === undefined
        ? action.selectSlideId(selection, value.slice(localLinkPrefix.length))
        : action.selectJump(selection, word)
    return Boolean(target)
  }
}
