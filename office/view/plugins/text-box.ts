/*
 * Switches the pointer on and off for the text boxes in drawings. A box with text takes the
 * pointer and an empty one lets it through, except that the box being edited takes it in either
 * case. What an edited box is to return to is kept in a field until another box, or none, becomes
 * current. Subclasses say which element inside the box carries the style.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { isEmptyTextBox } from '#office/model/schema/is-empty-text-box.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import type { Inset } from './inset.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly text_box: TextBoxPlugin
  }
}

/** Places the text in drawings and says whether it takes the pointer. */
export abstract class TextBoxPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'text_box'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  /**
   * Needs 'draw' in pluginDependency above, as the result is used without a check.
   */
  readonly draw = this.pm.getPlugin('draw')!
  /** the one that is edited */
  currentTextBoxDom: Element | undefined
  /** whether it is to take the pointer once it is no longer edited */
  currentTextBoxPointer = true

  /** px between the element and its text */
  abstract getTextBoxInset(element: Element): Inset | undefined
  abstract findTextBoxPointerTarget(element: Element): Element | null | undefined

  onCurrentTextBoxChange(node?: Node): void {
    const element = node && this.draw.getDrawnDom(node)
    if (element === this.currentTextBoxDom) return
    // The former box gets its setting back before the fields are overwritten with those of the new
    // one.
    if (this.currentTextBoxDom) {
      this.updateTextBoxPointerEvents(this.currentTextBoxDom, this.currentTextBoxPointer)
    }
    this.currentTextBoxDom = element
    // A node that isn't drawn counts as no current box, and the flag falls back to true.
    this.currentTextBoxPointer = node && element ? this.computeTextBoxPointerEvents(node) : true
    if (element) this.updateTextBoxPointerEvents(element, true)
  }

  onTextBoxDrawChange(node: Node): void {
    const element = this.draw.getDrawnDom(node)
    if (!element) return
    const takesPointer = this.computeTextBoxPointerEvents(node)
    // For the edited box the new setting is only noted. If its text is deleted, it goes on taking
    // the pointer and turns to 'none' once it is left.
    if (element === this.currentTextBoxDom) this.currentTextBoxPointer = takesPointer
    else this.updateTextBoxPointerEvents(element, takesPointer)
  }

  computeTextBoxPointerEvents(node: Node): boolean {
    return !isEmptyTextBox(node)
  }

  updateTextBoxPointerEvents(element: Element, on: boolean): void {
    const target = this.findTextBoxPointerTarget(element) as HTMLElement | null | undefined
    if (target) target.style.pointerEvents = on ? 'auto' : 'none'
  }
}
