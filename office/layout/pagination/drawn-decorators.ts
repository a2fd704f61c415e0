import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { findDrawingsOver } from '../lines/line-over.ts'
import type { DrawnHeights, MarginDecorator } from './decorator-table.ts'

/** What the headers and footers that are drawn take from the text of their pages. */
export class DrawnDecorators {
  readonly heights: DrawnHeights = { header: new Map(), footer: new Map() }
  /** what they hold at places of the page that the text flows around */
  readonly #drawings = {
    header: new Map<string, readonly DrawingConfig[]>(),
    footer: new Map<string, readonly DrawingConfig[]>(),
  }

  /** The node has been drawn, or is no longer. */
  update(decorator: Node): void {
    if (!decorator.is('HeaderFooter')) return
    const kind = decorator.type.decoratorType as MarginDecorator
    const type = decorator.getAttrValue<string>('type')!
    if (!decorator.dom) {
      this.heights[kind].delete(type)
      this.#drawings[kind].delete(type)
      return
    }
    this.heights[kind].set(type, decorator.attrs.staysInMargin ? 0 : heightOf(decorator.dom))
    const drawings = decorator.getContent().flatMap(findDrawingsOver)
    this.#drawings[kind].set(type, drawings.filter(isBesideText))
  }

  drawingsOf(kind: MarginDecorator, type: string): readonly DrawingConfig[] {
    return this.#drawings[kind].get(type) ?? []
  }

  /** All of it in one string, to be compared. */
  describe(): string {
    const { header, footer } = this.#drawings
    const obstacles = [...header.values(), ...footer.values()].flat().map(each => each.obstacle)
    return JSON.stringify([[...this.heights.header], [...this.heights.footer], obstacles])
  }
}

const isBesideText = ({ alignment, obstacle }: DrawingConfig): boolean =>
  alignment === 'over-page' && obstacle !== undefined
