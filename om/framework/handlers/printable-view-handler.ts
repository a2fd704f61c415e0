import type { BaseItem } from '#om/shell/items/base-item.ts'
import { createPrintFrame } from '#om/shell/viewer/iframe-printer.ts'
import { BaseViewHandler } from './base-view-handler.ts'
import { onPrintEvents } from './print-events.ts'

/** Prints what a type draws itself, through a frame that lives for one printing. */
export class PrintableViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
> extends BaseViewHandler<Item, Preview> {
  /**
   * Gives true once printing has ended. `render` fills the frame and gives whether it could;
   * `before` and `after` run when the browser starts and ends printing.
   */
  async printIFrame(
    render: (frame: HTMLIFrameElement) => Promise<boolean>,
    before?: () => void,
    after?: () => void,
  ): Promise<boolean> {
    const frame = createPrintFrame(document.body)
    try {
      if (!(await render(frame))) return false
      await printFrame(frame, before, after)
      return true
    } catch (error) {
      console.error('Printing failed.', error)
      return false
    } finally {
      frame.remove()
    }
  }
}

function printFrame(
  frame: HTMLIFrameElement,
  before?: () => void,
  after?: () => void,
): Promise<void> {
  const target = frame.contentWindow!
  return new Promise((resolve, reject) => {
    onPrintEvents(
      target,
      () => before?.(),
      () => {
        try {
          after?.()
          resolve()
        } catch (error) {
          reject(error)
        }
      },
    )
    target.print()
  })
}
