/*
 * Makes the thin vertical elements that mark one spot in the text: the own caret, a collaborator's
 * and the place of a drop. The base class sizes the element from a rectangle, and its subclasses
 * decide what goes inside. A collaborator's caret also carries a name, whose visibility is one
 * flag and one timer for the whole indicator, moved by pointer events or by calls from outside.
 * Loading the module registers the three classes by type, which has to happen before
 * `Indicator.create` is asked for one of them.
 */
import { DelayTimer } from '#common/waiting/delay-timer.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { type AddOptions, createFilledSvg, Indicator, IndicatorType } from './indicator.ts'
import type { IndicatorOptions } from './indicator-options.ts'

const defaultColor = '#000'

/** px */
const caretWidth = 2

/** ms that a collaborator's name stays after the pointer has left */
export const labelDelay = 3000

/** px that a name without a caret stands above and left of its corner */
const labelOffset = 3.5

export class CursorIndicator extends Indicator {
  protected override create(_options: IndicatorOptions): HTMLElement {
    return this.createElement()
  }

  protected override setup({ style }: HTMLElement, { rect }: AddOptions): void {
    // The caret is centred on the rounded position: with `rect.left` 10.4 it starts at 10 - 1 =
    // 9px and ends at 11px. `rect.right` is not looked at.
    style.left = `${Math.round(rect.left) - caretWidth / 2}px`
    style.top = `${rect.top}px`
    style.width = `${caretWidth}px`
    style.height = `${rect.bottom - rect.top}px`
  }
}

export class SelectionCursorIndicator extends CursorIndicator {
  static override readonly indicatorName = 'selection'

  protected override create({ color = defaultColor }: IndicatorOptions): HTMLElement {
    const element = this.createElement()
    element.append(createFilledSvg(this.className, color))
    return element
  }
}

export class DropCursorIndicator extends CursorIndicator {
  static override readonly indicatorName = 'drop'
}

/** A collaborator's caret. The name shows while the pointer is over it and for some time after. */
export class CollabCursorIndicator extends CursorIndicator {
  static override readonly indicatorName = 'collab'

  onLabelHide: (() => void) | undefined
  #isLabelHidden = true
  readonly #timer = new DelayTimer(() => this.hideLabel())

  get label(): HTMLElement | undefined {
    return this.elements.at(-1)?.lastElementChild as HTMLElement | undefined
  }

  protected override create({ color = defaultColor, name }: IndicatorOptions): HTMLElement {
    const element = this.createElement()
    // The label has to come last, since `label` finds it as the last child.
    element.append(
      this.#createPart('caret', color),
      this.#createPart('head', color),
      this.#createLabel(color, name),
    )
    element.addEventListener('pointerover', () => this.showLabel())
    element.addEventListener('pointerout', () => this.delayHideLabel(labelDelay))
    return element
  }

  /** A name without a caret, at the corner of something. */
  addLabel({ rect, color = defaultColor, name }: IndicatorOptions & { rect: BoundingBox }) {
    const element = this.createElement()
    const { style } = element
    style.left = `${rect.left - labelOffset}px`
    style.top = `${rect.top - labelOffset}px`
    style.width = '0px'
    style.height = '0px'
    const label = this.#createLabel(color, name)
    label.style.left = '0px'
    element.append(label)
    // Added by hand, because `label` looks only at the last of `elements`. No pointer listeners
    // are bound here, so the name shows and hides through the methods alone.
    this.elements.push(element)
    return element
  }

  #createPart(part: string, color: string): HTMLElement {
    const element = document.createElement('div')
    element.className = `${this.className}-${part}`
    element.style.backgroundColor = color
    return element
  }

  #createLabel(color: string, name = ''): HTMLElement {
    const label = this.#createPart('label', color)
    label.textContent = name
    // A label made while the name shows starts out visible, so drawing the caret anew doesn't hide
    // it.
    label.hidden = this.#isLabelHidden
    return label
  }

  showLabel(): void {
    // Moving from the caret to the head fires `pointerout` and then `pointerover`; this undoes the
    // delay that the first one started.
    this.#timer.cancel()
    this.#setLabelHidden(false)
  }

  hideLabel(): void {
    this.#timer.cancel()
    // `onLabelHide` is told only of a change from shown to hidden, not of repeated calls.
    if (this.#isLabelHidden) return
    this.#setLabelHidden(true)
    this.onLabelHide?.()
  }

  delayHideLabel(ms: number): void {
    this.#timer.delay(ms)
  }

  /** Shows the name for as long as the other one would have. */
  syncLabelState(other: CollabCursorIndicator): void {
    // Goes past `hideLabel`, so `onLabelHide` isn't called here. With 1800 ms left on the other
    // timer, this one starts with 1800, not with `labelDelay`.
    this.#setLabelHidden(other.#isLabelHidden)
    if (other.#timer.isDelaying()) this.delayHideLabel(other.#timer.getRemainingTime())
  }

  #setLabelHidden(hidden: boolean): void {
    this.#isLabelHidden = hidden
    if (this.label) this.label.hidden = hidden
  }

  override clear(): void {
    // A timer left running would still call `onLabelHide` for a caret that is gone.
    this.#timer.cancel()
    super.clear()
  }
}

Indicator.register(IndicatorType.SELECTION_CURSOR, SelectionCursorIndicator)
Indicator.register(IndicatorType.COLLAB_CURSOR, CollabCursorIndicator)
Indicator.register(IndicatorType.DROP_CURSOR, DropCursorIndicator)
