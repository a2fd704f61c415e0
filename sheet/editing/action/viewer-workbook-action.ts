import type { Message } from '../../model/workbook/message.ts'
import { WorkbookAction } from './workbook-action.ts'

/** As in a viewer: a refusal is shown, and nobody has to catch it. */
export class ViewerWorkbookAction extends WorkbookAction {
  /** Where the person can't be named, nobody has the right to edit. */
  protected override async whileAllowed<Result>(
    run: () => Promise<Result>,
  ): Promise<Result | false> {
    try {
      await this.uiBridge.getUserInfo()
    } catch {
      return this.fail()
    }
    return super.whileAllowed(run)
  }

  override async fail(message?: Message): Promise<false> {
    if (message !== undefined) await this.uiBridge.onAlert(message)
    return false
  }

  /** Whatever was copied is forgotten after an edit that says nothing of it. Elsewhere the interface decides that. */
  override done(options = { resetCopySelection: true }): Promise<boolean> {
    return super.done(options)
  }
}
