import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Message } from '../../model/workbook/message.ts'

/** What an edit has given; false for one that was refused. The person is told why. */
export async function whenDone<Result = boolean>(
  grid: GridInstance,
  edit: Promise<Result> | undefined,
): Promise<Result | false> {
  try {
    return (await edit) ?? false
  } catch (refusal) {
    // A refused edit rejects with a plain record (`EditRunner.fail`). An error is a fault.
    if (refusal instanceof Error) throw refusal
    const { message } = refusal as { readonly message?: Message }
    if (message !== undefined) await grid.getUIBridge().onAlert(message)
    return false
  }
}
