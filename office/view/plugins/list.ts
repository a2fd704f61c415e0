import type { Mark } from '#office/model/marks/mark.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { listItemPaddingOf } from '#office/model/schema/list-block-type.ts'
import { findBulletPicture } from '#office/schema/lists/formats/list-formats.ts'
import { fillMarker, type MarkerPiece } from '#office/schema/lists/formats/list-items.ts'
import type { FontFamilyType } from '#office/schema/marks/font-family.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import { findCounterFont, type MarkerFont } from './marker-font.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly list: ListPlugin
  }
}

/** Names the file of a bullet that waits for its picture. */
export const bulletPictureAttr = 'data-orli-bullet-picture'

/** Draws the numbers and bullets of lists. The line breaker puts them into the first lines. */
export class ListPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'list'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'font']

  readonly draw = this.pm.getPlugin('draw')!
  readonly font = this.pm.getPlugin('font')!

  override bindEvents(): void {
    this.bindEvent(this.draw, 'render', this.onParagraphDrawRender, this, { checker: 'Paragraph' })
  }

  onParagraphDrawRender(element: Element, paragraph: Node, pass: DomRenderPass): Element {
    if (!pass.isTarget('display')) return element
    const item = this.renderListItem(paragraph)
    if (item) this.getParagraphPrefixWrapper(element)?.append(item)
    return element
  }

  /** It stands right before the element with the text. */
  getParagraphPrefixWrapper(element: Element): Element | undefined {
    const container = new PmElement(element).childContainer()
    const outer = container?.parentElement
    if (!outer) return undefined
    if (container.previousElementSibling) return container.previousElementSibling
    const wrapper = element.ownerDocument.createElement('span')
    outer.prepend(wrapper)
    return wrapper
  }

  renderListItem(paragraph: Node): Element | undefined {
    const text = this.renderListItemText(paragraph)
    if (!text) return undefined
    const { classPrefix } = paragraph.type
    const padding = `${listItemPaddingOf(paragraph)}px`
    const textStyle = {
      display: 'inline-block',
      ...this.#letterStyle(paragraph),
      'padding-left': padding,
      'padding-right': padding,
    }
    const box = {
      class: `${classPrefix}list-item-padding`,
      inline_style: { display: 'inline-block' },
    }
    const inner = { class: `${classPrefix}list-item-text`, inline_style: textStyle }
    const spec: RenderSpec = [
      'span',
      { class: `${classPrefix}list-item` },
      ['span', box, ['span', inner, ...text]],
    ]
    return renderDomSpec(spec, this.pm.root) as Element
  }

  /** Inline, its background is as high as that of text; an inline block's would fill the line. */
  #letterStyle(paragraph: Node): Readonly<Record<string, string>> {
    const style = setToStyle(paragraph.listMarks)
    return style['background-color'] ? { ...style, display: 'inline' } : style
  }

  /** The texts and elements of the marker; nothing outside lists. */
  renderListItemText(paragraph: Node): readonly RenderSpec[] | undefined {
    const { list_configs: levels, list_path: path } = paragraphState(paragraph)
    if (!levels || !path) return undefined
    const pieces = fillMarker(levels[path.length - 1]?.text ?? '', levels, path)
    const mark = paragraph.listMarks.find(({ type }) => type.is('FontFamily'))
    // Apps are promised a single text where there is nothing to draw apart.
    const hasPicture = pieces.some(({ format = '' }) => findBulletPicture(format) !== undefined)
    if (!mark && !hasPicture) return [pieces.map(({ text }) => text).join('')]
    return pieces.flatMap(piece => this.#renderPiece(piece, mark))
  }

  #renderPiece({ text, format }: MarkerPiece, mark: Mark | undefined): readonly RenderSpec[] {
    const picture = findBulletPicture(format ?? '')
    if (picture !== undefined) return [this.#renderPicture(text, picture)]
    if (!mark) return [text]
    if (format === undefined) {
      const chunks = this.font.splitTextByFontFamilyMark(text, mark)
      return chunks.map(chunk => this.#renderInFont(chunk.text, { name: chunk.font }, mark))
    }
    const font = findCounterFont(format, mark)
    return [font ? this.#renderInFont(text, font, mark) : text]
  }

  #renderInFont(text: string, { name, weight }: MarkerFont, mark: Mark): RenderSpec {
    const type = mark.type as FontFamilyType
    const style = {
      'font-family': type.ensureFontFamilyCssValue(name),
      ...(weight && { 'font-weight': weight }),
    }
    return ['span', { inline_style: style }, text]
  }

  /** An invisible sign gives the picture its size. `DocumentImagePlugin` sets the picture as its background. */
  #renderPicture(text: string, fileId: string): RenderSpec {
    const style = {
      'font-family': 'Arial',
      color: 'transparent',
      // As high and wide as a capital letter, about 0.75 em. The picture is fitted into that, whatever shape it has.
      display: 'inline-block',
      width: '0.75em',
      // So that the text begins as near to the picture as to other bullets
      'margin-right': '-0.2em',
      'line-height': '0.75',
      'background-position': 'center',
      'background-repeat': 'no-repeat',
      'background-size': 'contain',
    }
    return ['span', { [bulletPictureAttr]: fileId, inline_style: style }, text]
  }

  /** The line that the marker stands in. */
  getListLinePmElement(nodeOrElement: Node | Element): PmElement | undefined {
    const element = this.draw.getPmElement(nodeOrElement, true)
    if (!element || element.isLineElement()) return element
    if (!element.getNode()?.isTextblock) return undefined
    return PmElement.get(new PmElement(element.getFirstSegment()).firstChild())
  }

  getListItemWidth(nodeOrElement: Node | Element): number {
    return this.getListLinePmElement(nodeOrElement)?.getData('list_item_width') ?? 0
  }

  getListItemPadding(nodeOrElement: Node | Element): number {
    return this.getListLinePmElement(nodeOrElement)?.getData('list_item_padding') ?? 0
  }
}
