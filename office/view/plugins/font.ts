import { type FontChunk, splitByFont } from '#common/fonts/font-slots.ts'
import { firstFontFamily, unquoteFontName } from '#office/model/dom/font-families.ts'
import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextNode } from '#office/model/nodes/text-node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { FontFamilyType } from '#office/schema/marks/font-family.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly font: FontPlugin
  }
}

/** Where the element of a text's font stands: that many first children below the text's own. */
interface FontElement {
  readonly dom: HTMLElement
  readonly distance: number
}

declare module '../core/pm-element/element-data.ts' {
  interface ElementData {
    /** of what the mark for the font has drawn */
    'font:is_font_family': boolean
    'font:font_family_mark_info': FontElement
    /** the pieces of a text, each with its font */
    'font:font_face_chunks': readonly FontChunk[]
  }
}

/** Draws each piece of a text in the font of its script. */
export class FontPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'font'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!

  override bindEvents(): void {
    const { draw } = this
    this.bindEvent(draw, 'markRender', this.onFontFamilyDrawMarkRender, this, {
      checker: 'FontFamily',
      priority: -100,
    })
    this.bindEvent(draw, 'afterRender', this.onInlineDrawAfterRender, this, { checker: 'Inline' })
    this.bindEvent(draw, 'afterChildRender', this.onTextDrawAfterChildRender, this, {
      checker: 'Text',
    })
  }

  onFontFamilyDrawMarkRender(element: Element, _mark: Mark, pass: DomRenderPass): void {
    if (drawsFonts(pass)) new PmElement(element).setData('font:is_font_family', true)
  }

  onInlineDrawAfterRender(node: Node, element: Element, pass: DomRenderPass): void {
    if (!drawsFonts(pass) || !findFontMark(node.marks)) return
    let distance = 0
    for (let at: Element | null = element; at; at = at.firstElementChild) {
      if (PmElement.fly(at)?.getData('font:is_font_family')) {
        setFontElement(element, { dom: at as HTMLElement, distance })
        return
      }
      distance++
    }
  }

  onTextDrawAfterChildRender(node: Node, element: Element, pass: DomRenderPass): void {
    const mark = drawsFonts(pass) && element.parentElement && findFontMark(node.marks)
    if (!mark) return
    const ofFonts = this.splitTextByFontFamilyMark((node as TextNode).text, mark)
    const chunks = pass.isTarget('display') ? ofFonts.flatMap(withRowsApart) : ofFonts
    new PmElement(element).setData('font:font_face_chunks', chunks)
    // The mark has drawn the text in its Latin font.
    if (chunks.length === 1 && chunks[0]!.font === mark.getValue()) return
    const sizeOf = pass.isTarget('major') ? positionsOf : textLengthOf
    this.#applyChunks(element, chunks, sizeOf)
  }

  /** The text may be in pieces already: those of marked ranges are left as they are, or cut once more. */
  #applyChunks(
    element: Element,
    chunks: readonly FontChunk[],
    sizeOf: (element: Element) => number,
  ): void {
    let at: Element | undefined = element
    for (const { text, font } of chunks) {
      let rest = text.length
      while (rest > 0) {
        if (!at) return
        this.applyInlineFontFamily(at, font)
        const size = sizeOf(at)
        if (rest < size) {
          const following = this.draw.splitTextDOM(at, rest)
          if (!following) return
          at.after(following)
          at = following
          rest = 0
        } else {
          rest -= size
          at = new PmElement(at).getNextSegment()
        }
      }
    }
  }

  /** The draw plugin has cut a text element in two: `rest`, a copy with the second half, gets the data of the first. */
  onSplitText(element: Element, _offset: number, rest: Element): void {
    const font = getFontElement(element)
    if (!font) return
    let dom: Element | null = rest
    for (let i = 0; i < font.distance; i++) dom = dom?.firstElementChild ?? null
    if (dom) setFontElement(rest, { dom: dom as HTMLElement, distance: font.distance })
  }

  applyInlineFontFamily(element: Element, font: string): void {
    const dom = getFontElement(element)?.dom
    if (!dom || unquoteFontName(font) === firstFontFamily(dom.style.fontFamily)) return
    const type = this.pm.schema.markType('font_family') as FontFamilyType
    const fontFamily = type.ensureFontFamilyCssValue(font)
    dom.style.fontFamily = fontFamily

    const pmElement = new PmElement(element)
    const item = pmElement.getData('line_breaker:inline_item')
    if (!item?.style) return
    const reference = item.style.verticalAlignReferenceStyle
    const style = {
      ...item.style,
      fontFamily,
      ...(reference && { verticalAlignReferenceStyle: { ...reference, fontFamily } }),
    }
    pmElement.setData('line_breaker:inline_item', { ...item, style })
  }

  /** Never cuts what a reader sees as one character. */
  splitTextByFontFamilyMark(text: string, mark: Mark): FontChunk[] {
    const fonts = {
      latin: mark.getValue<string>(),
      eastAsia: mark.getAttrValue<string>('eastAsia')!,
      complexScript: mark.getAttrValue<string>('complexScript')!,
    }
    return splitByFont(text, fonts, { hint: mark.getAttrValue<string>('hint') ?? 'default' })
  }
}

/** Rows of dots, underscores or dashes, which forms have where something is to be filled in */
const blankRow = /((?:[._·-][ \u00a0]?){5,}|(?:…[ \u00a0]?){2,})/

/**
 * Makes rows of dots pieces of their own. A font that stands in for the author's may have much wider dots, and each piece is
 * drawn as wide as in the author's font: letters in one piece with the dots would be pushed over each other.
 */
function withRowsApart({ text, font }: FontChunk): FontChunk[] {
  const pieces = text.split(blankRow).filter(piece => piece !== '')
  return pieces.map(piece => ({ text: piece, font }))
}

function drawsFonts(pass: DomRenderPass): boolean {
  return pass.isTarget('display') || pass.isTarget('clipboard')
}

function findFontMark(marks: MarkSet): Mark | undefined {
  return marks.find(mark => mark.is('FontFamily'))
}

function getFontElement(element: Element): FontElement | undefined {
  return new PmElement(element).getData('font:font_family_mark_info')
}

function setFontElement(element: Element, font: FontElement): void {
  new PmElement(element).setData('font:font_family_mark_info', font)
}

function positionsOf(element: Element): number {
  return new PmElement(element).getSize()
}

/** What is drawn outside the document has no positions. */
function textLengthOf(element: Element): number {
  const text = firstDescendant(element)
  return text && isTextNode(text) ? text.length : 0
}
