import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { svgNS } from '#office/model/dom/node-kinds.ts'
import { indicatorClass, nonPrintableClass } from './class-names.ts'
import type { IndicatorOptions } from './indicator-options.ts'

export const IndicatorType = {
  SELECTION_CURSOR: 0,
  SELECTION_OVERLAY: 1,
  COLLAB_CURSOR: 2,
  DROP_CURSOR: 3,
  SPELLING_OVERLAY: 4,
} as const

export type IndicatorType = (typeof IndicatorType)[keyof typeof IndicatorType]

/** Where an element is to be put. */
export interface AddOptions extends IndicatorOptions {
  readonly rect: BoundingBox
  /** taken instead of a new element */
  readonly dom?: HTMLElement
}

interface IndicatorClass {
  new (): Indicator
}

const classesByType = new Map<IndicatorType, IndicatorClass>()

/** A mark over the content, made of one element for each place that it covers. */
export abstract class Indicator {
  /** The shape, "cursor" or "overlay", and what it marks. Both go into class names; an `IndicatorType` stands for the pair. */
  static readonly indicatorType: string = 'cursor'
  static readonly indicatorName: string = ''

  readonly elements: HTMLElement[] = []
  #isHidden = false

  static register(type: IndicatorType, indicator: IndicatorClass): void {
    classesByType.set(type, indicator)
  }

  /** Of a class whose module is loaded, which registers it: that of the plugin loads them all. */
  static create(type: IndicatorType): Indicator {
    const Class = classesByType.get(type)
    if (!Class) throw new Error(`Unknown indicator type. ${type}`)
    return new Class()
  }

  static getIndicatorCls(type: string, name: string): string {
    return `${indicatorClass}-${type}-${name}`
  }

  protected abstract create(options: IndicatorOptions): HTMLElement
  protected abstract setup(element: HTMLElement, options: AddOptions): void

  get dom(): HTMLElement | undefined {
    return this.elements[0]
  }

  get className(): string {
    const { indicatorType, indicatorName } = this.constructor as typeof Indicator
    return Indicator.getIndicatorCls(indicatorType, indicatorName)
  }

  add(options: AddOptions): HTMLElement {
    const element = options.dom ?? this.create(options)
    element.classList.toggle(`${indicatorClass}-hide`, this.#isHidden)
    this.setup(element, options)
    this.elements.push(element)
    return element
  }

  /** With `stopOnResult` the first result that is there ends the walk. */
  forEach<R>(visit: (element: HTMLElement) => R, receiver?: unknown, stopOnResult = false) {
    for (const element of this.elements) {
      const result = visit.call(receiver, element)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }

  /** Takes the elements off the page. They stay in `elements`: `dom` and `setVisible` still mean them. */
  clear(): void {
    for (const element of this.elements) element.remove()
  }

  show(): void {
    this.setVisible(true)
  }

  hide(): void {
    this.setVisible(false)
  }

  /** Without an argument, shows what is hidden and hides what is shown. */
  setVisible(visible = this.#isHidden): void {
    this.#isHidden = !visible
    for (const element of this.elements) {
      element.classList.toggle(`${indicatorClass}-hide`, this.#isHidden)
    }
  }

  isVisible(): boolean {
    return !this.#isHidden
  }

  protected createElement(): HTMLElement {
    const { indicatorType, indicatorName } = this.constructor as typeof Indicator
    const element = document.createElement('div')
    const kinds = [indicatorType, indicatorName].map(kind => `${indicatorClass}-${kind}`)
    element.classList.add(nonPrintableClass, indicatorClass, ...kinds, this.className)
    return element
  }
}

/** A filled area that keeps its colour in print, unlike a background. */
export function createFilledSvg(className: string, fill: string): SVGElement {
  const svg = document.createElementNS(svgNS, 'svg')
  svg.setAttribute('class', `${className}-svg`)
  const rect = document.createElementNS(svgNS, 'rect')
  for (const [name, value] of Object.entries({
    class: `${className}-rect`,
    width: '100%',
    height: '100%',
    fill,
  })) {
    rect.setAttribute(name, value)
  }
  svg.append(rect)
  return svg
}
