import { SvgElementType } from './svg-element.ts'

/** A picture, a chart or a video. */
export class AbstractImageType extends SvgElementType {
  get isAbstractImage(): boolean {
    return true
  }

  getStrokeGroupDOM(dom: Element): Element | null {
    return this.getBodyGroupDOM(dom)?.children[1] ?? null
  }
}
