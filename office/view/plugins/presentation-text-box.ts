/*
 * Keeps the content of table blocks on slides in line with their borders, and works out the insets
 * of text and table blocks. After a table block's drawing changes, its inset is read from the
 * drawn table and written to the content as an offset.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { PageSides } from '#office/schema/node-state.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import type { Inset } from './inset.ts'
import { TextBoxPlugin } from './text-box.ts'

/** Text on slides is placed by its own types; only tables are moved by their borders. */
export class PresentationTextBoxPlugin extends TextBoxPlugin {
  /**
   * The inherited bindings are left out, since `super.bindEvents` isn't called.
   */
  override bindEvents(): void {
    this.bindEvent(this.draw, 'change', this.onTableBlockDrawChange, this, {
      checker: 'TableBlock',
    })
  }

  /**
   * The offset is set afresh, not added, so repeated changes don't pile up: a left padding of 2
   * always gives "-2px". Without a drawn element or an inset, the old position stays.
   */
  onTableBlockDrawChange(node: Node): void {
    const element = this.draw.getDrawnDom(node)
    const inset = element && this.getTextBoxInset(element)
    const content = element?.querySelector<HTMLElement>('.orli-o-slide-table-block-content')
    if (!inset || !content) return
    content.style.left = `${inset.l}px`
    content.style.top = `${inset.t}px`
  }

  getTextBoxInset(element: Element): Inset | undefined {
    const type = new PmElement(element).getNodeType()
    if (type?.is('SimpleTextBlock')) return this.getSimpleTextBoxInset(element)
    return type?.is('TableBlock') ? this.getTableBoxInset(element) : undefined
  }

  getSimpleTextBoxInset(element: Element): Inset | undefined {
    const padding = new PmElement(element).getNode()?.getState<PageSides>('padding')
    return padding && { l: padding.left, t: padding.top, r: padding.right, b: padding.bottom }
  }

  /** Less than 0: the outer half of a table's borders, which layout counts as its padding, lies outside of its box. */
  getTableBoxInset(element: Element): Inset | undefined {
    // Just the first child counts; if it isn't a table, there is no inset.
    const first = new PmElement(element).firstChild()
    const table = first && new PmElement(first)
    if (!table?.getNodeType()?.is('Table')) return undefined
    return {
      l: -table.getLeftPaddingWidth(),
      t: -table.getTopPaddingHeight(),
      r: -table.getRightPaddingWidth(),
      b: -table.getBottomPaddingHeight(),
    }
  }

  findTextBoxPointerTarget(): undefined {
    return undefined
  }
}
